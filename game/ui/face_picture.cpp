/*
 * Finds the face picture of an avatar through the file name of its first part; an unknown avatar
 * gives null.
 */
#include "game/ui/face_picture.h"

#include "engine/data/text.h"
#include "game/data/game_data.h"

/// All outfits of a hero have his face: avatars/gunner_male_2.prefab looks like
/// pictures/faces/gunner_male.png.
Shared<Texture> FacePicture(std::int64_t avatar) {
    const auto look = GameData::AvatarDatas.find(avatar);
    if (look == GameData::AvatarDatas.end()) return nullptr;
    const auto parts = Split(look->second->AvatarPartReferences.at(0), '/');
    // Cuts at the first digit or dot, which leaves "gunner_male_"; the next line drops the
    // underscore at the end.
    const auto name = parts.back().substr(0, parts.back().find_first_of("0123456789."));
    return Texture::Load(Join("pictures/faces/", name.substr(0, name.find_last_not_of('_') + 1), ".png"));
}

Shared<Texture> FacePicture(const CharacterRecord& player) {
    // A player without AV is looked up as avatar 0.
    return FacePicture(player.AV ? player.AV->SAI : 0);
}
