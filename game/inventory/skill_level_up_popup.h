#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/ui/game_popup.h"

/// A skill has reached a new level; the data is its SkillRecord.
class SkillLevelUpPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_BackgroundPopup() override;

private:
    void TakeOverDusk() const;
    void ShowTapToClose();

    Ref<Text> successTitleText;
    Ref<Image> skillIcon;
    Ref<Text> skillNameText;
    Ref<Text> currentLevelInfoText;
    Ref<Text> nextLevelInfoText;
    Ref<Object> tapToClose;
    int tapToCloseShowDelay = 1;
    bool canClose = false;
};
