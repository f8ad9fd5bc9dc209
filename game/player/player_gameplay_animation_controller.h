#pragma once

#include "engine/animation/rigs.h"
#include "game/data/protocol_enumerations.h"

using MatchResultNews = struct Respond53;

ENUM(FlyState, None = -1, Idle, Fly_Up, Fly_Forward, Fly_Down, Fly_End)

/// Tells the animator of a character what the character does: the names and numbers that its controllers
/// know.
class PlayerGameplayAnimationController : public Component {
public:
    /// Which rigs lead the arms and the body.
    void SetIk(bool ikRight, bool ikLeft, bool body, bool aimLeft, bool aimRight);
    /// Where the hands hold a weapon; none: where the clip has them.
    void SetGrips(const Ref<Object>& left, const Ref<Object>& right);

    void SetCharacterWeapon(int characterId, SubItemType weapon, int weaponStyle,
                            bool isSkipAnimationChangeWeapon);

    void SetMoving(bool moving, float x, float z, float speed);
    void PlayJump();
    void SetGrounded(bool grounded);
    void SetFalling(bool falling);
    void SetFlyState(FlyState state, float up, float forward);
    void SetSpinning(bool spinning, float angle);

    void SetAiming(bool aiming);
    /// False when it does not shoot. An interval of 0 plays the last kind of shot again.
    bool PlayShoot(SubItemType weapon, bool shooting, int shootTimes, float interval, int weaponStyle);
    void PlayReload(SubItemType weapon, float reloadTime);
    void PlaySkill(SkillType skill);

    void PlayDeath(float deathId, float styleDeathId);
    void ClearDeath();
    void PlayGameOver(int teamId, const MatchResultNews& result);
    void PlayGameOverPose(float gameOverValue);
    void PlayRankingPose();
    void PlayScreenshotPose(std::int64_t poseId);

    /// Where nobody sees it, the joints need not move if it says so.
    void SetAnimatorController(const std::string& controller, bool isAlwaysAnimated);
    void Reset();

private:
    void ShowBodyOnly() { SetIk(false, false, true, false, false); }
    void ReleaseRigs() { SetIk(false, false, false, false, false); }

    Ref<ModelAnimator> animatorController;
    Ref<HandRig> ikFabricLeft, ikFabricRight;
    Ref<Rig> rigBody, rigAimLeft, rigAimRight;

    std::string_view shootState = "Shoot Default";
    bool alwaysAnimates = true;
};
