#pragma once

#include "engine/draw/mesh_renderer.h"
#include "engine/physics/body.h"
#include "game/weapons/arc_bullet.h"

/// Bounces off the first thing that it meets, or falls before who is in its way, rolls on by itself, and
/// explodes when its fuse has burnt down.
class Grenade : public ArcBullet {
public:
    void ReplayHitPlayer(const Ref<Collider>&, Vec3) override {}
    void ReplayHitObject(const Ref<Object>&, Vec3) override {}

protected:
    void StartFlight() override;
    float TimeScale(float seconds) const override;
    Hit Sweep(Vec3 direction, float length, const Ref<Object>& except) const override;
    Charge UsualCharge() const override { return {5, 2}; }
    Vec3 ExplosionCenter() const override { return object->Position() + Vec3{0, 0.5f, 0}; }

    void OnLeftMap() override {}
    void OnHitSky() override { Bounce(true); }
    void OnHitObstacle() override { Bounce(!isInSpecialEnviroment); }
    void OnHitPlayerBody() override;
    void OnHitHealMachine() override { Bounce(true); }
    void OnHitShield() override { Bounce(true); }

private:
    void Bounce(bool turnsBack);
    void RollOn(Vec3 velocity);

    void LookLikeWeapon() const;

    Ref<Body> grenadeRigidbody;
    Ref<MeshRenderer> model;
    Ref<SphereCollider> shape;
    float speedDecreaseAfterCollision = 0.5f;
};
