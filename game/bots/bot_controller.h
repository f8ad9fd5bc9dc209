#pragma once

#include "game/match/player_in_gameplay.h"
#include "game/player/player_effects.h"

class BotBrain;
class BotMovement;
class BotWeapons;
using PlayerHitNews = struct Respond37;

/// A player that the program moves: its life in the match. The server decides about its health, as it does
/// for people. The components beside it decide what it wants, where it goes and how it shoots; each keeps its
/// own state.
class BotController : public Component, public IPlayerInGameplay {
public:
    Ref<BotController> AsBot() override { return this; }
    int PlayerKind() const override { return KindBot; }
    Ref<Object> RootTransform() const override { return object; }

    Task<> SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) override;
    void Respawn(const std::string& nickname, Vec3 position, Vec3 eulerAngles) override;
    int DeathCount = 0;

    bool TakeHit(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker, bool fromEnemy) override;
    void Gallop(bool gallops) override;

    void PushBackByShockWave(int flag, Vec3 origin, float level) override;
    void PushBackByTransfer(Vec3 origin) override;
    void PushBackByExplosion(Vec3 origin, bool shakeCamera) override;

    void PlayFootstepSound() override;

    // ---- For the components beside it
    const Ref<BotMovement>& Movement() const { return movement; }
    const Ref<PlayerGameplayAnimationController>& Animation() const { return animationController; }
    using IPlayerInGameplay::Hold;
    using IPlayerInGameplay::PlayClip;
    using IPlayerInGameplay::PlayShot;
    using IPlayerInGameplay::PlaySound;

private:
    void OnCreated() override;
    void OnEnabled() override { ShowWeaponInHand(); }
    void Update() override;

    void TakePlayerData();
    void BeginLifeAt(Vec3 position, Vec3 eulerAngles);
    void TellFall();
    void OnLanded() { PlayerEffects::Show(playerEffects->pushBackFx, false); }
    void Die(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition) override;
    Task<> RespawnCountdown();
    void OnGameplayOver();

    // Set in the template
    float pushBackAngle = 75, explosionPushBackAngle = 75;
    Vec2 explosionForceRange{4, 8};  // farthest and nearest

    Ref<BotBrain> brain;
    Ref<BotMovement> movement;
    Ref<BotWeapons> weapons;
    bool hasFallen = false;  // off the map
};
