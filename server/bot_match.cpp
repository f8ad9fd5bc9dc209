/*
 * Sets up a match against bots and stores its room in the account, from which the player's
 * messages are then made. The messages wait in the visit's list of later steps: first the room and
 * the start, then, when the start has come, the time of the match.
 */
#include "server/bot_match.h"

#include "engine/data/random.h"
#include "game/common/cipher_utility.h"
#include "game/data/room_records.h"
#include "rules/bots.h"
#include "server/match_start.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr int blueTeam = 1;                  // friends have blue marks, too
constexpr double secondsUntilBotsStart = 3;  // nobody else is waited for; who loads longer begins later

Shared<RoomRecord> MakeRoom(GameServer& server, const Character& character, GameMode mode, DateTime start) {
    const auto& maps = GameData::GameModeDatas.at(mode)->mapNames;
    const auto player = RoomPlayerOf(character);
    player->SR = true;
    const auto room = Share(MakeBotRoom(Tables(), Settings(), player, LevelOf(character), mode, blueTeam));
    room->TId = server.rooms.NextId();
    room->Uuid = CipherUtility::RandomString(16);
    room->MId = Random::Between(0, static_cast<int>(maps.size()));
    SetStart(*room, start);
    return room;
}

}  // namespace

void StartBotMatch(Visit& visit, GameMode mode) {
    auto& account = visit.account;
    const auto& character = visit.PlayedCharacter();
    const auto start = visit.server.Now() + TimeSpan::FromSeconds(secondsUntilBotsStart);
    account.Match = {
        .Room = MakeRoom(visit.server, character, mode, start), .Start = start, .Character = character.Name};
    // The session and the match are captured by value, since the visit and its references may be
    // gone when this runs.
    visit.afterwards.push_back([&server = visit.server, session = visit.session, match = account.Match] {
        TellRoomAndStart(server, session, *match.Room, *match.Room->P.at(0));
        server.After(secondsUntilBotsStart, [&server, session, match] {
            // Within the three seconds the match may have ended or given way to another, whose
            // player must not get the time of this one.
            if (session->account.Match.Room == match.Room)
                server.Push(session, NetworkKey::MatchTime,
                            MatchTimeNews{.TimeMatch = match.Room->TM, .T = match.Room->T});
        });
    });
}
