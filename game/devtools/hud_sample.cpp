/*
 * Sets up a match of invented data and feeds its interface scores, kills, buffs and points.
 * OnCreated prepares the trial match and the choice of bar or wheel before Play, begun in
 * OnStarted, reads PlayerData. Play waits for the player to spawn, starts the game, sends the
 * single news once and then repeats the notices that pass.
 */
#include "game/devtools/hud_sample.h"

#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/devtools/trial_match.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/kill_record.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"

COMPONENT(HudSample, playerClass, mode, hasBar)

void HudSample::OnCreated() {
    TrialMatch::Prepare(playerClass, mode);
    UserSettingManager::Current->SwitchItemType =
        hasBar ? UserSettingData::SwitchItemType_Bar : UserSettingData::SwitchItemType_Circle;
}

Task<> HudSample::Play() {
    const auto player = object->GetBelow<LocalPlayerController>();
    Gameplay::Current->LocalPlayer = player;
    Gameplay::Current->LocalTeamId = NetworkManager::PlayerData->TI;
    Gameplay::Current->TimeLeft = 278;
    player->SetMaxHp(NetworkManager::PlayerData->HP);
    const auto spawning = player->SpawnAsync(NetworkManager::PlayerData->N, {}, {});
    // What follows needs a player who is there: the start of the game is announced only after the
    // spawning is done.
    co_await spawning;
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    Gameplay::Current->State = GameplayState::Playing;
    player->object->SetActive(false);  // or it would look for the server

    const auto hud = GameplayUi::Instance;
    std::vector<std::string> names;
    // At least five players must be in the room, since names.at(4) is read below and throws if
    // there are fewer.
    for (const auto& [name, each] : NetworkManager::Instance->PlayersInRoom) names.push_back(name);
    const int weapon = NetworkManager::PlayerData->WE.at(0)->ResourceAssetId;
    hud->UpdateMatchTimer();
    hud->UpdateTeamScores(27, 22);
    hud->AddKillRecord(names.at(1), weapon, names.at(2));
    // The same name on both sides, with the kind for falls: a player who died without an opponent.
    hud->AddKillRecord(names.at(4), KillRecord::FallDeathWeaponKind, names.at(4));
    hud->AddKillRecord(names.at(0), weapon, names.at(3));
    hud->ShowBuffIcon(BuffType::Buff_Gallop, 8, true, false);
    hud->ShowBuffIcon(BuffType::Debuff_Poison, 5, true, false);
    // Goes together with the next line: the hp is scaled by 0.7 and the interface is told 70, so
    // another share has to be changed in both.
    player->Hp *= 0.7f;
    hud->UpdateHp(70, false);
    // Has no end of its own; the wait at its bottom gives control back between the rounds. The
    // totals fit together: 1250 and the 15 of the second call make 1265.
    for (;;) {
        hud->ShowKillStreakNotice(true, false, 3);
        hud->ShowScorePoint(1250, ScorePointType::Kp, 100);
        hud->ShowScorePoint(1265, ScorePointType::Op, 15);
        co_await Seconds(0.9);
    }
}
