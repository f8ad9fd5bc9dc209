/*
 * Fires the weapons of the game in the arena and checks what the server is told, where projectiles
 * end up and what is shown. Most tests place somebody, arm a player, shoot, let enough time pass
 * for flight or fuse, and then read the messages. Those start with a number, 110 for a hit on a
 * player and 107 for one on a shield, followed by JSON. Projectiles and effects are used again
 * after they have finished, so many tests wait them out or destroy them before the next round.
 * Reading the messages also clears them, which separates one shot from the next.
 */
#include "game/data/match_records.h"
#include "game/player/fade_in_out.h"
#include "game/weapons/bullet.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/explosion_ults.h"
#include "game/weapons/hit_reports.h"
#include "game/weapons/machine_heal.h"
#include "tests/game/weapons/arena_test.h"

COMPONENT(StillPlayer)

class ShotsTest : public ArenaTest {
protected:
    // The numbers that the tests count on: 0.1 seconds between shots, 2 seconds to reload, 5
    // rounds and, for a shotgun, 4 pellets.
    static ItemRecord Gun() {
        ItemRecord item;
        item.FS = 0.1f;
        item.CD = 2;
        item.OC = 5;
        item.SBC = 4;
        item.RS = 3;
        item.DR = 5;
        item.ET = 3;
        return item;
    }
    // Fires from within a running frame, not between two frames. The weapon is taken by value
    // because the coroutine goes on after the call has returned, when a reference could dangle.
    static Task<> ShootInNextFrame(Ref<CharacterWeaponInGameplay> weapon) {
        co_await NextFrame();
        weapon->ShootLocal(0);
    }
};

TEST_F(ShotsTest, TellWhomTheyHit) {
    const auto foe = AddEnemy({0, 0, 20});
    const auto pistol = Arm(self, "pistol", Gun());
    EXPECT_EQ(pistol->ShootLocal(0).directions.size(), 1u);
    EXPECT_EQ(pistol->Ammo, 4);
    // The interval of 0.1 seconds has not passed yet. The 0.4 seconds that follow cover both it
    // and the flight.
    EXPECT_FALSE(pistol->CanShoot());
    Run(0.4f);
    EXPECT_TRUE(pistol->CanShoot());
    const auto told = TakeTold();
    ASSERT_EQ(told.size(), 1u);
    // The bullet meets the near side of the ball, at 20 - 0.3 = 19.7. Only the start of the text
    // is compared, and the distance is parsed and checked with a tolerance.
    EXPECT_TRUE(told[0].starts_with(R"(110 {"W":3,"I":0,"PA":"Foe","SP":"0/1/19.7","B":1,)")) << told[0];
    EXPECT_NEAR(FromJson<HitPlayerRequest>(told[0].substr(4)).D, 19.7f, 0.001f);

    // The shield belongs to the foe and is 0.1 thick, so its near side is at 19 - 0.05 = 18.95.
    // The message then names the shield and no hit on the player follows.
    AddBox({0, 1, 19}, {1, 1, 0.1f}, MatchLayer::Shield, foe->object);
    pistol->ShootLocal(0);
    Run(0.4f);
    EXPECT_EQ(TakeTold(), Told{R"(107 {"I":1,"PA":"Foe","SP":"0/1/18.95","B":200})"});

    // Ground in front of both stops the bullet, and nothing is told.
    AddBox({0, 1, 5}, {1, 1, 1}, MatchLayer::Ground);
    pistol->ShootLocal(0);
    Run(0.4f);
    EXPECT_EQ(TakeTold(), Told());
}

TEST_F(ShotsTest, MeetWhoRunsPastAlsoOnSlowDevices) {
    // At 15 frames a second he covers 6 / 15 = 0.4 in a frame, more than the 0.3 radius of his
    // ball. Testing only where he stands at the end of a frame could miss him.
    constexpr float running = 6, flySpeed = 400;
    const auto foe = AddEnemy({});
    const auto pistol = Arm(self, "pistol", Gun());
    for (const int framesPerSecond : {15, 20, 30, 60}) {
        for (const float distance : {8.f, 16.f, 25.f}) {
            const float frame = 1.f / static_cast<float>(framesPerSecond);
            // The first 10 metres take no time. For 25 metres that leaves 15 / 400 = 0.0375
            // seconds.
            const float flight = std::max(0.f, distance - 10) / flySpeed;
            ShootInNextFrame(pistol);
            for (float since = 0; since < 0.5f; since += frame) {  // he is in the way when the bullet comes
                // He crosses the line of fire exactly when the time since the start equals the
                // flight time.
                foe->object->SetPosition({running * (since - flight), 0, distance});
                RunFrames(1, frame);
            }
            EXPECT_EQ(TakeTold().size(), 1u) << distance << " m at " << framesPerSecond << " frames a second";
            // Twelve shots are fired in all, but the magazine holds five.
            pistol->RefillAmmo();
        }
    }
}

