/*
 * Lets a few copies of a template stand for a long list. Show gives the content the height of all
 * rows, and FillRows, which LateUpdate runs again, works out from the scroll position which
 * indexes are in view. Only copies whose index has changed are moved and filled.
 */
#include "engine/canvas/long_list.h"

COMPONENT(LongList, spacing, row)

void LongList::Show(int count, Callback<int, Ref<Object>> fill) {
    count_ = count;
    fill_ = std::move(fill);
    row->object->SetActive(false);
    const float height = static_cast<float>(count) * (row->size.y + spacing) - spacing;
    object->Get<RectTransform>()->size.y = std::max(height, 0.0f);
    // No row of the list has this index, so each copy is filled again even where it stays in
    // place.
    for (auto& each : rows_) each.index = -1;
    FillRows();
}

void LongList::FillRows() {
    if (!fill_) return;
    const float step = row->size.y + spacing;
    const Rect content = object->Get<RectTransform>()->LocalRect();
    const Rect view = object->Parent()->Get<RectTransform>()->SolvedRect();
    const float hidden = object->LocalPosition().y + content.YMax() - view.YMax();  // above the view
    const int first = std::max(static_cast<int>(hidden / step), 0);

    const auto needed = static_cast<std::size_t>(view.height / step) + 2;
    while (rows_.size() < needed) rows_.push_back({Clone(row->object, object)});
    for (int index = first; index < first + static_cast<int>(rows_.size()); ++index) {
        // With 7 copies, going from first 9 to 10 changes only place 2, from index 9 to 16.
        auto& [place, shown] = rows_[index % rows_.size()];
        if (index == shown) continue;
        shown = index;
        place->SetActive(index < count_);
        if (index >= count_) continue;
        place->Get<RectTransform>()->anchoredPosition.y =
            row->anchoredPosition.y - static_cast<float>(index) * step;
        fill_(index, place);
    }
}
