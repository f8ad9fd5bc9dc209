#pragma once

#include <deque>

#include "engine/physics/body.h"
#include "game/match/player_in_gameplay.h"
#include "game/remote/sync_other_player_data.h"
#include "game/weapons/environment_interaction.h"

using OtherPlayerMovedNews = struct Respond36;

/// A person on another device. He does here what his device tells, a moment later; the server decides about
/// his health. Each topic has a source file of its own.
class RemotePlayerController : public Component, public IPlayerInGameplay, public IEnvironmentReceiver {
public:
    Ref<RemotePlayerController> AsRemotePlayer() override { return this; }
    int PlayerKind() const override { return KindRemotePlayer; }
    Ref<Object> RootTransform() const override { return object; }

    // ---- Its life
    Task<> SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) override;
    void Respawn(const std::string& nickname, Vec3 position, Vec3 eulerAngles) override;
    int DeathCount = 0;
    void HealBySkill(int hp) override;
    void EndLatent() override { SetLatentLook(false, true); }

    // ---- What his device tells
    void ReceiveMoveData(const Shared<OtherPlayerMovedNews>& message) override;
    void EnqueueMoveSamples(const Shared<OtherPlayerMovedNews>& message, bool respawns) override;
    /// This device may have missed how his flight, roll, dash or shots have ended.
    void CatchUp();

    // His device moves him.
    void PushBackByShockWave(int, Vec3, float) override {}
    void PushBackByTransfer(Vec3) override {}
    void PushBackByExplosion(Vec3, bool) override {}

    void OnEnterEnvironment(const Ref<EnvironmentInteraction>& zone) override { EnterZone(*zone); }
    void OnExitEnvironment(const Ref<EnvironmentInteraction>&) override;
    void PlayFootstepSound() override;

private:
    void OnCreated() override;
    void OnEnabled() override { ShowWeaponInHand(); }
    void Update() override;

    bool IsEnemy() const;

    // ---- Life
    Task<> EnterMatch(std::string nickname);
    void Appear();  // its object may have been away
    void Place(Vec3 position, Vec3 eulerAngles);
    void TakeFirstWeapon();
    void ApplyTeamLook();
    void SetLatentLook(bool on, bool withEffect);
    void FadeWithDistance();
    void Die(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition) override;
    Routine PlayDeathSequence(Ref<CharacterWeaponInGameplay> killerWeapon, Vec3 hitPosition);
    void Fall();
    void OnMatchOver();

    // ---- Samples
    SyncOtherPlayerData ReadSample(std::string_view deeds, std::string_view rotation, std::string_view motion,
                                   int& team);
    void ReadDeed(SyncOtherPlayerData& sample, const std::vector<std::string_view>& fields);
    void OnTeamInfoRefreshed(int key, int result, const std::string& name);

    // ---- Playback
    void AdvancePlayback();
    void RestWhenSilent();
    void KeepUp();
    void ReachHead();
    void ApplyHeadVelocity();
    void Reach(const SyncOtherPlayerData& sample);
    void SkipHead();
    void Run(Vec3 velocity);
    void StopRunning();
    void ApplyRotation(Vec3 eulerAngles);
    void Glide();
    Vec3 NextStep(float seconds) const;
    void CheckGround();
    bool FindGround();  // false: he is above it
    bool HasTop(const Hit& ground) const;
    bool StaysAtHeight() const;
    void Land();

    // ---- What he does
    void ApplySampleAction(const SyncOtherPlayerData& sample);
    void ReplayShot(const std::vector<Vec3>& directions, int firstBulletId);
    void StopShooting();
    bool HoldsWeapon() const;
    void SwitchWeapon(int index, bool isSilent);
    void EndDeeds();
    void EndMoves();
    void BeginDash(SkillType skill, SoundId sound, float length);
    void EndDash();
    void Fly(FlyState state, void (Wing::*pose)());
    void LeaveFlight();

    // Set in the template
    LayerMask groundLayerMask = 1;
    float groundMaxDistance = 0.25f;
    float opacityLocalPlayer = 0.4f;  // of a friend who hides
    float opacityEnemy = 0.2f;        // of an enemy who hides near by

    Ref<Body> physicsBody;
    bool HasSpawned = false;

    std::deque<SyncOtherPlayerData> MoveSamples;  // the oldest first
    int AnnouncedWeaponIndex = 0;                 // the last one that a sample has told

    // Between two samples. The playback clock is the time of the samples at the start of the way.
    double SegmentStartTime = 0;
    double PlaybackClock = 0;
    float spareTime = 0;  // that was left of his movement, at least, whenever more came lately
    Vec3 SegmentStartPosition, SegmentStartRotation;
    double segmentSyncTime = 0;  // of the sample where the way begins
    Vec3 AppliedRotation;

    // Where he is by what has been told, and how far from there he is shown
    Vec3 toldPosition, lastToldPosition, toldVelocity, drift;
    float lastToldYaw = 0, toldTurning = 0, yawDrift = 0;  // degrees, and degrees a second
    Vec3 dashStart;
    float dashLength = 0;
    std::string CurrentVelocityText;
    bool IsMovingByVelocity = false, IsRunAnimating = false;
    bool isSilent = false;  // nothing has been heard of him for a while
    bool IsGrounded = false;
    bool isShooting = false;
    bool hasFlown = false;       // since he last stood on the ground
    bool mayHaveLanded = false;  // from a flight that is still shown
    float groundHeight = 0;      // below him
    float height = 0;            // that has been told since then, by his clock
    double heightSince = 0;
};