TEST_F(ShotsTest, OfBotsAreToldByTheHost) {
    AddEnemy({0, 0, 20});
    const auto bot = AddPlayer("Bot", IPlayerInGameplay::KindBot, 1, {0, 0, 1});
    const auto rifle = Arm(bot, "sniper", Gun());
    for (const bool isHost : {false, true}) {
        // The same shot is fired under both roles, and only the host reports it, so that a bot's
        // hit is not told by every device.
        player->IsHost = isHost;
        rifle->ShootBot(0, {0, 1, 20});
        Run(0.4f);
        EXPECT_EQ(TakeTold().size(), isHost ? 1u : 0u);
    }
    // One round is left, so the next shot empties the magazine and the reload of 2 seconds begins.
    // At 1.9 seconds a shot still yields no directions, and at 2.1 the magazine is full.
    rifle->Ammo = 1;
    rifle->ShootBot(0, {0, 1, 20});
    rifle->OnOutOfAmmo();
    Run(1.9f);
    EXPECT_TRUE(rifle->ShootBot(0, {}).directions.empty());
    Run(0.2f);
    EXPECT_EQ(rifle->Ammo, 5);
}

TEST_F(ShotsTest, UseTheSameBulletsAgain) {
    AddEnemy({0, 0, 20});
    player->IsHost = true;
    const auto rifle = Arm(AddPlayer("Bot", IPlayerInGameplay::KindBot, 1, {0, 0, 1}), "sniper", Gun());
    for (int i = 0; i < 3; ++i) {
        rifle->ShootBot(0, {0, 1, 20});
        Run(2.2f);  // its trail has faded
        EXPECT_EQ(TakeTold().size(), 1u) << i;
    }
    // Three shots have been fired, yet a single bullet exists, since each shot took the finished
    // one again.
    EXPECT_EQ(World::Scene().GetAllBelow<Bullet>().size(), 1u);
}

TEST_F(ShotsTest, LookLikeTheGrenadeInTheHand) {
    std::vector<Shared<Mesh>> thrown;
    for (const auto* name : {"grades/grenade1", "grades/grenade5"}) {
        // All four slots get the same weapon, so a lookup by any slot from 0 to 3 finds the one in
        // the hand.
        self->Weapons.assign(4, Arm(self, name, Gun()));
        self->CurrentWeapon->ShootLocal(0);
        Run(0.1f);
        const auto grenades = World::Scene().GetAllBelow<Bullet>();
        // In the second round this is the object that flew as the first grenade, so its mesh has
        // to be replaced at each throw.
        ASSERT_EQ(grenades.size(), 1u) << "the same flies again";
        thrown.push_back(grenades[0]->object->GetBelow<MeshRenderer>()->mesh);
        // Lets the grenade go off and become free before the next one is thrown.
        Run(5);
    }
    EXPECT_NE(thrown[0], thrown[1]);
}

TEST_F(ShotsTest, OfGrenadesAreSolidAlsoWhileOneSeesThroughWhoThrowsThem) {
    self->Weapons.assign(4, Arm(self, "grades/grenade1", Gun()));
    const auto held = self->CurrentWeapon->object->GetBelow<MeshRenderer>();
    // Taken before the fading, as this is what the thrown grenade should look like.
    const auto look = held->Materials();
    const auto fade = self->RootTransform()->Add<FadeInOut>();
    fade->SetRenderers({held});
    fade->SetOpacity(0.3f);
    // Makes sure that the fading really has changed the materials in the hand. Without that the
    // last check would prove nothing.
    ASSERT_NE(held->Materials(), look);
    self->CurrentWeapon->ShootLocal(0);
    Run(0.1f);
    const auto thrown = World::Scene().GetAllBelow<Bullet>().at(0)->object->GetBelow<MeshRenderer>();
    EXPECT_EQ(thrown->Materials(), look);
}

