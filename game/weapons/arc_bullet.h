#pragma once

#include "engine/draw/trail_renderer.h"
#include "game/data/sound_data.h"
#include "game/match/match_layers.h"
#include "game/weapons/bullet.h"

/// Flies in an arc, and hurts by its explosion.
class ArcBullet : public Bullet {
public:
    void ReplayExplosion(Vec3 point) override;

protected:
    void OnCreated() override;
    void LateUpdate() override;
    void StartFlight() override;

    /// Seconds of the arc for one second of the game, so long after the launch.
    virtual float TimeScale(float /*seconds*/) const { return 1; }
    /// What it meets on the next piece of its way.
    virtual Hit Sweep(Vec3 direction, float length, const Ref<Object>& except) const = 0;
    /// All that stops a shot; and bodies, which are easier to hit.
    Hit SweepAll(Vec3 direction, float length, float radius, const Ref<Object>& except) const;
    Hit SweepBodies(Vec3 direction, float length, float radius, const Ref<Object>& except) const;
    float SecondsInFlight() const;
    /// It has fallen below the map.
    virtual void OnLeftMap() { DispatchHit(); }

    /// Snares lie on the ground and do not stop it.
    static constexpr LayerMask obstacles = shotLayers & ~MaskOf(MatchLayer::Snare);
    void OnHitSnare() override {}

    /// Tells of all that its explosion reaches, shows it and is gone. Only once, and only in a match.
    void Explode();
    virtual Vec3 ExplosionCenter() const { return explosionPoint->Position(); }
    virtual void Stop();

    struct Charge {
        float radius, fuse;  // seconds; 0: it explodes when it hits
    };
    /// Of all but the person at this device, whose weapon knows its own.
    virtual Charge UsualCharge() const = 0;

    float bulletRadius = 0.06f;
    Ref<TrailRenderer> bulletTrail;
    Vec3 launchVelocity;
    float flightTime = 0;  // along the arc
    bool isStopped = false;

private:
    void Fly(Vec3 to);
    void ShowExplosion(Vec3 point);
    void Vanish();

    float startCheckRange = 1.75f;  // its first step
    float particle_explosionRadius = 3;
    Ref<Object> explosionPoint;
    SoundId explosionSound = SoundId::bullet_explosion;
    float minHeight = 0;  // of the map
    float damageRadius = 0;
    bool isExploded = true;
    double launchTime = 0;
    double fuseEnd = 0;  // 0: none burns
};
