#include "game/characters/hero_face.h"

#include "game/data/game_data.h"
#include "game/player/take_avatar_controller.h"

COMPONENT(HeroFace, ground, groundPaints, picture)

void HeroFace::Show(const Data2& hero) {
    const int look = hero.CID - 1;
    if (look >= 0 && look < std::ssize(groundPaints)) ground->paint = groundPaints[look];
    if (hero.AV && hero.AV->SAI != shownLook) TakePicture(hero.AV->SAI);
}

Task<> HeroFace::TakePicture(std::int64_t look) {
    const auto avatar = GameData::AvatarDatas.find(look);
    picture->object->SetActive(false);
    shownLook = look;
    if (avatar == GameData::AvatarDatas.end() || !TakeAvatarController::Instance) co_return;
    const auto taking = TakeAvatarController::Instance->GetAvatarTexture(avatar->second);
    const auto portrait = co_await taking;
    if (look != shownLook) co_return;  // another one is shown by now
    if (!portrait) shownLook = 0;
    picture->sprite = portrait;
    picture->object->SetActive(bool(portrait));
}
