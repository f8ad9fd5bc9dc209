#include "game/hud/indicator_controller.h"

#include <ranges>

#include "engine/draw/camera.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/core/localize_system.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/hud_layout.h"
#include "game/hud/hud_rules.h"
#include "game/match/map_info.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

COMPONENT(IndicatorController, indicator, indicatorText, noticePlate, noticePaints, contentionMode,
          contentionZoneIndicator, occupyMode, occupyZoneIcons, zoneSprites, readings)

void IndicatorController::OnDestroyed() {
    if (Instance == this) Instance = nullptr;
}

void IndicatorController::OnStarted() {
    HideNotice();
    const auto mode = AppState::CurrentGameMode;
    const auto goal = GoalOf(mode);
    const auto& map = MapInfo::Instance;
    contentionMode->SetActive(map && goal == Goal::Zone);
    occupyMode->SetActive(map && goal == Goal::Flags);
    if (!map) return;
    // Fast devices and latecomers have hardly seen the tips of the loading screen.
    if (goal == Goal::Zone || goal == Goal::Flags)
        ShowNotice(LocalizeSystem::GetGameModeDescriptions(mode).brief, 5);
    if (goal == Goal::Zone) {
        markers.push_back({contentionZoneIndicator, map->contentionPoint->GetIndicatorPosition()});
    }
    if (goal != Goal::Flags) return;
    const int count = std::min(RemoteConfigManager::Config->NZCO, static_cast<int>(occupyZoneIcons.size()));
    for (int i = 0; i < count; ++i) {
        markers.push_back(
            {occupyZoneIcons[static_cast<std::size_t>(i)], map->GetOccupyPoint(i)->GetIndicatorPosition()});
    }
}

void IndicatorController::LateUpdate() {
    if (!IsMatchPlaying()) return;
    std::vector<Parked> left, right;
    for (const auto& marker : markers) {
        const auto rect = marker.image->object->Get<RectTransform>();
        const Vec2 before = rect->anchoredPosition;
        if (Place(marker)) continue;
        const Vec2 place = rect->anchoredPosition;
        (place.x == 0 ? left : right).push_back({rect, place.y, before.x == place.x ? before.y : -1});
    }
    KeepApart(left, true);
    KeepApart(right, false);
}

// Two zones behind the player stay two, and none lies on a control. Their order is always the same, or they
// would change places whenever the player turns.
void IndicatorController::KeepApart(std::vector<Parked>& parked, bool isLeft) const {
    if (parked.empty()) return;
    const auto [lowest, highest] = FindFreeEdge(isLeft);
    const auto gaps = static_cast<float>(parked.size() - 1);
    const float distance = std::min(94.0f, (highest - lowest) / std::max(gaps, 1.0f));
    float free = lowest;
    for (auto& marker : parked) {
        marker.height = std::max(marker.height, free);
        free = marker.height + distance;
    }
    free = highest;
    const float glide = 1 - std::exp(-10 * Time::Delta());
    for (auto& [rect, height, before] : std::views::reverse(parked)) {
        height = std::min(height, free);
        free = height - distance;
        rect->anchoredPosition.y = before < 0 ? height : Mix(before, height, glide);
    }
}

/// Where markers may be, in pixels: clear of notches.
Rect IndicatorController::Ground() const { return object->Get<RectTransform>()->ScreenRect(); }

/// The longest part of its middle half that nothing else lies on.
IndicatorController::Stretch IndicatorController::FindFreeEdge(bool isLeft) const {
    constexpr float length = 96, halfWidth = 42;  // of a marker
    const Vec2 canvas = CanvasSize();
    const Rect ground = Ground();
    std::vector<Stretch> taken{{canvas.y * 0.75f, canvas.y}};
    const auto take = [&](const Ref<RectTransform>& thing) {
        if (!thing->object->IsActive()) return;
        const Rect place = thing->ScreenRect();
        const float pixels = isLeft ? place.xMin - ground.xMin : ground.XMax() - place.XMax();
        if (pixels * UiManager::uiScale < length)
            taken.push_back(
                {place.yMin * UiManager::uiScale - halfWidth, place.YMax() * UiManager::uiScale + halfWidth});
    };
    std::ranges::for_each(readings, take);
    std::ranges::for_each(object->GetAbove<HudLayout>()->Controls(), take);
    std::ranges::sort(taken, {}, &Stretch::from);
    float free = canvas.y * 0.25f;
    Stretch longest{free, free};
    for (const auto& [from, to] : taken) {
        if (from - free > longest.to - longest.from) longest = {free, from};
        free = std::max(free, to);
    }
    return longest;
}

// What is not in view is at the edge on its side; the marker points there.
bool IndicatorController::Place(const Marker& marker) const {
    const auto rect = marker.image->object->Get<RectTransform>();
    const Rect ground = Ground();
    const float width = ground.width * UiManager::uiScale, height = CanvasSize().y;
    const auto camera = Camera::Main();
    if (!camera) return true;
    const Vec3 inView = camera->object->ToLocal(marker.target);
    // What lies behind the camera is as high at the edge as if it lay before it.
    const Vec3 mirrored = marker.target - camera->object->Forward() * std::min(inView.z * 2, 0.f);
    Vec2 place;
    WorldToCanvas(mirrored, place);
    place.x -= ground.xMin * UiManager::uiScale;
    const bool isInSight = inView.z > 0 && place.x >= 0 && place.x <= width;
    if (isInSight) {
        place.y = std::max(place.y, 0.0f);
        rect->object->SetLocalRotation({});
    } else {
        // Straight behind him it stays on its side, or it would change places with each step.
        const float before = rect->anchoredPosition.x, loyalty = std::max(-inView.z, 0.f) * 0.15f;
        const bool isLeft = inView.x <= (before == 0 ? loyalty : before == width ? -loyalty : 0);
        place = {isLeft ? 0 : width, std::clamp(place.y, height * 0.25f, height * 0.75f)};
        rect->object->SetLocalRotation(FromAngles({0, 0, isLeft ? -90.0f : 90.0f}));
    }
    rect->anchoredPosition = place;
    rect->object->Child(0)->SetRotation({});  // its sign stays upright
    return isInSight;
}

void IndicatorController::SetContentionPointState(int owner) {
    contentionZoneIndicator->sprite = zoneSprites.at(static_cast<std::size_t>(owner));
}

void IndicatorController::SetOccupyPointState(int zoneIndex, int owner) {
    occupyZoneIcons.at(static_cast<std::size_t>(zoneIndex))->sprite =
        zoneSprites.at(static_cast<std::size_t>(owner));
}

void IndicatorController::ShowNotice(const std::string& text, float seconds, bool isBad) {
    noticePlate->paint = noticePaints.at(isBad);
    indicator->SetActive(false);  // each is heard
    indicator->SetActive(true);
    indicatorText->text = text;
    CancelCalls({this, &IndicatorController::HideNotice});
    CallAfter(seconds, {this, &IndicatorController::HideNotice});
}
