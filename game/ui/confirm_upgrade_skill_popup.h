/*
 * Carries the texts, buttons and answers of a question to the popup that asks it. The caller fills
 * the data once through the constructor, and the popup shares it from Show until a click picks one
 * of the callbacks.
 */
#pragma once

#include "engine/canvas/text.h"
#include "game/ui/game_popup.h"

struct ConfirmUpgradeSkillPopupData {
    // Takes the cancel pair before the confirm pair, while the fields stand the other way round;
    // the initializers follow the fields.
    ConfirmUpgradeSkillPopupData(std::string title, std::string content, bool showCancelButton,
                                 Callback<> onCancel, bool showConfirmButton, Callback<> onConfirm)
        : title(std::move(title)),
          content(std::move(content)),
          showConfirmButton(showConfirmButton),
          onConfirm(std::move(onConfirm)),
          showCancelButton(showCancelButton),
          onCancel(std::move(onCancel)) {}

    std::string title;
    std::string content;
    bool showConfirmButton;
    Callback<> onConfirm;
    bool showCancelButton;
    Callback<> onCancel;
};

/// The question before a skill is upgraded or reset.
class ConfirmUpgradeSkillPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_Confirm();
    void Click_Cancel();

private:
    Ref<Text> titleText;
    Ref<Text> contentText;
    Ref<Object> cancelButton;
    Ref<Object> confirmButton;
    // Can be null, so Show and both clicks check it.
    Shared<ConfirmUpgradeSkillPopupData> data;
};
