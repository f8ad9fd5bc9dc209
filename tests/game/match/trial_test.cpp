#include "engine/data/random.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/player_in_gameplay.h"
#include "game/net/network_manager.h"
#include "tests/whole_match.h"
#include "tests/world_test.h"

class TrialTest : public WorldTest {
protected:
    TrialTest() { Random::engine.seed(7); }
};

TEST_F(TrialTest, IsFoughtToTheEnd) {
    WholeMatch match(ClassType::Gunner, 21);
    ASSERT_TRUE(match.hasBegun);
    EXPECT_TRUE(NetworkManager::Instance->UseFakeServer);
    match.RunToEnd();
    EXPECT_TRUE(NetworkManager::Instance->MatchResultRespondData);
    EXPECT_EQ(match.FirstScore(), 30);
    EXPECT_GE(match.SecondScore(), 10);
    EXPECT_GT(match.seconds, 180);
    EXPECT_LT(match.longestStand, 9) << match.longestStander << " stood still";
    int kills = 0, deaths = 0;
    for (const auto& [name, score] : GameplayController::PlayerScores) {
        kills += score->K;
        deaths += score->D;
    }
    EXPECT_EQ(match.FirstScore() + match.SecondScore(), deaths);
    EXPECT_LE(kills, deaths) << "some may have fallen";
    EXPECT_GT(kills, 30);
}

TEST_F(TrialTest, ABotThatLeavesTheMapDiesAndComesBack) {
    WholeMatch match(ClassType::Guardian, 1);
    Ref<IPlayerInGameplay> bot;
    for (const auto& [name, player] : GameplayController::Players) {
        if (player->PlayerKind() == IPlayerInGameplay::KindBot && player->TeamId == 2) bot = player;
    }
    for (int i = 0; i < 60 && bot->LifeState != PlayerLifeState::Alive; ++i) match.RunFrame();
    bot->PushBackByExplosion(bot->CenterPosition(), false);
    bot->RootTransform()->SetPosition({0, MapInfo::Instance->minHeight - 1, 0});
    match.RunFrame();
    EXPECT_EQ(bot->LifeState, PlayerLifeState::Die_By_Falling);
    EXPECT_EQ(GameplayController::TeamScore1, 1);
    for (int i = 0; i < 60 * 8 && bot->LifeState != PlayerLifeState::Alive; ++i) match.RunFrame();
    EXPECT_EQ(bot->LifeState, PlayerLifeState::Alive);
    EXPECT_EQ(GameplayController::PlayerScores.at(bot->Nickname)->D, 1);
}
