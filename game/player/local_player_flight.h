#pragma once

#include "engine/physics/physics.h"
#include "game/player/player_gameplay_animation_controller.h"

class LocalPlayerController;
class MoveReporter;

/// What has knocked a player out of forward flight, and whether a blow can.
ENUM(WingLockState, Cannot_Lock = -1, Can_Lock, Lock_By_Bullet, Lock_By_Skill)

/// The hero of this device flies with a wing: up, forward, and down again.
class LocalPlayerFlight : public Component {
public:
    /// Once, when it has its wing.
    void ReadWing();

    void StartFly();
    void FlyDown();
    void ResumeFlyForward();
    void EndFly();

    // It falls while it shoots, and flies on afterwards.
    void StopWingFlight();
    void FlyOnAfterShots();

    /// Each frame of a flight. Where it goes now.
    Vec3 Steer();
    /// Each frame. Who lies on the air reaches far ahead, and is shown farther back.
    Vec3 BodyPlace();
    /// Turning leans the body against the turn.
    void Lean(float yawStep);
    void OnGround();
    /// With folded wings, also in the air.
    void FoldWing();

    /// False when nothing can do so now. Half a second later it flies on, and for as long again it is safe.
    bool KnockOut(WingLockState lock);
    /// Nothing that a blow has begun goes on.
    void ForgetBlows();

private:
    void OnCreated() override;

    bool IsAtGround() const;
    bool SpeedsAhead() const;
    void StartFlyForward();
    void FlyOn();
    void Glide(FlyState state);
    void Land();
    bool IsLocked() const { return wingLockState >= WingLockState::Lock_By_Bullet; }
    void ScheduleWingRelease();
    void ReleaseWingLock();

    // Set in the template
    LayerMask groundLayerMask = 1;
    Vec3 bodyLocalPositionWhenFly{0, -0.1f, -0.45f};
    float flyRotateDirection = 20, flyRotateLerpSpeed = 0.02f, flyRotateAnglesMinMax = 60;

    Ref<LocalPlayerController> hero;
    Ref<MoveReporter> reporter;

    double flyStartTime = 0;
    float timeToReachMaxHeight = 0, maxFlyDuration = 0;
    Vec3 flyUpVelocity;  // as it looks
    float flyForwardSpeed = 0;
    float bankAngle = 0;
    float lying = 0;  // 1: all of the body does
    WingLockState wingLockState = WingLockState::Can_Lock;
};
