// Zones and flags in a match without a server.

#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/player_in_gameplay.h"
#include "game/offline/server_fake.h"
#include "game/startup/game_manager.h"

static std::vector<Vec3> PlacesOf(Goal goal) {
    const auto& map = *MapInfo::Instance;
    if (goal == Goal::Zone) return {map.contentionPosition};
    std::vector<Vec3> places;
    for (int i = 0; i < RemoteConfigManager::Config->NZCO; ++i) places.push_back(map.GetOccupyPosition(i));
    return places;
}

Routine ServerFake::CountObjectives() {
    objectives.reset();
    const auto goal = GoalOf(GameManager::CurrentGameMode);
    if (goal != Goal::Zone && goal != Goal::Flags) co_return;
    objectives.emplace(goal, PlacesOf(goal), *RemoteConfigManager::Config);
    for (;;) {
        co_await Seconds(Objectives::secondsOfATick);
        if (!GameplayController::IsPlaying()) continue;
        std::vector<Objectives::Player> players;
        std::vector<std::string> names;
        for (const auto& [name, player] : GameplayController::Players) {
            if (player->LifeState != PlayerLifeState::Alive) continue;
            players.push_back({player->TeamId, player->RootTransform()->Position()});
            names.push_back(name);
        }
        const auto news = objectives->Advance(players);
        std::vector<std::string> scorers;
        for (const auto captor : news.captors) {
            auto& score = *book.scores.at(names[captor]);
            score.MP += Objectives::pointsOfACaptor;
            scorers.push_back(Join(score.N, "/", std::to_string(score.MP)));
        }
        TellObjectives(news, scorers);
    }
}

void ServerFake::TellObjectives(const Objectives::News& news, const std::vector<std::string>& scorers) {
    const auto score = [&](int team) { return static_cast<std::int16_t>(objectives->Score(team)); };
    if (GoalOf(GameManager::CurrentGameMode) == Goal::Zone) {
        if (news.isCapture) Push(NetworkKey::ContentionCapture, objectives->ZoneState());
        if (news.isScore || !scorers.empty())
            Push(NetworkKey::ContentionScore, Respond62{.TH1 = score(1), .TH2 = score(2), .N = scorers});
        return;
    }
    if (news.isCapture) Push(NetworkKey::OccupyFlags, objectives->FlagStates());
    if (news.isScore) Push(NetworkKey::OccupyScore, Respond64{.PO1 = score(1), .PO2 = score(2)});
    if (!scorers.empty()) Push(NetworkKey::OccupyScorers, Respond66{.N = scorers});
}
