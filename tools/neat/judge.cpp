#include "tools/neat/judge.h"

#include <regex>
#include <set>

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/text.h"
#include "engine/data/format.h"
#include "engine/draw/screen.h"
#include "engine/input/touches.h"
#include "game/core/app_state.h"
#include "game/ui/count_up.h"
#include "game/ui/game_popup.h"
#include "game/ui/stripes.h"
#include "tests/text_check.h"

namespace {

constexpr int shortest = 3;  // frames that something stays, or stays away

float Area(const Rect& rect) { return rect.width * rect.height; }

std::string TextOf(const Seen& seen) {
    const auto text = seen.graphic.As<Text>();
    return text ? text->text : "";
}

/// What changes all the time is none of those that are followed.
bool IsFollowed(const Seen& seen) {
    const auto& object = *seen.graphic->object;
    const float least = seen.graphic.As<Text>() ? 300 : 1500;
    return !seen.isInList && seen.alpha > 0.5f && Area(seen.visible) > least && !object.Get<CountUp>() &&
           !object.GetAbove<Stripes>() && object.name != "Dusk" && object.name != "Loading";
}

std::string NameOf(const Seen& seen) {
    static const std::regex clock("\\d+:\\d+(:\\d+)?");
    return Join(seen.graphic->object->Path(), " ", std::regex_replace(TextOf(seen), clock, "(time)"));
}

}  // namespace

void Judge::Watch(double now) {
    constexpr double pause = 0.5;
    now_ = now;
    ++frame_;
    for (const auto& touch : Touches::All())
        if (touch.isLifted) lifted_ = now_, liftFrame_ = frame_;
    all_ = LookAtScreen();
    Follow();
    const bool isLoading = AppState::Current && AppState::Current->loadingCount > 0;
    if (isLoading) looked_ = now_;  // all buttons are covered
    if (now_ - looked_ < pause) return;
    looked_ = now_;
    CheckTexts();
    CheckButtons();
}

// ---- From frame to frame

void Judge::Follow() {
    std::map<std::string, Thing> next;
    for (const auto& seen : all_) {
        if (!IsFollowed(seen)) continue;
        auto name = NameOf(seen);
        while (next.contains(name)) name += "'";
        const auto known = things_.find(name);
        if (known != things_.end()) {
            CheckWay(name, known->second, seen.whole);
            next.insert(things_.extract(known));
            continue;
        }
        next[name] = {.begin = frame_, .restsSince = now_, .place = seen.whole};
        const auto gone = gone_.find(name);
        if (gone != gone_.end() && gone->second.place == seen.whole && liftFrame_ < gone->second.frame)
            report_("blinks", name);
    }
    for (const auto& [name, thing] : things_) {
        gone_[name] = {frame_, thing.place};
        const bool isInterrupted = liftFrame_ > thing.begin || thing.hasMoved;
        if (frame_ - thing.begin < shortest && !isInterrupted) report_("is there for a moment", name);
    }
    things_ = std::move(next);
    std::erase_if(gone_, [&](const auto& gone) { return frame_ - gone.second.frame > shortest; });
}

/// A leap is a long way in a single frame, which no finger has asked for.
void Judge::CheckWay(const std::string& name, Thing& thing, const Rect& place) {
    constexpr float longWay = 40;
    const auto way = place.Center() - thing.place.Center();
    const float length = std::hypot(way.x, way.y);
    if (thing.hasLeapt && length < 1 && now_ - lifted_ > 0.6) report_("leaps", name);
    thing.hasLeapt = length > longWay && now_ - thing.restsSince > 0.25;
    if (length > 1) thing.restsSince = now_, thing.hasMoved = true;
    thing.place = place;
}

// ---- At rest

bool Judge::IsHidden(const Rect& place, std::size_t from, std::size_t to) const {
    return std::any_of(all_.begin() + from, all_.begin() + to, [&](const Seen& seen) {
        return Area(Common(seen.visible, place)) > Area(place) * 0.95f && IsSolid(seen);
    });
}

void Judge::CheckTexts() {
    static const std::regex odd(
        "\\bnil\\b|\\bnull\\b|\\bnan\\b|\\binf\\b|\\{\\d|%[ds]|\\w_\\w|\\d{10}|^-\\d");
    static const std::regex tags("<[^>]*>");
    struct Letters {
        std::string name;
        Rect place;
        std::size_t at;
    };
    std::vector<Letters> texts;
    for (std::size_t i = 0; i < all_.size(); ++i) {
        const auto text = TextOf(all_[i]);
        if (text.empty() || all_[i].alpha < 0.5f) continue;
        const auto name = NameOf(all_[i]);
        const auto thing = things_.find(name);
        if (thing == things_.end() || now_ - thing->second.restsSince < 0.7) continue;
        const auto letters = LettersOf(all_[i]), seen = Common(letters, all_[i].visible);
        if (Area(seen) < 100 || IsHidden(seen, i + 1, all_.size())) continue;
        if (std::regex_search(std::regex_replace(text, tags, " "), odd)) report_("odd text", name);
        if (Area(Common(letters, {0, 0, Screen::width, Screen::height})) < Area(letters) - 1)
            report_("leaves the screen", name);
        for (const auto& other : texts) {
            const auto both = Common(seen, other.place);
            if (both.width > 8 && both.height > 8 && !IsHidden(both, other.at + 1, i))
                report_("lies over another text", Join(name, " over ", other.name));
        }
        texts.push_back({name, seen, i});
    }
    for (const auto& fault : TextCheck::Faults()) report_("does not fit", fault);
}

/// A button that is seen can be pressed, unless something that fills the screen waits for a tap.
void Judge::CheckButtons() {
    const auto top = GamePopup::GetTop();
    std::set<std::string> known;
    for (std::size_t i = 0; i < all_.size(); ++i) {
        const auto& object = all_[i].graphic->object;
        const auto button = object->Get<Button>();
        const auto middle = all_[i].whole.Center();
        const bool isOffered = button && button->IsInteractable() && top && object->IsIn(*top->object) &&
                               all_[i].visible.Contains(middle) && all_[i].alpha > 0.9f;
        if (!isOffered || IsHidden({middle.x - 9, middle.y - 9, 18, 18}, i + 1, all_.size())) continue;
        const auto touched = Canvas::ObjectAt(middle);
        const auto cover = touched ? touched->Get<RectTransform>()->ScreenRect() : Rect();
        if ((!touched || !touched->IsIn(*object)) && cover.width < Screen::width * 0.9f)
            report_("cannot be pressed",
                    Join(object->Path(), " below ", touched ? touched->Path() : "nothing"));
    }
}
