/*
 * Follows the scroll positions of lists in open popups from frame to frame and reports one that
 * jumps while its rows stay nearly the same. Watch carries the record of each list over by its
 * path, and Compare judges it in two steps: one frame marks the leap, the next confirms it if the
 * list rests again. The rows compared are those from before the leap, as they are taken only at
 * rest and after the check.
 */
#include "tools/neat/lists.h"

#include "engine/canvas/scroll_view.h"
#include "engine/data/format.h"
#include "engine/object/world.h"
#include "game/ui/game_popup.h"

namespace {

std::set<std::string> RowsOf(const ScrollView& list) {
    std::set<std::string> rows;
    for (const auto& text : list.content->object->GetAllBelow<Text>())
        if (text->object->IsActive()) rows.insert(text->object->Path() + " " + text->text);
    return rows;
}

/// Some rows may have come or gone.
bool AreAlike(const std::set<std::string>& before, const std::set<std::string>& after) {
    // With 10 rows before and 9 after, 8 in common are enough and 7 are not.
    const auto same = std::ranges::count_if(before, [&](const auto& row) { return after.contains(row); });
    return same * 10 >= std::ssize(before) * 8 && same * 10 >= std::ssize(after) * 8;
}

}  // namespace

void Lists::Watch() {
    ++frame_;
    std::map<std::string, List> next;
    for (const auto& view : World::Scene().GetAllBelow<ScrollView>()) {
        const auto popup = view->object->GetAbove<GamePopup>();
        if (!view->content || !popup || !popup->IsOpen()) continue;
        const auto path = view->object->Path();
        auto& list = next[path];
        if (const auto known = known_.find(path); known != known_.end()) list = std::move(known->second);
        if (view->object->IsActive()) Compare(path, list, *view);
    }
    // A list not met in an open popup loses its record here; one that is merely inactive keeps it.
    known_ = std::move(next);
}

/// What glides or is led goes through many places; a list that has lost its place is elsewhere at once.
void Lists::Compare(const std::string& path, List& list, const ScrollView& view) {
    constexpr float farAway = 60;
    const auto way =
        view.content->anchoredPosition - std::exchange(list.place, view.content->anchoredPosition);
    const float length = std::hypot(way.x, way.y);
    const bool rested = std::exchange(list.rests, length < 1);
    if (list.hasLeapt && list.rests && AreAlike(list.rows, RowsOf(view))) report_("loses its place", path);
    // A new list starts with rests false, so its first step away from the default place is no
    // leap.
    list.hasLeapt = rested && length > farAway && !list.rows.empty();
    constexpr int pause = 10;
    if (list.rests && frame_ % pause == 0) list.rows = RowsOf(view);
}