// Each device lets them roll by itself.
TEST_F(ShotsTest, OfGrenadesComeToLieAtTheSamePlaceOnSlowDevices) {
    // A wall whose near side is at 7.5, close enough for the farther throws to bounce off it.
    AddBox({0, 5, 8}, {10, 10, 1});
    for (const Vec3 aim : {Vec3{0, 0, 5}, Vec3{0, 1, 7}, Vec3{1, 2, 7}}) {
        std::optional<Vec3> place;
        // The first rate sets the place that the other two are measured against.
        for (const int framesPerSecond : {60, 37, 20}) {
            const auto grenade = Arm(self, "grenade", Gun());
            CameraFollowPlayer::Instance->aimPoint->SetPosition(aim);
            ShootInNextFrame(grenade);
            // Twice the rate in frames of one over the rate is two seconds for each device, so
            // they are compared at the same moment. The fuse of three seconds has not run out by
            // then.
            RunFrames(2 * framesPerSecond, 1 / static_cast<float>(framesPerSecond));
            const Vec3 here = World::Scene().GetBelow<Bullet>()->object->Position();
            if (!place) place = here;
            EXPECT_LT(Length(here - *place), 0.5f) << framesPerSecond << " frames a second, aim " << aim.y;
            // Goes past the end of the fuse, so the next throw does not meet a grenade that is
            // still lying there.
            Run(2);
        }
    }
}

TEST_F(ShotsTest, OfOthersAreSeenToExplodeWhereTheyHurt) {
    BuildFromFile("effects/Effects.prefab", World::Scene());
    const auto foe = AddEnemy({0, 0, 3});
    // Off the line on which the shot flies, so a blast here can only come from the place that was
    // told.
    const Vec3 told{2, 0.5f, 9};
    for (const auto* name : {"grenade", "bow", "rocket_launcher"}) {
        Arm(foe, name, Gun())->ReplayRemoteShot(foe->FirePoint, std::vector<Vec3>{{0, 0, 1}}, 40);
        Run(0.04f);
        for (const auto& bullet : World::Scene().GetAllBelow<Bullet>()) {
            // Bullets of earlier rounds remain in the scene switched off, and only the one in
            // flight may explode.
            if (bullet->object->IsActive()) bullet->ReplayExplosion(told);
        }
        const auto blast = World::Scene().GetBelow<Explosion_Ults>();
        ASSERT_TRUE(blast) << name;
        EXPECT_LT(Length(blast->object->Position() - told), 0.6f) << name;
        // The blast has to be over, or the next weapon would be checked against the old one.
        Run(4);
    }
}

TEST_F(ShotsTest, OfShotgunsHaveManyPellets) {
    const auto shotgun = Arm(self, "shotgun", Gun());
    EXPECT_EQ(shotgun->ShootLocal(0).directions.size(), 4u);
    // Four pellets use up one round.
    EXPECT_EQ(shotgun->Ammo, 4);
    // A replayed shot numbers its bullets upwards from the given id, so three directions from 40
    // give 40, 41 and 42.
    shotgun->ReplayRemoteShot(self->FirePoint, std::vector<Vec3>(3, {0, 0, 1}), 40);
    std::vector<int> ids;
    for (const auto& bullet : World::Scene().GetAllBelow<Bullet>()) ids.push_back(bullet->BulletId);
    std::ranges::sort(ids);
    // The pellets of the local shot are in the list as well, with lower ids, so only the three
    // highest are compared.
    EXPECT_EQ(std::vector(ids.end() - 3, ids.end()), (std::vector{40, 41, 42}));
}

