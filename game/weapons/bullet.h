#pragma once

#include "engine/physics/physics.h"
#include "engine/sound/audio_source.h"
#include "game/match/player_in_gameplay.h"
#include "game/weapons/environment_interaction.h"

/// Anything that is shot or thrown to hurt. It is filed with the match under its owner and its number, so
/// that what the server tells of it finds it, until it goes back to its pool.
class Bullet : public Component, public IEnvironmentReceiver {
public:
    // Its weapon has placed it and turned it into the direction of the shot.
    void Launch(int weaponIndex, const Ref<IPlayerInGameplay>& owner);  // by somebody whom this device moves
    void LaunchRemote(int weaponIndex, const Ref<IPlayerInGameplay>& owner, int bulletId);

    // What it has done on the device of the shooter.
    virtual void ReplayHitPlayer(const Ref<Collider>& bodyPart, Vec3 point) = 0;
    virtual void ReplayHitObject(const Ref<Object>& target, Vec3 point) = 0;
    virtual void ReplayExplosion(Vec3 /*point*/) {}

    void OnEnterEnvironment(const Ref<EnvironmentInteraction>&) override { isInSpecialEnviroment = true; }
    void OnExitEnvironment(const Ref<EnvironmentInteraction>&) override { isInSpecialEnviroment = false; }

    Ref<IPlayerInGameplay> Owner;  // none when the player has left meanwhile
    int BulletId = 0;
    float flySpeed = 90;        // units a second
    float bulletGravity = -45;  // of those that fly in an arc

protected:
    virtual void StartFlight() = 0;

    /// Shows where it enters water on this way, and remembers the place.
    void LookForZone(Vec3 direction, float length);
    /// Calls the handler for what it has hit last, while the match goes on.
    void DispatchHit();
    virtual void OnHitSky() = 0;  // or nothing at all
    virtual void OnHitObstacle() = 0;
    virtual void OnHitPlayerBody() = 0;
    virtual void OnHitHealMachine() = 0;
    virtual void OnHitShield() = 0;
    virtual void OnHitSnare() = 0;

    bool IsFromThisDevice() const { return Owner && Owner->IsLocal(); }
    bool IsFriend(int teamId) const { return teamId == ownerTeam; }
    /// For casts that must not meet the one who has shot.
    Ref<Object> OwnBody() const { return Owner ? Owner->RootTransform() : nullptr; }
    void Release();

    int weaponIndex = 0;
    Vec3 startPos;
    Hit lastHit;
    bool isInSpecialEnviroment = false;
    Vec3 environmentEntryPoint;  // on the surface of the water

private:
    void Begin(int weaponIndex, const Ref<IPlayerInGameplay>& owner);

    std::string ownerName;
    int ownerTeam = 0;
};
