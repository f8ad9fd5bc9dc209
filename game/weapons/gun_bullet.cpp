/*
 * Moves a bullet along a straight line by casting a ray for each step, and turns what the ray
 * meets into effects and reports. StartFlight puts it in the barrel, LeaveBarrel makes the first
 * steps, and LateUpdate makes one step a frame until a hit or its age ends the flight. The flight
 * state ties this together: EndFlight works once per flight, and replayed hits count only while it
 * is Flying. The sniper's bullet overrides Vanish to fade its trail before it is released.
 */
#include "game/weapons/gun_bullet.h"

#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/sound_manager.h"
#include "game/data/match_records.h"
#include "game/match/match_layers.h"
#include "game/match/tell.h"
#include "game/player/player_controller_attacked.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/hit_reports.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

COMPONENT(GunBullet, startFlyCheckRange, lifeTime, trailLength, bulletTrail, audioSourceFly)
COMPONENT(SMGBullet)
COMPONENT(SniperBullet, trailStartColor, trailEndColor, trailStartWidth, trailEndWidth)

void GunBullet::OnCreated() {
    const auto sound = SoundManager::Find(SoundId::smg_bullet_fly);
    if (!sound || !audioSourceFly) return;
    audioSourceFly->clip = sound->audioClipDefault;
    audioSourceFly->volume = sound->volumeDefault;
    audioSourceFly->maxDistance = sound->maxDistanceCanHear;
}

// It leaves the barrel in the same frame, once the shot has been told.
void GunBullet::StartFlight() {
    flight = Flight::InBarrel;
    launchTime = Time::Now();
    bulletTrail->points.clear();
    CallAfter(0, {this, [this] {
                      // If the bullet has been started twice before this call comes, the first
                      // call lets it out and the second finds it flying and does nothing.
                      if (flight == Flight::InBarrel) LeaveBarrel();
                  }});
}

void GunBullet::LateUpdate() {
    // LeaveBarrel has already moved it in its first frame; without this check it would go one and
    // a half steps there.
    if (flight != Flight::Flying || Time::Frame() == firstFrame) return;
    Fly(flySpeed * Time::Delta());
    // Too old is treated like a hit on the sky: the flight ends with no effect and no report. The
    // step before may have ended it already, hence the second look at the state.
    if (flight == Flight::Flying && Time::Now() - launchTime > lifeTime) OnHitSky();
}

// It stays half a frame ahead: on average it meets others when it should, however long frames are.
void GunBullet::LeaveBarrel() {
    flight = Flight::Flying;
    firstFrame = Time::Frame();
    if (audioSourceFly && SoundManager::IsSoundEffectOn) audioSourceFly->Play();
    // DrawTrail writes to points 0 and 1 without checking, so both must exist before the first
    // step.
    bulletTrail->points.assign(2, startPos);
    Fly(startFlyCheckRange);
    // With a flySpeed of 300 and a frame of 0.02 seconds it starts 10 + 3 units ahead, unless the
    // first step has hit something.
    if (flight == Flight::Flying) Fly(flySpeed * Time::Delta() / 2);
}

void GunBullet::Fly(float length) {
    const Vec3 forward = object->Forward();
    lastHit = Physics::CastRay(object->Position(), forward, length,
                               {.layers = shotLayers, .except = OwnBody(), .overlapped = true});
    // The search for a zone stops at the hit, so that water behind a wall does not count.
    LookForZone(forward, lastHit ? lastHit.distance : length);
    // On a hit the object itself stays at the start of the step; only the trail reaches the point
    // of the hit. What handles the hit must therefore use lastHit.point and not the position.
    if (lastHit) {
        DrawTrail(lastHit.point);
        DispatchHit();
    } else {
        object->SetPosition(object->Position() + forward * length);
        DrawTrail(object->Position());
    }
}

// A long one would lie across the whole view.
void GunBullet::DrawTrail(Vec3 end) {
    auto& points = bulletTrail->points;
    const Vec3 way = end - points[0];
    // With a trailLength of 6, an end 10 units away pulls the first point up to 4 units from where
    // it was. A shorter trail keeps its beginning, and a way of zero length never gets to Unit.
    if (Length(way) > trailLength) points[0] = end - Unit(way) * trailLength;
    points[1] = end;
}

void GunBullet::EndFlight() {
    // The exchange lets only the first call through, so a bullet is not given back twice.
    if (std::exchange(flight, Flight::Ended) == Flight::Ended) return;
    if (audioSourceFly) audioSourceFly->Stop();
    Vanish();
}

// ---- Hits. The flight ends before anybody is told: the answer may come at once.

void GunBullet::OnHitObstacle() {
    EndFlight();
    if (ShowsHits()) Tell(&EffectController::PlayBulletHitObject, lastHit.point, lastHit.normal, nullptr);
}

