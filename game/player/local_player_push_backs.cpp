/*
 * Throws the hero when a shock wave, a transfer or an explosion reaches him. Each entry point
 * turns away a hero who is not alive, looks at his flight state, sets pushBackType and hands a
 * velocity to Throw, which starts the fall and records the motion. IsThrown leaves explosions out,
 * so one explosion can follow another, but none breaks into the other two pushes.
 */
#include "engine/time/time.h"
#include "game/data/remote_config_manager.h"
#include "game/match/tell.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/player/move_reporter.h"

void LocalPlayerController::Throw(Vec3 velocity) {
    SetMode(MovementMode::Falling);
    PauseGroundConstraint(0.1f);
    Launch(velocity, true, true);
    isMoving = true;  // also who stood: the others hear how fast it goes, and when it rests
    reporter->RecordMoveSample(Urgency::Kept);
}

bool LocalPlayerController::IsThrown() const {
    return pushBackType == PushBackType::Skill_Sock_wave || pushBackType == PushBackType::Skill_Transfer;
}

void LocalPlayerController::PushBackByShockWave(int fromEnemy, Vec3 origin, float level) {
    if (LifeState != PlayerLifeState::Alive) return;
    if (CurrentFlyState == FlyState::Fly_Up) return;
    // In forward flight he is not thrown: only an enemy's wave tries to knock him out, and the
    // effect plays only if KnockOut succeeds.
    if (CurrentFlyState == FlyState::Fly_Forward) {
        if (fromEnemy && flight->KnockOut(WingLockState::Lock_By_Skill))
            PlayerEffects::Restart(playerEffects->pushBackFx);
        return;
    }
    pushBackType = PushBackType::Skill_Sock_wave;
    PlayerEffects::Restart(playerEffects->pushBackFx);
    reporter->specialKey = SyncSpecialKey::Position_Pushed_Back_By_Guardian_Fly;  // until it lands
    Vec3 way = object->Position() - origin;
    // Almost on top of the origin there is no usable direction, so he goes backwards from where he
    // faces.
    if (Dot(way, way) <= 0.001f) way = -object->Forward();
    direction = {};
    Throw(Away(way, pushBackAngle) * (5 + level * 0.75f));
}

void LocalPlayerController::PushBackByTransfer(Vec3 origin) {
    if (LifeState != PlayerLifeState::Alive) return;
    const auto& config = *RemoteConfigManager::Config;
    if (CurrentFlyState == FlyState::Fly_Forward) {
        if (!flight->KnockOut(WingLockState::Lock_By_Skill)) return;
    } else {
        pushBackType = PushBackType::Skill_Transfer;
        direction = {};
        Throw(Away(CenterPosition() - origin, config.GTFA) * config.GTF);
    }
    Tell(&CameraFollowPlayer::Shake, CameraFollowPlayer::ShakeByBlow, Length(CenterPosition() - origin), 0.f);
}

// An explosion soon after a jump makes it a high one.
void LocalPlayerController::PushBackByExplosion(Vec3 origin, bool shakeCamera) {
    if (LifeState != PlayerLifeState::Alive) return;
    const Vec3 way = CenterPosition() - origin;
    if (shakeCamera) Tell(&CameraFollowPlayer::Shake, CameraFollowPlayer::ShakeByBlow, Length(way), 0.f);
    const auto& config = *RemoteConfigManager::Config;
    // The camera has been shaken by now, so a hero who rolls or dashes sees the blast though it
    // does not move him.
    if (CurrentFlyState != FlyState::Idle || IsThrown() || IsSpinning || IsSpurting || IsTransferLocked)
        return;
    if (origin.y > object->Position().y + config.MDYCJBE) return;

    pushBackType = PushBackType::Explosion;
    // With an explosionForceRange of {2, 10}, the centre gives 10, half of BEPBR gives 6, and
    // BEPBR or more gives 2.
    const float share = std::clamp(Length(way) / config.BEPBR, 0.f, 1.f);
    const float speed = Mix(explosionForceRange.y, explosionForceRange.x, share);
    Vec3 push = Away(way, explosionPushBackAngle) * speed;
    const Vec3 before = Velocity();
    const bool hasJustJumped = Time::Now() - jumpStartTime < config.JTRAF;
    if (!IsGrounded() && (hasJustJumped || before.y > 0)) {
        const Vec3 limit = explosionForceLimit;
        const float rise = std::clamp(std::abs(before.y), 1.5f, JumpImpulse());
        // His own level speed scales the push, and abs keeps the push's sign: a jump on the spot
        // gets no sideways push at all, while -3 against a push of 2 gives 6, if the limit allows
        // it.
        push.x = std::clamp(std::abs(before.x) * push.x, -limit.x, limit.x);
        push.z = std::clamp(std::abs(before.z) * push.z, -limit.z, limit.z);
        // Soon after a jump the rise multiplies the push: 4 times 3 gives 12 before the limit.
        // Later in the rise the blast only adds to it.
        push.y = std::clamp(hasJustJumped ? rise * push.y : rise + speed * config.BEPBS, 0.f, limit.y);
        if (hasJustJumped) landingNoticePending = true;
    }
    Throw(push);
}
