/*
 * Keeps what is known of the current match, mostly in maps by player name: who takes part, when
 * they last fought, their score rows and what their skills have placed. Current starts as an empty
 * Gameplay, so it can be read before any match.
 */
#include "game/match/gameplay.h"

#include "engine/data/lookup.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/data/match_result_records.h"
#include "game/match/player_in_gameplay.h"
#include "game/net/network_manager.h"
#include "game/net/session_host.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

Shared<Gameplay> Gameplay::Current = Share<Gameplay>();

bool Gameplay::IsPlaying() const {
    return State == GameplayState::Playing && !SessionHost::Instance->IsReconnecting();
}

// ---- Those who play, and their scores

bool Gameplay::IsFighting(const IPlayerInGameplay& player) const {
    constexpr double seconds = 3;
    const float last = Lookup(LastCombatTime, player.Nickname);
    // A time of 0 means no fight yet; without that test everybody would seem to fight during the
    // first 3 seconds of game time. A hit at 10 counts until 13.
    return last > 0 && Time::Now() - last <= seconds;
}

Ref<IPlayerInGameplay> Gameplay::FindPlayer(const std::string& name) const { return Lookup(Players, name); }

void Gameplay::AddPlayer(const std::string& name, const Ref<IPlayerInGameplay>& player, int teamId) {
    Players[name] = player;
    // The bare access creates the key with 0, which IsFighting takes as no fight yet.
    LastCombatTime[name];
    Flying.AddOwner(name);
    constexpr double longAgo = -100;
    // Far enough back not to look recent: at game time 2, a 0 would be a death 2 seconds ago,
    // while this is 102.
    LastDeathTime[name] = longAgo;
    // LocalTeamId must be set before players are added, because allies are picked out at this
    // moment.
    if (teamId == LocalTeamId && !player->IsLocal()) AllyPlayers.push_back(player);
}

Shared<ScoreRecord> Gameplay::FindScore(const std::string& name) const { return Lookup(Book.scores, name); }

bool Gameplay::AddScore(const CharacterRecord& player) {
    if (Book.scores.contains(player.N)) return false;
    // The map and score share one record, so the lines below fill in the row of the book.
    const auto score = Book.scores[player.N] = Share<ScoreRecord>();
    score->N = player.N;
    score->CID = player.CID;
    score->UpdateData(player);
    score->HighestLastRank = player.HighestLastRank;
    score->VarnokStarPoint = player.VarnokStarPoint;
    score->IsScoreLocalPlayer = player.N == NetworkManager::PlayerData->N;
    return true;
}

void Gameplay::TellScores(bool hasNewRows) {
    GameEventHub::Trigger(GameEvent::Player_Score_Changed, hasNewRows);
}

// ---- What skills have placed

void Gameplay::RegisterMachineHeal(const Ref<MachineHeal>& machine) {
    MachineHeals[machine->OwnerName] = machine;
}

void Gameplay::UnregisterMachineHeal(const Ref<MachineHeal>& machine) {
    // If the owner has placed a new machine before the old one goes, the key already holds the new
    // one, which must stay.
    if (Lookup(MachineHeals, machine->OwnerName) == machine) MachineHeals[machine->OwnerName] = nullptr;
}

void Gameplay::RegisterSnare(const Ref<Snare>& snare) { Snares[snare->OwnerName] = snare; }

void Gameplay::UnregisterSnare(const Ref<Snare>& snare) {
    // As with the machines, a snare clears the entry only if it is still its own.
    if (Lookup(Snares, snare->OwnerName) == snare) Snares[snare->OwnerName] = nullptr;
}
