/*
 * Looks a map up by mode and place. HasMap tests both first, so MapName and MapPicture can index
 * the data of the mode without a test of their own.
 */
#include "game/ui/map_look.h"

#include "engine/data/text.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"

bool HasMap(GameMode mode, int index) {
    const auto data = GameData::GameModeDatas.find(mode);
    return data != GameData::GameModeDatas.end() && index >= 0 && index < std::ssize(data->second->mapNames);
}

std::string MapName(GameMode mode, int index) {
    if (!HasMap(mode, index)) return "";
    return LocalizeSystem::GetTextByName("Map_" + GameData::GameModeDatas[mode]->mapNames[index]);
}

// It lies where the map's scene does, below pictures/.
Shared<Texture> MapPicture(GameMode mode, int index) {
    if (!HasMap(mode, index)) return nullptr;
    const auto& scene = GameData::GameModeDatas[mode]->mapReferences.at(index);
    // The ending of the scene is swapped: "maps/a.scene" gives "pictures/maps/a.jpg".
    return Texture::Load(Join("pictures/", scene.substr(0, scene.rfind('.')), ".jpg"));
}
