/*
 * Tests what bots see, where they walk and how they miss. Sight is tested with a lone detector
 * that scans anew at each look, so a test changes the arena and simply looks again. Places are
 * tested on a real map, and aim by the average of many shots.
 */
#include "engine/navigation/navigation.h"
#include "game/bots/bot_tuning.h"
#include "game/bots/patrol_setup.h"
#include "game/bots/player_detector.h"
#include "tests/game/weapons/arena_test.h"

class BotsTest : public ArenaTest {
protected:
    /// The eyes of a bot of the first team at the origin, without a body that acts on what they see.
    const PlayerDetector& Look() {
        // Made at the first look and kept, so later looks show whether a new scan forgets what the
        // last one saw.
        if (!eyes_) eyes_ = Object::Create("Bot")->Add<PlayerDetector>();
        eyes_->BlockSightLayers = MaskOf(MatchLayer::Ground);
        eyes_->Scan({0, 1, 0}, 1);
        return *eyes_;
    }

private:
    Ref<PlayerDetector> eyes_;
};

TEST_F(BotsTest, SeeLivingEnemiesThatNothingHides) {
    const auto near = AddPlayer("Near", IPlayerInGameplay::KindBot, 2, {0, 0, -10});
    const auto far = AddPlayer("Far", IPlayerInGameplay::KindBot, 2, {0, 0, 40});
    AddPlayer("Friend", IPlayerInGameplay::KindBot, 1, {3, 0, 0});
    // Both have full health at first; then the far one gets 5 of 100, so that distance and
    // weakness speak for different enemies.
    for (const auto& player : {near, far}) player->Hp = static_cast<float>(player->MaxHp = 100);
    far->Hp = 5;
    ASSERT_EQ(Look().VisibleEnemies.size(), 2);
    EXPECT_EQ(Look().FindBestEnemy()->FlatDistance, 10) << "the nearest counts more than the weakest";

    near->IsLatent = true;
    EXPECT_EQ(Look().FindBestEnemy()->FlatDistance, 40);
    // The wall stands at 20, between the eyes at 0 and the far enemy at 40. The near one is
    // latent, so nobody is left to see.
    const auto wall = AddBox({0, 2, 20}, {10, 4, 1}, MatchLayer::Ground);
    EXPECT_FALSE(Look().FindBestEnemy());
    // Without the wall, only the state of life can still hide the far one.
    wall->object->DestroyNow();
    far->LifeState = PlayerLifeState::Wait_To_Die;
    EXPECT_FALSE(Look().FindNearestEnemy());
}

TEST_F(BotsTest, FindTheirPlacesOnTheMap) {
    BuildFromFile("maps/belfry_square.scene", World::Scene());
    const auto& places = *PatrolSetup::Instance;
    const auto first = places.GetRandomGlobalPoint();
    // The choice is random, so one draw would prove little; a hundred must all differ from the
    // first point.
    for (int i = 0; i < 100; ++i) ASSERT_NE(places.GetNextGlobalPoint(first), first);
    for (const int team : {1, 2}) {
        for (const auto& place : places.GetSniperGuardPoints(team)) {
            const auto ground = Navigation::FindNearest(place->Position(), 0.5f);
            EXPECT_TRUE(ground) << place->Path() << " is not on the ground";
        }
        EXPECT_FALSE(places.GetSniperGuardPoints(team).empty());
    }
    EXPECT_TRUE(places.GetSniperGuardPoints(3).empty());
}

TEST_F(BotsTest, MissToAllSidesAlike) {
    const BotTuning tuning({.NM = false, .EMN = -2, .EMX = -1}, ClassType::Gunner);
    constexpr int shots = 10000;
    Vec3 sum;
    for (int i = 0; i < shots; ++i) sum = sum + tuning.DrawAimError();
    // The errors must cancel out: a steady lean of 0.1 to one side would add up to 1000 over 10000
    // shots and fail.
    EXPECT_LT(Length(Level(sum)) / shots, 0.1f);
}
