/*
 * Asks the server about the race step by step and keeps the answers for the rest of the game. A
 * request for the race leads from its configuration to the last result and, if the player's own
 * race is running, on to the standings. pendingRequests ties these steps together: callers wait in
 * raceInfoCallbacks until it is back at zero, or until a step fails. New standings are also
 * compared with the place and gaps in the save data, and what is new goes out as Rank_Change
 * events.
 */
#include "game/events/race_system.h"

#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/save_load_data.h"
#include "game/data/remote_config_manager.h"
#include "game/data/sign_in_records.h"
#include "game/events/race_popup.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/ui/ui_manager.h"

COMPONENT(RaceSystem)

static constexpr float replySeconds = 5;

void RaceSystem::OnCreated() {
    if (!Instance) Instance = this;
    if (const auto network = NetworkManager::Instance)
        network->AddMessageListener(NetworkKey::Login, {this, [this] { needRefresh = true; }});
}

// ---- Requests

void RaceSystem::RequestRaceInfo(const RaceStandingsCallback& callback) {
    raceInfoCallbacks.push_back(callback);
    if (RemoteConfigManager::Config->EFRACE) {
        ++pendingRequests;
        NetworkManager::Instance->SendDataToServer(NetworkKey::RaceConfig, nullptr,
                                                   {this, &RaceSystem::OnRaceReply}, replySeconds, 1);
    }
    // With EFRACE on, the count has just been raised and this does nothing. With it off and
    // nothing on its way, callers get their answer at once instead of waiting for a reply that
    // nobody asked for.
    if (pendingRequests <= 0) AnswerRaceInfo(0, 0);
}

void RaceSystem::RequestStandings(const RaceStandingsCallback& callback) {
    // While EFRACE is off the callback is neither stored nor called, unlike in RequestRaceInfo, so
    // a caller must not wait for it.
    if (!RemoteConfigManager::Config->EFRACE) return;
    if (callback) standingsCallback = callback;  // an open board goes on waiting for its own
    ++pendingRequests;
    NetworkManager::Instance->SendDataToServer(NetworkKey::RaceStandings,
                                               RaceStandingsRequest{.raceType = currentRaceType},
                                               {this, &RaceSystem::OnRaceReply}, replySeconds, 1);
}

void RaceSystem::FollowOwnRace() {
    if (Instance && Instance->IsOwnRaceRunning()) Instance->RequestStandings({});
}

// Uses the phase of the last UpdateCountdown. ApplyRaceInfo runs that before the result is
// requested, so ApplyRaceResult already judges by the new phase.
bool RaceSystem::IsOwnRaceRunning() const {
    return isJoined && NetworkManager::PlayerData && joinedName == NetworkManager::PlayerData->N &&
           currentPhase == RacePhase::SCORE_RUNNING;
}

void RaceSystem::OnRaceReply(int key, int resultCode, const std::string& json) {
    // Counted down first, so that a follow-up request sent below lifts the count again and the
    // test at the end goes on waiting. For a running race of his own it goes 1, 0, 1 (result), 0,
    // 1 (standings), 0, and then the callers are answered.
    --pendingRequests;
    if (resultCode != 0) {
        if (key == NetworkKey::RaceStandings) {
            standingsCallback(key, resultCode, json);
        } else {
            // Makes HasRaceEnded true while EFRACE is on, until ApplyRaceResult clears it.
            hasFailed = true;
        }
        return AnswerRaceInfo(key, -1);
    }
    if (key == NetworkKey::RaceConfig) {
        ApplyRaceInfo();
        ++pendingRequests;
        NetworkManager::Instance->SendDataToServer(NetworkKey::RaceResult, nullptr,
                                                   {this, &RaceSystem::OnRaceReply}, replySeconds, 1);
    } else if (key == NetworkKey::RaceResult) {
        ApplyRaceResult();
    } else {
        ApplyStandings(key, resultCode, json);
    }
    if (pendingRequests <= 0) AnswerRaceInfo(0, 0);
}

void RaceSystem::AnswerRaceInfo(int key, int resultCode) {
    // The list is emptied before the calls, so a callback may ask for the race again: it joins a
    // fresh list and does not change the one being walked.
    for (const auto& callback : std::exchange(raceInfoCallbacks, {})) callback(key, resultCode, "");
}

// ---- The race

void RaceSystem::ApplyRaceInfo() {
    auto& info = *NetworkManager::Instance->RaceConfigRespondData;
    info.UpdateData();
    timeStart = info.timeStart;
    timeEnd = info.timeEnd;
    currentRaceType = info.currentRaceType;
    targetPoint = info.targetPoint;
    feeJoinRace = info.feeJoinRace;
    const auto rewards = info.rewardsConfig.find(currentRaceType);
    if (rewards == info.rewardsConfig.end())
        FirebaseManager::LogError("RaceSystem", "the race has no rewards");
    rewardTiers = rewards == info.rewardsConfig.end() ? RankingConfigReply::PlaceRewards() : rewards->second;
    // UpdateCountdown can set this flag but does not clear it, so it has to be cleared before that
    // call.
    isRaceClosed = false;
    // The exchange stores the new start and returns the old one. Asking again about the same race
    // therefore leaves the dot as it is.
    if (std::exchange(knownStart, info.dateStartRace) != info.dateStartRace) showIndicator = true;
    UpdateCountdown();
}

