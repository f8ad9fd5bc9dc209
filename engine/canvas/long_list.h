#pragma once

#include "engine/canvas/rect_transform.h"

/// The content of a scroll view with very many equal rows. Only those that are seen exist; they are filled
/// anew as the list moves on.
///     list->Show(players.size(), {this, &FriendPanel::FillRow});
class LongList : public Component {
public:
    static constexpr int order = 1;  // after the scroll view

    float spacing = 0;

    /// Fills the rows that are seen again, too.
    void Show(int count, Callback<int, Ref<Object>> fill);

private:
    void LateUpdate() override { FillRows(); }
    void FillRows();

    struct Row {
        Ref<Object> object;
        int index = -1;  // in the list
    };

    Ref<RectTransform> row;  // the template; it hangs on the upper edge
    int count_ = 0;
    Callback<int, Ref<Object>> fill_;
    std::vector<Row> rows_;  // the row of an index is the one at the rest of its division by their number
};
