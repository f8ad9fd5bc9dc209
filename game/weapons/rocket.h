/*
 * Turns every kind of hit, met in flight or replayed from another device, into one explosion by
 * way of ExplodeAt.
 */
#pragma once

#include "game/weapons/arc_bullet.h"

/// Explodes on whatever it meets. It becomes slower and thinner in its first second.
class Rocket : public ArcBullet {
public:
    // The point is the one that was told, so the explosion does not depend on where the rocket is
    // here.
    void ReplayHitPlayer(const Ref<Collider>&, Vec3 point) override { ExplodeAt(point); }
    void ReplayHitObject(const Ref<Object>&, Vec3 point) override { ExplodeAt(point); }

protected:
    float TimeScale(float seconds) const override;
    Hit Sweep(Vec3 direction, float length, const Ref<Object>& except) const override;
    Charge UsualCharge() const override { return {4.5f, 0}; }

    // The rocket's own position serves here, where the others use lastHit.
    void OnHitSky() override { ExplodeAt(object->Position()); }
    void OnHitObstacle() override { ExplodeAt(lastHit.point); }
    void OnHitPlayerBody() override { ExplodeAt(lastHit.point); }
    void OnHitHealMachine() override { ExplodeAt(lastHit.point); }
    void OnHitShield() override { ExplodeAt(lastHit.point); }

private:
    void ExplodeAt(Vec3 point);
};
