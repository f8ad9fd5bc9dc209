#include "game/ui/medal_picture.h"

#include "game/data/game_data.h"

Shared<Texture> MedalPicture(int starPoints) {
    const auto& medals = GameData::VarnokMedalIcons;
    auto medal = medals.find(GameData::GetMedalIndex(starPoints));
    if (medal == medals.end()) medal = medals.find(0);
    return medal == medals.end() ? nullptr : Texture::Load(medal->second);
}
