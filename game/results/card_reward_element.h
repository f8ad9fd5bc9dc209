#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/routine.h"
#include "game/data/data3.h"
#include "game/ui/grade_look.h"

ENUM(LuckyCardState, Idle, Wait_To_Open, Opening, Opened)

/// One of the lucky cards after a match: face down until it is opened.
class CardRewardElement : public Component {
public:
    void Open(const ItemRecord& item, bool showTopBanner);
    /// Shows what the player could have won.
    void RevealUnchosen();

    LuckyCardState State = LuckyCardState::Idle;
    Callback<> onOpened;

private:
    void ShowAmount(const ItemRecord& item);
    Routine TurnOver(bool isWon);
    void OpenCardComplete();

    Ref<Object> back, face;
    Ref<GradeLook> itemGrade;
    Ref<Image> itemIcon;
    Ref<Text> unitText;
    Ref<Object> topBanner;
    Ref<Object> veil;  // over what was not chosen
};
