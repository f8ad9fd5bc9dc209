/*
 * Deals out the player's skills at the start of a match, active ones to buttons and passive ones
 * to icons, and carries out what the server allows. A button calls PerformSkill once its request
 * is answered. Auto heal and tenacity have no button: Update asks for them when health is low
 * enough. For both, isAsked holds back a second request while one is open, and isArmed holds it
 * back during the cooldown. Delayed calls and the icon's cooldown set these flags again.
 */
#include "game/hud/skill_controls.h"

#include "engine/canvas/canvas.h"
#include "engine/data/lookup.h"
#include "engine/data/text.h"
#include "engine/draw/screen.h"
#include "engine/log/log.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/reasons.h"
#include "game/data/skill_records.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/buff_list.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/hud/weapon_controls.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "rules/quests.h"
#include "rules/skills.h"

COMPONENT(SkillControls, skillButtons, btnCancelBelow, btnCancelAbove, OnDropZoneEntered)

void SkillControls::BindSkills() {
    autoHeal = tenacity = {};
    // This hides each button first, so those that get no skill below stay hidden.
    for (const auto& button : skillButtons) button->InitForMatch();
    std::size_t active = 0;
    for (const auto& skill : NetworkManager::PlayerData->SE) {
        const auto known = GameData::SkillData.find(skill->SID);
        // The level is checked here because it serves as an index below and in Bind. A skill that
        // fails is logged and takes up no button.
        if (known == GameData::SkillData.end() || skill->LV < 0 ||
            skill->LV >= std::ssize(known->second->LevelInfo)) {
            LogWarning(
                Join("skill ", std::to_string(skill->SID), " has no level ", std::to_string(skill->LV)));
            continue;
        }
        if (!known->second->IsActive) {
            // Only active skills use up buttons: with two buttons and three active skills, the
            // third gets none.
            ShowPassive(static_cast<SkillType>(skill->SID), known->second->LevelInfo.at(skill->LV));
        } else if (active < skillButtons.size()) {
            skillButtons[active++]->Bind(skill);
        }
    }
}

void SkillControls::ShowPassive(SkillType skill, const SkillLevelInfo& level) {
    const auto& player = Gameplay::Current->LocalPlayer;
    // The icon of a passive skill is filed under the negative of the skill's number.
    const auto buff = static_cast<BuffType>(-static_cast<int>(skill));
    object->Get<BuffList>()->ShowBuffIcon(buff, -1, skill != SkillType::Tenacity, false);
    switch (skill) {
        case SkillType::Auto_Heal:
            autoHeal = {.isKnown = true, .isArmed = true};
            autoHealAmount = Lookup(level.Stats, SkillStatKey::Total_Hp_Recovery);
            autoHealCooldown = Lookup(level.Stats, SkillStatKey::Cooldown);
            break;
        case SkillType::Tenacity:
            tenacity = {.isKnown = true, .isArmed = true};
            break;
        case SkillType::Piercing:
        case SkillType::Heavy:
            for (const auto& kind : WeaponKinds()) {
                if (kind.improvedBy == skill) player->ApplyWeaponSkillLevel(kind.type, level);
            }
            break;
        default:
            break;
    }
}

void SkillControls::Reset() {
    for (const auto& button : skillButtons) button->ResetCountdown();
    for (auto* passive : {&autoHeal, &tenacity}) {
        // isKnown stays as it is, so a passive skill the character lacks is still not ready.
        passive->isArmed = true;
        passive->isAsked = false;
    }
    // A retry left from the last life could clear isAsked while a new request is open, and a late
    // rearm could cut a new cooldown short.
    CancelCalls(this);
}

// ---- Skills that are dropped again

void SkillControls::PutDropZonesBeside(Vec2 thumb) const {
    // On a screen 1000 wide a thumb at 400 counts as left, since 800 is less than 1000, and the
    // scale of -1 mirrors the zones to that side.
    const bool isOnTheLeft = thumb.x * 2 < Screen::width;
    btnCancelBelow->object->Parent()->SetLocalScale({isOnTheLeft ? -1.f : 1.f, 1, 1});
}

void SkillControls::CancelUIToggle(bool toggle, bool UIAbove) {
    const auto& zone = UIAbove ? btnCancelAbove : btnCancelBelow;
    toggle ? zone->MoveToDestination(0.1f) : zone->ResetPosition();
}

bool SkillControls::IsAboveFarther(Vec2 thumb) const {
    // Compares where the zones will come to rest, since one may still be moving. At equal distance
    // the lower one is taken.
    return Length(btnCancelAbove->Destination() - thumb) > Length(btnCancelBelow->Destination() - thumb);
}

void SkillControls::CancelToggle(bool toggle) {
    IsCancelToggled = toggle;
    if (!toggle) return;
    // This also ends the aiming; hiding the indicator alone would not last, as the button's
    // LateUpdate shows it again.
    for (const auto& button : skillButtons) button->TurnOffIndicator();
    btnCancelAbove->ResetPosition();
    btnCancelBelow->ResetPosition();
}

// Other fingers may pass over it.
void SkillControls::OnDropZoneEntered(const Touch& touch) {
    // What counts is where the finger went down, not where it is now: only one that started on a
    // skill button drops the skill.
    const auto held = Canvas::ControlAt(touch.start);
    if (held && held->Get<SkillButton>()) CancelToggle(true);
}

