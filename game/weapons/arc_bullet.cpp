/*
 * Moves a bullet along an arc and ends it with one explosion. StartFlight sets radius, fuse and
 * flags; after that LateUpdate checks the fuse and the floor of the map, advances flightTime and
 * lets Fly sweep the next piece, which ends in a move or in DispatchHit. Explode and
 * ReplayExplosion share isExploded, so whichever comes first wins, and both leave through
 * ShowExplosion and Vanish.
 */
#include "game/weapons/arc_bullet.h"

#include "engine/time/time.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/match/match_layers.h"
#include "game/match/tell.h"
#include "game/weapons/arc.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/hit_reports.h"

COMPONENT(ArcBullet, bulletTrail, startCheckRange, bulletRadius, particle_explosionRadius, explosionPoint,
          explosionSound)

void ArcBullet::OnCreated() {
    if (MapInfo::Instance) minHeight = MapInfo::Instance->minHeight;
}

void ArcBullet::StartFlight() {
    auto charge = UsualCharge();
    if (Owner && !Owner->IsBot() && Owner->CurrentWeapon) {
        const auto& weapon = *Owner->CurrentWeapon->Item;
        // The weapon of somebody who has come late may still be loading its numbers.
        const bool isKnown = IsFromThisDevice() || weapon.DR > 0;
        // A usual fuse of 0 stays 0 whatever ET says, so a bullet that explodes on a hit does not
        // get a fuse.
        if (isKnown) charge = {weapon.DR, charge.fuse > 0 ? weapon.ET : 0};
    }
    damageRadius = charge.radius;
    launchTime = Time::Now();
    fuseEnd = charge.fuse > 0 ? launchTime + charge.fuse : 0;
    isStopped = isExploded = false;
    launchVelocity = object->Forward() * flySpeed;
    flightTime = 0;
    bulletTrail->isDrawing = true;
    bulletTrail->Clear();
}

float ArcBullet::SecondsInFlight() const { return static_cast<float>(Time::Now() - launchTime); }

void ArcBullet::LateUpdate() {
    const double now = Time::Now();
    // Stands before the test of isStopped, because the fuse of a bullet that lies or sticks
    // somewhere burns on.
    if (fuseEnd > 0 && now >= fuseEnd) {
        fuseEnd = 0;
        return Gameplay::Current->IsPlaying() ? Explode() : Vanish();
    }
    if (isStopped || now == launchTime) return;
    if (object->Position().y <= minHeight) return OnLeftMap();
    // The first step jumps ahead: at a speed of 35 and a time scale of 1 it begins 1.75 / 35 =
    // 0.05 seconds along the arc.
    if (flightTime == 0) flightTime = startCheckRange / (flySpeed * TimeScale(0));
    flightTime += Time::Delta() * TimeScale(SecondsInFlight());
    // Each place is worked out from the launch, not from the last place. The sign is turned
    // because Arc pulls down with values above 0, so a negative bulletGravity makes the bullet
    // fall.
    Fly(Arc{startPos, launchVelocity, -bulletGravity}.At(flightTime));
}

void ArcBullet::Fly(Vec3 to) {
    constexpr float safeSeconds = 1;  // for its shooter
    const Vec3 way = to - object->Position();
    const float length = Length(way);
    // Must come before the sweep, which goes along Forward(). A way of length 0 has no direction
    // to look in.
    if (length > 0) object->SetRotation(Look(way));
    lastHit = Sweep(object->Forward(), length, flightTime <= safeSeconds ? OwnBody() : nullptr);
    // Ends at the hit, so a zone behind a wall is not entered.
    LookForZone(object->Forward(), lastHit ? lastHit.distance : length);
    if (lastHit) {
        // The bullet has not moved yet; the handler of the hit places it, as Arrow does with
        // lastHit.point.
        DispatchHit();
    } else {
        object->SetPosition(to);
    }
}

// Its shooter looks past the corner beside him along a line: its ball may brush that corner, and what it has
// brushed no longer stops the ball.
Hit ArcBullet::SweepAll(Vec3 direction, float length, float radius, const Ref<Object>& except) const {
    constexpr float beside = 3;  // metres
    const Vec3 from = object->Position();
    const CastFilter filter{.layers = obstacles, .except = except};
    const Hit ball = Physics::CastSphere(from, radius, direction, length, filter);
    // The ball only brushes when a thin ray gets past the spot: for a hit at 1 metre with radius
    // 0.06 the ray must be free for 1.24 metres.
    const bool brushes = Length(from - startPos) < beside &&
                         !Physics::CastRay(from, direction, ball.distance + 4 * radius, filter);
    // After a brush the thin ray still finds what lies straight ahead.
    return ball && !brushes ? ball : Physics::CastRay(from, direction, length, filter);
}

// Its ball reaches through walls and shields.
Hit ArcBullet::SweepBodies(Vec3 direction, float length, float radius, const Ref<Object>& except) const {
    const Vec3 from = object->Position();
    const Hit body = Physics::CastSphere(from, radius, direction, length,
                                         {.layers = MaskOf(MatchLayer::PlayerBody), .except = except});
    // The line runs from the middle of the ball to the touched point, so ground or a shield
    // between them discards the hit.
    const bool isCovered =
        body &&
        Physics::CastLine(from, body.point, {.layers = MaskOf(MatchLayer::Ground, MatchLayer::Shield)});
    return isCovered ? Hit() : body;
}

void ArcBullet::Stop() {
    isStopped = true;
    bulletTrail->isDrawing = false;
}

void ArcBullet::Explode() {
    if (isExploded || !Gameplay::Current->IsPlaying()) return;
    isExploded = true;
    const Vec3 center = ExplosionCenter();
    if (Owner) {
        HitReports::TellExplosion(
            *Owner, {.center = center, .radius = damageRadius, .weapon = weaponIndex, .bulletId = BulletId});
    }
    ShowExplosion(center);
}

void ArcBullet::ReplayExplosion(Vec3 point) {
    if (isExploded) return;
    isExploded = true;
    // Shifts the bullet by the gap between its own explosion centre and the given point, so that
    // the centre, not the origin of the object, lands there.
    object->SetPosition(object->Position() + point - ExplosionCenter());  // here it may have flown otherwise
    ShowExplosion(point);
}

void ArcBullet::ShowExplosion(Vec3 point) {
    if (isInSpecialEnviroment) {
        // The splash takes its height from where the bullet entered, not from how deep it is now.
        Tell(&EffectController::PlayExplosionInWater, Vec3{point.x, environmentEntryPoint.y, point.z},
             nullptr);
    } else {
        Tell(&EffectController::PlayUltimateExplosion, explosionPoint, particle_explosionRadius, nullptr,
             explosionSound);
    }
    Vanish();
}

void ArcBullet::Vanish() {
    // Both flags are set before the release, so a late update or replay does nothing until
    // StartFlight clears them.
    isStopped = isExploded = true;
    Release();
}
