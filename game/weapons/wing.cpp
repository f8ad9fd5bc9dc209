/*
 * Beats two wing halves and runs the sound and traces of flight. The Play methods set a target
 * beat, and Update lets the shown beat glide towards it and turns both halves by a sine of the
 * phase. Calls while the wing is inactive are dropped, and OnEnabled starts again from rest.
 */
#include "game/weapons/wing.h"

#include <numbers>

#include "engine/time/time.h"
#include "game/core/sound_manager.h"
#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"
#include "game/player/player_avatar_controller.h"

COMPONENT(Wing, isHeadPoint, leftHalf, rightHalf, flyEffects, audioSource)

void Wing::OnCreated() {
    ShowFlyEffects(false);
    const auto sound = SoundManager::Find(SoundId::wing_fly);
    if (!sound || !audioSource) return;
    audioSource->clip = sound->audioClipDefault;
    audioSource->volume *= sound->volumeDefault;
    audioSource->maxDistance = sound->maxDistanceCanHear;
}

void Wing::OnEnabled() {
    beat = shown = rest;
    if (audioSource) audioSource->Stop();
}

void Wing::Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) {
    CharacterItemInGameplay::Initialize(owner, item, index);
    HangOn(isHeadPoint ? owner->HeadPoint : owner->WingPoint);
}

void Wing::AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) {
    CharacterItemInGameplay::AttachToPoints(item, sockets);
    HangOn(sockets.wing);
}

void Wing::Fly(const Beat& next) {
    if (!object->IsActive()) return;
    beat = next;
    ShowFlyEffects(false);
    if (audioSource) audioSource->Stop();
}

// The traces of somebody who hides would tell enemies where he is.
void Wing::PlayFlyForward() {
    if (!object->IsActive()) return;
    beat = gliding;
    if (audioSource && SoundManager::IsSoundEffectOn) audioSource->Play();
    // Without an owner there is nobody to hide.
    const bool isSecret = owner && owner->IsLatent && owner->TeamId != Gameplay::Current->LocalTeamId;
    if (!isSecret) ShowFlyEffects(true);
}

void Wing::ShowFlyEffects(bool visible) {
    for (const auto& effect : flyEffects) effect->SetActive(visible);
}

/// How far the back is turned aside, as by a gun in both hands: one half would only be seen from its edge.
float Wing::Twist() const {
    const auto avatar = object->GetAbove<PlayerAvatarController>();
    if (!avatar) return 0;
    const Quat back = Inverse(avatar->object->Rotation()) * object->Rotation();
    // Turned 30 degrees aside and upright, aside is 0.5 and the result 30. The factor upright
    // fades it to 0 as the wing tips over, and the clamp keeps a rounding error from taking asin
    // out of its range.
    const float aside = (back * Vec3{0, 0, 1}).x, upright = (back * Vec3{0, 1, 0}).y;
    return std::asin(std::clamp(aside, -1.f, 1.f)) * std::max(upright, 0.f) * 180 / std::numbers::pi_v<float>;
}

void Wing::Update() {
    // At 60 frames a second a tenth of the gap closes each frame; the cap keeps a frame longer
    // than 1/6 second from overshooting.
    const float share = std::min(1.f, Time::Delta() * 6);
    shown = {Mix(shown.spread, beat.spread, share), Mix(shown.angle, beat.angle, share),
             Mix(shown.frequency, beat.frequency, share)};
    // Summed up frame by frame, so that a change of frequency does not make the wings jump.
    phase += Time::Delta() * shown.frequency * 2 * std::numbers::pi_v<float>;
    const float angle = shown.spread + shown.angle * std::sin(phase);
    const float twist = Twist();
    // The halves mirror the beat but share the twist: an angle of 10 and a twist of 30 give -40
    // and -20.
    leftHalf->SetLocalRotation(FromAngles({0, -angle - twist, 0}));
    rightHalf->SetLocalRotation(FromAngles({0, angle - twist, 0}));
}
