#pragma once

#include "engine/canvas/input_field.h"
#include "game/ui/game_popup.h"

struct InputPopupData {
    std::string title;  // empty: the usual one
    std::string content;
    InputType contentType = InputType::Standard;
    Callback<std::string> onConfirm;
};

/// Asks the player for one line of text.
class InputPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_Confirm();
    void Click_Cancel() { CloseByButton(); }

private:
    Ref<Text> titleText;
    Ref<Text> contentText;
    Ref<InputField> inputField;
    Shared<InputPopupData> data;
};
