/*
 * Opens the real maps and probes them with rays, swept shapes and navigation queries, so that a
 * fault made while editing a scene is found here. The first tests go through the maps named in
 * GameData::GameModeDatas and check the places that modes, players and bots need. The later ones
 * shoot at the sky and compare what is drawn with what is solid along thousands of random lines.
 * Failures name the place or the coordinates, to be looked up in the map.
 */
#include <filesystem>
#include <random>

#include "engine/content/scene.h"
#include "engine/data/text.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "game/bots/patrol_setup.h"
#include "game/common/common_utils.h"
#include "game/data/game_data.h"
#include "game/match/map_info.h"
#include "game/match/match_layers.h"
#include "game/startup/game_manager.h"
#include "tests/world_test.h"

class MapTest : public WorldTest {
protected:
    MapTest() { GameData::LoadAssets(); }

    static Ref<MapInfo> Open(const std::string& scene) {
        Scene::Load(scene);
        // Two frames let the new scene come up before its MapInfo is taken.
        RunFrames(2);
        return MapInfo::Instance;
    }

    static void ExpectRoomToStand(const Ref<Object>& place) {
        const Vec3 point = place->Position();
        // The ray begins 1 above the place and reaches 2 below it, so a marker sunk a little into
        // the ground still finds it. With a marker at height 2, ground at 2.1 passes and ground at
        // 2.2 does not.
        const Hit ground = Physics::CastRay(point + Vec3{0, 1, 0}, {0, -1, 0}, 3);
        EXPECT_NEAR(ground.point.y, point.y, 0.12f) << place->Path();
        EXPECT_TRUE(Navigation::FindNearest(point, 0.5f)) << place->Path();
    }
};

TEST_F(MapTest, HasWhatEachOfItsModesNeeds) {
    for (const auto& [mode, data] : GameData::GameModeDatas) {
        ASSERT_EQ(data->mapNames.size(), data->mapReferences.size());
        for (const auto& scene : data->mapReferences) {
            SCOPED_TRACE(scene + " " + std::string(NameOf(mode)));
            const auto map = Open(scene);
            ASSERT_TRUE(map);
            // Reads as: if the mode is CONTENTION, there must be a contention point.
            EXPECT_TRUE(mode != GameMode::CONTENTION || map->contentionPoint);
            if (mode != GameMode::OCCUPY) continue;
            for (int i = 0; i < 4; ++i) {
                const auto& flag = map->GetOccupyPoint(i);
                EXPECT_EQ(flag->zoneId, i);
                ExpectRoomToStand(flag->object);
                for (int number = 1; number <= 3; ++number) {
                    // Flags count from 0 but the names from 1, so flag 0 owns Back_1_1 to
                    // Back_1_3.
                    const auto name = Join("Back_", std::to_string(i + 1), "_", std::to_string(number));
                    ExpectRoomToStand(map->object->Find("Places/" + name));
                }
            }
        }
    }
}

TEST_F(MapTest, PlayersBeginOnTheGroundWithAFreeView) {
    // A set, because several modes may share a map, which then needs to be opened once.
    std::set<std::string> scenes;
    for (const auto& [mode, data] : GameData::GameModeDatas)
        scenes.insert(data->mapReferences.begin(), data->mapReferences.end());
    for (const auto& scene : scenes) {
        const auto map = Open(scene);
        const auto places = map->object->Find("Places");
        for (const auto* team : {"Spawn_Blue_", "Spawn_Red_"}) {
            for (int i = 1; i <= 5; ++i) {
                const auto place = places->Find(team + std::to_string(i));
                ExpectRoomToStand(place);
                const Vec3 point = place->Position();
                // The point is 5 cm off and the team is 1 even for the red places, so nearness has
                // to decide.
                EXPECT_EQ(map->FindSpawnPoint("Lan", 1, point + Vec3{0.05f, 0, 0}), place);
                EXPECT_FALSE(Physics::CastRay(point + Vec3{0, 1.2f, 0}, place->Forward(), 5))
                    << place->Path() << " looks at a wall";
                // With its radius the capsule spans the heights from 0.3 to 1.4, so low steps do
                // not count as an obstacle.
                const Capsule body{point + Vec3{0, 0.6f, 0}, point + Vec3{0, 1.1f, 0}, 0.3f};
                EXPECT_FALSE(Physics::CastCapsule(body, place->Forward(), 4))
                    << place->Path() << " has something in the way";
                // The height of the turned up vector is the cosine of the tilt; 0.99 allows about
                // 8 degrees.
                EXPECT_GT((place->Rotation() * Vec3{0, 1, 0}).y, 0.99f) << place->Path() << " is not upright";
            }
        }
        for (const int team : {1, 2}) {
            const auto guards = PatrolSetup::Instance->GetSniperGuardPoints(team);
            EXPECT_FALSE(guards.empty()) << scene;
            for (const auto& place : guards) ExpectRoomToStand(place);
        }
    }
}

TEST_F(MapTest, ShotsIntoTheSkyLeaveNoTraceAndNobodyFliesOverIt) {
    for (const auto* scene : {"belfry_square", "harbour_village", "old_china_town", "shipwreck_island"}) {
        Open(Join("maps/", scene, ".scene"));
        for (const float height : {9.f, 20.f}) {
            for (const float angle : {0.f, 90.f, 180.f, 270.f}) {
                // Start and direction are turned together about the vertical, so one line serves
                // for all four sides, each time leading outwards.
                const Quat way = Turn({0, 1, 0}, angle);
                const Hit end = Physics::CastRay(way * Vec3{10, height, 18}, way * Vec3{0, 0, 1}, 100,
                                                 {.layers = shotLayers});
                ASSERT_TRUE(end) << scene << " " << angle;
                EXPECT_EQ(end.collider->layer, static_cast<int>(MatchLayer::Sky)) << scene << " " << angle;
            }
        }
    }
}

