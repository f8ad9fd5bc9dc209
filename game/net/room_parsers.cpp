/*
 * Keeps the local picture of the room in step with the server: who is in it, who is host, which
 * teams and settings it has. A full room record rebuilds everything through TakeRoom, and the
 * smaller news then change single players or settings in that copy. PlayersInRoom, keyed by name,
 * and RoomInfoRespondData are the shared state. News about a name that is not in the map mostly
 * changes nothing, since FindInRoom gives null.
 */
#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/net/message_parsing.h"
#include "game/net/room_settings.h"
#include "game/net/session_host.h"
#include "game/ui/ui_manager.h"

Shared<CharacterRecord> NetworkManager::FindInRoom(const std::string& name) const {
    const auto player = PlayersInRoom.find(name);
    return player == PlayersInRoom.end() ? nullptr : player->second;
}

/// A new player, or newer values of one who is there.
void NetworkManager::TakePlayer(const RoomPlayerRecord& entry) {
    // Someone already in the map is updated in place, so pointers to his record stay valid and
    // BotCount does not count him twice.
    if (const auto player = FindInRoom(entry.N)) return player->UpdateData(entry);
    const auto player = PlayersInRoom[entry.N] = CharacterRecord::OfRoomPlayer(entry);
    if (player->IsBot) ++BotCount;
}

void NetworkManager::SetHost(const std::string& name) {
    if (const auto host = FindInRoom(name)) host->IsHost = true;
}

/// Every message of the room begins its copy anew.
void NetworkManager::TakeRoom() {
    // This copy keeps the record alive, because ResetRoomState sets RoomInfoRespondData to null.
    // It is put back only when the player really is in a room.
    const auto room = RoomInfoRespondData;
    ResetRoomState();
    // Has to follow the reset, which sets MatchId to 0. The id is kept although the nonzero code
    // ends the method on the next line.
    if (room->EC == Reason::InMatch) MatchId = room->TId;
    if (room->EC != 0) return;  // he is in none
    RoomInfoRespondData = room;
    for (const auto& entry : room->P) {
        // If a name comes twice, the first entry counts.
        if (PlayersInRoom.contains(entry->N)) continue;
        entry->ResolvePreviousRanking();
        if (PlayerData && entry->N == PlayerData->N) {
            PlayerData->UpdateScoreLastBattle(*entry);
            // The map shares the player's own object instead of a copy, so a change to his team or
            // readiness in PlayerData shows in the room at once.
            PlayersInRoom[entry->N] = PlayerData;
        } else {
            TakePlayer(*entry);
        }
    }
    // Only after the loop, since SetHost looks the name up in the map that the loop fills.
    SetHost(room->H);
    CurrentRoomState = room->S;
    room->UpdateGameMode();
    MatchDurationSeconds = room->TM;
    TakeMatchStart(room->T);
    StartScoreText = room->SC;
    MatchId = room->TId;
    SessionHost::Instance->SetPresence(true);
}

// An empty or unreadable time does not stop the room from being taken; an empty one leaves
// MatchStartTime alone.
void NetworkManager::TakeMatchStart(const std::string& time) {
    if (!time.empty() && !CommonUtils::TryParseDate(time, MatchStartTime))
        LogWarning("the start of the match cannot be read: " + time);
}

void NetworkManager::TakeNewHost(const std::string& name) {
    if (!RoomInfoRespondData) return;
    RoomInfoRespondData->H = name;
    const auto old =
        std::ranges::find_if(PlayersInRoom, [](const auto& each) { return each.second->IsHost; });
    // The old flag goes first, so that there are not two hosts, and so that a host who stays the
    // same gets his flag back from SetHost. An unknown name leaves the room without one.
    if (old != PlayersInRoom.end()) old->second->IsHost = false;
    SetHost(name);
}

void NetworkManager::TakeRoomSettings(const RoomSettingsChangedNews& settings) {
    if (RoomInfoRespondData) ::TakeRoomSettings(*RoomInfoRespondData, settings);
}

