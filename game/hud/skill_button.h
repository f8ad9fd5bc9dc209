#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/routine.h"
#include "engine/time/tween.h"
#include "game/data/data2.h"

using UseSkillReply = struct Respond56;

/// Uses a skill of the local player, once the server allows it. Some skills are aimed while the button is
/// held, and dropped by a finger that leaves for the cancel zone.
class SkillButton : public Component {
public:
    /// The answer may be a late one to another skill, or none has come.
    static bool IsAnswerFor(SkillType skill, const Shared<UseSkillReply>& reply);

    void InitForMatch();
    void Bind(const Shared<SkillRecord>& skill);
    void ResetCountdown();
    void TurnOffIndicator();

    /// The weapon for it is not there.
    bool IsLocked() const { return isLocked; }

    void Click_UseSkill();
    void Release_UseSkill();

    Shared<SkillRecord> Skill;
    float Cooldown = 0;
    bool IsAimSkill = false;
    bool IsCountingDown = false;
    bool IsWaitingLatentEnd = false;

private:
    void LateUpdate() override;

    SkillType Type() const { return static_cast<SkillType>(Skill->SID); }
    void Aim(int indicator);
    void HoldIndicator();
    bool IsHigh() const;

    bool CanUse() const;
    Routine UseSkill();
    bool IsHeldUp() const;
    Routine SendAfterwards();
    void Send();
    void OnUseSkillReply(int resultCode, const Shared<UseSkillReply>& reply);
    void OnLatentDone();
    void StartCountdown(float seconds);
    void ShowCountdown(float seconds);
    void EndCountdown();
    void BecomeReady();

    Ref<Image> skillIcon;
    Ref<Image> skillCountdown;
    Ref<Text> skillCountdownText;
    Ref<Object> lockSkill;

    Ref<Object> Indicator;  // on the player, where an aimed skill will lead
    std::int64_t LastCastTime = 0;
    bool isLocked = false;
    bool isAiming = false;
    double wantedUntil = 0;  // by a press that came too early
    Tween countdown;
};
