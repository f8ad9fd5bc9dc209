#include "game/weapons/grenade.h"

#include "game/data/remote_config_manager.h"
#include "game/match/match_layers.h"
#include "game/player/fade_in_out.h"
#include "game/weapons/shooting_weapon.h"

COMPONENT(Grenade, grenadeRigidbody, model, shape, speedDecreaseAfterCollision)

void Grenade::StartFlight() {
    grenadeRigidbody->SetKinematic(true);
    ArcBullet::StartFlight();
    LookLikeWeapon();
}

/// As in the hand: the last one who threw it may have had another kind.
void Grenade::LookLikeWeapon() const {
    const auto& weapons = Owner->Weapons;
    if (!model || weaponIndex < 0 || weaponIndex >= std::ssize(weapons) || !weapons[weaponIndex]) return;
    const auto weapon = weapons[weaponIndex].As<ShootingWeapon>();
    const auto original = weapon ? weapon->bulletTemplate.As<Grenade>() : nullptr;
    if (original) model->mesh = original->model->mesh;
    const auto held = weapons[weaponIndex]->object->GetBelow<MeshRenderer>();
    if (!held) return;
    const auto fade = Owner->RootTransform()->Get<FadeInOut>();
    model->SetMaterials(fade ? fade->WholeLook(*held) : held->Materials());
}

float Grenade::TimeScale(float) const { return RemoteConfigManager::Config->GUTS; }

Hit Grenade::Sweep(Vec3 direction, float length, const Ref<Object>& except) const {
    return SweepAll(direction, length, shape->radius, except);
}

void Grenade::Bounce(bool turnsBack) {
    launchVelocity.y -= bulletGravity * flightTime;
    launchVelocity = launchVelocity * speedDecreaseAfterCollision;
    if (turnsBack) launchVelocity = Unit(Reflect(object->Forward(), lastHit.normal)) * Length(launchVelocity);
    RollOn(launchVelocity);
}

/// To the feet, where it hurts as much.
void Grenade::OnHitPlayerBody() {
    constexpr float speed = 0.5f;  // back
    RollOn(Level(lastHit.normal) * speed);
}

/// From where it touches, so that it rolls to the same place on fast and slow devices.
void Grenade::RollOn(Vec3 velocity) {
    isStopped = true;
    object->SetPosition(object->Position() + object->Forward() * lastHit.distance);
    grenadeRigidbody->SetKinematic(false);
    grenadeRigidbody->SetVelocity(velocity);
}
