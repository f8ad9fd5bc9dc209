#pragma once

#include "engine/canvas/shape.h"
#include "game/data/data2.h"
#include "game/player/avatar_picture.h"

/// The face of a hero before the colour of his class: characters/HeroFace.
class HeroFace : public Component {
public:
    void Show(const CharacterRecord& hero);

private:
    Ref<Shape> ground;
    std::vector<Paint> groundPaints;  // by class
    Ref<AvatarPicture> picture;
};
