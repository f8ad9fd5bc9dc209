#pragma once

#include "engine/canvas/text.h"

/// Shows one of several options; a button opens the list of them all: `Button  click = Open`.
class Dropdown : public Component {
public:
    std::vector<std::string> options;
    Event<int> changed;

    int Value() const { return value; }
    /// Raises changed when it is another one than before. One that does not exist is ignored.
    void SetValue(int value);
    void SetValueSilently(int value);

    void Open();
    void Close();

private:
    void OnEnabled() override { ShowValue(); }
    void OnDisabled() override { Close(); }
    void ShowValue();
    void PutOnTop();

    int value = 0;
    Ref<Text> label;
    Ref<Object> list;    // lies over all else while it is open; what it covers calls Close
    Ref<Object> option;  // in the list: a button with a text, copied for each option
    std::vector<Ref<Object>> rows_;
};