TEST_F(ShotsTest, ComeFasterOrSlowerByEnhancementAndSkill) {
    using Stats = OrderedMap<SkillStatKey, float>;
    auto item = Gun();
    item.FS = 1;
    // The first two are percentages: 1 * 1.05 = 1.05 and 2 * 0.5 = 1. The last is a number of
    // rounds and is rounded up after adding: 5 + 2.1 = 7.1 gives 8.
    item.EnhancePluses = {{"FS", 5.f}, {"CD", -50.f}, {"OC", 2.1f}};
    const auto sniper = Arm(self, "sniper", item);
    EXPECT_FLOAT_EQ(sniper->FireInterval, 1.05f);
    EXPECT_FLOAT_EQ(sniper->ReloadDuration, 1);
    EXPECT_EQ(sniper->MagazineSize, 8);
    sniper->ApplySkillLevel({.Stats = Stats{{SkillStatKey::Shooting_Speed_Down, 10.f}}});
    // Percentages of enhancement and skill are added before they are applied: 1 + 0.05 + 0.10 =
    // 1.15. Applied one after the other they would give 1.155.
    EXPECT_FLOAT_EQ(sniper->FireInterval, 1.15f);
    const auto machineGun = Arm(self, "machine_gun", Gun());
    machineGun->ApplySkillLevel(
        {.Stats = Stats{{SkillStatKey::Shooting_Speed_Up, 20.f}, {SkillStatKey::Accuracy_Down, 0.f}}});
    // A fifth less than 0.1 seconds. The accuracy entry has no part in it.
    EXPECT_FLOAT_EQ(machineGun->FireInterval, 0.08f);
}

TEST_F(ShotsTest, GoOffWhenTheFuseHasBurntDown) {
    const auto foe = AddEnemy({0, 0, 3});
    for (const auto* name : {"grenade", "bow"}) {
        foe->object->SetPosition({0, 0, 3});
        const auto weapon = Arm(self, name, Gun());
        CameraFollowPlayer::Instance->aimPoint->SetPosition({0, -2, 3});
        weapon->ShootLocal(0);
        // Shortens the reload to one second, so that it ends while the projectile is still waiting
        // to explode. The two clocks must not disturb each other.
        weapon->SetReloadRemaining(1);
        Run(0.9f);
        EXPECT_FALSE(weapon->CanShoot());
        Run(0.2f);
        EXPECT_TRUE(weapon->CanShoot());
        const auto bullet = World::Scene().GetBelow<Bullet>();
        ASSERT_TRUE(bullet);
        // Puts him right on the projectile, so that the explosion is sure to reach him.
        foe->object->SetPosition(bullet->object->Position());
        TakeTold();
        // 0.9 + 0.2 + 1.8 = 2.9 seconds since the shot, just short of the fuse of 3. The next 0.2
        // go past it.
        Run(1.8f);
        EXPECT_EQ(TakeTold(), Told()) << name;
        Run(0.2f);
        const auto told = TakeTold();
        ASSERT_EQ(told.size(), 1u) << name;
        EXPECT_TRUE(told[0].starts_with("110 ")) << told[0];
        EXPECT_FALSE(bullet->object->IsActive());
        // Removed so that the search for a bullet in the next round finds that of the other
        // weapon.
        bullet->object->DestroyNow();
    }
}

TEST_F(ShotsTest, OfGrenadesFallToTheFeetOfWhoeverTheyHit) {
    AddEnemy({0, 0, 4});
    CameraFollowPlayer::Instance->aimPoint->SetPosition({0, 1.5f, 4});
    Arm(self, "grenade", Gun())->ShootLocal(0);
    // Read halfway through the fuse, while the grenade still exists and has had time to drop.
    Run(1.5f);
    const Vec3 place = World::Scene().GetBelow<Bullet>()->object->Position();
    EXPECT_LT(place.y, 0.3f);
    EXPECT_NEAR(place.z, 3.2f, 0.5f);
}

TEST_F(ShotsTest, OfGrenadesGoToWhomTheCrosshairShows) {
    const Vec3 target = AddEnemy({0, 0, 2})->CenterPosition();
    const auto& camera = *CameraFollowPlayer::Instance;
    // The camera looks past the shoulder now, so its line of sight and the line from the hand no
    // longer agree.
    camera.object->SetPosition(camera.object->Position() + Vec3{1.5f, 0.5f, -3});
    const Vec3 eye = camera.mainCamera->object->Position();
    // The aim point is on the line through the foe but ten times as far, at about -13.5 -3.5 47. A
    // straight line to it from the hand would pass some 0.6 beside his middle, outside his ball.
    camera.aimPoint->SetPosition(eye + (target - eye) * 10);
    Arm(self, "grenade", Gun())->ShootLocal(0);
    Run(1.5f);
    const Vec3 off = World::Scene().GetBelow<Bullet>()->object->Position() - target;
    EXPECT_LT(Length(Level(off)), 1.5f) << "and not far behind him";
}

