/*
 * Ties the interface of a match together: it finds the components that sit on the same object,
 * resets them at the right moments and hands calls from the rest of the game on to them. Events
 * drive it: a new game binds equipment and skills and then begins a life, a death lets go of what
 * is held, and the end of the match hides the controls. It also takes in the server's account of
 * the local player, when one was requested, and spreads it over slots, player and weapons. The
 * component references are filled on creation, so no forwarded call may come before that.
 */
#include "game/hud/gameplay_ui.h"

#include "engine/data/text.h"
#include "engine/input/touches.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/hud/action_controls.h"
#include "game/hud/buff_list.h"
#include "game/hud/hud_layout.h"
#include "game/hud/hud_rules.h"
#include "game/hud/match_news.h"
#include "game/hud/match_score.h"
#include "game/hud/move_buttons.h"
#include "game/hud/player_status.h"
#include "game/hud/skill_controls.h"
#include "game/hud/weapon_controls.h"
#include "game/match/gameplay.h"
#include "game/match/gameplay_over_popup.h"
#include "game/net/network_manager.h"
#include "game/net/session_host.h"
#include "game/offline/tutorial_controller.h"
#include "game/player/local_player_controller.h"
#include "game/ui/ui_manager.h"

COMPONENT(GameplayUi, gameplayControl, characterControl, Click_Setting)

// ---- The match

void GameplayUi::OnCreated() {
    Instance = this;
    Touches::allowsSeveral = true;
    actions = object->Get<ActionControls>();
    buffs = object->Get<BuffList>();
    layout = object->Get<HudLayout>();
    slots = object->Get<ItemSlots>();
    news = object->Get<MatchNews>();
    score = object->Get<MatchScore>();
    moves = object->Get<MoveButtons>();
    status = object->Get<PlayerStatus>();
    skills = object->Get<SkillControls>();
    weapons = object->Get<WeaponControls>();

    // Called once by hand, so that the stored settings hold from the start and not only after the
    // first change. It uses layout and actions, so it must come after they are found.
    OnUserSettingChanged();
    GameEventHub::Register(GameEvent::Gameplay_Start_New_Game, {this, &GameplayUi::OnStartNewGame});
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &GameplayUi::OnGameplayOver});
    GameEventHub::Register(GameEvent::Local_Player_Die, {this, &GameplayUi::OnLocalPlayerDie});
    for (const auto event :
         {GameEvent::Gameplay_Ui_Element_Changed, GameEvent::Gameplay_Ui_Element_Default_Changed,
          GameEvent::User_Setting_Data_Changed}) {
        GameEventHub::Register(event, {this, &GameplayUi::OnUserSettingChanged});
    }
}

// Who enters a match already under way sees the controls at once; otherwise they stay hidden until
// OnStartNewGame shows them.
void GameplayUi::OnStarted() { gameplayControl->SetActive(IsMatchPlaying()); }

void GameplayUi::OnDestroyed() {
    // Another GameplayUi may have put itself here before this one is destroyed; its entry must
    // survive.
    if (Instance == this) Instance = nullptr;
}

void GameplayUi::OnUserSettingChanged() {
    layout->Apply();
    actions->ApplySettings();
}

void GameplayUi::OnStartNewGame() {
    gameplayControl->SetActive(true);
    // Equipment and skills are bound before BindLocalPlayer, which resets the slots and skills and
    // takes the first weapon from them.
    slots->BindEquipment();
    skills->BindSkills();
    BindLocalPlayer();
    constexpr int highestNewLevel = 5;
    // Level 5 still gets the tutorial, level 6 no longer does, even if it was never finished.
    if (!UserSettingManager::Current->IsTutorialIngameDone &&
        NetworkManager::PlayerData->CurrentCharacterLevel <= highestNewLevel)
        TutorialController::Instance->OnStartNewGame();
}

void GameplayUi::BindLocalPlayer() {
    // A life that begins after the end of the match must not bring the character controls back.
    if (Gameplay::Current->State == GameplayState::GameOver) return;
    characterControl->SetActive(true);
    // A switch still waiting for its answer belongs to the life before; the new one must not start
    // out waiting. The slots are cleared and their request forgotten for the same reason, before
    // TakeFirst chooses a weapon.
    Gameplay::Current->IsWaitChangeWeaponRespond = false;
    slots->ResetSlots();
    slots->ForgetRequest();
    actions->Reset();
    status->EndFireCooldown();
    weapons->TakeFirst();
    skills->Reset();
    buffs->ResetBuffIcons();
    status->ResetHp();
    moves->Reset();
    news->HideHitIndicator();
}

