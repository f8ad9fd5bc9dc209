/*
 * Turns a press into a request to the server, and the answer into a cast and a countdown. A plain
 * skill is asked for on the press, an aimed one on the release. UseSkill gives the skill a moment
 * to become usable, Send asks, and OnUseSkillReply has SkillControls perform it. Types that await
 * an answer stand in a list in Gameplay that the buttons share: they are added before sending and
 * erased by the reply.
 */
#include "game/hud/skill_button.h"

#include "engine/data/lookup.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/skill_records.h"
#include "game/hud/gameplay_item_ui.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/hud/skill_controls.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "rules/skills.h"

COMPONENT(SkillButton, skillIcon, skillCountdown, skillCountdownText, lockSkill, Click_UseSkill,
          Release_UseSkill)

// -1 stands for any.
bool SkillButton::IsAnswerFor(SkillType skill, const Shared<UseSkillReply>& reply) {
    return reply && (reply->SI == -1 || reply->SI == static_cast<int>(skill));
}

// ---- Its skill

void SkillButton::InitForMatch() {
    object->SetActive(false);
    Gameplay::Current->IsWaitUseSkillRespond.clear();
}

void SkillButton::Bind(const Shared<SkillRecord>& skill) {
    Skill = skill;
    const auto& data = *GameData::SkillData.at(skill->SID);
    // SkillControls checks the skill and its level before it calls Bind, because at throws for an
    // unknown one.
    const auto& stats = data.LevelInfo.at(skill->LV).Stats;
    // ShowCountdown divides by this, so it must stay above zero even if the table says 0.
    Cooldown = std::max(Lookup(stats, SkillStatKey::Cooldown), 0.1f);
    // What was cast before the program was started anew is over.
    LastCastTime = (NetworkManager::GetServerTime() - NetworkManager::unixEpoch).Microseconds() / 1000;
    skillIcon->sprite = Texture::Load(data.SkillIcon);
    object->SetActive(true);
    EndCountdown();

    IsAimSkill = false;
    const GameEventCallback latentDone{this, &SkillButton::OnLatentDone};
    // Taken off first, so that binding again neither registers it twice nor leaves it behind for a
    // skill of another type.
    GameEventHub::Unregister(GameEvent::Local_Player_Use_Skill_Latent_Done, latentDone);
    if (Type() == SkillType::Latent) {
        GameEventHub::Register(GameEvent::Local_Player_Use_Skill_Latent_Done, latentDone);
    }
    if (Type() == SkillType::Rain_Of_Arrow) Aim(AimIndicators::Bow);
    if (Type() == SkillType::Spurt) Aim(AimIndicators::Spurt);
    if (Type() == SkillType::Transfer && !RemoteConfigManager::Config->EFBCG) {
        Aim(AimIndicators::Transfer);
    }
    const auto weapon = WeaponOf(Type());
    const auto isNeeded = [=](const auto& item) { return item->SubItemType == weapon; };
    // A skill that needs no weapon is never locked; another one is locked unless some item in WE
    // has the right type.
    isLocked = weapon != SubItemType::None && std::ranges::none_of(NetworkManager::PlayerData->WE, isNeeded);
    lockSkill->SetActive(isLocked);
}

void SkillButton::Aim(int indicator) {
    IsAimSkill = true;
    Indicator = Gameplay::Current->LocalPlayer->GetIndicator(indicator);
}

// ---- Press and release

void SkillButton::Click_UseSkill() {
    if (!Skill || isLocked) return;
    // The cast to void gives both branches the same type, since UseSkill returns a Routine.
    IsAimSkill ? HoldIndicator() : void(UseSkill());
}

void SkillButton::HoldIndicator() {
    isAiming = true;
    const auto controls = object->GetAbove<SkillControls>();
    // A skill dropped earlier leaves the flag set, and Release_UseSkill would then drop this one
    // too.
    controls->ResetCancelToggle();
    controls->PutDropZonesBeside(object->Get<RectTransform>()->ScreenRect().Center());
    controls->CancelUIToggle(true, IsHigh());
}

// Players put their skills where they like: dropping one must not lie on the way of aiming it.
bool SkillButton::IsHigh() const {
    const auto button = object->Get<RectTransform>()->ScreenRect().Center();
    return object->GetAbove<SkillControls>()->IsAboveFarther(button);
}

void SkillButton::Release_UseSkill() {
    // A skill without aiming was already used by the press.
    if (!IsAimSkill || isLocked) return;
    const auto controls = object->GetAbove<SkillControls>();
    controls->CancelUIToggle(false, IsHigh());
    if (!controls->IsCancelToggled) UseSkill();
    TurnOffIndicator();
}

void SkillButton::TurnOffIndicator() {
    isAiming = false;
    if (Indicator) Indicator->SetActive(false);
}

// Shots and changes of weapons hide it.
void SkillButton::LateUpdate() {
    if (isAiming && Indicator) Indicator->SetActive(true);
}

// ---- Use

bool SkillButton::CanUse() const {
    if (!CanPlayerAct()) return false;
    const auto& player = *Gameplay::Current->LocalPlayer;
    const bool isDash = Type() == SkillType::Spurt || Type() == SkillType::Transfer;
    const bool isWaiting = std::ranges::count(Gameplay::Current->IsWaitUseSkillRespond, Type()) > 0;
    // These refuse the press if they last beyond its patience, while IsHeldUp only puts off the
    // sending. Standing on the ground matters for the two dashes alone.
    return !player.IsSpurting && !player.IsTransferLocked && player.CurrentFlyState == FlyState::Idle &&
           !countdown.IsRunning() && !IsWaitingLatentEnd && !isWaiting && (!isDash || player.IsGrounded());
}

