#pragma once

#include "engine/input/touches.h"
#include "engine/time/delayed_call.h"
#include "game/data/game_tables.h"
#include "game/hud/buff_icon.h"
#include "game/hud/skill_button.h"
#include "game/ui/lerp_anim_ui.h"

using UseSkillReply = struct Respond56;

/// The skills of the local player: a button for each that is used by hand, and the passive ones that come by
/// themselves when the health is low.
class SkillControls : public Component {
public:
    /// At the start of a match.
    void BindSkills();
    /// For a new life.
    void Reset();
    void OnLocalPlayerDie() { CancelCalls({this, &SkillControls::RearmTenacity}); }

    /// Drops the skill that is being aimed.
    void CancelToggle(bool toggle);
    void OnDropZoneEntered(const Touch& touch);
    void ResetCancelToggle() { IsCancelToggled = false; }
    /// The places for it lie on the same side of the screen as the thumb that aims.
    void PutDropZonesBeside(Vec2 thumb) const;
    /// Shows the place for it, above or below.
    void CancelUIToggle(bool toggle, bool UIAbove);
    /// Which of the two lies farther from a thumb that aims.
    bool IsAboveFarther(Vec2 thumb) const;
    bool IsCancelToggled = false;

    /// The server has allowed it.
    void PerformSkill(const Shared<SkillRecord>& skill);

    const std::vector<Ref<SkillButton>>& Buttons() const { return skillButtons; }

private:
    void Update() override;
    void OnDisabled() override { CancelCalls(this); }

    void ShowPassive(SkillType skill, const SkillLevelInfo& level);
    // Ask the server for a passive skill when it would help.
    void CheckAutoHeal();
    void CheckTenacity();
    void OnAutoHealRespond(int resultCode, const Shared<UseSkillReply>& reply);
    void RearmAutoHeal() { autoHeal.isArmed = true; }
    void RetryAutoHeal() { autoHeal.isAsked = false; }
    void OnTenacityRespond(int resultCode, const Shared<UseSkillReply>& reply);
    void RearmTenacity() { tenacity.isArmed = true; }
    void RetryTenacity() { tenacity.isAsked = false; }

    std::vector<Ref<SkillButton>> skillButtons;
    Ref<LerpAnimUI> btnCancelBelow, btnCancelAbove;

    struct Passive {
        bool isKnown = false;  // the character has it
        bool isArmed = false;
        bool isAsked = false;  // the server has not answered yet
        bool IsReady() const { return isKnown && isArmed && !isAsked; }
    };
    Passive autoHeal, tenacity;
    float autoHealAmount = 0, autoHealCooldown = 0;
};
