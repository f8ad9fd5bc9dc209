// A match against bots goes on when the program has ended meanwhile. Its scores, and what it counts for
// quests, are known on this device only.

#include "engine/storage/file.h"
#include "engine/storage/preferences.h"
#include "engine/time/background.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/match/gameplay.h"
#include "game/offline/server_fake.h"

namespace {

struct KeptScores {
    std::string Room;  // its Uuid
    std::string Teams;
    std::vector<Shared<ScoreRecord>> Players;
    OrderedMap<GameEvent, int> Quests;
};

std::string File() { return Preferences::Folder() + "/match.json"; }

}  // namespace

RECORD(KeptScores, Room, Teams, Players, Quests)

Routine ServerFake::KeepScores() {
    constexpr float pause = 3;
    const auto room = NetworkManager::Instance->RoomInfoRespondData;
    if (!room || Preferences::Folder().empty()) co_return;
    for (;;) {
        co_await Seconds(pause);
        KeptScores kept{.Room = room->Uuid, .Teams = book.TeamScores("-"), .Quests = questCounts};
        for (const auto& [name, score] : Gameplay::Current->Book.scores)
            kept.Players.push_back(
                Share(ScoreRecord{.N = name, .K = score->K, .D = score->D, .A = score->A, .MP = score->MP}));
        const auto writing = InBackground(
            *this, [path = File(), text = ToJson(kept, JsonForm::Full)] { ReplaceFile(path, text); });
        co_await writing;
    }
}

/// The server tells the room anew when the player comes back to it.
void ServerFake::TakeKeptScores() {
    keptQuestCounts.clear();
    auto& session = *NetworkManager::Instance;
    const auto room = session.RoomInfoRespondData;
    const auto text = IsNeeded() && room ? ReadFile(File()) : "";
    if (text.empty()) return;
    const auto kept = FromJson<KeptScores>(text);
    if (kept.Room != room->Uuid) return;
    session.StartScoreText = kept.Teams;
    keptQuestCounts = kept.Quests;
    for (const auto& score : kept.Players) {
        const auto player = session.PlayersInRoom.find(score->N);
        if (player != session.PlayersInRoom.end()) player->second->ScoreLastBattle = score;
    }
}