/// For a moment: by a roll, or by what the server has not answered yet.
bool SkillButton::IsHeldUp() const {
    const auto& reloading = Gameplay::Current->NumberWeaponWaitReloadRespond;
    return Gameplay::Current->LocalPlayer->IsSpinning || Gameplay::Current->IsWaitChangeWeaponRespond ||
           (Type() == SkillType::Rain_Of_Arrow && std::ranges::count(reloading, WeaponOf(Type())) > 0);
}

// It may be ready, or he may land for a dash, a moment after the press.
Routine SkillButton::UseSkill() {
    object->GetAbove<SkillControls>()->CancelToggle(false);
    // wantedUntil is both the deadline and the sign that a press is waiting. A second press in
    // that time ends here, and the first one still casts.
    if (Time::Now() < wantedUntil) co_return;  // an earlier press still waits
    wantedUntil = Time::Now() + pressPatience;
    while (!CanUse() && CanPlayerAct() && Time::Now() < wantedUntil) co_await NextFrame();
    // The wait is over, perhaps before the deadline, so the next press must not be taken for a
    // second one.
    wantedUntil = 0;
    if (!CanUse()) co_return RefusePress(object);
    // Noted even when the sending is put off, so that CanUse turns down further presses in the
    // meantime.
    Gameplay::Current->IsWaitUseSkillRespond.push_back(Type());
    IsHeldUp() ? void(SendAfterwards()) : Send();
}

Routine SkillButton::SendAfterwards() {
    co_await Until([this] { return !IsHeldUp(); });
    Send();
}

void SkillButton::Send() {
    NetworkManager::Instance->UseSkill(Skill->SID, {this, &SkillButton::OnUseSkillReply});
}

void SkillButton::OnUseSkillReply(int resultCode, const Shared<UseSkillReply>& reply) {
    // Comes before the returns below, or a failed answer would leave the skill waiting and CanUse
    // would go on refusing it.
    std::erase(Gameplay::Current->IsWaitUseSkillRespond, Type());
    if (!IsAnswerFor(Type(), reply)) return;
    // A refusal as too early is still useful: it carries the time of the last cast, from which the
    // countdown can be set.
    if (resultCode != 0 && resultCode != Reason::TooEarly) return;
    if (!CanPlayerAct()) return;  // died meanwhile: the next life begins with every skill ready

    const auto castTime = reply->TC;
    // With a cooldown of 10 seconds and a refusal that names a cast 4 seconds ago, the countdown
    // runs for 6. If that cast is later than LastCastTime, it has not been performed here yet and
    // is performed now.
    const float elapsed = resultCode == 0 ? 0 : NetworkManager::SecondsSinceUnixMs(castTime);
    const bool isNew = resultCode == 0 || castTime > LastCastTime;
    LastCastTime = std::max(LastCastTime, castTime);
    if (isNew) object->GetAbove<SkillControls>()->PerformSkill(Skill);
    // It counts from the end of the hiding.
    if (Type() == SkillType::Latent && isNew) {
        IsWaitingLatentEnd = true;
        skillCountdown->object->SetActive(true);
        skillCountdown->fillAmount = 1;
        skillCountdownText->text.clear();
    } else {
        StartCountdown(Cooldown - elapsed);
    }
}

void SkillButton::OnLatentDone() {
    // The exchange lets one cast start one countdown, however often the event comes.
    if (std::exchange(IsWaitingLatentEnd, false)) StartCountdown(Cooldown);
}

// ---- Countdown

void SkillButton::StartCountdown(float seconds) {
    // A tween still running would go on writing its own numbers and call BecomeReady at its own
    // end.
    countdown.Kill();
    // Nothing is left to wait for, so it ends without the sound that BecomeReady plays.
    if (seconds <= 0) return EndCountdown();
    IsCountingDown = true;
    skillCountdown->object->SetActive(true);
    ShowCountdown(seconds);
    countdown = Tween::Run({this, [this, seconds](float share) { ShowCountdown(seconds * (1 - share)); }},
                           {.seconds = seconds, .onEnd = {this, &SkillButton::BecomeReady}});
}

void SkillButton::ShowCountdown(float seconds) {
    // Measured against the whole cooldown: a countdown that starts at 6 of 10 seconds begins at
    // 0.6.
    skillCountdown->fillAmount = seconds / Cooldown;
    // Rounded up, so 2.1 seconds reads 3, and 0 does not show while time is left.
    skillCountdownText->text = std::to_string(static_cast<int>(std::ceil(seconds)));
}

void SkillButton::BecomeReady() {
    EndCountdown();
    object->Get<AudioSource>()->Play();
}

void SkillButton::EndCountdown() {
    IsCountingDown = false;
    skillCountdown->object->SetActive(false);
}

void SkillButton::ResetCountdown() {
    countdown.Kill();
    // A press that still waits, or a sending put off by a roll, must not go out after the reset.
    StopRoutines(this);
    IsWaitingLatentEnd = false;
    // This empties the list for the other buttons as well, which suits SkillControls::Reset, since
    // it resets them all.
    Gameplay::Current->IsWaitUseSkillRespond.clear();
    EndCountdown();
}
