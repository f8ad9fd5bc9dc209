/*
 * Turns what a character does into parameters and clips of its animator, and decides with it which
 * rigs may bend the arms and the body. Rig changes pass through SetIk, mostly as ShowBodyOnly for
 * a character on its feet or ReleaseRigs for one that leaps, flies or dies. Part of the state
 * lives in the animator itself: SetGrounded and PlaySkill read back parameters that other methods
 * have set, so the order of calls matters. PlayShoot remembers its last clip for repeated shots,
 * and SetAnimatorController remembers a choice that ClearDeath restores.
 */
#include "game/player/player_gameplay_animation_controller.h"

#include <array>
#include <numbers>

#include "engine/data/random.h"
#include "game/core/app_state.h"
#include "game/data/match_result_records.h"
#include "game/data/weapon_kinds.h"

COMPONENT(PlayerGameplayAnimationController, animatorController, ikFabricLeft, ikFabricRight, rigBody,
          rigAimLeft, rigAimRight)

namespace {

constexpr int armLayer = 1, finalBlowLayer = 3;
constexpr float weaponFade = 0.1f, shotFade = 0.05f;  // hands do not leap from clip to clip

// The heading in steps of 45 degrees, as the running clips have it.
Vec2 SnapHeading(float x, float z) {
    // The sines of the eight steps. The cosine is the same table read two steps further on.
    constexpr std::array shares{0.f, 0.707f, 1.f, 0.707f, 0.f, -0.707f, -1.f, -0.707f};
    // For x = 1 and z = 0.9 the angle is about 42 degrees, which is 0.93 steps and rounds to 1;
    // the result is 0.707 for both.
    const float sector = std::nearbyint(std::atan2(z, x) * 4 / std::numbers::pi_v<float>);
    // atan2 gives steps from -4 to 4. Adding 8 before the remainder keeps the index from falling
    // below 0: -1 becomes 7, and -4 and 4 both become 4.
    const int step = (static_cast<int>(sector) + 8) % 8;
    return {shares[(step + 2) % 8], shares[step]};
}

}  // namespace

// Sets all five rigs at once, so that no rig is left over from what the character did before. Rigs
// that a character lacks are skipped.
void PlayerGameplayAnimationController::SetIk(bool ikRight, bool ikLeft, bool body, bool aimLeft,
                                              bool aimRight) {
    if (ikFabricRight) ikFabricRight->SetEnabled(ikRight);
    if (ikFabricLeft) {
        ikFabricLeft->SetEnabled(ikLeft);
        ikFabricLeft->weight = 1;  // a reload lets go, and a roll may have ended it
    }
    // A bool becomes a weight of 1 or 0: a rig leads fully or not at all.
    if (rigBody) rigBody->weight = body;
    if (rigAimLeft) rigAimLeft->weight = aimLeft;
    if (rigAimRight) rigAimRight->weight = aimRight;
}

void PlayerGameplayAnimationController::SetGrips(const Ref<Object>& left, const Ref<Object>& right) {
    if (ikFabricLeft) ikFabricLeft->target = left;
    if (ikFabricRight) ikFabricRight->target = right;
}

void PlayerGameplayAnimationController::SetCharacterWeapon(int characterId, SubItemType weapon,
                                                           int weaponStyle,
                                                           bool isSkipAnimationChangeWeapon) {
    ShowBodyOnly();
    // On an inactive object only the rigs are set; the animator learns nothing of the character or
    // the weapon from this call.
    if (!object->IsActive()) return;
    animatorController->Set("Character_ID", static_cast<float>(characterId));
    // The controllers know a weapon by its enum value less 20000, so 20003 would arrive as 3.
    animatorController->Set("Weapon_ID", static_cast<float>(static_cast<int>(weapon) - 20000));
    animatorController->Set("Weapon_Style", static_cast<float>(weaponStyle));
    animatorController->Set("Pace", Random::Between(0.9f, 1.1f));  // heroes do not breathe and blink as one
    const bool isInMatch = SceneState::CurrentSceneType == SceneType::Gameplay;
    if (isInMatch) animatorController->Set("IsShooting", false);
    // Skipping the clip also keeps the count of shots, which otherwise starts again at 0 in a
    // match.
    if (isSkipAnimationChangeWeapon) return;
    if (isInMatch) animatorController->Set("Shoot_Times", 0);
    animatorController->Play("Change Weapon", armLayer, weaponFade);
}

