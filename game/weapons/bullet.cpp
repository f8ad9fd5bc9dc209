/*
 * Holds what projectiles share: filing under the owner's name and a number, the search for water,
 * and the choice of a hit handler. Launch gets a new number, while LaunchRemote uses the one it is
 * given. Both run Begin first, because it sets the name that filing needs, and StartFlight once
 * the bullet is filed.
 */
#include "game/weapons/bullet.h"

#include "game/match/gameplay.h"
#include "game/match/match_layers.h"

COMPONENT(Bullet, flySpeed, bulletGravity)

void Bullet::Launch(int weaponIndex, const Ref<IPlayerInGameplay>& owner) {
    Begin(weaponIndex, owner);
    BulletId = Gameplay::Current->Flying.RegisterBullet(ownerName, this);
    StartFlight();
}

void Bullet::LaunchRemote(int weaponIndex, const Ref<IPlayerInGameplay>& owner, int bulletId) {
    Begin(weaponIndex, owner);
    BulletId = bulletId;
    auto& flying = Gameplay::Current->Flying;
    flying.RegisterBulletWithId(ownerName, this, bulletId);
    StartFlight();
    // An end that came in before the bullet did is run only now, when the bullet is filed and
    // flying.
    if (const auto end = flying.TakeEarlyEnd(ownerName, bulletId)) end(*this);
}

void Bullet::Begin(int weaponIndex, const Ref<IPlayerInGameplay>& owner) {
    this->weaponIndex = weaponIndex;
    Owner = owner;
    // Kept apart from Owner, so that Release and IsFriend still work when the player has left.
    ownerName = owner->Nickname;
    ownerTeam = owner->TeamId;
    startPos = object->Position();
    lastHit = {};
    isInSpecialEnviroment = false;
}

void Bullet::LookForZone(Vec3 direction, float length) {
    // One entry is enough until OnExitEnvironment clears the flag.
    if (isInSpecialEnviroment) return;
    const Hit surface = Physics::CastRay(object->Position(), direction, length,
                                         {.layers = MaskOf(MatchLayer::Zone), .triggers = true});
    const auto zone = surface ? surface.collider->object->Get<EnvironmentInteraction>() : nullptr;
    if (!zone) return;
    environmentEntryPoint = surface.point;
    zone->OnProjectileEnter(surface.point);
    OnEnterEnvironment(zone);
}

void Bullet::DispatchHit() {
    if (!Gameplay::Current->IsPlaying()) return;
    // Without a hit there is no collider to read a layer from.
    if (!lastHit) return OnHitSky();
    switch (static_cast<MatchLayer>(lastHit.collider->layer)) {
        case MatchLayer::Sky:
            return OnHitSky();
        case MatchLayer::PlayerBody:
            return OnHitPlayerBody();
        case MatchLayer::HealMachine:
            return OnHitHealMachine();
        case MatchLayer::Shield:
            return OnHitShield();
        case MatchLayer::Snare:
            return OnHitSnare();
        default:
            return OnHitObstacle();
    }
}

void Bullet::Release() { Gameplay::Current->Flying.ReleaseBullet(this, ownerName, BulletId); }
