/*
 * Gives a box of the category wheel its icon and its big or small look, and turns the wheel to it
 * when clicked.
 */
#include "game/events/rank_category_box.h"

COMPONENT(RankCategoryBox, contentNumber, bigImage, smallImage, bigLook, smallLook, iconWinnerRank,
          iconScoreRank, iconMVPRank, iconKillRank, carousel, Click_Select)

void RankCategoryBox::OnCreated() {
    const std::array icons = {iconWinnerRank, iconScoreRank, iconMVPRank, iconKillRank};
    if (contentNumber >= 1 && contentNumber <= std::ssize(icons))
        bigImage->sprite = smallImage->sprite = icons[contentNumber - 1];
}

void RankCategoryBox::SetFocused(bool isFocused) {
    bigLook->SetActive(isFocused);
    smallLook->SetActive(!isFocused);
}

void RankCategoryBox::Click_Select() {
    const int count = carousel->object->ChildCount();
    // Takes the shorter way round: with 4 boxes, going from index 0 to number 4 gives 3 steps,
    // more than half, so Turn gets -1.
    const int steps = (contentNumber - 1 - carousel->Focused() + count) % count;
    carousel->Turn(steps > count / 2 ? steps - count : steps);
}