// ---- Skills that are used by hand

void SkillControls::PerformSkill(const Shared<SkillRecord>& skill) {
    const auto& player = Gameplay::Current->LocalPlayer;
    const auto weapons = object->Get<WeaponControls>();
    const auto type = static_cast<SkillType>(skill->SID);
    switch (type) {
        // These need nothing done here, but break still leads to the quest event below. The
        // default case returns and counts for no quest.
        case SkillType::Shield:
        case SkillType::Gallop:
            break;
        case SkillType::Latent:
            player->EnableLatent();
            break;
        case SkillType::Shock_Wave:
            player->UseShockWaveSkill();
            break;
        case SkillType::Rain_Of_Arrow:
            weapons->TakeForSkill(WeaponOf(type));
            player->UseSkill(skill);
            break;
        case SkillType::Spurt:
            GameplayUi::Instance->SetZoomNone();
            weapons->TakeForSkill(WeaponOf(type));
            player->UseKnifeSkill();
            break;
        case SkillType::Transfer:
            weapons->TakeForSkill(WeaponOf(type));
            player->UseTransferSkill();
            break;
        case SkillType::Snare:
            player->UseSnareSkill();
            break;
        case SkillType::Machine_Heal:
            player->UseMachineHealSkill(skill->LV);
            break;
        default:
            return;
    }
    const auto quest = QuestOfUsing(type);
    GameEventHub::Trigger(quest, CountedEventArgs{.Event = quest});
}

// Not only when his health changes: a lost connection comes back without that.
void SkillControls::Update() {
    CheckAutoHeal();
    CheckTenacity();
}

// ---- Auto heal: when as much is missing as it brings

void SkillControls::CheckAutoHeal() {
    const auto& player = Gameplay::Current->LocalPlayer;
    if (!CanPlayerAct() || !autoHeal.IsReady()) return;
    // With 100 as the maximum and 30 healed, it asks at 70 but not at 71, where part of the
    // healing would be lost.
    if (static_cast<float>(player->MaxHp) - player->Hp < autoHealAmount) return;
    // Set before the answer comes, because Update runs again in the meantime and would ask once
    // more.
    autoHeal.isAsked = true;
    NetworkManager::Instance->UseSkill(static_cast<int>(SkillType::Auto_Heal),
                                       {this, &SkillControls::OnAutoHealRespond});
}

// Another failure blocks it until the next life.
void SkillControls::OnAutoHealRespond(int resultCode, const Shared<UseSkillReply>& reply) {
    // isAsked stays set during the delay, so the pause also keeps Update from asking.
    if (!SkillButton::IsAnswerFor(SkillType::Auto_Heal, reply))
        return CallAfter(0.2f, {this, &SkillControls::RetryAutoHeal});
    if (resultCode == Reason::TooEarly) {
        const float passed = NetworkManager::SecondsSinceUnixMs(reply->TC);
        // With a cooldown of 20 seconds and a last cast 15 seconds ago it tries again in 5. If the
        // time has already passed, the delay is 0.
        return CallAfter(std::max(autoHealCooldown - passed, 0.0f), {this, &SkillControls::RetryAutoHeal});
    }
    if (resultCode != 0) return;
    autoHeal.isAsked = false;
    const auto icon = object->Get<BuffList>()->Find(BuffType::Buff_Auto_Heal);
    // Without an icon nothing would call RearmAutoHeal, so the skill stays armed.
    if (!icon) return;
    GameEventHub::Trigger(GameEvent::Guardian_Use_Skill_Auto_Heal);
    autoHeal.isArmed = false;
    icon->StartCooldown(autoHealCooldown, {this, &SkillControls::RearmAutoHeal});
}

// ---- Tenacity: below half the health, again every second

void SkillControls::CheckTenacity() {
    if (!IsMatchPlaying() || !tenacity.isKnown) return;
    const auto& player = Gameplay::Current->LocalPlayer;
    const bool helps = CanPlayerAct() && player->Hp < static_cast<float>(player->MaxHp) * 0.5f;
    // Done before the check for readiness, so the icon follows the health even while a request is
    // open.
    if (const auto icon = object->Get<BuffList>()->Find(BuffType::Buff_Tenacity))
        icon->SetCountdownFill(helps);
    if (!helps || !tenacity.IsReady()) return;
    tenacity.isAsked = true;
    NetworkManager::Instance->UseSkill(static_cast<int>(SkillType::Tenacity),
                                       {this, &SkillControls::OnTenacityRespond});
}

void SkillControls::OnTenacityRespond(int resultCode, const Shared<UseSkillReply>& reply) {
    // No fitting answer and one that came too early are treated alike: isAsked is cleared after a
    // second, and CheckTenacity decides anew.
    if (!SkillButton::IsAnswerFor(SkillType::Tenacity, reply) || resultCode == Reason::TooEarly)
        return CallAfter(1, {this, &SkillControls::RetryTenacity});
    if (resultCode != 0) return;
    GameEventHub::Trigger(GameEvent::Gunner_Use_Skill_Tenacity);
    // The request is closed, but the skill rests until RearmTenacity runs. If the player dies
    // within that second, OnLocalPlayerDie cancels the call and Reset arms the skill instead.
    tenacity.isArmed = tenacity.isAsked = false;
    CallAfter(1, {this, &SkillControls::RearmTenacity});
}