void GunBullet::OnHitPlayerBody() {
    EndFlight();
    const auto victim = PlayerControllerAttacked::PlayerOf(lastHit.collider);
    // Shots at the shooter's own body or at the dead are not reported, but their effect is still
    // shown.
    const bool isHurt = victim && victim != Owner && victim->LifeState == PlayerLifeState::Alive;
    if (isHurt && Owner && HitReports::AreSentFor(*Owner)) {
        HitReports::TellPlayerHit(*Owner, *victim,
                                  {.W = weaponIndex,
                                   .I = BulletId,
                                   .SP = CommonUtils::ParseVector3ToString(lastHit.point),
                                   .B = victim->GetBodyPartIndex(lastHit.collider),
                                   .D = Length(lastHit.point - startPos)});
    }
    if (ShowsHits()) {
        Tell(&EffectController::PlayBulletHitPlayer, lastHit.point, lastHit.normal,
             victim && HitsSoftly(victim->TeamId), nullptr);
    }
}

void GunBullet::OnHitHealMachine() {
    EndFlight();
    const auto machine = lastHit.collider->object->GetAbove<MachineHeal>();
    // No check of team or device is needed here: TellMachineHit drops whatever is not the local
    // player's shot at the other team's machine.
    if (machine && Owner) HitReports::TellMachineHit(*Owner, *machine, weaponIndex, BulletId, lastHit.point);
    if (ShowsHits()) Tell(&EffectController::PlayShootMachineHeal, lastHit.point, lastHit.normal, nullptr);
}

void GunBullet::OnHitShield() {
    EndFlight();
    if (const auto holder = PlayerControllerAttacked::PlayerOf(lastHit.collider)) {
        // The report goes out from the shooter's device alone, while the holder's reaction plays
        // wherever the bullet is seen to hit, unless he is a friend.
        if (IsFromThisDevice()) {
            HitReports::TellStopped(BulletId, CommonUtils::ParseVector3ToString(lastHit.point),
                                    holder->Nickname, BodyPart::Shield);
        }
        if (!IsFriend(holder->TeamId)) holder->PlayHitReaction();
    }
    if (ShowsHits()) Tell(&EffectController::PlayShootMachineHeal, lastHit.point, lastHit.normal, nullptr);
}

void GunBullet::OnHitSnare() {
    // Ends the flight and shows the effect first. lastHit is still read afterwards, so ending a
    // flight must not clear it.
    OnHitObstacle();
    const auto snare = lastHit.collider->object->GetAbove<Snare>();
    if (!snare || IsFriend(snare->TeamId)) return;
    if (IsFromThisDevice()) HitReports::TellThingHit(snare->OwnerName, weaponIndex, BulletId, lastHit.point);
    snare->OnHitByBullet();
}

// What is told before it leaves the barrel does not hold it there: others see where the shot comes from.
void GunBullet::ReplayHitPlayer(const Ref<Collider>& bodyPart, Vec3 point) {
    if (flight != Flight::Flying) return;
    if (ShowsHits()) {
        const Vec3 way = bodyPart->object->Position() - object->Position();
        Tell(&EffectController::PlayBulletHitPlayer, point, way, true, nullptr);
    }
    EndFlight();
}

void GunBullet::ReplayHitObject(const Ref<Object>&, Vec3 point) {
    if (flight != Flight::Flying) return;
    // A replayed hit brings no normal; the way back along the flight stands in for it.
    if (ShowsHits()) Tell(&EffectController::PlayShootMachineHeal, point, -object->Forward(), nullptr);
    EndFlight();
}

// ---- The bullet of a sniper rifle

void SniperBullet::StartFlight() {
    // A bullet used before still carries the time of its last fade. Left in place, it would have
    // LateUpdate release the new shot at once.
    fadeStart = 0;
    ShowTrail(0);
    GunBullet::StartFlight();
}

void SniperBullet::LeaveBarrel() {
    GunBullet::LeaveBarrel();
    // Has to follow the base method, which sets both points to startPos.
    if (Owner) bulletTrail->points[0] = Owner->RightHandPoint->Position();
}

void SniperBullet::ShowTrail(float share) {
    bulletTrail->startColor = bulletTrail->endColor = Mix(trailStartColor, trailEndColor, share);
    bulletTrail->startWidth = bulletTrail->endWidth = Mix(trailStartWidth, trailEndWidth, share);
}

// Does not release the bullet yet: LateUpdate does so once the trail has faded.
void SniperBullet::Vanish() { fadeStart = Time::Now(); }

void SniperBullet::LateUpdate() {
    constexpr double fadeSeconds = 1.5;
    GunBullet::LateUpdate();
    if (fadeStart == 0) return;
    // After 0.75 of the 1.5 seconds the share is 0.5, and the default width is halfway from 0.05
    // to 0.2, at 0.125. The flight is handled before this, so a trail begins to fade in the frame
    // of its hit.
    const auto share = static_cast<float>((Time::Now() - fadeStart) / fadeSeconds);
    ShowTrail(std::min(share, 1.f));
    if (share > 1) Release();
}
