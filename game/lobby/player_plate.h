#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "game/player/avatar_picture.h"

/// Who the player is: his portrait, name, level and medal, and what he has reached in former rankings.
class PlayerPlate : public Component {
public:
    void Show(const CharacterRecord& character);
    void ShowPreviousRankMedals();

private:
    void Update() override;
    void ShowBonus();

    Ref<Graphic> avatarBg;
    std::vector<Color> avatarBgColors;  // by class
    Ref<AvatarPicture> avatarIcon;
    Ref<Image> classIcon;
    Ref<Text> nicknameText, levelText, expText;
    Ref<Slider> expSlider;
    Ref<Image> rankIcon;
    std::vector<Ref<Image>> achiveImage;

    int matchesToday = 0;  // by which the bonus is shown
};
