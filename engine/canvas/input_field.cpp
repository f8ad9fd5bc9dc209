/*
 * Lets the player edit one line of text, with at most one focused field at a time, held in a
 * static reference. Focus opens the keyboard; Update then feeds raw events to the editor, which
 * works on text, until EndTyping gives the focus up. Edits by the player go through Change, which
 * raises changed. The label is only a view: LateUpdate rebuilds it in each frame, so text set from
 * outside appears without an event. Places in text and in the label are both byte offsets, and
 * ToShown and PlaceAt convert between them.
 */
#include "engine/canvas/input_field.h"

#include "engine/canvas/canvas_group.h"
#include "engine/draw/window.h"
#include "engine/input/clipboard.h"
#include "engine/input/key.h"
#include "engine/input/raw_event.h"

COMPONENT(InputField, text, type, maxLetters, interactable, isSuggestion, changed, ended, submitted, label,
          placeholder, caret, selection)

namespace {
constexpr std::string_view bullet = "•";
}

void InputField::Focus() {
    if (!interactable || !CanvasGroup::AllowUse(*object)) return;
    if (!IsFocused()) {
        // The former field ends first, so its ended event and StopTyping come before the keyboard
        // is started for this one.
        if (focused) focused->EndTyping();
        focused = this;
        // A suggestion is selected as a whole, so the first letter typed replaces it.
        isSuggestion ? editor_.SelectAll() : editor_.MoveTo(text.size(), false);
    }
    // Also when it has been focused: the player may have hidden the keyboard.
    const auto place = object->Get<RectTransform>()->ScreenRect();
    Window::StartTyping({place.xMin, place.yMin}, {place.width, place.height});
}

void InputField::EndTyping() {
    if (!IsFocused()) return;
    // Cleared before the event, so a handler that disables this field does not end it twice. As
    // the keyboard is stopped before it too, a handler may focus another field.
    focused = nullptr;
    composed_.clear();
    Window::StopTyping();
    ended(text);
}

void InputField::OnPointerClick(const Touch& touch) {
    constexpr double longPress = 0.5;
    // Focus changes the answer, so it is asked before. The tap that begins typing keeps the caret
    // or selection that Focus has set; only later taps place it.
    const bool wasFocused = IsFocused();
    Focus();
    if (wasFocused) editor_.MoveTo(PlaceAt(touch), false);
    // The press is timed from OnPointerDown. The focus is asked again because Focus may have
    // refused.
    if (IsFocused() && Time::RealNow() - pressedAt_ > longPress) Type(Clipboard::Get());
}

// A field that nobody types in lets the list around it scroll.
bool InputField::TakesDrag(Vec2) const { return IsFocused(); }
void InputField::OnDragBegin(const Touch& touch) { editor_.MoveTo(PlaceAt(touch), false); }
// Moves as the arrow keys do with Shift, so the selection grows from where the drag began.
void InputField::OnDrag(const Touch& touch) { editor_.MoveTo(PlaceAt(touch), true); }

void InputField::Update() {
    if (!IsFocused()) return;
    for (const auto& touch : Touches::All()) {
        const auto rect = object->Get<RectTransform>();
        // Only touches that are new in this frame count, so a drag that leaves the field does not
        // end it.
        if (touch.isNew && !rect->LocalRect().Contains(rect->FromScreen(touch.start))) return EndTyping();
    }
    for (const auto& event : rawEvents) {
        if (event.kind == RawEvent::Kind::Text) Type(event.text);
        if (event.kind == RawEvent::Kind::Composition) composed_ = event.text;
        if (event.kind == RawEvent::Kind::KeyDown) HandleKey(event);
        // Escape, Return or a handler may have ended typing. The loop must be left then, as Escape
        // also erases from the very list it runs over.
        if (!IsFocused()) return;
    }
}

void InputField::HandleKey(const RawEvent& event) {
    using Way = TextEditor::Way;
    switch (event.key) {
        case Key::Left:
            return editor_.Move(Way::Back, event.hasShift);
        case Key::Right:
            return editor_.Move(Way::On, event.hasShift);
        case Key::Home:
            return editor_.MoveTo(0, event.hasShift);
        case Key::End:
            return editor_.MoveTo(text.size(), event.hasShift);
        case Key::Backspace:
            return Change([&] { editor_.Erase(Way::Back); });
        case Key::Delete:
            return Change([&] { editor_.Erase(Way::On); });
        case Key::Escape:
            EndTyping();  // and does not leave the screen as well
            return void(
                std::erase_if(rawEvents, [](const RawEvent& each) { return each.key == Key::Escape; }));
        case Key::Return:
            EndTyping();
            // Comes after ended and reads the text again, so it passes on what a handler of ended
            // may have put there.
            return submitted(text);
        default:
            if (event.hasCtrl) HandleShortcut(event.key);
    }
}

void InputField::HandleShortcut(int key) {
    if (key == 'a') editor_.SelectAll();
    // The contents of a password field are not put on the clipboard.
    if ((key == 'c' || key == 'x') && type != InputType::Password) Clipboard::Set(editor_.Selected());
    // Inserting an empty text in place of the selection removes it.
    if (key == 'x' && editor_.Begin() != editor_.End()) Change([&] { editor_.Insert(""); });
    if (key == 'v') Type(Clipboard::Get());
}

