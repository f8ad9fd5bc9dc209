#include "engine/data/text.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/data/skill_records.h"
#include "game/net/message_parsing.h"
#include "game/net/session_host.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"
#include "rules/match_result.h"

/// "x/y/z&yaw"
void NetworkManager::TakeSpawnPosition(PlayerSpawnedNews& spawn) {
    if (spawn.N.empty()) return;
    const auto parts = Parts(spawn.N, '&', Empty::Kept);
    spawn.Position = CommonUtils::ParseStringToVector3(
        parts[0], PositionParseSite::NetworkManagerMessageReceivedPlayerSpawned);
    float yaw = 0;
    if (parts.size() < 2 || !ReadNumber(parts[1], yaw)) LogWarning("a spawn without direction: " + spawn.N);
    spawn.Rotation = {0, yaw, 0};
    if (spawn.P.empty()) spawn.P = PlayerData->N;
    SpawnPositions[spawn.P] = Share(spawn);
}

void NetworkManager::TakeSpawnInfo(const SpawnInfoReply& spawn) {
    if (CurrentRoomState > RoomState::Waiting || spawn.TS.empty()) return;
    CurrentRoomState = RoomState::Playing;
    TakeMatchStart(spawn.TS);
    MatchDurationSeconds = std::max(MatchDurationSeconds, spawn.TM);
    MatchId = spawn.TId;
}

/// The server does not have the room any more. After some seconds of this the match ends.
bool NetworkManager::GuardAgainstLostRoom(int resultCode) {
    const bool isLost = resultCode == Reason::NotInMatch;
    if (!isLost || SessionHost::Instance->IsMatchOver() || leftMatchByChoice || !UiManager::isReady)
        return false;
    const auto now = Time::RealNow();
    if (matchErrorSince <= 0) {
        matchErrorSince = now;
    } else if (now - matchErrorSince >= matchErrorGraceSeconds) {
        GiveUpMatch();
    }
    return true;
}

void NetworkManager::GiveUpMatch() {
    const auto hasPlayers = [this](int team) {
        return std::ranges::any_of(PlayersInRoom, [=](const auto& each) { return each.second->TI == team; });
    };
    if (hasPlayers(1) && hasPlayers(2)) {
        const CloseMatchRequest report{.UUID = RoomInfoRespondData ? RoomInfoRespondData->Uuid : ""};
        SendDataToServer(NetworkKey::CloseMatch, report, {}, 5, 1);
    } else {
        SessionHost::Instance->ShowMatchCancelled();
    }
}

void NetworkManager::TakeMatchResult(MatchResultNews& match) {
    if (match.LP.empty()) return;
    std::ranges::stable_sort(match.LP, std::greater(), [](const auto& score) { return score->MP; });
    for (const auto& score : match.LP) {
        score->Initialize();
        if (!score->IsScoreLocalPlayer) continue;
        match.LocalPlayerScore = score;
        FirebaseManager::LogEvent("total_point", std::to_string(score->MP), score->N);
        if (!UseFakeServer) continue;
        score->LS = PlayerData->VarnokStarPoint;  // until the server has paid
        score->LG = static_cast<std::int16_t>(RemoteConfigManager::Config->GLRFB);
    }
    match.GameOverResult = OutcomeFor(match, PlayerData->N, PlayerData->TI);
}

/// The screen of the result adds it to what the player has.
void NetworkManager::TakeOfflineReward(const OfflineResultReply& reward) {
    if (reward.EC != 0 && reward.EC != Reason::Claimed) return;
    if (MatchResultRespondData && MatchResultRespondData->LocalPlayerScore)
        MatchResultRespondData->LocalPlayerScore->TakeReward(reward);
}

void NetworkManager::RegisterMatchParsers() {
    // Its start and its end
    Parse(
        NetworkKey::MatchTime,
        [this](MatchTimeNews& push) {
            MatchDurationSeconds = push.TimeMatch;
            if (push.T.empty()) return;
            CurrentRoomState = RoomState::Playing;
            TakeMatchStart(push.T);
        },
        When::Always);
    Parse(
        NetworkKey::SpawnInfo, [this](SpawnInfoReply& spawn) { TakeSpawnInfo(spawn); }, When::Always);
    for (const auto key : {NetworkKey::PlayerSpawned, NetworkKey::BotSpawned}) {
        Parse(
            key, [this](PlayerSpawnedNews& spawn) { TakeSpawnPosition(spawn); }, When::Always,
            &PlayerSpawnedNews::P);
    }
    Parse(
        NetworkKey::MatchCancelled,
        [this](MatchCancelledNews&) {
            if (UseFakeServer) return;
            CurrentRoomState = RoomState::Cancel;  // who still loads the match is told afterwards
            const bool isInMatch = SceneState::CurrentSceneType == SceneType::Gameplay;
            if (UiManager::isReady && isInMatch && !SessionHost::Instance->IsMatchOver())
                SessionHost::Instance->ShowMatchCancelled();
        },
        When::Always);
    Keep(
        NetworkKey::MatchResult, &NetworkManager::MatchResultRespondData,
        [this](MatchResultNews& match) {
            CurrentRoomState = RoomState::Result;
            TakeMatchResult(match);
        },
        When::Always);
    Parse(
        NetworkKey::OfflineResult, [this](OfflineResultReply& reward) { TakeOfflineReward(reward); },
        When::Always);

    // Movement
    Receive(NetworkKey::MoveSamples, [this](int key, const std::string& json) {
        const auto reply = FromJson<Respond>(json);
        GuardAgainstLostRoom(reply.EC);
        if (reply.EC != 0) ReportKeyError(key, reply.EC, json);
    });
    Receive(NetworkKey::OtherPlayerMoved, [this](int key, const std::string& json) {
        const int result = FromJson<Respond>(json).EC;
        if (!GuardAgainstLostRoom(result)) Answer(key, result, json);
    });

    Receive(NetworkKey::LocalPlayerDied, [this](int key, const std::string& json) { Answer(key, 0, json); });
}
