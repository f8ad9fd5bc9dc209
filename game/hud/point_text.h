#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/hud/gameplay_ui.h"

/// Points that the player has just earned.
class PointText : public Component {
public:
    void Show(ScorePointType kind, int points);

private:
    void Hide();

    Ref<Text> textMesh;
    std::vector<LetterColors> colorGradientsPreset;  // by ScorePointType
    Ref<Image> icon;
    std::vector<Shared<Texture>> icons;  // the same
};