void PlayerGameplayAnimationController::SetMoving(bool moving, float x, float z, float speed) {
    animatorController->Set("IsMoving", moving);
    // Without a heading the last one stays. SnapHeading would take two zeros for an angle of 0 and
    // turn the character along x.
    if (x != 0 || z != 0) {
        const Vec2 heading = SnapHeading(x, z);
        animatorController->SetDamped("Move_Z", heading.y, 0.1f);
        animatorController->SetDamped("Move_X", heading.x, 0.1f);
    }
    // The speed of a run must not carry over to standing, which plays at 1.
    animatorController->Set("Parameter_Move_Speed", moving ? speed : 1);
}

void PlayerGameplayAnimationController::PlayJump() {
    // The rigs come back when SetGrounded sees the landing, which it knows by the IsGrounded
    // cleared here.
    ReleaseRigs();
    animatorController->Set("IsGrounded", false);
}

// Leaps let go of what the player looks at; whoever has landed aims there again, also without a shot.
void PlayerGameplayAnimationController::SetGrounded(bool grounded) {
    // Whoever flies, is dead or poses at the end of a match must keep the rigs released, even when
    // the ground is reached.
    const bool isStanding = animatorController->Get("Fly_State") == 0 &&
                            animatorController->Get("IsDeath") == 0 &&
                            animatorController->Current(0) != "Game Over";
    // Read before the new value is written, or a landing could not be told from standing.
    const bool lands = grounded && animatorController->Get("IsGrounded") == 0;
    animatorController->Set("IsGrounded", grounded);
    // A shot in progress has chosen its own rigs, and a landing must not take them away.
    if (lands && isStanding && animatorController->Get("IsShooting") == 0) ShowBodyOnly();
}

void PlayerGameplayAnimationController::SetFalling(bool falling) {
    // The end of a fall does not bring the rigs back; SetGrounded does so on landing.
    if (falling) ReleaseRigs();
    animatorController->Set("IsFalling", falling);
}

void PlayerGameplayAnimationController::SetFlyState(FlyState state, float up, float forward) {
    // Going back to Idle leaves the rigs released. SetGrounded gives the body back only if
    // Fly_State is 0 by then, so the flight has to end before the landing is told.
    if (state != FlyState::Idle) ReleaseRigs();
    animatorController->Set("Fly_State", static_cast<float>(state));
    animatorController->Set("Fly_Animation_Up", up);
    animatorController->Set("Fly_Animation_Forward", forward);
}

void PlayerGameplayAnimationController::SetSpinning(bool spinning, float angle) {
    animatorController->Set("Spin_Angle", spinning ? angle : 0);
    animatorController->Set("IsSpinning", spinning);
    // Starting a spin breaks off the shooting; ending one does not resume it.
    if (spinning) animatorController->Set("IsShooting", false);
}

void PlayerGameplayAnimationController::SetAiming(bool aiming) {
    animatorController->Set("IsAiming", aiming);
}

bool PlayerGameplayAnimationController::PlayShoot(SubItemType weapon, bool shooting, int shootTimes,
                                                  float interval, int weaponStyle) {
    if (!shooting) {
        ShowBodyOnly();
        animatorController->Set("IsShooting", false);
        return false;
    }
    // With an interval of 0 these defaults stand in for the kind of weapon, while shootState, the
    // clip speed and the rigs stay as the last real shot left them.
    ShotMotion shot{.counts = true};
    if (interval != 0) {
        shot = KindOf(weapon).ShotOf(weaponStyle);
        // shootState is only a view of the text, so the name of a clip must live on for as long as
        // a repeated shot may play it.
        shootState = shot.reloadingClip ? shot.reloadingClip : "Shoot Default";
        // The clip is fitted to the time between shots: 0.6 seconds of clip at an interval of 0.3
        // play at speed 2. A clip without a known length plays at 1.
        animatorController->Set(shot.reloadingClip ? "Parameter_Reload_Speed" : "Parameter_Shoot_Speed",
                                shot.clipSeconds > 0 ? shot.clipSeconds / interval : 1);
        SetIk(false, shot.ikLeft, shot.body, shot.aimLeft, false);
    }
    // Kinds that do not count report 0, and so can never reach the final blow below.
    const int count = shot.counts ? shootTimes : 0;
    animatorController->Set("Shoot_Times", static_cast<float>(count));
    animatorController->Set("IsShooting", true);
    // The parameters are set even for a shot without a clip, and it still counts as shooting for
    // the caller.
    if (!shot.plays) return true;
    // From the second counted shot on, the final blow plays on its own layer; a count of 0 or 1
    // plays the usual clip on the arms.
    count > 1 ? animatorController->Play("Shoot Final", finalBlowLayer)
              : animatorController->Play(shootState, armLayer, shotFade);
    return true;
}

