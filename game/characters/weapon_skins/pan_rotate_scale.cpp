/*
 * Turns touches into pans, pinches and turns and hands their amounts to the skin editor; the
 * target itself is not moved by them. Update passes on the fingers that came down on the source,
 * the gestures call their listeners, and these take a target at the start and release it at the
 * end. Only a double tap writes to an object's transform, from a state saved when it was taken.
 * Enabling builds the gestures and switches on multi-touch; disabling drops them and puts the old
 * setting back.
 */
#include "game/characters/weapon_skins/pan_rotate_scale.h"

#include "engine/canvas/canvas.h"
#include "engine/draw/window.h"
#include "engine/physics/physics.h"
#include "engine/time/time.h"
#include "game/characters/weapon_skins/weapon_skin_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(PanRotateScale, Cameras, Source, Target, BringToFront, Mode, MinMaxScale, ScaleThresholdUnits,
          DoubleTapResetMode, AllowPan, AllowScale, AllowRotate, DPI)

namespace {

constexpr float panThreshold = 0.01f;  // inches
constexpr float turnThreshold = 3;     // degrees
constexpr int inFront = 1000;

Ref<WeaponSkinColor> Editor() {
    const auto& manager = WeaponSkinManager::Instance;
    return manager ? manager->skinColorEditor : nullptr;
}

}  // namespace

void PanRotateScale::OnEnabled() {
    if (!Source) Source = object;
    if (!Target) Target = object;
    if (const auto main = Camera::Main(); Cameras.empty() && main) Cameras = {main};
    // Thresholds in inches become dots here: at 400 dots per inch a pan starts at 0.01 * 400 = 4
    // and a pinch at 0.15 * 400 = 60.
    const float reported = Window::DotsPerInch(), dots = reported > 0 ? reported : DPI;
    const auto add = [this](Gesture::Kind kind, float threshold, void (PanRotateScale::*listener)(Gesture*)) {
        gestures.push_back(std::make_shared<Gesture>(kind, threshold));
        gestures.back()->onUpdated = {this, listener};
    };
    // The pan has to stay first in the list, because OnScaleGesture passes gestures.front() to
    // StateUpdated.
    add(Gesture::Kind::Pan, panThreshold * dots, &PanRotateScale::OnPanGesture);
    add(Gesture::Kind::Pinch, ScaleThresholdUnits * dots, &PanRotateScale::OnScaleGesture);
    add(Gesture::Kind::Turn, turnThreshold, &PanRotateScale::OnRotateGesture);
    // With a fixed source the target is taken once, by force, and ReleaseTarget leaves it alone.
    // In the other mode it is taken when a gesture begins.
    if (Mode != GestureObjectMode::On_Any_Object) TakeTarget(nullptr, Target, true);
    allowedSeveral = std::exchange(Touches::allowsSeveral, true);
}

void PanRotateScale::OnDisabled() {
    Touches::allowsSeveral = allowedSeveral;
    gestures.clear();
    fingers.clear();
}

void PanRotateScale::Update() {
    std::vector<Touch> touches;
    for (const auto& touch : Touches::All()) {
        // Only the place where a finger comes down counts, so a drag may leave the source and
        // still go on.
        if (touch.isNew && IsOnSource(touch)) fingers.push_back(touch.finger);
        if (std::ranges::count(fingers, touch.finger) == 0) continue;
        // A lifted finger is left out of the list at once, and the gestures learn of it by its
        // absence.
        touch.isLifted ? void(std::erase(fingers, touch.finger)) : touches.push_back(touch);
    }
    // The loop runs over a copy that shares ownership, so a listener that disables this component
    // and clears the list does not break it.
    for (const auto& gesture : std::vector(gestures)) gesture->Follow(touches);
}

bool PanRotateScale::IsOnSource(const Touch& touch) const {
    if (Mode == GestureObjectMode::On_Any_Object) return true;
    const auto touched = Canvas::ObjectAt(touch.start);
    return touched && touched->IsIn(*Source);
}

// ---- What the gestures are about

Ref<Object> PanRotateScale::ObjectUnder(Vec2 pixel) const {
    if (Mode == GestureObjectMode::On_Source) return Source;
    // Cameras are asked in the order of the list and the first hit wins, even if a later camera
    // would hit something nearer.
    for (const auto& camera : Cameras) {
        if (!camera) continue;
        const auto hit =
            Physics::CastRay(camera->object->Position(), camera->DirectionThrough(pixel), camera->farthest);
        if (hit) return hit.collider->object;
    }
    return nullptr;
}

/// A gesture that begins on nothing is over.
bool PanRotateScale::BeginsOnObject(Gesture* gesture) {
    // The object is looked for only at the start; later states go through even when the fingers
    // have left it.
    if (gesture->state != Gesture::State::Began) return true;
    const auto hit = ObjectUnder(gesture->focus);
    if (!hit) {
        gesture->Reset();
        return false;
    }
    // This goes before the sprite is raised, because a newly taken target has its sorting order
    // noted here for the end of the pan.
    TakeTarget(gesture, hit, false);
    if (const auto sprite = hit->Get<SpriteRenderer>(); sprite && BringToFront)
        sprite->sortingOrder = inFront;
    return true;
}