void NetworkManager::RegisterRoomParsers() {
    Parse(
        NetworkKey::AutoMatch, [this](Respond&) { ResetRoomState(); }, When::Always);
    // Counterpart of the increment in LeaveRoom. With two leaves under way the first reply brings
    // the count to 1, and it does not fall below 0. Failed replies count as well, or the number
    // would stay too high.
    Parse(
        NetworkKey::LeaveRoom, [this](Respond&) { leavesUnderWay = std::max(leavesUnderWay - 1, 0); },
        When::Always);
    Parse(NetworkKey::ChangeTeam, [this](ChangeTeamReply& reply) {
        // The team comes from what ChangeTeam remembered when it asked, so that must be set before
        // the request is sent.
        PlayerData->TI = requestedTeamId;
        CurrentRoomState = reply.S;
    });
    Parse(NetworkKey::Ready, [this](Respond&) {
        PlayerData->SR = true;
        if (const auto player = FindInRoom(PlayerData->N)) player->SR = true;
    });
    // Reads the raw JSON itself, because handlers are to get the player's name as their text. A
    // failure, or a reply without a player, gives them an empty text instead. The player is in the
    // map before Answer runs, so a handler can look him up by that name.
    Receive(NetworkKey::PlayerInfo, [this](int key, const std::string& json) {
        const auto reply = FromJson<PlayerInfoReply>(json);
        if (reply.EC != 0 || !reply.P) return Answer(key, reply.EC, json, "");
        reply.P->ResolvePreviousRanking();
        TakePlayer(*reply.P);
        Answer(key, 0, json, reply.P->N);
    });
    const auto readModes = [](RoomListReply& reply) {
        for (const auto& room : reply.LR) room->UpdateGameMode();
    };
    // Both keys fill the same field, so a search replaces the list and a new list replaces the
    // search.
    Keep(NetworkKey::RoomList, &NetworkManager::RoomListRespondData, readModes);
    Keep(NetworkKey::FindRoom, &NetworkManager::RoomListRespondData, readModes);
    Parse(
        NetworkKey::CloseMatch,
        [](Respond&) {
            if (UiManager::isReady) SessionHost::Instance->ShowLoss();
        },
        When::Always);

    // The record is stored in RoomInfoRespondData before TakeRoom runs, which reads it from there.
    Keep(
        NetworkKey::Room, &NetworkManager::RoomInfoRespondData, [this](RoomRecord&) { TakeRoom(); },
        When::Always);
    Parse(
        NetworkKey::PlayerJoined,
        [this](RoomPlayerRecord& entry) {
            entry.ResolvePreviousRanking();
            PlayersInRoom.erase(entry.N);  // he may have been here before, with other weapons
            TakePlayer(entry);
            GameEventHub::Trigger(GameEvent::Player_In_Room_Changed);
        },
        When::Always);
    // During a match the player stays in the map and the host is not changed, but the event is
    // triggered either way. Handlers get the name of the one who left as their text.
    Parse(
        NetworkKey::PlayerLeft,
        [this](PlayerLeftNews& push) {
            if (!SessionHost::Instance->IsInMatch()) {  // there the scores need him
                PlayersInRoom.erase(push.N);
                TakeNewHost(push.H);
            }
            GameEventHub::Trigger(GameEvent::Player_In_Room_Changed);
        },
        When::Always, &PlayerLeftNews::N);
    Parse(NetworkKey::TeamChanged, [this](TeamChangedNews& push) {
        if (const auto player = FindInRoom(push.N)) player->TI = push.TI;
    });
    Parse(
        NetworkKey::ReadyChanged,
        [this](ReadyChangedNews& push) {
            if (const auto player = FindInRoom(push.N)) player->SR = push.SR;
        },
        When::Always);
    Keep(NetworkKey::RoomInvitation, &NetworkManager::RoomInvitationRespondData);
    Parse(NetworkKey::RoomSettingsChanged, [this](RoomSettingsChangedNews& push) { TakeRoomSettings(push); });
    Parse(NetworkKey::HostChanged, [this](HostChangedNews& push) { TakeNewHost(push.H); });
}