TEST_F(ShotsTest, OfLaunchersAreNotHeldUpBySnares) {
    // Spans heights from -1 to 3 across the line of fire, so the rocket can only go through it.
    AddBox({0, 1, 10}, {4, 4, 0.2f}, MatchLayer::Snare);
    Arm(self, "rocket_launcher", Gun())->ShootLocal(0);
    Run(2);
    EXPECT_FALSE(World::Scene().GetBelow<Bullet>()->object->IsActive()) << "it has exploded behind it";
}

TEST_F(ShotsTest, OfLaunchersPassTheCornerThatTheirShooterLooksPast) {
    const auto wall = AddBox({}, {2, 4, 0.2f});
    for (const float distance : {1.f, 1.6f, 2.5f}) {
        // The wall is 2 wide, so its edge is at -0.03, a hair beside the line of fire. The
        // crosshair is free, but a projectile with any real thickness would scrape the corner.
        wall->object->SetPosition({-1.03f, 1, distance});
        for (const auto* name : {"rocket_launcher", "bow", "grenade"}) {
            Arm(self, name, Gun())->ShootLocal(0);
            Run(0.4f);
            const auto bullet = World::Scene().GetBelow<Bullet>();
            // The far side of the wall is at 2.6 at most, so beyond 3 the projectile has got past
            // it.
            EXPECT_GT(bullet->object->Position().z, 3) << name << " " << distance;
            bullet->object->DestroyNow();
        }
    }
}

TEST_F(ShotsTest, DoNotExplodeAfterTheMatch) {
    for (const auto* name : {"grenade", "bow"}) {
        Arm(self, name, Gun())->ShootLocal(0);
        Run(0.5f);
        // The match ends while the projectile is under way. It must still disappear when its fuse
        // is over, at 0.5 + 2.6 = 3.1 seconds, but may not report anything.
        Gameplay::Current->State = GameplayState::GameOver;
        const auto bullet = World::Scene().GetBelow<Bullet>();
        ASSERT_TRUE(bullet && bullet->object->IsActive()) << name;
        TakeTold();
        Run(2.6f);
        EXPECT_FALSE(bullet->object->IsActive()) << name;
        EXPECT_EQ(TakeTold(), Told()) << name;
        // The next weapon has to be fired in a running match again.
        Gameplay::Current->State = GameplayState::Playing;
        bullet->object->DestroyNow();
    }
}

TEST_F(ShotsTest, ExplodeBehindCoverToo) {
    AddPlayer("Friend", IPlayerInGameplay::KindRemotePlayer, 1, {0, 0, 4});
    AddPlayer("Open", IPlayerInGameplay::KindRemotePlayer, 2, {4, 0, 0});
    AddPlayer("Shielded", IPlayerInGameplay::KindRemotePlayer, 2, {-4, 0, 0});
    AddPlayer("Walled", IPlayerInGameplay::KindRemotePlayer, 2, {0, 0, -4});
    // The near side of his ball is at 4.8, within the radius of 5, but his middle at 5.1 counts,
    // so he is left out.
    AddPlayer("Far", IPlayerInGameplay::KindRemotePlayer, 2, {5.1f, 0, 0});
    AddPlayer("Dead", IPlayerInGameplay::KindRemotePlayer, 2, {1, 0, 0})->MarkWaitToDie();
    AddBox({-3, 1, 0}, {0.1f, 1, 1}, MatchLayer::Shield);
    AddBox({0, 1, -3}, {1, 1, 0.1f}, MatchLayer::Ground);
    // The same cover as for the walled enemy, but in front of a teammate, whose hit is reported
    // with kind 0 all the same.
    AddBox({0, 1, 3}, {1, 1, 0.1f}, MatchLayer::Ground);

    const auto covers = [this] {
        std::string all;
        for (const auto& text : TakeTold()) {
            const auto hit = FromJson<HitPlayerRequest>(text.substr(text.find(' ')));
            all += hit.PA + " " + std::to_string(static_cast<int>(hit.F)) +
                   (hit.N.empty() ? "" : " by " + hit.N) + "\n";
        }
        return all;
    };
    HitReports::TellExplosion(*self, {.center = {0, 1, 0}, .radius = 5});
    EXPECT_EQ(covers(), "Friend 0\nOpen 0\nShielded 1\nWalled 6\n");
    // The thrower is not among the reported hits, but he is pushed by his own blast.
    EXPECT_EQ(self->pushes, 1);

    const auto bot = AddPlayer("Bot", IPlayerInGameplay::KindBot, 2, {0, 0, 1});
    // Tried first as a guest and then as the host. The two calls together give one report and one
    // push, and the report names the bot as the one who did it.
    HitReports::TellExplosion(*bot, {.center = {0, 1, 0}, .radius = 1});
    player->IsHost = true;
    HitReports::TellExplosion(*bot, {.center = {0, 1, 0}, .radius = 1});
    EXPECT_EQ(covers(), "Lan 0 by Bot\n");
    EXPECT_EQ(self->pushes, 2);
}