void GameplayUi::OnLocalPlayerDie() {
    skills->OnLocalPlayerDie();
    SetZoomNone();
    actions->LetGo();
}

void GameplayUi::OnGameplayOver() {
    StopGameplayUi();
    // Who comes when all is over may have missed the result.
    if (NetworkManager::Instance->MatchResultRespondData) UiManager::Instance->ShowPopup<GameplayOverPopup>();
}

void GameplayUi::StopGameplayUi() {
    // Zoom, held buttons and flight are ended while the controls are still active; hiding them
    // comes last.
    SetZoomNone();
    actions->LetGo();
    moves->StopFlight();
    gameplayControl->SetActive(false);
}

void GameplayUi::SetCharacterControlVisible(bool visible) {
    // A finger may still be on a button when the controls vanish, so what it holds is let go
    // first.
    if (!visible) actions->LetGo();
    characterControl->SetActive(visible);
}

void GameplayUi::Click_Setting() {
    if (!IsMatchPlaying()) return RefusePress();
    SetZoomNone();
    AppState::Current->OpenSettings();
}

// ---- Back in step with the server

void GameplayUi::RequestSpawnInfo() {
    // The answer comes later in OnGetPlayerInfo, also when the server does not respond, so the
    // player may have died or the match moved on by then.
    NetworkManager::Instance->RequestSpawnInfo({this, &GameplayUi::OnGetPlayerInfo}, 3);
}

void GameplayUi::OnGetPlayerInfo(int resultCode, const Shared<SpawnInfoReply>& info) {
    Gameplay::Current->IsWaitChangeWeaponRespond = false;  // after a switch that the server has refused
    const auto& player = Gameplay::Current->LocalPlayer;
    // The answer describes a living player. After a death its place and ammunition are of no use,
    // since BindLocalPlayer sets up the next life.
    if (!player || player->LifeState != PlayerLifeState::Alive) return;
    if (resultCode == NetworkManager::ServerNotRespondCode) {
        // While a reconnect is already running, a second offer would only get in its way.
        if (SessionHost::Instance->IsReconnecting()) return;
        FirebaseManager::LogEvent("reconnect_show", "reconnect_show", "GameplayUi OnGetPlayerInfo");
        return SessionHost::Instance->OfferReconnect();
    }
    // With any other failure the player keeps the present state; info is read only below this
    // line.
    if (resultCode != 0) return;
    slots->TakeAmounts(info->IE);
    // The place is taken only when it has exactly three coordinates; otherwise the player stays
    // put.
    if (info->SP.size() == 3) player->Teleport({info->SP[0], info->SP[1], info->SP[2]});
    TakeWeapons(info->WE, info->WI);
    player->TakeFallDamage(info->HP);
}

// "index/ammunition/start of the reload/now,..."
void GameplayUi::TakeWeapons(const std::string& states, int weaponInHand) const {
    // Stays at noTime when the weapon in hand is missing from the list or its entry cannot be
    // read.
    auto lastShot = SwitchWeaponReply::noTime;
    // With "0/12/0/5000,1/30/4000/5000" and weapon 1 in hand, weapon 0 gets 12 rounds, weapon 1
    // gets 30, and 4000 goes on to FollowServer. An entry without four readable numbers is skipped
    // alone; the others still count.
    for (const auto state : Parts(states, ',')) {
        const auto parts = Parts(state, '/');
        int index = 0, ammo = 0;
        std::int64_t reloadStart = 0, now = 0;
        if (parts.size() != 4 || !ReadNumber(parts[0], index) || !ReadNumber(parts[1], ammo) ||
            !ReadNumber(parts[2], reloadStart) || !ReadNumber(parts[3], now)) {
            continue;
        }
        Gameplay::Current->LocalPlayer->RestoreWeaponAmmo(index, ammo, reloadStart);
        if (index == weaponInHand) lastShot = reloadStart;
    }
    // Comes after the loop, so that the ammunition is restored before the weapon in hand is
    // settled. It runs for an empty list too.
    weapons->FollowServer(weaponInHand, lastShot);
}

