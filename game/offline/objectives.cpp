// Zones and flags in a match without a server.

#include "game/core/app_state.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/match/player_in_gameplay.h"
#include "game/offline/server_fake.h"

// Any goal but Zone gets the NZCO occupy positions, so CountObjectives lets only Zone and Flags
// through before it asks.
static std::vector<Vec3> PlacesOf(Goal goal) {
    const auto& map = *MapInfo::Instance;
    if (goal == Goal::Zone) return {map.contentionPosition};
    std::vector<Vec3> places;
    for (int i = 0; i < RemoteConfigManager::Config->NZCO; ++i) places.push_back(map.GetOccupyPosition(i));
    return places;
}

Routine ServerFake::CountObjectives() {
    // Must come before the early return: LateUpdate asks the objectives for a winner, and those of
    // an earlier match would end one that is about kills.
    objectives.reset();
    const auto goal = GoalOf(AppState::CurrentGameMode);
    if (goal != Goal::Zone && goal != Goal::Flags) co_return;
    objectives.emplace(AppState::CurrentGameMode, PlacesOf(goal), *RemoteConfigManager::Config);
    for (;;) {
        co_await Seconds(Objectives::secondsOfATick);
        if (!Gameplay::Current->IsPlaying()) continue;
        std::vector<Objectives::Player> players;
        for (const auto& [name, player] : Gameplay::Current->Players) {
            // The dead hold no place. PrepareMatch fills the book before it starts this routine,
            // because at() throws for a name without a score.
            if (player->LifeState == PlayerLifeState::Alive)
                players.push_back(
                    {player->TeamId, player->RootTransform()->Position(), book.scores.at(name)});
        }
        const auto tell = [](auto key, const auto& record) { Push(key, record); };
        objectives->Tell(objectives->Advance(players), tell);
    }
}
