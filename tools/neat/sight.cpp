/*
 * Turns the object trees of the scene into one flat list of graphics in drawing order, and tells
 * what an entry shows and covers. LookAtScreen sorts the outermost canvases by layer and walks
 * each from parent to child, while clip, opacity and offset are handed down by value, so one
 * branch does not change its siblings. The other functions work on entries of that list. IsHidden
 * relies on its order: callers pass it the entries that come after the one in question.
 */
#include "tools/neat/sight.h"

#include <regex>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_parts.h"
#include "engine/canvas/image.h"
#include "engine/canvas/mask.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/data/format.h"
#include "engine/draw/screen.h"
#include "engine/object/world.h"
#include "game/ui/game_popup.h"

namespace {

struct Surroundings {
    Clip clip{{0, 0, Screen::width, Screen::height}};
    float alpha = 1;
    Vec2 offset;
    bool isInList = false;
};

void LookBelow(const Object& object, Surroundings around, std::vector<Seen>& all) {
    const auto& parts = CanvasParts::Of(object);
    if (parts.group) {
        around.alpha *= parts.group->alpha;
        // The offset is given along the object's own axes, so it is turned and scaled into pixels
        // before it is added.
        const auto& toScreen = object.ToWorld();
        const auto move = toScreen.x * parts.group->offset.x + toScreen.y * parts.group->offset.y;
        around.offset = around.offset + Vec2{move.x, move.y};
    }
    // Opacities multiply on the way down: 0.1 within 0.1 gives 0.01, and the whole branch is left
    // out.
    if (around.alpha <= 0.02f) return;
    if (parts.graphic && parts.graphic->IsEnabled() && parts.rect) {
        auto whole = parts.rect->ScreenRect();
        whole.xMin += around.offset.x;
        whole.yMin += around.offset.y;
        // Added before the children, so a parent lies behind them. The clip is still that of the
        // objects above, as a mask narrows only what is below it.
        all.push_back({parts.graphic, whole, Common(whole, around.clip.area),
                       around.alpha * parts.graphic->color.a, around.isInList});
    }
    if (parts.mask && parts.mask->IsEnabled() && parts.rect)
        around.clip = parts.mask->Narrow(around.clip, parts.rect->ScreenRect());
    // Set after the object's own graphic was added, so the background of a list does not count as
    // lying in it.
    around.isInList |= bool(object.Get<ScrollView>());
    object.ForEachChild([&](const Object& child) {
        if (child.IsSwitchedOn()) LookBelow(child, around, all);
    });
}

/// Rows of a list have the same path.
std::string RowOf(const Ref<Object>& object) {
    std::string row;
    // Climbs to the popup and adds the index of each copy on the way, the innermost first, as in
    // "#3#1".
    for (auto above = object; above && !above->Get<GamePopup>(); above = above->Parent())
        if (above->name.ends_with(" copy")) row += Format("#{0}", above->Index());
    return row;
}

}  // namespace

std::vector<Seen> LookAtScreen() {
    std::vector<Ref<Canvas>> canvases;
    // A canvas with a RectTransform somewhere above it is not taken here, or its graphics could be
    // listed twice.
    for (const auto* top : {&World::Scene(), &World::Kept()})
        for (const auto& canvas : top->GetAllBelow<Canvas>())
            if (canvas->object->IsActive() && !FindAbove<RectTransform>(canvas->object->Parent()))
                canvases.push_back(canvas);
    // Stable, so canvases of one layer keep the order in which they were found, those of the scene
    // before the kept ones.
    std::ranges::stable_sort(canvases, {}, [](const auto& canvas) { return canvas->layer; });
    std::vector<Seen> all;
    for (const auto& canvas : canvases) LookBelow(*canvas->object, {}, all);
    return all;
}

// The graphic must be a Text, since the cast is dereferenced at once.
Rect LettersOf(const Seen& seen) {
    const auto& text = *seen.graphic.As<Text>();
    const auto rect = text.object->Get<RectTransform>()->LocalRect();
    auto size = text.PreferredSize(rect.width);
    if (text.overflow != TextOverflow::Spill && rect.height > 0)
        size = {std::min(size.x, rect.width), std::min(size.y, rect.height)};
    // Local units become pixels by the ratio of the widths; a rect without width counts as
    // unscaled.
    const float scale = rect.width > 0 ? seen.whole.width / rect.width : 1;
    size = size * scale;
    const float x = text.align == TextAlign::Left ? 0 : text.align == TextAlign::Center ? 0.5f : 1;
    const float y = text.anchor == TextAnchor::Top ? 1 : text.anchor == TextAnchor::Middle ? 0.5f : 0;
    // Font size 20 at scale 2 and a height of 96 pixels give min(12, 24) = 12, which leaves 72.
    // The quarter makes sure that at least half of the height remains.
    const float free = std::min(text.fontSize * 0.3f * scale, size.y / 4);  // above and below the letters
    return {seen.whole.xMin + (seen.whole.width - size.x) * x,
            seen.whole.yMin + (seen.whole.height - size.y) * y + free, size.x, size.y - 2 * free};
}

bool IsSolid(const Seen& seen) {
    if (seen.alpha < 0.9f || seen.graphic.As<Text>()) return false;
    // Both ends of the paint count: 0.85 and 0.85 give 0.72, which is solid; 0.8 and 0.8 give
    // 0.64, which is not.
    if (const auto shape = seen.graphic.As<Shape>()) return shape->paint.top.a * shape->paint.bottom.a > 0.7f;
    return true;
}

bool IsHidden(const Rect& place, std::span<const Seen> above) {
    return std::ranges::any_of(above, [&](const Seen& seen) {
        // One graphic has to cover the place by itself; two that hide half of it each do not add
        // up.
        return Area(Common(seen.visible, place)) > Area(place) * 0.95f && IsSolid(seen);
    });
}

std::string TextOf(const Seen& seen) {
    const auto text = seen.graphic.As<Text>();
    return text ? text->text : "";
}

std::string NameOf(const Seen& seen) {
    static const std::regex clock("\\d+(:\\d\\d)+|\\d+ ?[dhms]\\b( \\d+ ?[hms]\\b)*");
    const auto& object = seen.graphic->object;
    const auto image = seen.graphic.As<Image>();
    // The address of the sprite tells pictures apart, so a name changes with its picture and means
    // nothing in another run.
    const auto picture = image ? reinterpret_cast<std::uintptr_t>(image->sprite.get()) : 0;
    return Format("{0} {1} {2} {3}", object->Path(), std::regex_replace(TextOf(seen), clock, "(time)"),
                  RowOf(object), picture);
}
