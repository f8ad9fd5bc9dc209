#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "game/ui/game_popup.h"

struct ConfirmDeletePopupData {
    std::string title;
    std::string content;
    std::string confirmName;  // what the player must type
    Callback<> onCancel;
    Callback<> onDelete;
};

/// Lets the player delete something after typing a certain word.
class ConfirmDeletePopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_Delete();
    void Click_Cancel();
    void OnInputNameToConfirmDone(std::string input);

private:
    Ref<Text> titleText;
    Ref<Text> contentText;
    Ref<InputField> inputField;
    Ref<Object> warningTextInputNotSame;
    Ref<Button> deleteButton;
    Shared<ConfirmDeletePopupData> data;
};