TEST_F(ShotsTest, OfLaunchersStopAtCoverWithSomebodyCloseBehindIt) {
    const auto foe = AddEnemy({});
    const auto cover = AddBox({}, {4, 4, 0.15f});
    for (const auto* name : {"rocket_launcher", "bow"}) {
        const auto weapon = Arm(self, name, Gun());
        // The kind of hit tells what the cover was made of, so both layers are tried with the same
        // box.
        for (const auto& [layer, kind] : {std::pair(MatchLayer::Ground, HitKind::BehindGround),
                                          std::pair(MatchLayer::Shield, HitKind::BehindShield)}) {
            cover->layer = static_cast<int>(layer);
            cover->Reshape();
            // Quarter steps make the cover fall at different points of a flight step, so that a
            // projectile cannot slip through at just one of them.
            for (const float distance : {6.f, 6.25f, 6.5f, 6.75f, 7.f}) {
                cover->object->SetPosition({0, 1, distance});
                // His ball begins 0.2 behind the middle of the cover, only 0.125 from its far
                // side. A projectile that goes slightly too deep would already touch him.
                foe->object->SetPosition({0, 0, distance + 0.5f});
                weapon->RefillAmmo();
                weapon->ShootLocal(0);
                // Long enough for the fuse too, in case the projectile sticks to the cover before
                // it explodes.
                Run(3.1f);
                const auto told = TakeTold();
                ASSERT_FALSE(told.empty()) << name << " " << distance;
                EXPECT_EQ(FromJson<HitPlayerRequest>(told.back().substr(4)).F, kind) << told.back();
            }
        }
    }
}

TEST_F(ShotsTest, OfMeleeWeaponsReachAllInFront) {
    struct Case {
        float distance, degrees;
        bool isHit;
    };
    const auto foe = AddEnemy({});
    const auto knife = Arm(self, "knife", Gun());
    // Straight ahead the reach is 3, and to the side it ends at 60 degrees. Somebody very close is
    // hit at a much wider angle, though not from behind.
    for (const auto& [distance, degrees, isHit] : {Case{3, 0, true},
                                                   {3.01f, 0, false},
                                                   {2, 60, true},
                                                   {2, 61, false},
                                                   {2, 180, false},
                                                   {0.9f, 110, true},
                                                   {0.9f, 130, false}}) {
        foe->object->SetPosition(Turn({0, 1, 0}, degrees) * Vec3{0, 0, distance});
        knife->ShootLocal(0);
        // The blow lands a little after the attack begins.
        Run(0.04f);
        EXPECT_EQ(TakeTold().size(), isHit ? 1u : 0u) << distance << " " << degrees;
    }

    // 70 degrees is beyond the 60 that still hit at distance 2, so here it matters that the
    // crosshair is on him.
    foe->object->SetPosition(Turn({0, 1, 0}, 70) * Vec3{0, 0, 1});
    Gameplay::Current->AimedPlayer = foe;
    knife->ShootLocal(0);
    Run(0.04f);
    EXPECT_EQ(TakeTold().size(), 1u) << "the crosshair is on him";
    std::vector<Ref<IPlayerInGameplay>> ignored;
    knife->DashAttack(ignored);
    EXPECT_EQ(TakeTold().size(), 1u) << "also in a dash";

    foe->object->SetPosition({0, 0, 2});
    ignored.clear();
    // The list is kept over the calls of one dash and remembers who has been hit, so three calls
    // hurt him once. It is cleared above because the previous dash had already entered him.
    for (int i = 0; i < 3; ++i) knife->DashAttack(ignored);
    EXPECT_EQ(TakeTold(), Told{R"(110 {"W":3,"I":-1,"PA":"Foe","SP":"0/1/2","B":254,"D":2,"F":7,"N":""})"});
    AddBox({0, 1, 1}, {1, 1, 0.1f}, MatchLayer::Shield);
    knife->ShootLocal(0);
    Run(0.04f);
    EXPECT_EQ(TakeTold(), Told{R"(107 {"I":-1,"PA":"Foe","SP":"","B":200})"});
    // The ground is behind the shield, yet it decides: not even the shield is reported.
    AddBox({0, 1, 1.5f}, {1, 1, 0.1f}, MatchLayer::Ground);
    knife->ShootLocal(0);
    Run(0.04f);
    EXPECT_EQ(TakeTold(), Told());
}