void InputField::Change(const auto& step) {
    const auto before = text;
    step();
    // Set even when the text stays the same, so the caret is visible after each attempt.
    lastChange_ = Time::RealNow();
    // Backspace at the beginning, for instance, raises nothing.
    if (text != before) changed(text);
}

// What does not fit is left out, letter by letter.
void InputField::Type(const std::string& typed) {
    // Text that arrives takes the place of what was being composed.
    composed_.clear();
    // One step for all letters, so a paste raises changed once.
    Change([&] {
        for (std::size_t begin = 0, end; begin < typed.size(); begin = end) {
            // A letter may have several bytes in UTF-8: "a•" is cut into bytes 0 to 1 and 1 to 4.
            // Each is judged after the ones before it were inserted, so "1-2" becomes "12" in a
            // field for digits.
            end = begin + 1;
            while (IsInsideLetter(typed, end)) ++end;
            const auto letter = typed.substr(begin, end - begin);
            if (Fits(letter)) editor_.Insert(letter);
        }
    });
}

bool InputField::Fits(const std::string& letter) const {
    const bool isDigit = letter >= "0" && letter <= "9";
    // A minus may stand only at the very front, and only once.
    const bool isMinus = letter == "-" && editor_.Begin() == 0 && !text.starts_with('-');
    if (type == InputType::WholeNumber && !isDigit && !isMinus) return false;
    if (type == InputType::Digits && !isDigit) return false;
    // Selected letters are about to be replaced and do not count: with a limit of 5, a full field
    // with 2 selected has 3 and takes more.
    const int left = CountLetters(text) - CountLetters(editor_.Selected());
    // Refuses control characters such as line breaks in a paste. Without the cast, the bytes of
    // longer letters could be negative and be refused too.
    return static_cast<unsigned char>(letter[0]) >= ' ' && (maxLetters == 0 || left < maxLetters);
}

void InputField::ShowText() {
    if (type == InputType::Password) {
        label->text.clear();
        for (int i = CountLetters(text); i > 0; --i) label->text += bullet;
    } else {
        label->text = text;
        // Composed text is shown at the caret but does not enter text, so it raises no event and
        // does not count towards the limit.
        if (IsFocused()) label->text.insert(editor_.Caret(), composed_);
    }
    if (placeholder) placeholder->SetActive(label->text.empty());
    // Seen for half a second, then hidden for half: 0.7 seconds after a change it is hidden, after
    // 1.2 it is back.
    const bool isBlinkedOut = std::fmod(Time::RealNow() - lastChange_, 1) > 0.5;
    caret->object->SetActive(IsFocused() && !isBlinkedOut);
    selection->object->SetActive(IsFocused() && editor_.Begin() != editor_.End());
    if (IsFocused()) ShowCaret();
}

void InputField::ShowCaret() {
    const auto put = [&](const Ref<RectTransform>& bar, const Rect& rect) {
        // Anchored at the label's pivot, a bar can take the label's own coordinates, in which
        // CaretAt answers. The position is the middle of the bar, so its pivot has to be there.
        bar->anchorMin = bar->anchorMax = label->object->Get<RectTransform>()->pivot;
        bar->anchoredPosition = rect.Center();
        bar->size = {rect.width, rect.height};
    };
    const auto at = [&](std::size_t place) { return label->CaretAt(ToShown(place)); };
    Rect place = at(editor_.Caret());
    KeepInView(place.xMin, at(text.size()).xMin);
    place.width = 4;
    put(caret, place);
    Rect marked = at(editor_.Begin());
    // From the first selected place to the last, on a single line.
    marked.width = at(editor_.End()).xMin - marked.xMin;
    put(selection, marked);
}

// Moves the label so that the caret is in the field, and no further than its text is long.
void InputField::KeepInView(float caretX, float endX) {
    const auto rect = label->object->Get<RectTransform>();
    const auto field = label->object->Parent()->Get<RectTransform>()->LocalRect();
    // Where the label lies when it is not scrolled, in the coordinates of the field.
    const float home = label->object->LocalPosition().x - rect->anchoredPosition.x;
    // The least movement that brings the caret between the field's edges.
    float x = std::clamp(home + rect->anchoredPosition.x, field.xMin - caretX, field.XMax() - caretX);
    // With a field from -100 to 100, home at -100 and the text's end at 300, x stays between -200
    // and -100: no gap opens behind a long text, and a short one rests at home.
    x = std::min(std::max(x, field.XMax() - endX), home);
    rect->anchoredPosition.x = x - home;
}

std::size_t InputField::ToShown(std::size_t place) const {
    if (type != InputType::Password) return place;
    // Each letter becomes one bullet of 3 bytes, so the place after 2 letters is 6.
    return CountLetters(std::string_view(text).substr(0, place)) * bullet.size();
}

std::size_t InputField::PlaceAt(const Touch& touch) const {
    const auto shown = label->LetterAt(label->object->Get<RectTransform>()->FromScreen(touch.position));
    // Searches for the place whose ToShown reaches the touched one, without stopping inside a
    // letter: 6 in a password of plain letters gives 2.
    std::size_t place = 0;
    while (place < text.size() && (ToShown(place) < shown || IsInsideLetter(text, place))) ++place;
    return place;
}
