#pragma once

#include "engine/draw/line_renderer.h"
#include "game/weapons/bullet.h"

/// Flies straight, and draws a line behind itself.
class GunBullet : public Bullet {
public:
    void ReplayHitPlayer(const Ref<Collider>& bodyPart, Vec3 point) override;
    void ReplayHitObject(const Ref<Object>& target, Vec3 point) override;

protected:
    void OnCreated() override;
    void LateUpdate() override;
    void StartFlight() override;

    void OnHitSky() override { EndFlight(); }
    void OnHitObstacle() override;
    void OnHitPlayerBody() override;
    void OnHitHealMachine() override;
    void OnHitShield() override;
    void OnHitSnare() override;

    virtual void LeaveBarrel();
    void EndFlight();
    virtual void Vanish() { Release(); }
    virtual bool ShowsHits() const { return !isInSpecialEnviroment; }  // water has its splash already
    virtual bool HitsSoftly(int victimTeam) const { return IsFriend(victimTeam); }

    Ref<LineRenderer> bulletTrail;

private:
    void Fly(float length);
    void DrawTrail(Vec3 end);

    float startFlyCheckRange = 10;  // its first step, which nobody sees
    float lifeTime = 5;
    float trailLength = 6;
    Ref<AudioSource> audioSourceFly;
    enum class Flight { InBarrel, Flying, Ended } flight = Flight::Ended;
    long firstFrame = 0;  // of its flight
    double launchTime = 0;
};

class SMGBullet : public GunBullet {};

/// Its trail begins at the hand of the shooter, and stays for a moment.
class SniperBullet : public GunBullet {
protected:
    void StartFlight() override;
    void LateUpdate() override;
    void LeaveBarrel() override;
    void Vanish() override;
    bool ShowsHits() const override { return true; }
    bool HitsSoftly(int victimTeam) const override { return !IsFromThisDevice() || IsFriend(victimTeam); }

private:
    void ShowTrail(float share);

    Color trailStartColor, trailEndColor{1, 1, 1, 0};
    float trailStartWidth = 0.05f, trailEndWidth = 0.2f;
    double fadeStart = 0;  // 0: it does not fade
};
