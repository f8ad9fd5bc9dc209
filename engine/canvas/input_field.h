#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/canvas/text_editor.h"
#include "engine/canvas/touch_handlers.h"
#include "engine/time/time.h"

struct RawEvent;

ENUM(InputType, Standard = 0, WholeNumber = 2, Password = 7, Digits = 8)

/// A line of text that the player types. A tap begins it; a tap elsewhere or the return key ends it. A long
/// press pastes, for not every phone's keyboard can.
class InputField : public Component, public PressHandler, public DragHandler {
public:
    std::string text;  // may be changed at any time; that raises no events
    InputType type = InputType::Standard;
    int maxLetters = 0;  // 0: any number
    bool interactable = true;
    bool isSuggestion = false;  // who begins to type replaces the text

    Event<std::string> changed;
    Event<std::string> ended;      // nobody types here any more
    Event<std::string> submitted;  // the same, by the return key

    void Focus();
    void EndTyping();
    bool IsFocused() const { return focused == this; }

    void OnPointerDown(const Touch&) override { pressedAt_ = Time::RealNow(); }
    void OnPointerClick(const Touch& touch) override;
    bool TakesDrag(Vec2 way) const override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;

private:
    void OnEnabled() override { ShowText(); }
    void OnDisabled() override { EndTyping(); }
    void Update() override;
    void LateUpdate() override { ShowText(); }

    void HandleKey(const RawEvent& event);
    void HandleShortcut(int key);
    void Type(const std::string& typed);
    bool Fits(const std::string& letter) const;
    void Change(const auto& step);

    void ShowText();
    void ShowCaret();
    void KeepInView(float caretX, float endX);
    std::size_t ToShown(std::size_t place) const;  // in the label, where a password is dots
    std::size_t PlaceAt(const Touch& touch) const;

    static inline Ref<InputField> focused;

    Ref<Text> label;
    Ref<Object> placeholder;   // seen while there is no text
    Ref<RectTransform> caret;  // below the label, as is the selection
    Ref<RectTransform> selection;
    TextEditor editor_{text};
    std::string composed_;  // by an input method, not yet part of the text
    double pressedAt_ = 0;
    double lastChange_ = 0;  // from then on the caret blinks
};