bool PanRotateScale::TakeTarget(Gesture* gesture, const Ref<Object>& taken, bool force) {
    if (!force && Mode != GestureObjectMode::On_Any_Object) return false;
    if (!taken) {
        ReleaseTarget();
        return false;
    }
    // A target that is held is not replaced. A second gesture on the same object may join in,
    // while one on another object is reset.
    if (currentTarget) {
        if (currentTarget != taken && gesture) gesture->Reset();
        return currentTarget == taken;
    }
    targetRigidbody = taken->Get<Body>();
    targetSpriteRenderer = taken->Get<SpriteRenderer>();
    if (targetSpriteRenderer) startSortOrder = targetSpriteRenderer->sortingOrder;
    currentTarget = targetRigidbody ? targetRigidbody->object : taken;
    const auto isTarget = [this](const auto& saved) { return saved.first == currentTarget; };
    // One state is kept for each object, the first, so taking it again does not overwrite the
    // saved state with a changed one.
    if (DoubleTapResetMode != DoubleTapReset::Off && std::ranges::none_of(savedStates, isTarget))
        savedStates.push_back(
            {currentTarget,
             {currentTarget->LocalScale(), currentTarget->Rotation(), currentTarget->Position()}});
    // Set by the first target and kept after its release; pinches do nothing until it exists.
    if (!startScale) startScale = currentTarget->LocalScale();
    return true;
}

void PanRotateScale::ReleaseTarget() {
    const auto isExecuting = [](const auto& gesture) { return gesture->state == Gesture::State::Executing; };
    // A pinch may still run when the pan ends, so the target is kept until no gesture is
    // executing.
    if (Mode != GestureObjectMode::On_Any_Object || std::ranges::any_of(gestures, isExecuting)) return;
    targetRigidbody = nullptr;
    targetSpriteRenderer = nullptr;
    currentTarget = nullptr;
}

// ---- The gestures

void PanRotateScale::OnPanGesture(Gesture* gesture) {
    if (!AllowPan) return gesture->Reset();
    if (!BeginsOnObject(gesture)) return;
    StateUpdated(gesture);
    const auto editor = Editor();
    if (gesture->state == Gesture::State::Executing && currentTarget && editor)
        editor->PanSkin(gesture->pan.x * UiManager::uiScale, gesture->pan.y * UiManager::uiScale);
    if (gesture->state != Gesture::State::Ended) return;
    // The sorting order is put back before the release, which may clear the renderer.
    if (targetSpriteRenderer && BringToFront) targetSpriteRenderer->sortingOrder = startSortOrder;
    ReleaseTarget();
}

void PanRotateScale::OnRotateGesture(Gesture* gesture) {
    if (!AllowRotate) return gesture->Reset();
    if (!BeginsOnObject(gesture)) return;
    StateUpdated(gesture);
    const auto editor = Editor();
    if (gesture->state == Gesture::State::Executing && currentTarget && editor)
        editor->RotateSkin(gesture->degrees);
    if (gesture->state == Gesture::State::Ended) ReleaseTarget();
}

void PanRotateScale::OnScaleGesture(Gesture* gesture) {
    if (!AllowScale) return gesture->Reset();
    // These tests stand before BeginsOnObject, so that a pinch that is switched off takes no
    // target.
    if (MinMaxScale.x < 0 || MinMaxScale.y < 0 || !startScale || !BeginsOnObject(gesture)) return;
    StateUpdated(gestures.front().get());  // as for pans
    const auto editor = Editor();
    if (gesture->state == Gesture::State::Executing && currentTarget && editor)
        editor->ScaleSkin(gesture->scale);
    if (gesture->state == Gesture::State::Ended) ReleaseTarget();
}

void PanRotateScale::OnWheel(Vec2 steps) {
    if (const auto editor = Editor()) editor->MoveStrip(steps.y);
}

void PanRotateScale::OnPointerClick(const Touch& touch) {
    constexpr double patience = 0.35;
    const bool isSecond = Time::RealNow() - lastTap < patience;
    // After a double tap the time is cleared, so that a third tap starts a new pair. With taps at
    // 10.0, 10.2 and 10.4 seconds, only the second one makes a double tap.
    lastTap = isSecond ? -1 : Time::RealNow();
    if (isSecond) OnDoubleTapGesture(touch);
}

void PanRotateScale::OnDoubleTapGesture(const Touch& touch) {
    if (DoubleTapResetMode == DoubleTapReset::Off) return;
    const auto tapped = ObjectUnder(touch.position);
    const auto saved = std::ranges::find(savedStates, tapped, [](const auto& entry) { return entry.first; });
    if (!tapped || saved == savedStates.end()) return;
    const auto& [scale, rotation, position] = saved->second;
    tapped->SetRotation(rotation);
    tapped->SetLocalScale(scale);
    if (DoubleTapResetMode == DoubleTapReset::ResetScaleRotationPosition) tapped->SetPosition(position);
    // Erased last, because scale, rotation and position refer into this entry. Without it the
    // object's state can be saved afresh when it is next taken.
    savedStates.erase(saved);
}
