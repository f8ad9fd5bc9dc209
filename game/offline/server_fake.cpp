/*
 * Stands in for the server during a match: requests are looked up by key in a table of handlers,
 * and answers are dispatched as ordinary network messages. The table is filled once on creation,
 * while the state of a match is built anew when the gameplay scene reports a new game. That
 * preparation clears the old state and its routines first, then fills skills, worn equipment and
 * scores, and then starts the routines that read them. From then on LateUpdate watches the clock
 * and the objectives for the end.
 */
#include "game/offline/server_fake.h"

#include "engine/data/lookup.h"
#include "engine/time/delayed_call.h"
#include "game/core/app_state.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/sign_in_records.h"
#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"
#include "rules/quests.h"

COMPONENT(ServerFake)

template <class Record, class Reply>
void ServerFake::Handle(MessageKey<Record, Reply> key, void (ServerFake::*handler)(const Record&)) {
    // A request whose content is not a Record is dropped without an answer.
    requestHandlers[key] = [this, handler](const Any& request) {
        if (const auto record = request.As<Record>()) (this->*handler)(*record);
    };
}

bool ServerFake::IsNeeded() {
    // All places but the local player's must be filled by bots: with NPPTL at 5, that takes 5 * 2
    // - 1 = 9.
    return NetworkManager::Instance->BotCount >= RemoteConfigManager::Config->NPPTL * 2 - 1;
}

void ServerFake::OnCreated() {
    // These need no answer, but an empty handler makes HasHandler true for them, so they count as
    // handled here.
    for (const int silent :
         std::vector<int>{NetworkKey::MoveSamples, NetworkKey::Fire, NetworkKey::AssistOrRevenge,
                          NetworkKey::PlaceSnare, NetworkKey::RemoveSnare})
        requestHandlers[silent] = [](const Any&) {};
    Handle(NetworkKey::BulletHitObstacle, &ServerFake::HandleObstacleHit);
    Handle(NetworkKey::HitPlayer, &ServerFake::HandleHit);
    Handle(NetworkKey::BotHitPlayer, &ServerFake::HandleHit);
    Handle(NetworkKey::Fall, &ServerFake::HandleFall);
    Handle(NetworkKey::BotMoved, &ServerFake::HandleBotMovement);
    Handle(NetworkKey::SwitchWeapon, &ServerFake::HandleWeaponSwitch);
    Handle(NetworkKey::ReloadWeapon, &ServerFake::HandleUseItemSlot);
    Handle(NetworkKey::UseSkill, &ServerFake::HandleUseSkill);
    Handle(NetworkKey::PlaceMachineHeal, &ServerFake::HandleMachineHealPlaced);
    Handle(NetworkKey::AskMachineHeal, &ServerFake::HandleMachineHealTick);
    Handle(NetworkKey::BotAsksMachineHeal, &ServerFake::HandleBotMachineHealTick);
    Handle(NetworkKey::HitMachineHeal, &ServerFake::HandleMachineHealHit);
    Handle(NetworkKey::UseItem, &ServerFake::HandleUseConsumable);
}

void ServerFake::OnStarted() {
    SetEnabled(false);
    GameEventHub::Register(GameEvent::Start_Change_Scene, {this, &ServerFake::OnSceneChange});
    NetworkManager::Instance->AddMessageListener(NetworkKey::Login, {this, &ServerFake::OnLogin});
    NetworkManager::Instance->AddMessageListener(NetworkKey::Room, {this, &ServerFake::TakeKeptScores});
    // Quests may arrive after the match has begun. FollowQuests can run again then, since it skips
    // the deeds that it already counts.
    const auto followNewQuests = [this] {
        if (NetworkManager::Instance->UseFakeServer) FollowQuests();
    };
    NetworkManager::Instance->AddMessageListener(NetworkKey::DailyQuests, {this, followNewQuests});
}

// Scene changes drop the listeners of ordinary events, and a match may begin in the moment when its scene is
// there.
void ServerFake::OnSceneChange() {
    if (SceneState::CurrentSceneType == SceneType::Gameplay)
        GameEventHub::Register(GameEvent::Gameplay_Start_New_Game, {this, &ServerFake::OnStartNewGame});
}

void ServerFake::OnStartNewGame() {
    auto& session = *NetworkManager::Instance;
    SetEnabled(IsNeeded());
    if (!IsNeeded()) return;
    localPlayerName = NetworkManager::PlayerData->N;
    localPlayer = Gameplay::Current->FindPlayer(localPlayerName);
    session.CurrentRoomState = RoomState::Playing;  // a lost connection may have kept the news
    session.UseFakeServer = true;
    const auto& quests = session.DailyQuestRespondData;  // what is done now counts for those of today
    if (!quests || quests->Day != NetworkManager::GetServerTime().Date())
        session.SendDataToServer(NetworkKey::DailyQuests, nullptr, {}, 5, 1);
    PrepareMatch();
}

void ServerFake::PrepareMatch() {
    // Comes first: it replaces the book that is filled below, and it stops the endless routines of
    // the last match, which would otherwise run beside the new ones.
    ResetState();
    for (const auto& skill : NetworkManager::PlayerData->SE) {
        // A skill without stats is left out, so using it later has no effect. If an SID comes
        // twice, the first one stays.
        if (const auto* stats = StatsOf(*skill))
            skillLevels.try_emplace(static_cast<SkillType>(skill->SID), stats);
    }
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        const auto& known = name == localPlayerName ? *NetworkManager::PlayerData : *player;
        worn[name] = EquipmentStats::Of(known.WE);
        // The book and this variable share one record, so UpdateData also changes what the book
        // holds.
        const auto score = book.scores[name] = Share(ScoreRecord{.N = name});
        score->UpdateData(known);
    }
    book.SetTeamScores(NetworkManager::StartScoreText);
    Gameplay::Current->MatchClock = keptClock;
    CountObjectives();
    LetRecover();
    KeepScores();

    // Without this, FollowQuests would take the deeds of the last match for known ones, keep their
    // counts and register no listener.
    questCounts.clear();
    FollowQuests();
}

void ServerFake::FollowQuests() {
    const auto quests = NetworkManager::Instance->DailyQuestRespondData;
    if (!quests) return;
    for (const auto& quest : quests->ITQ) {
        const auto event = DeedOf(quest->ID);
        // Two quests may ask for the same deed. They share one count and one listener, as a second
        // listener would count each deed twice.
        if (!CountsHere(*quest) || questCounts.contains(event)) continue;
        questCounts[event] = Lookup(keptQuestCounts, event);
        GameEventHub::Register(event, {this, &ServerFake::OnQuestProgress});
    }
}

void ServerFake::ResetState() {
    StopRoutines(this);
    CancelCalls(this);
    skillLevels.clear();
    worn.clear();
    machineHealStates.clear();
    book = ScoreBook(AppState::CurrentGameMode);
    isOver = false;
    spurtWeapon = nullptr;
}

/// While the player signs in anew the server would refuse the result, which is then never paid.
void ServerFake::LateUpdate() {
    // Objectives exist only in matches about zones or flags, and a winner of 0 means that no team
    // has won yet.
    const bool isDone = Gameplay::Current->TimeLeft <= 0 || (objectives && objectives->Winner() != 0);
    if (Gameplay::Current->IsPlaying() && isDone) EndMatch();
}
