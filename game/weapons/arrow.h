#pragma once

#include "game/weapons/arc_bullet.h"

/// Sticks to what it meets, and explodes there when its fuse has burnt down, or when that vanishes.
class Arrow : public ArcBullet {
public:
    // The point is relative to what it sticks to.
    void ReplayHitPlayer(const Ref<Collider>& bodyPart, Vec3 point) override;
    void ReplayHitObject(const Ref<Object>& target, Vec3 point) override;

protected:
    void OnDisabled() override { Explode(); }
    void StartFlight() override;
    float TimeScale(float seconds) const override;
    Hit Sweep(Vec3 direction, float length, const Ref<Object>& except) const override;
    Charge UsualCharge() const override { return {4, 2}; }

    void OnHitSky() override { Explode(); }
    void OnHitObstacle() override;
    void OnHitPlayerBody() override;
    void OnHitHealMachine() override;
    void OnHitShield() override;

private:
    void StickTo(const Ref<Object>& target);
    void PlaySound() const;
    void Tell(const std::string& name, std::uint8_t part) const;

    Ref<Object> bombEffect;  // grows when it sticks
    Ref<AudioSource> audioSource;
};
