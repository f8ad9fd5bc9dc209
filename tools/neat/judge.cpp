/*
 * Watches the screen frame by frame and reports what blinks, leaps, shows up too briefly or cannot
 * be pressed. Watch takes in the touches first, then one list of all that is seen, which the later
 * checks share. Follow compares that list with the things of the frame before, by name, and
 * excuses changes that a lifted finger may have caused. The slower checks wait for half a second
 * between looks and after loading.
 */
#include "tools/neat/judge.h"

#include <regex>
#include <set>

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/carousel.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/data/format.h"
#include "engine/draw/screen.h"
#include "engine/input/touches.h"
#include "game/core/app_state.h"
#include "game/core/localize_system.h"
#include "game/ui/count_up.h"
#include "game/ui/game_popup.h"
#include "game/ui/stripes.h"
#include "game/ui/tab_element.h"
#include "tests/text_check.h"

namespace {

constexpr int shortest = 3;  // frames that something stays, or stays away

/// What changes all the time is none of those that are followed, nor what tells that one has to wait.
bool IsFollowed(const Seen& seen) {
    const auto& object = *seen.graphic->object;
    const bool tellsToWait =
        TextOf(seen).ends_with("...") || object.Path().find("/Loading/") != std::string::npos;
    static const std::set<std::string> changing{"Dusk", "Backdrop", "Loading", "Toast", "Message"};
    const float least = seen.graphic.As<Text>() ? 300 : 1500;
    return !seen.isInList && seen.alpha > 0.5f && Area(seen.visible) > least && !object.Get<CountUp>() &&
           !tellsToWait && !object.GetAbove<Stripes>() && !object.GetAbove<InputField>() &&
           !object.GetAbove<Carousel>() && !changing.contains(object.name);
}

// Everything outside a popup shares the empty name.
std::string ScreenOf(const Object& object) {
    const auto popup = object.GetAbove<GamePopup>();
    return popup ? popup->object->name : "";
}

}  // namespace

void Judge::Watch(double now) {
    constexpr double pause = 0.5;
    now_ = now;
    ++frame_;
    for (const auto& touch : Touches::All()) {
        // Noted before Follow runs, which needs to know of a lift in this very frame.
        if (touch.isLifted) lifted_ = now_, liftFrame_ = frame_;
        const auto control = Canvas::ControlAt(touch.position);
        const bool leadsElsewhere = control && (control->Get<TabElement>() || control->name == "More");
        if (touch.position != touch.start || leadsElsewhere) lists_.Forget();
    }
    all_ = LookAtScreen();
    Follow();
    answers_.Watch(now_, all_);
    lists_.Watch();
    const bool isLoading = AppState::Current && AppState::Current->loadingCount > 0;
    if (isLoading) looked_ = now_;  // all buttons are covered
    if (now_ - looked_ < pause) return;
    looked_ = now_;
    texts_.Watch(all_);
    if (now_ - lifted_ > pause) CheckButtons();  // nothing is on its way there
    figures_.Watch(all_);
}

// ---- From frame to frame

void Judge::Follow() {
    std::map<std::string, Thing> next;
    std::map<std::string, int> screens;
    for (const auto& seen : all_) {
        const auto screen = ScreenOf(*seen.graphic->object);
        const auto known = screens_.find(screen);
        // Keeps the frame in which a screen was first seen, for as long as it stays in sight
        // without a gap.
        screens[screen] = known == screens_.end() ? frame_ : known->second;
    }
    for (const auto& seen : all_) {
        if (!IsFollowed(seen)) continue;
        auto name = NameOf(seen);
        while (next.contains(name)) name += "'";  // one object can have several
        const auto known = things_.find(name);
        if (known != things_.end()) {
            CheckWay(name, known->second, seen.whole);
            // Moves the entry over, so that after this loop things_ holds only what has vanished.
            next.insert(things_.extract(known));
            continue;
        }
        next[name] = {.screen = ScreenOf(*seen.graphic->object),
                      .begin = frame_,
                      .restsSince = now_,
                      .place = seen.whole};
        const auto gone = gone_.find(name);
        // Back in the same place within three frames, with no finger lifted since it went.
        if (gone != gone_.end() && gone->second.place == seen.whole && liftFrame_ < gone->second.frame)
            report_("blinks", name);
    }
    for (const auto& [name, thing] : things_) {
        gone_[name] = {frame_, thing.place};
        // Another screen may cover the one that has just changed.
        const bool isCovered =
            !screens.contains(thing.screen) && screens_.at(thing.screen) < thing.begin - shortest;
        const bool isInterrupted = liftFrame_ > thing.begin || thing.hasMoved || isCovered;
        // Begun in frame 10 and missing in 12, a thing is reported; missing in 13, it has stayed
        // long enough.
        if (frame_ - thing.begin < shortest && !isInterrupted) report_("is there for a moment", name);
    }
    things_ = std::move(next);
    screens_ = std::move(screens);
    std::erase_if(gone_, [&](const auto& gone) { return frame_ - gone.second.frame > shortest; });
}

/// A leap is a long way in a single frame, which no finger has asked for.
void Judge::CheckWay(const std::string& name, Thing& thing, const Rect& place) {
    constexpr float longWay = 40;
    const auto way = place.Center() - thing.place.Center();
    const float length = std::hypot(way.x, way.y);
    const bool isInRow = name.find(" #") != std::string::npos;  // which may show another thing now
    // Judges the leap of the previous frame, so it must come before the next line sets the mark
    // anew. Only a thing that then stands still has leapt; one that goes on moving is merely on
    // its way.
    if (thing.hasLeapt && !isInRow && length < 1 && now_ - lifted_ > 0.6) report_("leaps", name);
    // It must also have rested for a quarter of a second before, which is why restsSince changes
    // only afterwards.
    thing.hasLeapt = length > longWay && now_ - thing.restsSince > 0.25;
    if (length > 1) thing.restsSince = now_, thing.hasMoved = true;
    thing.place = place;
}

// ---- At rest

/// A button that is seen can be pressed, unless something that fills the screen waits for a tap.
void Judge::CheckButtons() {
    const auto top = GamePopup::GetTop();
    std::set<std::string> known;
    for (std::size_t i = 0; i < all_.size(); ++i) {
        const auto& object = all_[i].graphic->object;
        const auto button = object->Get<Button>();
        const auto middle = all_[i].whole.Center();
        // Only buttons within the topmost popup are tried; without one, none is.
        const bool isOffered = button && button->IsInteractable() && top && object->IsIn(*top->object) &&
                               all_[i].visible.Contains(middle) && all_[i].alpha > 0.9f;
        // A small square around the middle is compared with what comes later in the list. A button
        // that is visibly covered there is not expected to react.
        if (!isOffered || IsHidden({middle.x - 9, middle.y - 9, 18, 18}, std::span(all_).subspan(i + 1)))
            continue;
        const auto touched = Canvas::ObjectAt(middle);
        const auto cover = touched ? touched->Get<RectTransform>()->ScreenRect() : Rect();
        // A hit on the button or anything inside it is right. If nothing is hit, the cover has no
        // width, and the button is reported.
        if ((!touched || !touched->IsIn(*object)) && cover.width < Screen::width * 0.9f &&
            !(touched && touched->name == "Loading"))
            report_("cannot be pressed",
                    Join(object->Path(), " below ", touched ? touched->Path() : "nothing"));
    }
}
