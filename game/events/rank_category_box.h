#pragma once

#include "engine/canvas/carousel.h"
#include "engine/canvas/image.h"

/// One of the categories on the wheel of the rankings.
class RankCategoryBox : public Component {
public:
    void SetFocused(bool isFocused);
    /// Turns the wheel until it stands in front.
    void Click_Select();

private:
    void OnCreated() override;

    int contentNumber = 1;  // the category, from 1
    Ref<Image> bigImage;    // in front
    Ref<Image> smallImage;
    Ref<Object> bigLook, smallLook;
    Shared<Texture> iconWinnerRank, iconScoreRank, iconMVPRank, iconKillRank;
    Ref<Carousel> carousel;
};
