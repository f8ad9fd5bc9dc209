// A match against bots goes on when the program has ended meanwhile. Its scores, and what it counts for
// quests, are known on this device only.

#include <filesystem>

#include "engine/storage/file.h"
#include "engine/storage/preferences.h"
#include "engine/time/background.h"
#include "game/core/app_state.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/match/gameplay.h"
#include "game/offline/server_fake.h"
#include "game/texts/scoreboard_panel.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

namespace {

struct KeptScores {
    std::string Room;  // its Uuid
    std::string Teams;
    float Clock = 0;
    std::vector<Shared<ScoreRecord>> Players;
    OrderedMap<GameEvent, int> Quests;
    std::int64_t Match = 0;
    Shared<OfflineResultRequest> Report;  // as if it ended now
};

std::string File() { return Preferences::Folder() + "/match.json"; }

}  // namespace

RECORD(KeptScores, Room, Teams, Clock, Players, Quests, Match, Report)

Routine ServerFake::KeepScores() {
    constexpr float pause = 3;
    const auto room = NetworkManager::Instance->RoomInfoRespondData;
    if (!room || Preferences::Folder().empty()) co_return;
    for (;;) {
        co_await Seconds(pause);
        KeptScores kept{.Room = room->Uuid,
                        .Teams = book.TeamScores("-"),
                        .Clock = Gameplay::Current->MatchClock,
                        .Quests = questCounts,
                        .Match = NetworkManager::Instance->MatchId};
        const auto& scores = Gameplay::Current->Book.scores;
        if (const auto own = scores.find(localPlayerName); own != scores.end()) {
            kept.Report = Share<OfflineResultRequest>();
            Describe(*kept.Report, MakeResult(), *own->second);
        }
        for (const auto& [name, score] : scores)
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
    keptClock = 0;
    auto& session = *NetworkManager::Instance;
    const auto room = session.RoomInfoRespondData;
    const auto text = IsNeeded() && room ? ReadFile(File()) : "";
    if (text.empty()) return;
    const auto kept = FromJson<KeptScores>(text);
    if (kept.Room != room->Uuid) return;
    session.StartScoreText = kept.Teams;
    keptClock = kept.Clock;
    keptQuestCounts = kept.Quests;
    for (const auto& score : kept.Players) {
        const auto player = session.PlayersInRoom.find(score->N);
        if (player != session.PlayersInRoom.end()) player->second->ScoreLastBattle = score;
    }
}

/// The program has ended amid a match, and the server has waited for its end in vain.
void ServerFake::TakeKeptReport() {
    const auto& session = *NetworkManager::Instance;
    const auto text = session.UseFakeServer || Preferences::Folder().empty() ? "" : ReadFile(File());
    if (text.empty()) return;
    const auto kept = FromJson<KeptScores>(text);
    if (!kept.Report || kept.Match == session.MatchId) return;
    const bool isUnseen = unpaidReports.try_emplace(kept.Match, kept.Report).second;
    if (isUnseen) keptMatch = kept.Match;
}

void ServerFake::ForgetKeptScores() {
    std::error_code failure;  // then the server refuses the report
    std::filesystem::remove(File(), failure);
}

/// He has not seen its result, and still waits for the lobby.
Task<> ServerFake::TellOfReward(std::int64_t gold) {
    constexpr float seconds = 4;
    co_await Until([] {
        const bool isInLobby = SceneState::CurrentSceneType == SceneType::Main_Menu && UiManager::isReady;
        return isInLobby && !SceneState::IsChangingScene && AppState::Current->loadingCount == 0;
    });
    ToastManager::Say(StringKey::Match_ended_without_player, gold, seconds);
}