void PlayerGameplayAnimationController::PlayReload(SubItemType weapon, float reloadTime) {
    // A time of 0 skips the checks for the weapon and plays the clip at the speed last set.
    if (reloadTime != 0) {
        const auto& kind = KindOf(weapon);
        if (kind.shots.front().reloadingClip) return;  // it has been loaded already
        // A clip of 2 seconds for a reload of 4 plays at 0.5. The shots with a reloading clip use
        // the same parameter, so it is set anew here.
        if (kind.reloadClipSeconds > 0)
            animatorController->Set("Parameter_Reload_Speed", kind.reloadClipSeconds / reloadTime);
    }
    animatorController->Set("IsShooting", false);
    animatorController->Play("Reload Ammo", armLayer, weaponFade);
}

void PlayerGameplayAnimationController::PlaySkill(SkillType skill) {
    // A dead body has its rigs released, and the end of a skill must not stiffen it again.
    if (animatorController->Get("IsDeath") == 0) ShowBodyOnly();
    animatorController->Set("Skill_ID", static_cast<float>(skill));
    // None clears the id without starting a skill, which is how a skill is ended.
    if (skill != SkillType::None) animatorController->Set("Do_Active_Skill");
}

void PlayerGameplayAnimationController::PlayDeath(float deathId, float styleDeathId) {
    ReleaseRigs();
    // The fall has to move the joints even of a character that is otherwise left still when
    // unseen. ClearDeath takes this back.
    animatorController->alwaysMovesJoints = true;
    animatorController->Set("IsShooting", false);
    animatorController->Set("DeathId", deathId);
    animatorController->Set("StyleDeathId", styleDeathId);
    animatorController->Set("IsDeath", true);
}

void PlayerGameplayAnimationController::ClearDeath() {
    // Back to what SetAnimatorController was told, not simply to false.
    animatorController->alwaysMovesJoints = alwaysAnimates;
    animatorController->Set("IsDeath", false);
    animatorController->Set("IsMoving", false);
    ShowBodyOnly();
}

void PlayerGameplayAnimationController::PlayGameOver(int teamId, const MatchResultNews& result) {
    const bool isDraw = result.W == MatchWinner::Draw;
    // 0 is a win, 1 a draw and 2 a defeat. The draw is asked first, since it belongs to no team.
    PlayGameOverPose(isDraw ? 1.f : teamId == static_cast<int>(result.W) ? 0.f : 2.f);
}

void PlayerGameplayAnimationController::PlayGameOverPose(float gameOverValue) {
    ReleaseRigs();
    animatorController->alwaysMovesJoints = true;
    animatorController->Set("Game_Over", gameOverValue);
    // SetGrounded looks for this clip by its name, so both places must change together.
    animatorController->Play("Game Over");
}

void PlayerGameplayAnimationController::PlayRankingPose() { animatorController->Play("RankingAnim"); }

void PlayerGameplayAnimationController::PlayScreenshotPose(std::int64_t poseId) {
    // Any id that is not negative falls on one of six poses: 6 gives Pose1_Screenshot, and 7 gives
    // Pose2_Screenshot.
    animatorController->Play(Join("Pose", std::to_string(poseId % 6 + 1), "_Screenshot"));
}

void PlayerGameplayAnimationController::SetAnimatorController(const std::string& controller,
                                                              bool isAlwaysAnimated) {
    animatorController->SetController(controller);
    // The first value is changed for a while by deaths and final poses; the second keeps the
    // choice.
    animatorController->alwaysMovesJoints = alwaysAnimates = isAlwaysAnimated;
}

void PlayerGameplayAnimationController::Reset() { animatorController->Reset(); }