void RaceSystem::ApplyRaceResult() {
    auto& result = *NetworkManager::Instance->GetResultRaceRespondData;
    result.UpdateData();
    hasFailed = false;
    joinedName = result.data->playerNameJoined;
    isJoined = !joinedName.empty();
    if (IsOwnRaceRunning()) RequestStandings({});
}

bool RaceSystem::HasRaceEnded() const {
    const auto& info = NetworkManager::Instance->RaceConfigRespondData;
    return RemoteConfigManager::Config->EFRACE &&
           (hasFailed || !info || info->dateEndRace < NetworkManager::GetServerTime());
}

void RaceSystem::UpdateCountdown() {
    const auto& info = NetworkManager::Instance->RaceConfigRespondData;
    const auto now = NetworkManager::GetServerTime();
    const bool isAnnounced = info && info->dateStartRace > now;
    // Before the start the time runs to the start, from then on to the end. With a race from 10:00
    // to 12:00, 9:30 gives 30 minutes of rest, 11:00 gives one hour of running, and 12:00 sharp is
    // closed.
    if (!isAnnounced && (!info || info->dateEndRace <= now)) {
        isRaceClosed = true;
        return;
    }
    timeRemaining = (isAnnounced ? info->dateStartRace : info->dateEndRace) - now;
    if (currentRaceType == RaceType::SCORE)
        currentPhase = isAnnounced ? RacePhase::REST_TO_SCORE : RacePhase::SCORE_RUNNING;
}

// ---- Joining

void RaceSystem::JoinRace() {
    if (isJoined) return UiManager::Instance->ShowPopup<RacePopup>();
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::JoinRace, nullptr,
                                               {this, &RaceSystem::OnJoinReply}, replySeconds, 1);
}

void RaceSystem::OnJoinReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) return NetworkManager::ShowErrorPopup(key, resultCode, ReadAnewIfLost(resultCode));
    GameEventHub::Trigger(GameEvent::Fee_Gold_Join_Race);
    // Set before the popup opens, so that it finds the player joined without another request for
    // the result.
    isJoined = true;
    joinedName = NetworkManager::PlayerData->N;
    SaveLoadData::Data.lastRankRace = 0;  // that was his place in an earlier race
    UiManager::Instance->ShowPopup<RacePopup>();
}

// ---- The standings

void RaceSystem::ApplyStandings(int key, int resultCode, const std::string& json) {
    auto& reply = *NetworkManager::Instance->RaceStandingsRespondData;
    reply.UpdateData();
    if (reply.rank > 0) myRank = reply.rank;
    standings = reply.lstData;
    // The comparison is with the saved place, not with the previous reply, so a change is told
    // again with each reply until the saved place moves on.
    if (myRank > 0 && !standings.empty()) RaiseRankNotice(SaveLoadData::Data.lastRankRace, myRank, standings);
    standingsCallback(key, resultCode, json);
}

/// Tells what is new since the player was told last: another place, or else the nearest gap.
void RaceSystem::RaiseRankNotice(int lastShown, int rank,
                                 const std::vector<Shared<RacerRecord>>& list) const {
    const int count = static_cast<int>(list.size());
    // A last place of 0 means there is nothing to compare with, which is how OnJoinReply keeps a
    // new race quiet. The other tests keep the list accesses below within range: even the first of
    // the list has a second behind him.
    if (lastShown == 0 || rank < 1 || rank > count || count == 1) return;
    const auto score = [&](int place) { return list[place - 1]->score; };
    const auto tell = [](GameEvent type, int value, int aboveRank = 0) {
        GameEventHub::Trigger(GameEvent::Rank_Change, RankChangeNotice{type, value, aboveRank});
    };
    if (score(rank) == targetPoint) return;
    if (rank < lastShown) return tell(GameEvent::Rank_Change_Up, rank);
    if (rank > lastShown) return tell(GameEvent::Rank_Change_Down, rank);

    const auto& saved = SaveLoadData::Data;
    const auto tellGap = [&](GameEvent type, int gap, int toldGap, int aboveRank = 0) {
        if (gap != 0 && gap != toldGap) tell(type, gap, aboveRank);
    };
    if (rank == 1) {
        if (score(1) > 0) tellGap(GameEvent::Race_Top_1, score(1) - score(2), saved.distanceNextPointRace);
        return;
    }
    // Tells the nearer neighbour. With scores 50, 40 and 37, the second is 10 behind and 3 ahead,
    // so the lead of 3 is told; with 50, 48 and 37 it is the 2 points to place 1. Equal gaps count
    // as the way up.
    const int gapUp = score(rank - 1) - score(rank);
    // Here only the way up is told. For the last of the list there is no place below to read.
    if (rank == 10 || rank == count || score(rank) < 1) {
        if (rank == 10 || score(rank - 1) > 0)
            tellGap(GameEvent::Race_Top_10, gapUp, saved.distancePreviousPointRace, rank - 1);
    } else if (const int leadDown = score(rank) - score(rank + 1); leadDown < gapUp) {
        tellGap(GameEvent::Score_Change_Down, leadDown, saved.distanceNextPointRace);
    } else {
        tellGap(GameEvent::Score_Change_Up, gapUp, saved.distancePreviousPointRace, rank - 1);
    }
}
