/*
 * Turns calls made during a character's animation into effects, sounds and changes to the weapon
 * in hand. Callbacks from the list are picked by index and run at once or after their delay. The
 * other methods reach the player through Player(), and the reload methods reach the weapon through
 * Held(); without a player or a weapon they do nothing.
 */
#include "game/player/animation_event_callback.h"

#include "engine/time/waits.h"
#include "game/match/tell.h"
#include "game/player/camera_follow_player.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/weapon_bow.h"

RECORD(AnimationEventCallbackData, description, callback, deplayTime)
COMPONENT(AnimationEventCallback, animationCallbacks, _rig, DoAnimationCallback, IK_SetWeight,
          PlaySoundPlayerRun, ShootActive, DoCheckConditionCallBackOnMelee, EnableRopeFollowArrow,
          ShowArrowDemo, ShowRocketDemo, HideRocketDemo, ShowVfx_HammerSlash1, ShowVfx_HammerSlash2,
          ShowVfx_FireFinish)

const Ref<IPlayerInGameplay>& AnimationEventCallback::Player() {
    // The player is looked up on first use and then kept. As long as none is found, each call
    // searches again.
    if (!player) player = object->GetAbove<IPlayerInGameplay>();
    return player;
}

Ref<CharacterWeaponInGameplay> AnimationEventCallback::Held() {
    return Player() ? Player()->CurrentWeapon : nullptr;
}

void AnimationEventCallback::DoAnimationCallback(int indexCallback) {
    // An index outside the list is ignored, be it negative or too large.
    if (indexCallback < 0 || indexCallback >= std::ssize(animationCallbacks)) return;
    const auto& entry = animationCallbacks[indexCallback];
    // The cast discards the task, so the caller does not wait and both branches have the type
    // void.
    entry.deplayTime > 0 ? void(InvokeDelayedAsync(indexCallback)) : entry.callback();
}

Task<> AnimationEventCallback::InvokeDelayedAsync(int indexCallback) {
    co_await Seconds(animationCallbacks[indexCallback].deplayTime);
    // The entry is fetched again by its index, so no reference has to survive the wait.
    animationCallbacks[indexCallback].callback();
}

void AnimationEventCallback::IK_SetWeight(float weight) {
    if (_rig) _rig->weight = weight;
}

void AnimationEventCallback::PlaySoundPlayerRun() {
    if (Player()) Player()->PlayFootstepSound();
}

void AnimationEventCallback::DoCheckConditionCallBackOnMelee(int isKnife) {
    // The argument is a number used as a flag: 0 means no knife, anything else a knife. The
    // positions are zero and no object is named.
    Tell(&EffectController::PlayMeleeHitPlayer, Vec3(), Vec3(), isKnife != 0, false, Ref<Object>());
}

// ---- Reloads

void AnimationEventCallback::EnableRopeFollowArrow(int holds) {
    // Only 1 holds the rope; any other number lets it go.
    if (const auto bow = Held().As<WeaponBow>()) bow->SetRopeHeld(holds == 1);
}

void AnimationEventCallback::ShowArrowDemo() {
    if (const auto weapon = Held()) weapon->ShowAmmoDemo();
}

void AnimationEventCallback::ShowRocketDemo() { ShowArrowDemo(); }

void AnimationEventCallback::HideRocketDemo() {
    if (const auto weapon = Held()) weapon->HideAmmoDemo();
}

// ---- The dash of the gunner

void AnimationEventCallback::ShowVfx_HammerSlash1() {
    if (Player())
        Tell(&EffectController::PlayHammerSlash1, Player()->CenterPoint, Player()->CenterPosition());
}

void AnimationEventCallback::ShowVfx_HammerSlash2() {
    if (Player())
        Tell(&EffectController::PlayHammerSlash2, Player()->CenterPoint, Player()->CenterPosition());
}

void AnimationEventCallback::ShowVfx_FireFinish() {
    if (!Player()) return;
    // The root gives the place on the ground, where the fire effect starts; in water the effect is
    // put at the player's center instead.
    const Vec3 feet = Player()->RootTransform()->Position();
    Player()->CurrentEnvironment == EnvironmentType::Water
        ? Tell(&EffectController::PlayFinishTransferInWater, Player()->CenterPosition())
        : Tell(&EffectController::PlayFireFinish, feet);
    // Only the local player's own blow shakes the camera. The distance from this object to the
    // root goes along as a value for the shake.
    if (!Player()->AsLocalPlayer()) return;
    Tell(&CameraFollowPlayer::Shake, CameraFollowPlayer::ShakeByBlow, Length(object->Position() - feet), 0.f);
}