TEST_F(ShotsTest, OfMeleeWeaponsShowAllTheirHits) {
    BuildFromFile("effects/Effects.prefab", World::Scene());
    const auto effects = EffectController::Instance;
    const auto countShown = [] {
        return std::ranges::count_if(World::Scene().GetAllBelow<AudioSource>(), [](const auto& sound) {
            return sound->object->name == "KnifeHit" && sound->object->IsActive();
        });
    };
    // Hits of one blow are only collected while the last argument is true. The call with false
    // closes the blow and shows them together.
    for (const float x : {0.f, 1.f}) effects->PlayMeleeHitPlayer({x, 1, 2}, {0, 0, 1}, true, true);
    EXPECT_EQ(countShown(), 0);
    // Both counts are 2 because the closed blow is still visible and its hits are not shown a
    // second time.
    for (int blow = 0; blow < 2; ++blow) {  // the second one hits nobody
        effects->PlayMeleeHitPlayer({}, {}, true, false);
        EXPECT_EQ(countShown(), 2);
    }
    Run(2.1f);
    effects->PlayMeleeHitPlayer({0, 1, 2}, {0, 0, 1}, true, true);  // of a blow that is cut off
    // The blow before was never closed. After this pause its hit is dropped, so only the new one
    // appears.
    Run(0.6f);
    effects->PlayMeleeHitPlayer({1, 1, 2}, {0, 0, 1}, true, true);
    effects->PlayMeleeHitPlayer({}, {}, true, false);
    EXPECT_EQ(countShown(), 1);
}

TEST_F(ShotsTest, HideNothingInTheScopeOfWhomTheyHit) {
    BuildFromFile("effects/Effects.prefab", World::Scene());
    const auto camera = CameraFollowPlayer::Instance->mainCamera;
    const auto sizeOfHit = [&](float distance) {
        const Vec3 place = camera->object->Position() + Vec3{0, 0, distance};
        EffectController::Instance->PlayBulletHitPlayer(place, {0, 0, 1}, false);
        const auto star = World::Scene().Find("BulletHitPlayer");
        // Read at once, before the wait below lets the star vanish and become free for the next
        // call.
        const float size = star->LocalScale().x;
        Run(2.1f);
        return size;
    };
    camera->fieldOfView = 15;
    // With an angle of 15 degrees the view is only about 0.08 across at this distance, so a star
    // of full size would cover it.
    EXPECT_LT(sizeOfHit(0.3f), 0.05f);
    EXPECT_EQ(sizeOfHit(15), 1);
    camera->fieldOfView = 52;
    // At 4 with an angle of 52 the view is about 3.9 across, as it is at 15 with an angle of 15,
    // and the star keeps its full size in both.
    EXPECT_EQ(sizeOfHit(4), 1);
}

TEST_F(ShotsTest, OfLaunchersLeaveThemEmptyUntilTheReloadIsOver) {
    ItemRecord item;
    // A single round, so one shot empties the launcher and starts the reload.
    item.OC = 1;
    item.CD = 2;
    const auto launcher = Arm(self, "rocket_launcher", item);
    const auto rocket = launcher->object->Find("Rocket");
    EXPECT_TRUE(rocket->IsActive());
    launcher->ShootLocal(0);
    Run(1);
    // Putting the launcher away and taking it out again in the middle of the reload must not bring
    // the rocket back early.
    for (const bool inHand : {false, true}) launcher->object->SetActive(inHand);
    EXPECT_FALSE(rocket->IsActive());
    // 2.1 seconds after the shot the reload of 2 seconds is over.
    Run(1.1f);
    EXPECT_TRUE(rocket->IsActive());
}
