#pragma once

#include "engine/data/any.h"
#include "engine/physics/character_movement.h"
#include "engine/time/routine.h"
#include "game/match/player_in_gameplay.h"
#include "game/player/aim_indicators.h"
#include "game/player/local_player_flight.h"
#include "game/player/local_player_skills.h"
#include "game/player/local_player_weapons.h"
#include "game/player/player_body.h"
#include "game/weapons/environment_interaction.h"
#include "rules/combat.h"

class MoveReporter;
using PlayerHitNews = struct Respond37;

/// The hero of the person at this device. The HUD, the camera and the aiming aids drive it; the match
/// controller tells what the server has decided about it. It lives, runs and is thrown; the components beside
/// it fly, shoot and use skills, and each keeps its own state.
class LocalPlayerController : public CharacterMovement,
                              public IPlayerInGameplay,
                              public IEnvironmentReceiver {
public:
    Ref<LocalPlayerController> AsLocalPlayer() override { return this; }
    int PlayerKind() const override { return KindLocalPlayer; }
    Ref<Object> RootTransform() const override { return object; }
    float BodyHeight() const { return body->moveCollider->height; }

    // ---- Its life

    /// Counts from the next spawn on.
    void SetMaxHp(int value) { MaxHp = value; }
    Task<> SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) override;
    void Respawn(const std::string& nickname, Vec3 position, Vec3 eulerAngles) override;
    /// When the connection is lost.
    void StopAll();
    int deathCount = 0;

    bool TakeHit(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker, bool fromEnemy) override;
    bool TakeFallDamage(int hp) override;
    void Gallop(bool gallops) override;
    void EndLatent() override { SetLatent(false, true); }

    // ---- Movement

    /// Whether it may start something new now.
    bool CanAct() const;
    bool isJumping = false;

    /// The joystick: of length 1, or zero.
    void SetMoveInput(float x, float y);
    void StopMoveInput();
    void MarkMoveStart();
    void Jump();
    void Spin();

    // The camera leads the body.
    void SetLookAngles(float pitch, float yaw, float roll);
    void FaceAimPoint(const Ref<Object>& aimPoint);
    /// How far above its place it is seen, after a step.
    float LookLift() const { return lookLift; }
    /// It is not in the way of a camera that comes near, or is held from going so far to its side.
    void FadeBefore(Vec3 eye, float shoulder);

    // Flight with a wing
    void StartFly() { flight->StartFly(); }
    void FlyDown() { flight->FlyDown(); }
    void ResumeFlyForward() { flight->ResumeFlyForward(); }
    void EndFly() { flight->EndFly(); }
    void StopWingFlight() { flight->StopWingFlight(); }

    void PushBackByShockWave(int fromEnemy, Vec3 origin, float level) override;
    void PushBackByTransfer(Vec3 origin) override;
    void PushBackByExplosion(Vec3 origin, bool shakeCamera) override;

    void OnEnterEnvironment(const Ref<EnvironmentInteraction>& zone) override;
    void OnExitEnvironment(const Ref<EnvironmentInteraction>& zone) override;

    void PlayFootstepSound() override;

    // ---- Weapons

    bool CanFire() const { return weapons->CanFire(); }
    bool IsWeaponReady() const { return CurrentWeapon && CurrentWeapon->CanShoot(); }
    bool IsNotFlying() const;
    /// Each frame while a fire button is held. In snap-shoot zoom some weapons fire only when forced, which
    /// is when the button is released.
    void StartFire(bool force) { weapons->StartFire(force); }
    void EndFire() { weapons->EndFire(); }
    void RememberTap() { weapons->RememberTap(); }
    bool HasTap() const { return weapons->HasTap(); }

    bool CanReload() const { return weapons->CanReload(); }
    void ReloadWeapon(int weaponId, float reloadTime) override;
    void RestoreWeaponAmmo(int weaponIndex, int ammo, std::int64_t reloadStart) {
        weapons->RestoreWeaponAmmo(weaponIndex, ammo, reloadStart);
    }
    void RefillAllWeapons() { weapons->RefillAllWeapons(); }
    /// Weapons that a skill needs are there at once.
    void ChangeWeapon(int index, bool isSkipAnimationChangeWeapon) {
        weapons->ChangeWeapon(index, isSkipAnimationChangeWeapon);
    }

    void SetAimIndicator(bool on) { weapons->SetAimIndicator(on); }
    Ref<Object> GetIndicator(int index) const { return indicators->At(index); }

    // ---- Class skills, once the server has allowed them. IsDashing tells that one leads the player.

    void UseSkill(const Shared<SkillRecord>& rainOfArrows) { skills->UseSkill(rainOfArrows); }
    void EnableLatent() { SetLatent(true, true); }
    void SetLatent(bool enable, bool playEffect) { skills->SetLatent(enable, playEffect); }
    void UseShockWaveSkill() { skills->UseShockWaveSkill(); }
    void UseMachineHealSkill(int level) { skills->UseMachineHealSkill(level); }
    void UseSnareSkill() { skills->UseSnareSkill(); }
    void UseKnifeSkill() { skills->UseKnifeSkill(); }
    void UseTransferSkill() { skills->UseTransferSkill(); }

    // ---- For the components beside it

    Vec3 FacingAngles() const { return facingEulerAngles; }
    bool IsMoving() const { return isMoving; }
    /// By a skill, until it lands.
    bool IsThrown() const;
    /// Where the joystick leads in the world.
    Vec3 WorldInput() const { return object->Rotation() * moveInput; }
    static bool IsFireHeld();

    using IPlayerInGameplay::animationController;
    using IPlayerInGameplay::buffs;
    using IPlayerInGameplay::EndShots;
    using IPlayerInGameplay::Hold;
    using IPlayerInGameplay::PlayClip;
    using IPlayerInGameplay::playerEffects;
    using IPlayerInGameplay::PlayJumpDust;
    using IPlayerInGameplay::PlayShot;
    using IPlayerInGameplay::PlaySound;
    using IPlayerInGameplay::SetFlyState;
    using IPlayerInGameplay::ShowLatent;
    using IPlayerInGameplay::wing;

