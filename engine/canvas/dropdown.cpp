/*
 * Keeps the index of the chosen option, shows its text in the label, and opens a list with one row
 * per option. Open brings the rows up to date and moves the list to the topmost parent; a click on
 * a row closes the list and then passes its index to SetValue. Close hides the list and takes it
 * back under this object, which also happens when the component is disabled.
 */
#include "engine/canvas/dropdown.h"

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"

COMPONENT(Dropdown, options, changed, value, label, list, option, SetValue, Open, Close)

void Dropdown::SetValue(int value) {
    const int before = this->value;
    // An index out of range leaves the value as it was, so the comparison below finds no
    // difference and raises nothing.
    SetValueSilently(value);
    if (this->value != before) changed(this->value);
}

void Dropdown::SetValueSilently(int value) {
    if (value >= 0 && value < static_cast<int>(options.size())) this->value = value;
    // Runs for a rejected index too, so the label also follows options that were replaced.
    ShowValue();
}

void Dropdown::ShowValue() {
    if (value < static_cast<int>(options.size())) label->text = options[value];
}

void Dropdown::Open() {
    if (list->IsActive()) return Close();
    // Rows are kept between openings, so only missing ones are cloned: with 3 rows and 5 options,
    // i runs over 3 and 4. Each handler holds its own copy of i, which stays right because rows
    // are neither removed nor reordered.
    for (int i = rows_.size(); i < static_cast<int>(options.size()); ++i) {
        rows_.push_back(Clone(option, option->Parent()));
        rows_.back()->Get<Button>()->click.Add({this, [this, i] {
                                                    // The list is put away before the handlers of
                                                    // changed run.
                                                    Close();
                                                    SetValue(i);
                                                }});
    }
    // The pattern itself is no choice; it only serves to be copied.
    option->SetActive(false);
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        // Rows left over from a longer set of options are hidden, not destroyed.
        rows_[i]->SetActive(i < options.size());
        if (i < options.size()) rows_[i]->GetBelow<Text>()->text = options[i];
    }
    list->SetActive(true);
    PutOnTop();
}

// Below this object, or above it at the end of the screen, and over whatever would cover or clip it.
void Dropdown::PutOnTop() {
    auto top = object->Parent();
    while (top->Parent()) top = top->Parent();
    list->SetParent(top);

    const auto rect = list->Get<RectTransform>();
    const Rect button = object->Get<RectTransform>()->ScreenRect();
    // With the pivot in the middle of the upper edge, the position set next is where the list's
    // top hangs.
    rect->pivot = {0.5f, 1};
    list->SetPosition({button.Center().x, button.yMin, 0});
    const float height = rect->ScreenRect().height;
    // A button from 100 to 140 with a list 250 high: 250 > 100, so the top goes to 390 and the
    // lower edge rests on the button at 140.
    if (height > button.yMin) list->SetPosition({button.Center().x, button.YMax() + height, 0});
}

void Dropdown::Close() {
    // OnDisabled calls this whether or not the list was opened; a list that already lies under
    // this object needs nothing.
    if (!list || list->Parent() == object) return;
    list->SetActive(false);
    list->SetParent(object);
}
