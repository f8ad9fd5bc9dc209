#include "engine/content/scene.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "game/match/map_info.h"
#include "game/startup/game_manager.h"
#include "tests/world_test.h"

using MapTest = WorldTest;

TEST_F(MapTest, PlayersBeginOnTheGround) {
    Scene::Load("scenes/Courtyard.scene");
    RunFrames(2);
    const auto map = MapInfo::Instance;
    ASSERT_TRUE(map);
    const auto places = map->object->Find("Places");
    int spawns = 0;
    for (const auto* team : {"Spawn_Blue_", "Spawn_Red_"}) {
        for (int i = 1; i <= 5; ++i) {
            const auto place = places->Find(team + std::to_string(i));
            const Vec3 point = place->Position();
            EXPECT_EQ(map->FindSpawnPoint("Lan", 1, point + Vec3{0.05f, 0, 0}), place);
            const Hit ground = Physics::CastRay(point + Vec3{0, 1, 0}, {0, -1, 0}, 3);
            EXPECT_NEAR(ground.point.y, point.y, 0.1f) << place->name;
            EXPECT_TRUE(Navigation::FindNearest(point, 0.34f)) << place->name;
            EXPECT_LT(Dot(place->Forward(), point), 0) << place->name << " looks away from the middle";
            EXPECT_GT((place->Rotation() * Vec3{0, 1, 0}).y, 0.99f) << place->name << " is not upright";
            ++spawns;
        }
    }
    EXPECT_EQ(spawns, 10);

    const auto stray = map->FindSpawnPoint("Lan", 2, {100, 0, 0});
    EXPECT_TRUE(stray->name.starts_with("Spawn_Red_"));
    EXPECT_NE(TakeLoggedErrors().find("Cannot find spawn point valid"), std::string::npos);
}
