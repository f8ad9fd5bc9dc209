/*
 * Finds buttons after whose tap the screen stays as it was. Begin remembers a usable button and
 * the look of the screen when a finger comes down; after the lift, Watch compares that look with
 * the present one until something differs or the patience ends. A look is a set of texts, so the
 * order of drawing plays no part. Silent taps are counted by path, and one answer clears the
 * count.
 */
#include "tools/neat/answers.h"

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/data/format.h"
#include "game/inventory/inventory_slot_item.h"

namespace {

std::string ColorOf(const Color& color) {
    const auto part = [](float share) { return std::lround(share * 9); };
    return Format("#{0}{1}{2}{3}", part(color.r), part(color.g), part(color.b), part(color.a));
}

std::string LookOf(const Seen& seen) {
    auto look = seen.graphic->object->Path() + ColorOf(seen.graphic->color);
    if (const auto text = seen.graphic.As<Text>()) look += text->text;
    if (const auto shape = seen.graphic.As<Shape>()) look += ColorOf(shape->paint.top);
    if (const auto image = seen.graphic.As<Image>())
        look += Format(" {0}", reinterpret_cast<std::uintptr_t>(image->sprite.get()));
    if (seen.isInList)
        look += Format(" at {0} {1}", std::lround(seen.whole.xMin / 9), std::lround(seen.whole.yMin / 9));
    return look;
}

std::set<std::string> LookOf(const std::vector<Seen>& all) {
    std::set<std::string> look;
    for (const auto& seen : all)
        if (seen.alpha > 0.3f && seen.visible.width > 1 && seen.visible.height > 1) look.insert(LookOf(seen));
    return look;
}

}  // namespace

void Answers::Watch(double now, const std::vector<Seen>& all) {
    constexpr double patience = 0.8;
    constexpr int manyTaps = 3;  // what is chosen already, or empty, has nothing to say
    for (const auto& touch : Touches::All()) {
        if (touch.isNew) Begin(now, touch, all);
        if (touch.isLifted) liftedAt_ = now, isLifted_ = true;
    }
    // The frame of the lift itself is too early to judge.
    if (!button_ || !isLifted_ || now == liftedAt_) return;
    const auto look = LookOf(all);
    const bool answers = !button_->IsActive() || look != before_;
    if (!answers && now - liftedAt_ < patience) return;
    const auto path = button_->Path();
    button_ = nullptr;
    if (answers) {
        silent_.erase(path);
    } else if (++silent_[path] == manyTaps) {
        report_("does not answer", path);
    }
}

void Answers::Begin(double now, const Touch& touch, const std::vector<Seen>& all) {
    constexpr double doubleTap = 0.4;  // its second half often counts for nothing
    const auto touched = Canvas::ControlAt(touch.position);
    const auto button = touched ? touched->Get<Button>() : nullptr;
    const auto cell = touched ? touched->Get<InventorySlotItem>() : nullptr;
    // Here liftedAt_ still belongs to the tap before this one.
    const bool isMeant =
        now - liftedAt_ > doubleTap && button && button->IsInteractable() && (!cell || cell->Item);
    button_ = isMeant ? touched : nullptr;
    before_ = button_ ? LookOf(all) : Look();
    isLifted_ = false;
}