namespace {

// A layer of its own lets a ray ask for the drawn shapes apart from the solid ones.
constexpr int drawnLayer = 20;

/// How often something was found, and where.
struct Finds {
    int count = 0;
    std::string places;

    void Add(Vec3 place) {
        // The count goes on after 20 places, but the text does not grow any more.
        if (++count <= 20) places += CommonUtils::ParseVector3ToString(place) + "  ";
    }
};

void MakeDrawnPartsSolid(const std::string& map) {
    // What stands before the slash ends the file's name, the rest names the shape in it:
    // "_rock/Rock" on harbour_village gives maps/harbour_village_rock.glb/Rock, and "/Map" gives
    // maps/harbour_village.glb/Map.
    for (const std::string part : {"/Map", "_ground/Ground", "_plaster/Plaster", "_rock/Rock", "_tiles/Tiles",
                                   "_thatch/Thatch", "_wood/Wood", "_leaves/Leaves", "_glow/Glow"}) {
        const std::string file = Join("maps/", map, part.substr(0, part.find('/')), ".glb");
        // A map need not have every part.
        if (!std::filesystem::exists(Join("content/", file))) continue;
        const auto object = Object::Create("Drawn");
        // Inactive until model and layer are set, so that the collider comes to life with both.
        object->SetActive(false);
        const auto shape = object->Add<MeshCollider>();
        shape->model = Join(file, part.substr(part.find('/')));
        shape->layer = drawnLayer;
        object->SetActive(true);
    }
}

}  // namespace

TEST_F(MapTest, ShotsAndFeetMeetWhatIsSeenAndNothingElse) {
    constexpr LayerMask solid = MaskOf(MatchLayer::Ground, MatchLayer::Sky), drawn = 1 << drawnLayer;
    constexpr float wide = 0.1f;  // less is not noticed
    for (const std::string map : {"belfry_square", "harbour_village", "old_china_town", "shipwreck_island"}) {
        Open(Join("maps/", map, ".scene"));
        MakeDrawnPartsSolid(map);
        // A fixed seed, so that each run tries the same lines and a failure can be repeated.
        std::mt19937 random(1);
        const auto number = [&](float most) { return most * static_cast<float>(random()) / 4294967296.f; };
        // Takes a random point of a square of 66 by 66 around the centre, moves it to walkable
        // ground and goes up by 1; points without such ground nearby are drawn again.
        const auto chest = [&] {
            for (;;) {
                const Vec3 any{number(66) - 33, 0, number(66) - 33};
                if (const auto ground = Navigation::FindNearest(any, 0.5f)) return *ground + Vec3{0, 1, 0};
            }
        };
        Finds inAir, through, sunk;
        int lines = 0;
        while (lines < 10000) {
            const Vec3 from = chest(), line = chest() - from, way = Unit(line);
            const float length = Length(line);
            // Lines that are too short or too long are replaced by others and do not count towards
            // the 10000.
            if (length < 2 || length > 40) continue;
            ++lines;
            const auto meet = [&](Vec3 beside, LayerMask what) {
                return Physics::CastRay(from + beside, way, length, {.layers = what});
            };
            const auto below = [&](LayerMask what) {
                return Physics::CastRay(from, {0, -1, 0}, 3, {.layers = what}).point.y;
            };
            // Drawn ground at 1.0 above solid ground at 0.5 hides the feet and counts; up to 0.4
            // is let pass.
            if (below(drawn) - below(solid) > 0.4f) sunk.Add(from);
            if (const Hit wall = meet({}, solid)) {
                // Something solid is in the way, yet even a ball of 0.1 along the whole line
                // touches nothing drawn.
                if (!Physics::CastSphere(from, wide, way, length, {.layers = drawn})) inAir.Add(wall.point);
                continue;
            }
            // Swapping x and z and negating one gives a level vector square to the line: a way of
            // (0, 0, 1) makes right (0.1, 0, 0).
            const Vec3 right{way.z * wide, 0, -way.x * wide}, up{0, wide, 0};
            // Nothing solid was met on the line itself. All four neighbours must meet something
            // drawn and nothing solid, so edges and thin things are not reported.
            const bool isThick =
                std::ranges::all_of(std::array{right, right * -1, up, up * -1},
                                    [&](Vec3 beside) { return meet(beside, drawn) && !meet(beside, solid); });
            if (isThick) through.Add(meet({}, drawn).point);
        }
        // With 10000 lines the counts must stay below 33, 10 and 50; a few odd hits are accepted.
        EXPECT_LT(inAir.count, lines / 300) << map << " stops shots in the air at " << inAir.places;
        EXPECT_LT(through.count, lines / 1000) << map << " lets shots through at " << through.places;
        EXPECT_LT(sunk.count, lines / 200) << map << " is seen above its ground at " << sunk.places;
    }
}

TEST_F(MapTest, AStrayPlayerBeginsWithTheTeam) {
    // No place is near 100 metres out, so the team decides, and an error is logged.
    const auto stray = Open("maps/belfry_square.scene")->FindSpawnPoint("Lan", 2, {100, 0, 0});
    EXPECT_TRUE(stray->name.starts_with("Spawn_Red_"));
    EXPECT_NE(TakeLoggedErrors().find("Cannot find spawn point valid"), std::string::npos);
}