// ---- For others

void GameplayUi::OnFireButtonPressed(int fireSide) { actions->OnFireButtonPressed(fireSide); }
void GameplayUi::OnFireButtonReleased(int fireSide) { actions->OnFireButtonReleased(fireSide); }
// Death, the end of the match and the settings button also leave the zoom through here.
void GameplayUi::SetZoomNone() { actions->SetZoomMode(ZoomMode::None); }
void GameplayUi::SetAimPoint(bool visible, Vec2 position) { actions->SetAimPoint(visible, position); }
void GameplayUi::SetCrosshairStyle(HpBarStyle style) { actions->SetCrosshairStyle(style); }
void GameplayUi::SelectSlot(int slot, bool isAuto) { weapons->SelectSlot(slot, isAuto); }
void GameplayUi::HandleEmptyMagazine() { weapons->HandleEmptyMagazine(); }

void GameplayUi::CancelToggle(bool toggle) { skills->CancelToggle(toggle); }
void GameplayUi::PerformSkill(const Shared<SkillRecord>& skill) { skills->PerformSkill(skill); }
void GameplayUi::StartHudRoutine() { moves->StartSpinCooldown(); }
void GameplayUi::StartHudRoutine2() { moves->StartJumpCooldown(); }
void GameplayUi::StartWingCooldown(float seconds) { moves->StartWingCooldown(seconds); }
void GameplayUi::SetCooldownTimes(float flightSeconds, float wingCooldownSeconds) {
    moves->SetCooldownTimes(flightSeconds, wingCooldownSeconds);
}

void GameplayUi::UpdateHp(float damageAngle, bool forceFlash) { status->UpdateHp(damageAngle, forceFlash); }
Ref<BuffIcon> GameplayUi::ShowBuffIcon(BuffType type, float duration, bool emptyCountdown,
                                       bool keepExisting) {
    return buffs->ShowBuffIcon(type, duration, emptyCountdown, keepExisting);
}
void GameplayUi::RemoveBuffIcon(BuffType type) { buffs->RemoveBuffIcon(type); }
void GameplayUi::UpdateWeaponSlot(const Ref<CharacterWeaponInGameplay>& weapon) {
    weapons->UpdateWeaponSlot(weapon);
}
void GameplayUi::UpdateWeaponSlotWithTime(const Ref<CharacterWeaponInGameplay>& weapon, float reloadSeconds) {
    weapons->UpdateWeaponSlotWithTime(weapon, reloadSeconds);
}
// Takes the same path as UpdateWeaponSlot, so the slot is treated alike in both cases.
void GameplayUi::RebindWeaponSlot(const Ref<CharacterWeaponInGameplay>& weapon) {
    weapons->UpdateWeaponSlot(weapon);
}
void GameplayUi::ShowFireCooldown(float seconds) { status->ShowFireCooldown(seconds); }

void GameplayUi::UpdateMatchTimer() { score->UpdateMatchTimer(); }
void GameplayUi::UpdateTeamScores(int scoreTeam1, int scoreTeam2) {
    score->ShowScores(scoreTeam1, scoreTeam2);
}
void GameplayUi::ShowScorePoint(int total, ScorePointType kind, int gained) {
    news->ShowScorePoint(total, kind, gained);
}
void GameplayUi::AddKillRecord(const std::string& killerName, int weaponKind, const std::string& victimName) {
    news->AddKillRecord(killerName, weaponKind, victimName);
}
void GameplayUi::ShowHitIndicator(const Ref<IPlayerInGameplay>& target, int amount, bool isSpecial,
                                  bool isWeaken) {
    news->ShowHitIndicator(target, amount, isSpecial, isWeaken);
}
void GameplayUi::ShowHitIndicatorAt(const Ref<Object>& target, int amount, bool isSpecial, bool isWeaken) {
    news->ShowHitIndicatorAt(target, amount, isSpecial, isWeaken);
}
void GameplayUi::ShowKillStreakNotice(bool isRevenge, bool isAssist, int comboCount) {
    news->ShowKillStreakNotice(isRevenge, isAssist, comboCount);
}