private:
    void OnCreated() override;
    void OnStarted() override;
    void OnEnabled() override { ShowWeaponInHand(); }
    void FixedUpdate() override;
    void Update() override;

    bool IsPlaying() const;
    /// It stays where it is, and falls where there is no ground.
    void StandStill();
    void OnGameplayOver();

    // ---- Life
    void Place(Vec3 position, Vec3 eulerAngles);
    void BeginOwnLife();
    void Die(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition) override;
    void HideDeadBody() override;
    void TellDeath(Any hit);
    void SetHp(float hp) override;
    void ShowHp() override;
    void FeelHit(const Ref<IPlayerInGameplay>& attacker);

    // ---- Movement
    void GlideOverSteps();
    void UpdateGroundState();
    bool HoldsWeapon() const;
    void Move();
    void Dash();
    void Roll();
    void NoteMotion();
    void NoteHeading();
    void ShowMoving();
    float WantedSpeed() const;
    float SpinSpeed() const;
    float RunSpeed() const;
    void OnCharacterJumped();
    void OnCharacterLanded();
    void EndJump();
    Routine SpinRoutine();
    void LoseSpinSpeed();
    void Throw(Vec3 velocity);

    // Set in the template
    LayerMask groundLayerMask = 1;
    float maxSafeHeight = 5;
    int spinDurationInMillisecond = static_cast<int>(spinSeconds * 1000);
    Vec2 explosionForceRange{4, 8};  // farthest and nearest
    Vec3 explosionForceLimit{14, 14, 14};
    float explosionPushBackAngle = 75, pushBackAngle = 60;

    Ref<MoveReporter> reporter;
    Ref<LocalPlayerFlight> flight;
    Ref<LocalPlayerWeapons> weapons;
    Ref<LocalPlayerSkills> skills;
    Ref<AimIndicators> indicators;

    // Movement
    Vec3 moveInput;                                      // of the joystick: x, 0, y
    Vec3 moveVelocity;                                   // where that leads in the world
    int moveInputAngleStep = 0, spinDirectionAngle = 0;  // 0, 90, -90 or -180 degrees to the left
    float spinLeft = 0;                                  // seconds of the roll
    float gallopSpeed = -1;                              // while it gallops
    bool isMoving = false;
    float fallStartHeight = 0;
    bool fallsDeep = false;
    double jumpStartTime = 0;
    Vec3 facingEulerAngles;
    float yawStep = 0;            // of the last turn
    std::optional<Vec3> stoodAt;  // in the last frame
    float lookLift = 0, lookLiftSpeed = 0;

    PushBackType pushBackType = PushBackType::None;
    bool landingNoticePending = false;  // after a jump that an explosion has boosted
};
