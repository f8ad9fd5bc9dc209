#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/time/task.h"
#include "game/data/data2.h"

/// The face of a hero before the colour of his class: characters/HeroFace.
class HeroFace : public Component {
public:
    void Show(const Data2& hero);

private:
    Task<> TakePicture(std::int64_t look);

    Ref<Shape> ground;
    std::vector<Paint> groundPaints;  // by class
    Ref<Image> picture;

    std::int64_t shownLook = 0;
};
