/*
 * Throws heal machines and snares in a small arena and checks where they come to rest, what is
 * told to the server and when they disappear. A test clones its things with Make, gives them an
 * owner and an id with Initialize, and lets time pass with Run or RunFrames. What was sent
 * meanwhile is fetched with TakeTold, which also empties the list, so its place between two runs
 * decides which messages it sees. A message is its key, a space and JSON.
 */
#include "game/data/skill_records.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"
#include "tests/game/weapons/arena_test.h"

class ThrownThingsTest : public ArenaTest {
protected:
    ThrownThingsTest() {
        // The fixture is built anew for each test, so the tables are parsed before any test body
        // runs.
        for (const auto& table : GameData::DownloadedTables) table.parse(PublishedTable(table.file));
    }

    template <class Thing>
    Ref<Thing> Make(const std::string& name, Vec3 position, Vec3 forward) {
        const auto loading = Content::Load("Gameplay/" + name + ".prefab");
        // A frame of no length lets the load finish before its result is read, while nothing that
        // is already flying moves on.
        RunFrames(1, 0);
        const auto thing = Clone((*loading.Result())->template Get<Thing>());
        thing->object->SetPosition(position);
        thing->object->SetRotation(Look(forward));
        return thing;
    }
};

TEST_F(ThrownThingsTest, AHealMachineBouncesOffWallsAndStandsOnTheGround) {
    // The wall is in the way at z = 4. A resting place short of 3.3 shows that the machine did not
    // get through it.
    AddBox({0, 5, 4}, {10, 10, 1}, MatchLayer::Ground);
    const auto machine = Make<MachineHeal>("MachineHeal", {0, 1, 0}, {0, 0.3f, 1});
    machine->Initialize(self, 1, 9);
    // Initialize only starts the flight. The machine becomes active when it has landed, which two
    // seconds are enough for.
    EXPECT_FALSE(machine->IsActive);
    Run(2);
    ASSERT_TRUE(machine->IsActive);
    const Vec3 place = machine->object->Position();
    EXPECT_NEAR(place.y, 0, 0.001f);
    EXPECT_LT(place.z, 3.3f);
    const auto told = TakeTold();
    ASSERT_EQ(told.size(), 1u);
    // The one message has key 113 and carries the id that Initialize was given.
    EXPECT_TRUE(told[0].starts_with(R"(113 {"I":9,"P":")")) << told[0];

    // Healing and hits take from the same pool.
    machine->ApplyServerPosition({.N = "Lan", .I = 8, .P = "5/0/5", .H = 3000});
    // News with id 8 is about another machine of the same owner, so this one, with id 9, stays
    // where it is.
    EXPECT_EQ(machine->object->Position(), place);
    // Here owner and id both fit, so the position and the health are taken over.
    machine->ApplyServerPosition({.N = "Lan", .I = 9, .P = "5/0/5", .H = 300});
    EXPECT_EQ(machine->object->Position(), (Vec3{5, 0, 5}));
    EXPECT_EQ(machine->Hp, 300);
    EXPECT_TRUE(machine->CanRequestHeal());
    machine->MarkHealRequest();
    // One request blocks the next for a while, which a frame of 0.02 seconds does not outlast.
    RunFrames(1, 0.02f);
    EXPECT_FALSE(machine->CanRequestHeal());
    machine->ApplyHealResult(self, {.HP = 80, .HE = 100});
    EXPECT_EQ(self->Hp, 80);
    machine->ApplyDamage("0", nullptr);
    EXPECT_FALSE(machine->IsActive);
    // The machine stops being active at once, but its object stays for about three seconds: it is
    // still there after 2.9 and gone after 3.1.
    Run(2.9f);
    EXPECT_TRUE(machine->object->IsActive());
    Run(0.2f);
    EXPECT_FALSE(machine->object->IsActive());
}

TEST_F(ThrownThingsTest, ASnareArmsItselfAndWaitsForEnemies) {
    // The enemy stands far off until the snare lies on the ground, and is then put right on it.
    const auto foe = AddEnemy({0, 0, 20});
    const auto snare = Make<Snare>("Snare", {0, 1, 0}, {0, 0, 1});
    snare->Initialize(self, 4);
    Run(0.8f);  // 4 ahead, then down
    const Vec3 place = snare->object->Position();
    EXPECT_NEAR(place.y, 0, 0.001f);
    EXPECT_GT(place.z, 4);
    EXPECT_LT(place.z, 5);
    foe->object->SetPosition(place);
    Run(0.5f);
    EXPECT_FALSE(snare->IsActive);
    EXPECT_EQ(TakeTold().size(), 1u);  // where it lies
    Run(0.7f);
    EXPECT_FALSE(snare->object->IsActive());
    const auto told = TakeTold();
    ASSERT_EQ(told.size(), 2u);
    // The hit on the enemy is told before the end of the snare, which goes by the id from
    // Initialize.
    EXPECT_TRUE(told[0].starts_with(R"(110 {"W":255,"I":-1,"PA":"Foe")")) << told[0];
    EXPECT_EQ(told[1], R"(123 {"Id":4})");
    // A missing key would make this throw, so the entry of the owner stays and holds nothing.
    EXPECT_FALSE(Gameplay::Current->Snares.at("Lan"));
    EXPECT_EQ(self->pushes, 1);
}

TEST_F(ThrownThingsTest, ASnareHasItsColoursAndNoShadowThatTellsEnemiesOfIt) {
    const auto own = Make<Snare>("Snare", {0, 1, 0}, {0, 0, 1});
    const auto hostile = Make<Snare>("Snare", {0, 1, 20}, {0, 0, 1});
    own->Initialize(self, 4);
    hostile->Initialize(AddEnemy({0, 0, 20}), 4);
    for (const auto& snare : {own, hostile}) {
        for (const auto& part : snare->object->GetAllBelow<MeshRenderer>()) {
            EXPECT_TRUE(part->Materials().at(0)->GetTexture("_AlbedoTexture")) << "it is white";
            // Only the player's own snare may cast a shadow; that of an enemy must not.
            EXPECT_EQ(part->castsShadow, snare == own);
        }
    }
}

TEST_F(ThrownThingsTest, WhoShootsASnareTellsSo) {
    // The box stops the snare in its flight. It stays there at height 1, as the place in the
    // message below shows, and does not drop to the ground.
    AddBox({0, 1, 6}, {2, 2, 0.1f});
    const auto snare = Make<Snare>("Snare", {0, 1, 4}, {0, 0, 1});
    snare->Initialize(AddEnemy({0, 0, 20}), 4);
    Run(1.5f);
    ASSERT_TRUE(snare->IsActive);
    ItemRecord gun;
    gun.OC = 5;
    Arm(self, "pistol", gun)->ShootLocal(0);
    Run(0.4f);
    EXPECT_FALSE(snare->object->IsActive());
    const auto told = TakeTold();
    // The snare belongs to the enemy, so its landing is not told from here. The only message is
    // about the shot, and names the owner.
    ASSERT_EQ(told.size(), 1u);
    EXPECT_TRUE(told[0].starts_with(R"(115 {"W":3,"I":0,"N":"Foe","SP":"0/1/5.)")) << told[0];
}

TEST_F(ThrownThingsTest, ASnareFallsWhereTheMapEndsInTheAir) {
    // The sky lies in front of the solid box. The snare must fall at the first and not reach the
    // second, where it would stay in the air.
    AddBox({0, 5, 3}, {10, 10, 1}, MatchLayer::Sky);
    AddBox({0, 5, 4}, {10, 10, 1});
    const auto snare = Make<Snare>("Snare", {0, 1, 0}, {0, 0, 1});
    snare->Initialize(self, 4);
    Run(0.8f);
    EXPECT_NEAR(snare->object->Position().y, 0, 0.001f);
    EXPECT_GT(snare->object->Position().z, 1);
}

// His program has begun anew amid the match.
TEST_F(ThrownThingsTest, WhatThePlayerHasThrownBeforeIsPutWhereItLay) {
    const auto snare = Make<Snare>("Snare", {0, 1, 0}, {0, 0, 1});
    const auto machine = Make<MachineHeal>("MachineHeal", {0, 1, 0}, {0, 0.3f, 1});
    // The news always speaks of id 4. In the first pass the things have that id and are put at
    // 7/0/7 and 9/0/9; in the second they have id 5 and fly as usual.
    for (const int id : {4, 5}) {
        // Initialize removes the news whether it fits or not, as the end of the loop checks, so
        // each pass has to put it there again.
        Gameplay::Current->SnarePositions["Lan"] =
            Share(SnarePlacedNews{.N = "Lan", .I = 4, .P = "7/0/7", .R = "0/1/0"});
        Gameplay::Current->MachineHealPositions["Lan"] =
            Share(MachineHealPlacedNews{.N = "Lan", .I = 4, .P = "9/0/9", .H = 300});
        const bool isOld = id == 4;
        // The same objects serve both passes and must go back to where they are thrown from.
        snare->object->SetPosition({0, 1, 0});
        snare->Initialize(self, id);
        machine->object->SetPosition({0, 1, 0});
        machine->Initialize(self, 1, id);
        Run(2);
        EXPECT_EQ(snare->object->Position() == Vec3(7, 0, 7), isOld);
        EXPECT_EQ(machine->object->Position() == Vec3(9, 0, 9), isOld);
        EXPECT_EQ(TakeTold().size(), isOld ? 0u : 2u) << "the server knows the old ones";
        EXPECT_FALSE(Gameplay::Current->SnarePositions.contains("Lan"));
        EXPECT_FALSE(Gameplay::Current->MachineHealPositions.contains("Lan"));
    }
}

TEST_F(ThrownThingsTest, WhatWasPutWhereItLiesDoesNotLandThereOnceMore) {
    const auto foe = AddEnemy({0, 0, 20});
    // Both passes throw new objects with the same owner and id 3. The first pair stays; the second
    // is a repetition of what already lies there, and disappears.
    for (const bool isFirst : {true, false}) {
        const auto machine = Make<MachineHeal>("MachineHeal", {0, 1, 0}, {0, 0.3f, 1});
        const auto snare = Make<Snare>("Snare", {0, 1, 0}, {0, 0, 1});
        machine->Initialize(foe, 1, 3);
        snare->Initialize(foe, 3);
        Run(1.5f);
        EXPECT_EQ(machine->object->IsActive(), isFirst);
        EXPECT_EQ(snare->object->IsActive(), isFirst);
    }
}

TEST_F(ThrownThingsTest, NothingLandsWhoseOwnerHasLeft) {
    const auto foe = AddEnemy({0, 0, 20});
    const auto machine = Make<MachineHeal>("MachineHeal", {0, 1, 0}, {0, 0.3f, 1});
    const auto snare = Make<Snare>("Snare", {0, 1, 0}, {0, 0, 1});
    machine->Initialize(foe, 1, 3);
    snare->Initialize(foe, 3);
    // The owner goes before any time has passed, so both things are still in the air.
    foe->RootTransform()->Destroy();
    Run(2);
    EXPECT_FALSE(machine->object->IsActive());
    EXPECT_FALSE(snare->object->IsActive());
}

// What others throw flies here a moment later than on their own device.
TEST_F(ThrownThingsTest, ASnareThatHasExplodedElsewhereIsNotArmedHere) {
    const auto snare = Make<Snare>("Snare", {0, 1, 0}, {0, 0, 1});
    snare->Initialize(AddEnemy({0, 0, 20}), 4);
    Run(0.8f);
    // Nothing but these two questions happens to the snare in its flight, yet it is gone a second
    // later. They are part of the course of events, not mere checks.
    EXPECT_FALSE(snare->HasId(3));
    EXPECT_TRUE(snare->HasId(4));
    Run(1);
    EXPECT_FALSE(snare->object->IsActive());
    EXPECT_TRUE(TakeTold().empty());
}
