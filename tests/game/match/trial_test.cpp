/*
 * Plays trials against bots on a fake server and checks what bots, player and screen do in them. A
 * test builds a WholeMatch, moves it on with RunFrame or RunFrames, and reads the outcome from
 * Gameplay::Current, GameplayUi::Instance and the bots' own components. Tests of bots count the
 * frames in which something goes wrong and compare that with the frames in which it could have,
 * since a fight has odd moments. Much of the state is static, so a match has to end before the
 * next begins, and a global flag that a test sets has to be put back.
 */
#include <filesystem>

#include "engine/animation/model_animator.h"
#include "engine/animation/rigs.h"
#include "engine/data/lookup.h"
#include "engine/data/random.h"
#include "engine/navigation/navigation_agent.h"
#include "engine/physics/body.h"
#include "engine/storage/preferences.h"
#include "engine/time/time.h"
#include "game/bots/bot_brain.h"
#include "game/bots/bot_controller.h"
#include "game/bots/bot_movement.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/match_state_records.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/hud/item_slots.h"
#include "game/hud/jump_button.h"
#include "game/hud/map_view.h"
#include "game/hud/scoreboard_gameplay.h"
#include "game/hud/skill_button.h"
#include "game/hud/skill_controls.h"
#include "game/hud/variable_joystick.h"
#include "game/hud/weapon_controls.h"
#include "game/match/countdown_respawn_popup.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/match/player_in_gameplay.h"
#include "game/match/skill_objects.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/results/scoreboard_panel.h"
#include "game/settings/setting_panel.h"
#include "game/startup/reconnect_popup.h"
#include "game/ui/ui_manager.h"
#include "game/weapons/arc_bullet.h"
#include "game/weapons/machine_heal.h"
#include "tests/game/player/yard_test.h"
#include "tests/player.h"
#include "tests/temporary_folder.h"
#include "tests/whole_match.h"
#include "tests/world_test.h"

class TrialTest : public WorldTest {
protected:
    // The fixture is built anew for each test, so each begins with the same random numbers,
    // whichever tests ran before it. A test that plays several matches goes on with the same
    // sequence and does not repeat it.
    TrialTest() { Random::engine.seed(7); }

    /// High above the map, where nobody comes. Returns its top.
    static Vec3 AddPerch() {
        // The middle of the box lies 0.25 below the top, which is half of its thickness of 0.5.
        // Its upper face is therefore at exactly 40, and a hero who is teleported to the returned
        // point has his feet on it.
        const Vec3 top{0, 40, 0};
        AddBox(top - Vec3{0, 0.25f, 0}, {20, 0.5f, 20});
        return top;
    }
};

// Looks at up to 600 frames of 0.05 s, half a minute of fighting. One look is one bot in one
// frame, so a bot that keeps its target for ten frames counts ten times in seen.
TEST_F(TrialTest, BotsFightAtOnceAndWhereTheirEnemiesAre) {
    WholeMatch match(ClassType::Gunner, 21);
    int seen = 0, late = 0, hesitant = 0;
    for (int i = 0; i < 600 && match.RunFrame(0.05f); ++i) {
        for (const auto& [name, player] : Gameplay::Current->Players) {
            const auto bot = player->IsBot() ? player->AsBot() : nullptr;
            // Bots that are dead or flying count as having no target, so that they enter neither
            // the total nor the failures.
            const auto target =
                bot && player->LifeState == PlayerLifeState::Alive && !bot->Movement()->IsFlying()
                    ? bot->object->Get<BotBrain>()->Target()
                    : std::nullopt;
            if (!target) continue;
            // A target holds a position and not the player himself. It is up to date if somebody's
            // centre is within 0.1 of it; if nobody is there, the bot aims at a place that its
            // enemy has left, and the look counts as late.
            const auto isThere = [&](const auto& other) {
                return Length(other.second->CenterPosition() - target->Position) < 0.1f;
            };
            ++seen;
            const auto state = bot->object->Get<BotBrain>()->State();
            hesitant += state != BotState::Fighting && state != BotState::Escape;
            late += std::ranges::none_of(Gameplay::Current->Players, isThere);
        }
    }
    EXPECT_GT(seen, 500);
    EXPECT_LT(late, seen / 10) << "of " << seen;
    EXPECT_EQ(hesitant, 0) << "they fight in the frame in which they see somebody";
}

TEST_F(TrialTest, PointsThatWereEarnedDuringAnOutageAreInTheTotal) {
    const WholeMatch match(ClassType::Gunner, 1);
    Gameplay::Current->FindScore(NetworkManager::PlayerData->N)->MP = 230;
    Gameplay::TellScores(true);
    const auto& total = GameplayUi::Instance->object->Find("Match/Total/Label")->Get<Text>()->text;
    // The space before the number matters: without it a total such as 1230 would pass as well.
    EXPECT_TRUE(total.ends_with(" 230")) << total;
}

// The first match runs until its state has been written to match.json, since a second match could
// take over old points only from a file that exists. The folder is opened before either match, so
// both use the same one.
TEST_F(TrialTest, BeginsWithoutTheScoresOfTheLastTrial) {
    const TemporaryFolder folder;
    Preferences::Open(folder.path);
    {
        const WholeMatch match(ClassType::Gunner, 1);
        Gameplay::Current->FindScore(NetworkManager::PlayerData->N)->MP = 230;
        while (!std::filesystem::exists(folder.path + "/match.json")) RunFrames(1);
    }
    {
        const WholeMatch match(ClassType::Gunner, 1);
        EXPECT_EQ(Gameplay::Current->FindScore(NetworkManager::PlayerData->N)->MP, 0);
    }
    Preferences::Open("");
}

// Shots are not reported, so they are recognised by the magazine: a bot has shot if it holds the
// same weapon as in the frame before with less ammunition in it. 30 and then 29 is a shot; 0 and
// then 30 is a reload and is passed over.
TEST_F(TrialTest, BotsTurnRoundBeforeTheyShootAndSpareTheirFriends) {
    WholeMatch match(ClassType::Gunner, 21);
    std::map<std::string, std::pair<Ref<CharacterWeaponInGameplay>, int>> magazines;
    int shots = 0, wild = 0, raised = 0, reckless = 0, walled = 0;
    for (int i = 0; i < 3600 && match.RunFrame(); ++i) {
        for (const auto& [name, player] : Gameplay::Current->Players) {
            if (!player->IsBot() || !player->CurrentWeapon) continue;
            const auto& weapon = player->CurrentWeapon;
            // The exchange stores this frame's weapon and ammunition and hands back those of the
            // last one. At a bot's first look the stored weapon is still null, which differs from
            // the one in hand, so no shot is counted.
            const auto& [before, ammo] = std::exchange(magazines[name], {weapon, weapon->Ammo});
            const auto& target = player->AsBot()->object->Get<BotBrain>()->Target();
            if (!target || weapon != before || weapon->Ammo >= ammo) continue;
            const Vec3 eye = player->CenterPosition();
            const Vec3 aim = player->RootTransform()->Find("Aim")->Position();
            ++shots;
            const Vec3 way = target->Position - eye;
            // A dot product of 0.7 is an angle of about 45 degrees between where it aims and where
            // its enemy is.
            wild += Dot(Unit(aim - eye), Unit(way)) < 0.7f;
            // Compares the upward part of the barrel with that of the aim. With a level aim, 0.35
            // means a gun that points about 20 degrees too high.
            raised += weapon->object->Forward().y - Unit(aim - eye).y > 0.35f;
            const bool isNear = target->FlatDistance < 3;  // a blow
            // The ray follows the aim but ends half a metre before the distance of the target, so
            // that ground right beside the enemy does not count as a wall in between.
            walled += !isNear && Physics::CastRay(eye, Unit(aim - eye), Length(way) - 0.5f,
                                                  {.layers = MaskOf(MatchLayer::Ground)});
            // Along is how far a friend stands in the direction of the target, and the rest of his
            // offset is his distance from the line of fire. With a target 10 m away, a friend 6 m
            // ahead and 0.3 m aside counts, one 0.5 m aside does not. Asking for more than 1 m
            // also leaves out the shooter, whose own offset is zero.
            reckless += !isNear && std::ranges::any_of(Gameplay::Current->Players, [&](const auto& other) {
                const Vec3 there = other.second->CenterPosition() - eye;
                const float along = Dot(there, Unit(way));
                return other.second->TeamId == player->TeamId && along > 1 && along < Length(way) &&
                       other.second->LifeState == PlayerLifeState::Alive &&
                       Length(there - Unit(way) * along) < 0.35f;
            });
        }
    }
    EXPECT_GT(shots, 300);
    EXPECT_LT(wild, shots / 50);  // another enemy may come between the shot and this look
    EXPECT_LT(walled, shots / 20) << "they shoot at corners behind which an enemy was";
    EXPECT_LT(raised, shots / 20) << "they shoot with their guns in the air";
    EXPECT_LT(reckless, shots / 100);
}

TEST_F(TrialTest, BotsTurnToWhereTheyRun) {
    WholeMatch match(ClassType::Gunner, 21);
    constexpr int attention = 106;  // frames for which it watches where an enemy was
    std::map<std::string, int> watching;
    std::map<std::string, Vec3> places;
    int running = 0, sideways = 0, sliding = 0;
    for (int i = 0; i < 3600 && match.RunFrame(); ++i) {
        for (const auto& [name, player] : Gameplay::Current->Players) {
            if (!player->IsBot() || player->LifeState != PlayerLifeState::Alive) continue;
            const auto& bot = *player->AsBot();
            const Vec3 way = bot.Movement()->Way(), place = bot.object->Position();
            // Height is left out, so that steps and slopes do not count as speed. The factor of 60
            // turns the way of one frame into metres per second, which holds only while RunFrame
            // without an argument lasts a sixtieth of a second.
            const float speed = Length(Level(place - std::exchange(places[name], place))) * 60;
            const auto legs = bot.object->GetBelow<ModelAnimator>();
            const float pace = legs->Get("Parameter_Move_Speed") * bot.PlayerData->RS;
            // The pace at which the legs are played is the animator's share times the bot's RS. At
            // a pace of 5 the bot may be up to 2 slower or faster than its legs; beyond that the
            // feet slide visibly.
            sliding += way != Vec3() && legs->Current(0) == "Run" && std::abs(pace - speed) > 0.4f * pace;
            // As long as there is a target this moves on with every frame, and it stays where it
            // is once the target is lost. A bot that last had one at frame 200 is looked at again
            // from frame 306 on, because until then it may rightly look elsewhere than it runs.
            if (bot.object->Get<BotBrain>()->Target()) watching[name] = i + attention;
            if (way == Vec3() || i < watching[name]) continue;
            ++running;
            sideways += Dot(way, bot.object->Forward()) < 0.64f;  // by more than 50 degrees
        }
    }
    EXPECT_GT(running, 3000);
    EXPECT_LT(sideways, running / 10);
    EXPECT_LT(sliding, running / 20) << "their legs do not fit the way that they make";
}

// Places the hero beside a running bot and lets him appear for 6 frames at a time, as if he passed
// gaps in a fence. A bot that turns to him and back at each appearance changes the direction of
// its turn again and again, and those changes are counted.
TEST_F(TrialTest, ABotDoesNotShakeWhileAnEnemyComesAndGoesBehindAFence) {
    WholeMatch match(ClassType::Gunner, 21);
    const auto& players = Gameplay::Current->Players;
    auto& hero = *Gameplay::Current->LocalPlayer;
    const auto isEnemy = [&](const auto& entry) { return entry.second->TeamId != hero.TeamId; };
    const auto& bot = *std::ranges::find_if(players, isEnemy)->second->AsBot();
    const Vec3 begin = bot.object->Position();
    int turnsBack = 0;
    for (const int hidden : {24, 84, 84, 84, 84}) {  // frames
        bot.object->Get<NavigationAgent>()->Warp(begin);
        float yaw = 0, turn = 0;
        for (int i = 0; i < 360; ++i) {
            // First everybody is hidden, then the hero gets his own value, so this order must
            // stay. With 24 hidden frames a cycle has 30: he is latent in frames 0 to 23 and seen
            // in 24 to 29. With 84 he is seen once in 90 frames.
            for (const auto& [name, player] : players) player->IsLatent = true;
            hero.IsLatent = i % (hidden + 6) < hidden;
            // Way points from the bot to the origin of the map. Swapping its x and z and negating
            // one of them gives the direction square to it, so the hero is kept 8 m at the side of
            // that line, wherever the bot has got to.
            const Vec3 way = Unit(-Level(bot.object->Position()));
            hero.Teleport(bot.object->Position() + Vec3{way.z * 8, 0.1f, -way.x * 8});
            bot.Movement()->SetDestination({});
            match.RunFrame();
            const float now = ToAngles(bot.object->Rotation()).y;
            // The remainder brings the difference into the range from -180 to 180. From 350 to 10
            // degrees the plain difference is -340, but the turn is one of 20.
            const float next = std::remainder(now - std::exchange(yaw, now), 360.f);
            if (i < 90 || std::abs(next) < 0.5f) continue;  // it turns to him first
            // The product is negative only if this turn goes the other way than the last one that
            // was large enough to count. Turn starts at 0 in each round, so the first turn cannot
            // count as a change.
            turnsBack += next * std::exchange(turn, next) < 0;
        }
    }
    EXPECT_LT(turnsBack, 20);  // one that shakes does it 100 times
}

// Compares where a bot really moves with where its roll is seen to go. The visible direction is
// the body's rotation, turned by the animator's Spin_Angle; its sign is reversed because the angle
// is measured to the left.
TEST_F(TrialTest, BotsMoveToWhereTheyAreSeenToRoll) {
    WholeMatch match(ClassType::Gunner, 21);
    std::map<std::string, Vec3> ways;  // of those who roll
    int rolling = 0, elsewhere = 0;
    while (match.RunFrame()) {
        for (const auto& [name, player] : Gameplay::Current->Players) {
            const auto bot = player->AsBot();
            const bool isAlive = player->LifeState == PlayerLifeState::Alive;
            if (!bot || !bot->IsSpinning || !isAlive || bot->Movement()->IsFlying()) {
                // Forgetting the direction here lets the next roll record its own; otherwise it
                // would be compared with that of an earlier one.
                ways.erase(name);
                continue;
            }
            const float toTheLeft = bot->object->GetBelow<ModelAnimator>()->Get("Spin_Angle");
            const Vec3 way = bot->object->Rotation() * FromAngles({0, -toTheLeft, 0}) * Vec3{0, 0, 1};
            // try_emplace stores the direction only in the first frame of a roll and afterwards
            // returns the stored one. The body may turn while it rolls, but the roll is judged by
            // how it began.
            const auto& seen = ways.try_emplace(name, way).first->second;
            ++rolling;
            // Below 0.5 the two directions are more than 60 degrees apart.
            elsewhere += Dot(bot->Movement()->Way(), seen) < 0.5f;
        }
    }
    EXPECT_GT(rolling, 500);
    EXPECT_LT(elsewhere, rolling / 8);  // 3 to 6 % are its beginning
}

TEST_F(TrialTest, WoundedBotsHideOrFightOn) {
    WholeMatch match(ClassType::Gunner, 21);
    std::map<std::string, int> helpless;  // frames
    int escapes = 0;
    for (int i = 0; i < 1800 && match.RunFrame(); ++i) {
        for (const auto& [name, player] : Gameplay::Current->Players) {
            if (!player->IsBot() || player->LifeState != PlayerLifeState::Alive) continue;
            const auto& bot = *player->AsBot();
            const auto brain = bot.object->Get<BotBrain>();
            const bool flees = brain->State() == BotState::Escape;
            escapes += flees;
            const bool stands = !bot.Movement()->HasPath() && !bot.Movement()->IsFlying();
            auto& frames = helpless[name];
            // Counts frames in a row, not in total: a single frame in which the bot moves, flies,
            // stops fleeing or has no target sets it back to 0. The twentieth such frame in a row
            // fails the test.
            frames = flees && stands && brain->Target() ? frames + 1 : 0;
            ASSERT_LT(frames, 20) << name << " waits for his end after " << i << " frames";
            if (brain->State() != BotState::Fighting) continue;
            // The brain decides with a health of 50, and the bot gets its real health back at
            // once. So fighting bots are asked over and over whether to flee, without anybody
            // being weakened and the match running differently for it.
            const float health = std::exchange(player->Hp, 50);
            brain->OnHurt();
            player->Hp = health;
        }
    }
    EXPECT_GT(escapes, 100);
}

// Watches snipers that have a target and no path, that is, those that have chosen a place to shoot
// from. It is a mistake if a friend's body is the first thing on the line to the target, since the
// sniper could then wait there for long.
TEST_F(TrialTest, SnipersDoNotWaitBehindTheirFriends) {
    WholeMatch match(ClassType::Gunner, 21);  // both teams have two
    int fighting = 0, waiting = 0;
    while (match.RunFrame()) {
        for (const auto& [name, player] : Gameplay::Current->Players) {
            const auto bot = player->LifeState == PlayerLifeState::Alive ? player->AsBot() : nullptr;
            const auto brain = bot ? bot->object->Get<BotBrain>() : nullptr;
            if (!brain || !brain->IsSniper() || !brain->Target() || bot->Movement()->HasPath()) continue;
            ++fighting;
            // An empty weapon or one that is not ready explains why no shot falls. Such a frame
            // stays in the total but cannot count as waiting behind a friend.
            if (player->CurrentWeapon->Ammo < 1 || !player->CurrentWeapon->CanShoot()) continue;
            const Hit body =
                Physics::CastLine(bot->CenterPosition(), brain->Target()->Position,
                                  {.layers = MaskOf(MatchLayer::PlayerBody), .except = bot->object});
            // The collider belongs to some part of a body, so the player is looked for from there
            // upwards. The line starts inside the sniper, which is why his own object is excepted
            // from the cast.
            const auto other = body ? body.collider->object->GetAbove<IPlayerInGameplay>() : nullptr;
            waiting += other && other->TeamId == player->TeamId;
        }
    }
    EXPECT_GT(fighting, 1000);
    EXPECT_LT(waiting, fighting / 100);
}

// Checks three things at once: no weapon appears for a single frame, changes seldom follow each
// other within 20 frames, and no bot goes on fighting with an empty weapon while it carries a
// loaded one for that distance.
TEST_F(TrialTest, BotsKeepAWeaponForLongerThanAMomentButNotWhenItIsEmpty) {
    WholeMatch match(ClassType::Gunner, 21);
    std::map<std::string, std::array<int, 2>> held;  // in the last two frames
    std::map<std::string, int> unarmed;              // for so many frames
    std::map<std::string, int> changed;              // in this frame
    int changes = 0, hasty = 0, longest = 0;
    for (int i = 0; i < 7200 && match.RunFrame(); ++i) {
        for (const auto& [name, player] : Gameplay::Current->Players) {
            if (!player->IsBot() || !player->CurrentWeapon) continue;
            const int weapon = player->CurrentWeapon->WeaponIndex;
            if (player->LifeState != PlayerLifeState::Alive) held.erase(name);
            // At a bot's first look both entries are the weapon in hand, so nothing counts as a
            // change. The entry of a dead bot is erased just before and made anew, so that what it
            // holds when it returns is no change either.
            auto& [before, last] = held.try_emplace(name, std::array{weapon, weapon}).first->second;
            // Before is the weapon of two frames ago and last that of the previous one. The rows
            // 1, 2, 1 fail, since 2 was in hand for one frame only; 1, 2, 3 and 1, 2, 2 pass.
            ASSERT_FALSE(weapon != last && weapon == before) << name << " after " << i << " frames";
            if (weapon != last) {
                ++changes;
                // Stores the frame of this change and measures from the one before. Changes in
                // frames 100 and 115 are 15 apart, so the second is hasty.
                hasty += i - std::exchange(changed[name], i) < 20;
            }
            // Moves both entries on by one frame: last gets the present weapon, and before gets
            // what last was.
            before = std::exchange(last, weapon);
            // Blades and weapons for near targets are left out, since a bot may have good reason
            // not to draw them against an enemy who is far away.
            const auto isLoaded = [](const auto& other) {
                const auto& kind = KindOf(other->subItemType);
                return other->Ammo > 0 && kind.attack != Attack::Blade && !kind.isForNearTargets;
            };
            const bool waits =
                player->LifeState == PlayerLifeState::Alive && player->CurrentWeapon->Ammo < 1 &&
                player->AsBot()->object->Get<BotBrain>()->State() == BotState::Fighting &&
                !player->AsBot()->Movement()->IsFlying() && std::ranges::any_of(player->Weapons, isLoaded);
            unarmed[name] = waits ? unarmed[name] + 1 : 0;
            longest = std::max(longest, unarmed[name]);
        }
    }
    EXPECT_GT(changes, 10);
    EXPECT_LT(hasty, 8) << "weapons that flash up for less than a third of a second";
    EXPECT_LT(longest, 20) << "frames with an empty weapon in hand and a loaded one beside it";
}

TEST_F(TrialTest, ABotInTheAirTurnsItsBodyToWhereItAims) {
    const WholeMatch match(ClassType::Gunner, 1);
    RunFrames(30, 0.02f);  // until all are there
    const auto isBot = [](const auto& entry) { return entry.second->IsBot(); };
    const auto& bot = *std::ranges::find_if(Gameplay::Current->Players, isBot)->second->AsBot();
    const auto aim = bot.object->Find("Aim");
    const auto way = [&] { return Unit(Level(aim->Position() - bot.object->Position())); };
    // The bot is thrown straight up, and its aim is put 5 m behind its back, so that it has to
    // turn right round before it lands.
    bot.Movement()->Throw(PushBackType::Explosion, {0, 8, 0});
    aim->SetPosition(bot.CenterPosition() - bot.object->Forward() * 5);
    const Vec3 before = way();
    RunFrames(40, 0.02f);
    ASSERT_TRUE(bot.Movement()->IsFlying());
    // Both checks are needed. The aim has to stay where it was in the world, within about 8
    // degrees, and the body has to come round to within about 45 degrees of it. If the aim were
    // merely carried along by the body, the first would fail.
    EXPECT_GT(Dot(way(), before), 0.99f);
    EXPECT_GT(Dot(way(), bot.object->Forward()), 0.7f);
}

TEST_F(TrialTest, ABotIsSeenToComeDownFromWhereItCannotWalk) {
    struct Case {
        GameplayState state;
        float roof;  // metres above the ground
    };
    for (const auto [state, roof] : {Case{GameplayState::Playing, 1},
                                     {GameplayState::GameOver, 1},
                                     {GameplayState::Playing, 5},
                                     {GameplayState::Playing, 8}}) {
        const WholeMatch match(ClassType::Gunner, 1);
        const auto isBot = [](const auto& entry) { return entry.second->IsBot(); };
        const auto& bot = *std::ranges::find_if(Gameplay::Current->Players, isBot)->second->AsBot();
        const Vec3 ground = bot.object->Position();
        // The box reaches from the ground to the height of the roof, and the bot is put 0.2 above
        // it. The state of the match is set only after the fall has begun, so in the second case
        // the game is over while the bot is in the air.
        AddBox(ground + Vec3{0, roof / 2, 0}, {3, roof, 3}, MatchLayer::Ground);
        bot.object->SetPosition(ground + Vec3{0, roof + 0.2f, 0});
        bot.Movement()->Fall();
        Gameplay::Current->State = state;
        // Measures the object of the animation and not that of the bot, because the test is about
        // what is seen: the two may be at different heights.
        const auto height = [&] { return bot.Animation()->object->Position().y - ground.y; };
        float before = height();
        for (int i = 0; before > 0.1f; ++i) {
            RunFrames(1, 0.02f);
            // A loss of 0.3 in a frame of 0.02 s is 15 m/s. A faster descent would look like a
            // jump from one place to another; the limit of 100 frames gives the bot 2 s to arrive.
            ASSERT_GT(height(), before - 0.3f) << roof;
            ASSERT_LT(i, 100) << NameOf(state);
            before = height();
        }
    }
}

TEST_F(TrialTest, ABotThatLeapsFromATerraceDoesNotRunOnAir) {
    WholeMatch match(ClassType::Gunner, 1);
    const auto isBot = [](const auto& entry) { return entry.second->IsBot(); };
    const auto& bot = *std::ranges::find_if(Gameplay::Current->Players, isBot)->second->AsBot();
    ASSERT_TRUE(bot.object->Get<NavigationAgent>()->Warp({15.5f, 1.8f, 0}));
    // The destination lies below the terrace, and is given again in each frame, so that nothing
    // else that the bot decides can lead it away before it reaches the link.
    for (int i = 0; !bot.Movement()->IsOnLink(); ++i) {
        ASSERT_LT(i, 100);
        bot.Movement()->SetDestination({11, 0, 0});
        match.RunFrame();
    }
    for (int i = 0; i < 15; ++i) match.RunFrame();
    // Makes sure that the leap still lasts after the 15 frames. Otherwise the clip of a bot that
    // has landed would be judged.
    ASSERT_TRUE(bot.Movement()->IsOnLink());
    EXPECT_EQ(bot.object->GetBelow<ModelAnimator>()->Current(0), "Jump");
}

TEST_F(TrialTest, BotsStandStillWhileTheConnectionIsMadeAnew) {
    WholeMatch match(ClassType::Gunner, 21);
    for (int i = 0; i < 300; ++i) match.RunFrame();
    const auto places = [] {
        std::map<std::string, Vec3> all;
        for (const auto& [name, player] : Gameplay::Current->Players) {
            const auto bot = player->AsBot();
            // Those who are thrown through the air move without running, so they are left out, as
            // are the dead.
            if (!bot || player->LifeState != PlayerLifeState::Alive || bot->Movement()->IsFlying()) continue;
            all[name] = bot->object->Position();
        }
        return all;
    };
    ReconnectPopup::IsReconnecting = true;
    RunFrames(50, 0.02f);  // those who ran have come to a halt
    const auto before = places();
    RunFrames(50, 0.02f);
    const auto after = places();
    // The flag is static and would freeze the bots of later tests. It is put back before the
    // comparison, since at() throws if a bot from the first list is missing in the second.
    ReconnectPopup::IsReconnecting = false;
    EXPECT_GT(before.size(), 4u);
    for (const auto& [name, place] : before) EXPECT_LT(Length(after.at(name) - place), 0.01f) << name;
}

TEST_F(TrialTest, IsFoughtToTheEnd) {
    WholeMatch match(ClassType::Gunner, 21);
    ASSERT_TRUE(match.hasBegun);
    EXPECT_EQ(NetworkManager::PlayerData->CurrentCharacterLevel, 21) << "bots are as good as his level asks";
    EXPECT_TRUE(NetworkManager::Instance->UseFakeServer);
    match.RunToEnd();
    EXPECT_TRUE(NetworkManager::Instance->MatchResultRespondData);
    // A match ends either with the thirtieth point or when its time of about 300 s is over.
    EXPECT_TRUE(match.FirstScore() == 30 || match.seconds > 299) << match.FirstScore();
    EXPECT_GE(match.SecondScore(), 10);
    EXPECT_GT(match.seconds, 180);
    EXPECT_LT(match.longestStand, 9) << match.longestStander << " stood still";
    int kills = 0, deaths = 0;
    for (const auto& [name, score] : Gameplay::Current->Book.scores) {
        kills += score->K;
        deaths += score->D;
    }
    // Each death gives one point to the other team, also when nobody caused it. With 30 to 22
    // there have to be 52 deaths in the book, but there may be fewer kills.
    EXPECT_EQ(match.FirstScore() + match.SecondScore(), deaths);
    EXPECT_LE(kills, deaths) << "some may have fallen";
    EXPECT_GT(kills, 30);

    // The result is shown, and the next trial begins.
    const auto isResultShown = [] {
        // Asked once in each frame while the match gives way to the result, so the instance is
        // checked before it is used.
        return UiManager::Instance && UiManager::Instance->IsShowing<ScoreboardPanel>();
    };
    for (int i = 0; i < 100 && !isResultShown(); ++i) RunFrames(1);
    ASSERT_TRUE(isResultShown());
    RunFrames(20);  // until it is there
    for (int page = 0; page < 2; ++page) UiManager::Instance->GetPopup<ScoreboardPanel>()->Click_Next();
    match.WaitForBegin();
    EXPECT_TRUE(match.hasBegun);
    // The match object has gone on into the next trial, which has to start without the points of
    // the last one.
    EXPECT_EQ(Gameplay::Current->TeamScore1 + Gameplay::Current->TeamScore2, 0);
}

// Ends a match while the hero is dead, once while his body is still seen and once after it has
// gone. In both cases the last picture has to show him alive, in the pose of the end and close to
// the camera.
TEST_F(TrialTest, ItsFirstAndItsLastPictureAreWhole) {
    for (const bool isStillSeen : {true, false}) {
        WholeMatch match(ClassType::Gunner, 1);
        EXPECT_TRUE(GameplayUi::Instance->object->GetBelow<MapView>()->ground->sprite);

        const auto& hero = Gameplay::Current->LocalPlayer;
        hero->TakeFallDamage(0);
        for (int i = 0; i < (isStillSeen ? 60 : 180); ++i) match.RunFrame();
        EXPECT_EQ(hero->object->IsActive(), isStillSeen);
        // The time that is left and the duration on the side of the network are kept apart, so
        // both are set to 0 for the match to end at once.
        Gameplay::Current->TimeLeft = 0;
        NetworkManager::Instance->MatchDurationSeconds = 0;
        match.RunToEnd();
        RunFrames(50, 0.02f);
        EXPECT_EQ(hero->LifeState, PlayerLifeState::Alive);
        EXPECT_EQ(hero->object->GetBelow<ModelAnimator>()->Current(0), "Game Over") << "he stands";
        const Vec3 eye = CameraFollowPlayer::Instance->mainCamera->object->Position();
        EXPECT_LT(Length(hero->CenterPosition() - eye), 6);
    }
}

// Another language takes away what is not open.
TEST_F(TrialTest, WhoDiesBehindTheSettingsOrWithoutAConnectionSeesHisCountdownAfterwards) {
    WholeMatch match(ClassType::Gunner, 1);
    LocalizeSystem::ReadContentSheets();
    // Goes through the two flags that keep the countdown hidden, by pointer, so that the same
    // steps set and clear each of them.
    for (bool* const hides : {&AppState::AreSettingsOpen, &GamePopup::isConnectionPopupShowing}) {
        *hides = true;
        NetworkManager::Instance->SendDataToServer(NetworkKey::Fall, FallRequest{FallRequest::killZone}, {},
                                                   5, 1);
        for (int i = 0; i < 30; ++i) match.RunFrame();
        EXPECT_FALSE(UiManager::Instance->GetPopup<CountdownRespawnPopup>()->IsOpen());
        // The language changes while the popup is still hidden, which is the moment at which it
        // could be lost.
        GameEventHub::Trigger(GameEvent::Language_Changed);
        match.RunFrame();
        *hides = false;
        // Collects each title once, however many frames it stays: a text is added only if it
        // differs from the one before. A countdown that skips a second, repeats one or never
        // appears gives another list, and it has to begin at 5 although it was hidden for 31
        // frames.
        std::vector<std::string> told;
        for (int i = 0; i < 500 && Gameplay::Current->RespawnTime > 0; ++i) {
            match.RunFrame();
            const auto title = Player::Find("CountdownRespawnPopup/Bar/Title");
            const auto text = title ? title->Get<Text>()->text : "";
            if (!text.empty() && (told.empty() || told.back() != text)) told.push_back(text);
        }
        EXPECT_EQ(told, (std::vector<std::string>{"Back in 5 s", "Back in 4 s", "Back in 3 s", "Back in 2 s",
                                                  "Back in 1 s"}));
        match.RunFrame();
    }
}

TEST_F(TrialTest, WhoDiesInASnareSeesItBesideTheNameOfItsOwner) {
    WholeMatch match(ClassType::Gunner, 1);
    // SI is negative when a skill has killed and not a weapon. That is why the minus is taken away
    // again below, to look up the icon in SkillData.
    const PlayerHitNews hit{.N = "Kim", .SI = -static_cast<int>(SkillType::Snare)};
    Gameplay::Current->LocalPlayer->TakeHit(hit, nullptr, true);
    for (int i = 0; i < 30; ++i) match.RunFrame();
    const auto picture = Player::Find("CountdownRespawnPopup/Killer/Weapon")->Get<Image>();
    EXPECT_TRUE(picture->IsEnabled());
    EXPECT_EQ(picture->sprite, Texture::Load(GameData::SkillData.at(-hit.SI)->SkillIcon));
}

// In the first case the death goes through the server as a fall, in the second the same method is
// called that also serves a fall, but without that message. The popup appears in both; only the
// first may show the part about falling.
TEST_F(TrialTest, OnlyWhoHasFallenReadsSo) {
    for (const bool hasFallen : {true, false}) {
        WholeMatch match(ClassType::Gunner, 1);
        if (hasFallen) {
            NetworkManager::Instance->SendDataToServer(NetworkKey::Fall, FallRequest{100}, {}, 5, 1);
        } else {
            Gameplay::Current->LocalPlayer->TakeFallDamage(0);  // he was shot while the connection was lost
        }
        for (int i = 0; i < 30; ++i) match.RunFrame();
        EXPECT_TRUE(Player::Find("CountdownRespawnPopup"));
        EXPECT_EQ(bool(Player::Find("CountdownRespawnPopup/Fall")), hasFallen);
        EXPECT_FALSE(Player::Find("CountdownRespawnPopup/Killer"));
    }
}

// The connection was lost meanwhile: the server has long brought him back.
TEST_F(TrialTest, WhoHearsOfHisDeathInTheNextLifeHasHisButtons) {
    WholeMatch match(ClassType::Gunner, 1);
    const auto& hero = Gameplay::Current->LocalPlayer;
    hero->TakeFallDamage(0);
    // No frame passes between the death and the new life. Whatever the death has put off until a
    // later frame therefore runs when the hero is alive again, and must not take away his buttons.
    hero->Respawn(hero->Nickname, hero->object->Position(), {});
    GameplayUi::Instance->BindLocalPlayer();
    Gameplay::Current->RespawnTime = 0;
    for (int i = 0; i < 30; ++i) match.RunFrame();
    EXPECT_TRUE(GameplayUi::Instance->object->GetBelow<JumpButton>()->object->IsActive());
}

// He has been dead for long when his program is in the match again.
TEST_F(TrialTest, WhoHearsLateOfHisDeathReturnsWhenTheServerBringsHimBack) {
    WholeMatch match(ClassType::Gunner, 1);
    const auto& hero = Gameplay::Current->LocalPlayer;
    hero->TakeFallDamage(0);
    match.RunFrame();
    const auto place = MapInfo::Instance->GetRandomSpawnPoint(hero->TeamId)->Position();
    // N carries the place as text, followed by an ampersand and a further number, so it has to be
    // put together in just this form.
    const PlayerSpawnedNews news{.N = CommonUtils::ParseVector3ToString(place) + "&0", .HP = 900};
    NetworkManager::Instance->DispatchMessage(NetworkKey::PlayerSpawned, ToJson(news));
    // The start is taken after the news was sent, and the hero is expected back one second later,
    // within 0.2 s. The limit of 9 s ends the loop if he never returns; the comparison then fails.
    const double told = Time::Now();
    while (hero->LifeState != PlayerLifeState::Alive && Time::Now() < told + 9) match.RunFrame();
    EXPECT_NEAR(Time::Now(), told + 1, 0.2);
}

TEST_F(TrialTest, NothingOfADeathComesBackInTheNextLife) {
    WholeMatch match(ClassType::Gunner, 1);
    const auto die = [&] {
        NetworkManager::Instance->SendDataToServer(NetworkKey::Fall, FallRequest{FallRequest::killZone}, {},
                                                   5, 1);
        for (int i = 0; i < 60; ++i) match.RunFrame();
    };
    const auto live = [&] {
        for (int i = 0; i < 500 && Gameplay::Current->RespawnTime > 0; ++i) match.RunFrame();
    };
    // The scores are opened in both orders: first while he is dead, over the countdown, and then
    // before he dies. Each time no popup may be left on top when he lives again.
    const auto& scores = GameplayUi::Instance->object->GetBelow<ScoreboardGameplay>()->object;
    die();
    EXPECT_TRUE(UiManager::Instance->IsShowing<CountdownRespawnPopup>());
    scores->Call("Click_ShowScoreBoard");
    live();
    EXPECT_FALSE(UiManager::Instance->IsShowing<CountdownRespawnPopup>());
    EXPECT_FALSE(GamePopup::GetTop()) << "the scores would hide the fight";

    scores->Call("Click_ShowScoreBoard");
    die();
    live();
    EXPECT_FALSE(GamePopup::GetTop()) << "the scores would hide the fight";
}

TEST_F(TrialTest, AZoneBehindThePlayerIsMarkedAtItsHeight) {
    WholeMatch match(ClassType::Gunner, 1, 0, GameMode::CONTENTION);
    ASSERT_TRUE(match.hasBegun);
    const auto& hero = *Gameplay::Current->LocalPlayer->object;
    // Points from the zone to the hero. Looking along it turns his back to the zone, which is the
    // case in which a marker cannot simply be drawn where the zone appears.
    const Vec3 away = hero.Position() - MapInfo::Instance->contentionPosition;
    for (int i = 0; i < 60; ++i) {
        CameraFollowPlayer::Instance->SteerTowards(ToAngles(Look(Level(away))), 1);
        RunFrames(1, 0.02f);
    }
    const auto marker = GameplayUi::Instance->object->Find("Match/Goals/Zone/Marker")->Get<RectTransform>();
    // Taken as a share of the canvas, so the check holds for any size of screen. On a canvas 1080
    // high the marker has to lie between 432 and 810.
    const float share = marker->anchoredPosition.y / CanvasSize().y;
    EXPECT_GT(share, 0.4f);
    EXPECT_LT(share, 0.75f);
}

TEST_F(TrialTest, WhoseFeetRestAHairBelowAFlagStandsThere) {
    WholeMatch match(ClassType::Gunner, 1, 0, GameMode::OCCUPY);
    ASSERT_TRUE(match.hasBegun);
    const auto& flag = MapInfo::Instance->GetOccupyPoint(2);
    const Vec3 feet = Gameplay::Current->LocalPlayer->object->Position();
    // Feet rest slightly below what they stand on. A flag one millimetre higher than them still
    // counts as reached, one that is a centimetre higher does not.
    for (const float height : {0.001f, 0.01f}) {
        flag->object->SetPosition(feet + Vec3{1, height, 0});
        RunFrames(1, 0.02f);
        EXPECT_EQ(Gameplay::Current->CurrentZoneId == 2, height < 0.005f) << height;
    }
}

TEST_F(TrialTest, WadingIsSlowUntilOneClimbsOut) {
    constexpr int harbour = 1;
    WholeMatch match(ClassType::Gunner, 1, harbour);
    ASSERT_TRUE(match.hasBegun);
    const auto& hero = Gameplay::Current->LocalPlayer;
    const auto stick = GameplayUi::Instance->object->GetBelow<VariableJoystick>();
    stick->onBeginDragCallback();
    // Runs in the given direction and returns the mean speed over level ground. The camera is
    // turned to that direction while the stick points forward, and each frame lasts one fixed
    // step, so that physics and frames go together.
    const auto run = [&](Vec3 way, float seconds) {
        const Vec3 from = hero->object->Position();
        for (float passed = 0; passed < seconds; passed += Time::fixedStep) {
            CameraFollowPlayer::Instance->SteerTowards(ToAngles(Look(way)), 1);
            stick->Lean({0, 1});
            RunFrames(1, Time::fixedStep);
        }
        return Length(Level(hero->object->Position() - from)) / seconds;
    };
    const Vec3 north{0, 0, 1}, east{1, 0, 0}, west{-1, 0, 0};
    hero->Teleport({-14, 0.1f, 8.5f});
    // The first run only brings him up to speed, and its result is dropped. Without it the start
    // would lower the mean that serves as the measure for the water below.
    run(north, 0.3f);
    const float onTheQuay = run(north, 0.3f);
    hero->Teleport({-14.2f, 0.1f, 3.6f});
    run(east, 1);
    ASSERT_LT(hero->object->Position().y, -0.3f) << "he is in the basin";
    EXPECT_EQ(hero->CurrentEnvironment, EnvironmentType::Water);
    // Half the speed of the quay, give or take a tenth of that half: if he ran 4 m/s there, 1.8 to
    // 2.2 will do.
    EXPECT_NEAR(run(east, 0.5f), onTheQuay / 2, onTheQuay * 0.05f);
    // A thing on the bottom must not count as ground that lifts him out of the water, so the same
    // speed is expected again.
    AddBox({0, -0.9f, 6}, {0.3f, 0.3f, 0.3f}, MatchLayer::HealMachine)->object->Add<Body>();
    EXPECT_NEAR(run(east, 0.5f), onTheQuay / 2, onTheQuay * 0.05f) << "a machine stands on the bottom";
    const auto steps = hero->object->Find("Ripple")->Get<AudioSource>();
    EXPECT_GT(steps->volume, 0.9f);
    stick->Lean({});
    RunFrames(50, Time::fixedStep);
    // The sound stays active and only loses its volume when he stops, so both are checked.
    EXPECT_TRUE(steps->object->IsActive());
    EXPECT_EQ(steps->volume, 0) << "he stands still";

    hero->Teleport({-9, -0.4f, 0.2f});
    run(west, 3);  // up the slipway
    EXPECT_GT(hero->object->Position().y, -0.1f);
    EXPECT_EQ(hero->CurrentEnvironment, EnvironmentType::Normal);
    EXPECT_EQ(hero->SpeedScale, 1);
}

// Shoots at a small box from a perch, at four distances and three pitches, and follows each bullet
// to see how near it comes. That makes 12 shots for each case and 36 in all.
TEST_F(TrialTest, WhatIsThrownFliesWhereThePlayerAims) {
    struct Case {
        ClassType thrower;
        SubItemType weapon;
        // With 0 the shot is made by the fire button, otherwise by the skill of this number.
        std::uint8_t skill = 0;  // that throws with it
    };
    constexpr std::uint8_t rainOfArrows = 9;
    for (const auto& [thrower, kind, skill] :
         {Case{ClassType::Gunner, SubItemType::Rpg}, Case{ClassType::Guardian, SubItemType::Bow},
          Case{ClassType::Guardian, SubItemType::Bow, rainOfArrows}}) {
        WholeMatch match(thrower, 1);
        ASSERT_TRUE(match.hasBegun);
        // The hero must neither shoot nor change his weapon by himself, or bullets other than the
        // test's own would be measured. The event tells those who listen that the settings are
        // new.
        UserSettingManager::Current->EnableAutoShoot = 0;
        UserSettingManager::Current->AutoSwitchGunType = 0;
        GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
        auto& hero = *Gameplay::Current->LocalPlayer;
        const auto& hud = GameplayUi::Instance;
        const Vec3 perch{0, 40, 0};
        AddBox(perch - Vec3{0, 0.25f, 0}, {2, 0.5f, 2});
        hero.Teleport(perch);
        for (const auto& weapon : hero.Weapons) {
            if (weapon->subItemType == kind) hero.ChangeWeapon(weapon->WeaponIndex, true);
        }
        const auto target = AddBox({}, {0.8f, 0.8f, 0.8f});
        for (const float distance : {4.f, 10.f, 25.f, 40.f}) {
            for (const float pitch : {-20.f, 0.f, 20.f}) {
                const Vec3 place = hero.CenterPosition() + FromAngles({pitch, 30, 0}) * Vec3{0, 0, distance};
                target->object->SetPosition(place);
                // Aims from the camera and not from the hero, since it is the camera's line that
                // has to meet the box. Its position is read anew each time because it moves while
                // it turns.
                const auto look = [&] {
                    const Vec3 eye = CameraFollowPlayer::Instance->mainCamera->object->Position();
                    CameraFollowPlayer::Instance->SteerTowards(ToAngles(Look(place - eye)), 1);
                    RunFrames(1, 0.02f);
                };
                for (int i = 0; i < 35; ++i) look();
                // Without this a miss could just as well come from a camera that has not yet
                // turned to the box.
                ASSERT_EQ(Gameplay::Current->AimHit.collider, target);
                // Readies the weapon at once, so that neither the last shot nor its reload holds
                // back the next.
                hero.CurrentWeapon->ResetState();
                hero.CurrentWeapon->SetReloadRemaining(0);
                if (skill != 0) {
                    hud->PerformSkill(hero.PlayerData->Skills.at(skill));
                } else {
                    hud->OnFireButtonPressed(1);
                    look();
                    hud->OnFireButtonReleased(1);
                }
                // Starts with the full distance, which is at least 4. If no bullet is found at all
                // it stays there, and the test fails.
                float nearest = distance;
                // A longer way gets more time: 138 frames for 40 m, 41 for 4 m. He goes on aiming
                // meanwhile.
                for (float i = 0; i < 30 + distance * 2.7f; ++i) {
                    look();
                    for (const auto& bullet : World::Scene().GetAllBelow<ArcBullet>()) {
                        if (bullet->Owner == Gameplay::Current->LocalPlayer)
                            nearest = std::min(nearest, Length(bullet->object->Position() - place));
                    }
                }
                // The corners of the box are 0.69 from its middle, so a bullet that comes within
                // 0.7 is at the box or a hair beside it.
                EXPECT_LT(nearest, 0.7f) << NameOf(kind) << " " << distance << " m, pitch " << pitch;
            }
        }
    }
}

// The clips of reloads let go of the gun, and carry the next rocket.
TEST_F(TrialTest, WhatThePlayerHasJustThrownStaysAlthoughTheServerHasNotHeardOfIt) {
    WholeMatch match(ClassType::Guardian, 1);
    const auto hero = Gameplay::Current->LocalPlayer;
    const auto throwing = SkillObjects::Instance->ThrowMachineHealAsync(hero, 1, 1);
    const auto stands = [&] {
        const auto machine = Lookup(Gameplay::Current->MachineHeals, hero->Nickname);
        return machine && machine->IsActive;
    };
    for (int i = 0; i < 60 && !stands(); ++i) match.RunFrame(0.05f);
    // The same message comes twice. Right after the throw the machine has to outlast it; 80 frames
    // of 0.05 s later, which is 4 s, the server's word counts and the machine goes. That it still
    // stands before the second message shows that it did not vanish by itself.
    for (const bool isNew : {true, false}) {
        ASSERT_TRUE(stands());
        // The state names no machine at all, as if the server had not heard of the throw.
        NetworkManager::Instance->DispatchMessage(NetworkKey::MatchState, "{}");
        EXPECT_EQ(stands(), isNew);
        for (int i = 0; i < 80 && isNew; ++i) match.RunFrame(0.05f);
    }
}

// Taps at four moments at which the weapon cannot shoot yet: while it is drawn, between two shots,
// in the air and during a dash. The shot has to follow later, once for each tap, which the
// magazine shows.
TEST_F(TrialTest, ATapOnFireThatComesAMomentTooEarlyIsFollowedByItsShot) {
    for (const auto& [user, kind] : {std::pair{ClassType::Guardian, SubItemType::Shotgun},
                                     std::pair{ClassType::Assassin, SubItemType::Sniper}}) {
        WholeMatch match(user, 1);
        ASSERT_TRUE(match.hasBegun);
        UserSettingManager::Current->EnableAutoShoot = 0;
        GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
        auto& hero = *Gameplay::Current->LocalPlayer;
        // Turns seconds into whole frames of 0.02 s, so 0.1 s makes 5 of them.
        const auto run = [](float seconds) { RunFrames(static_cast<int>(seconds * 50), 0.02f); };
        const auto slots = GameplayUi::Instance->object->Get<ItemSlots>();
        // Goes by way of the grenade, so that the wanted weapon is really drawn anew even if it
        // was in hand already.
        for (const auto each : {SubItemType::Grenade, kind}) {
            run(2);
            GameplayUi::Instance->SelectSlot(slots->SlotOfWeapon(slots->FindWeapon(each)), false);
        }
        run(0.1f);
        const auto& weapon = *hero.CurrentWeapon;
        ASSERT_EQ(weapon.subItemType, kind);
        Player thumb;
        const auto tap = [&] {
            thumb.Press("Fire Right");
            run(0.06f);
            thumb.Lift();
        };
        tap();
        EXPECT_EQ(weapon.Ammo, weapon.MagazineSize) << "it is still being drawn";
        run(3);
        EXPECT_EQ(weapon.Ammo, weapon.MagazineSize - 1) << NameOf(kind);
        tap();
        // The second tap of this pair comes up to 0.3 s before the weapon is ready again. Both
        // have to become shots, which together with the first makes three.
        run(weapon.FireInterval - 0.3f);
        tap();
        run(2);
        EXPECT_EQ(weapon.Ammo, weapon.MagazineSize - 3) << NameOf(kind);

        // The tap falls early in the flight, and he is still in the air more than a second after
        // it. So it has to be remembered for as long as he cannot shoot, and not just for a
        // moment.
        hero.PushBackByShockWave(1, hero.object->Position() + Vec3{1, 0, 0}, 8);  // far
        run(0.2f);
        tap();
        run(1.3f);
        ASSERT_TRUE(hero.IsThrown());
        run(2);
        EXPECT_EQ(weapon.Ammo, weapon.MagazineSize - 4) << NameOf(kind) << " after he has landed";

        hero.UseTransferSkill();
        tap();
        run(0.3f);
        ASSERT_TRUE(hero.IsDashing);
        run(2);
        EXPECT_EQ(weapon.Ammo, weapon.MagazineSize - 5) << NameOf(kind) << " after a dash";
    }
}

TEST_F(TrialTest, ARollAmidAReloadLeavesNoWeaponInPieces) {
    WholeMatch match(ClassType::Gunner, 1);
    ASSERT_TRUE(match.hasBegun);
    UserSettingManager::Current->AutoSwitchGunType = 0;
    auto& hero = *Gameplay::Current->LocalPlayer;
    const auto& hud = GameplayUi::Instance;
    hero.Teleport(AddPerch());
    const auto run = [](float seconds) { RunFrames(static_cast<int>(seconds * 50), 0.02f); };
    const auto shoot = [&] {
        hud->OnFireButtonPressed(1);
        run(0.1f);
    };

    shoot();
    hud->OnFireButtonReleased(1);
    hud->object->Get<WeaponControls>()->Click_ReloadAmmo();
    run(0.5f);
    const auto hand = hero.object->GetBelow<HandRig>();
    // During the reload the hand lets go of the gun, which shows as a weight of 0. This has to be
    // so when the roll begins, or the test would not interrupt anything.
    ASSERT_EQ(hand->weight, 0);
    hero.Spin();
    run(4);
    shoot();
    EXPECT_TRUE(hand->IsEnabled());
    EXPECT_EQ(hand->weight, 1);
    hud->OnFireButtonReleased(1);

    const auto slots = hud->object->Get<ItemSlots>();
    hud->SelectSlot(slots->SlotOfWeapon(slots->FindWeapon(SubItemType::Rpg)), false);
    run(1);
    ASSERT_EQ(hero.CurrentWeapon->subItemType, SubItemType::Rpg);
    shoot();
    hud->OnFireButtonReleased(1);
    const auto next = hero.CurrentWeapon->object->Find("NextRocket");
    // Waits frame by frame for the moment in which the reload shows the next rocket, at most 2 s,
    // and rolls right then. Afterwards that rocket must be gone and the one in the launcher seen.
    for (int i = 0; i < 100 && !next->IsActive(); ++i) run(0.02f);
    ASSERT_TRUE(next->IsActive());
    hero.Spin();
    run(2);
    EXPECT_FALSE(next->IsActive());
    EXPECT_TRUE(hero.CurrentWeapon->object->Find("Rocket")->IsActive());
}

TEST_F(TrialTest, WhatIsAskedOfWeaponsAmidARollOrAReloadIsDoneAfterIt) {
    WholeMatch match(ClassType::Gunner, 1);
    UserSettingManager::Current->AutoSwitchGunType = 0;
    auto& hero = *Gameplay::Current->LocalPlayer;
    const auto& hud = GameplayUi::Instance;
    const auto slots = hud->object->Get<ItemSlots>();
    hero.Teleport(AddPerch());
    RunFrames(10, 0.02f);
    const auto take = [&](SubItemType kind) {
        hud->SelectSlot(slots->SlotOfWeapon(slots->FindWeapon(kind)), false);
    };
    // Two weapons are chosen during one roll. After 10 frames he still holds the old one; when the
    // roll is over he takes the later choice and not the shield.
    hero.Spin();
    take(SubItemType::Shield);
    take(SubItemType::Rpg);
    RunFrames(10, 0.02f);
    EXPECT_EQ(hero.CurrentWeapon->subItemType, SubItemType::Machinegun);
    RunFrames(80, 0.02f);
    EXPECT_EQ(hero.CurrentWeapon->subItemType, SubItemType::Rpg) << "the last one that he has chosen";

    hero.StartFire(false);
    // Shows that the weapon waits for an answer about its reload. Changing to another has to work
    // all the same, and within 10 frames, not only when the reload is done.
    ASSERT_FALSE(Gameplay::Current->NumberWeaponWaitReloadRespond.empty());
    take(SubItemType::Machinegun);
    RunFrames(10, 0.02f);
    ASSERT_EQ(hero.CurrentWeapon->subItemType, SubItemType::Machinegun);

    // These 4 s let everything before come to an end, so that the next roll starts from rest.
    RunFrames(200, 0.02f);
    hero.StartFire(false);
    const auto reload = [&] { hud->object->Get<WeaponControls>()->Click_ReloadAmmo(); };
    hero.Spin();
    reload();
    EXPECT_FALSE(hero.CurrentWeapon->IsReloading);
    RunFrames(40, 0.02f);
    EXPECT_TRUE(hero.CurrentWeapon->IsReloading);

    RunFrames(200, 0.02f);
    const auto machinegun = hero.CurrentWeapon;
    ASSERT_TRUE(machinegun->IsMagazineFull());
    // A roll, a choice and a tap meet. The choice has to be carried out before the tap, or the
    // shot would come out of the machinegun, whose magazine therefore has to stay full.
    hero.Spin();
    take(SubItemType::Rpg);
    hero.RememberTap();
    RunFrames(80, 0.02f);
    EXPECT_TRUE(machinegun->IsMagazineFull()) << "he shoots with the weapon that he has chosen";
    EXPECT_TRUE(hero.CurrentWeapon->IsReloading);
}

TEST_F(TrialTest, ASkillThatIsUsedAmidARollFollowsIt) {
    WholeMatch match(ClassType::Gunner, 1);
    auto& hero = *Gameplay::Current->LocalPlayer;
    const auto& buttons = GameplayUi::Instance->object->Get<SkillControls>()->Buttons();
    // The button is looked up by its skill and then used without a check, so the class has to own
    // this skill.
    const auto gallop = std::ranges::find_if(
        buttons, [](const auto& each) { return each->Skill->SID == static_cast<int>(SkillType::Gallop); });
    hero.Spin();
    (*gallop)->Click_UseSkill();
    RunFrames(10, 0.02f);
    // Right after the click nothing may have begun: the skill is neither used during the roll nor
    // lost, but follows when the roll is over.
    EXPECT_FALSE((*gallop)->IsCountingDown);
    RunFrames(40, 0.02f);
    EXPECT_TRUE((*gallop)->IsCountingDown);
    EXPECT_TRUE(hero.HasBuff(BuffType::Buff_Gallop));
}

TEST_F(TrialTest, AShieldStopsShotsOfWhomItsOwnerLooksAt) {
    const WholeMatch match(ClassType::Gunner, 1);
    const auto& hero = Gameplay::Current->LocalPlayer;
    hero->Teleport(AddPerch());
    const auto slots = GameplayUi::Instance->object->Get<ItemSlots>();
    GameplayUi::Instance->SelectSlot(slots->SlotOfWeapon(slots->FindWeapon(SubItemType::Shield)), false);
    RunFrames(90, 0.02f);
    const auto& eye = *CameraFollowPlayer::Instance->mainCamera->object;
    // Lets an enemy shoot from where the camera looks and tells whether the shield is the first
    // thing that he hits. Aside moves his aim to the left or right of the hero's middle, as seen
    // by the camera; both ends have the same height, so the shot is level.
    const auto isStopped = [&](float distance, float aside) {
        const Vec3 aim = hero->CenterPosition() + eye.Rotation() * Vec3{aside, 0, 0};
        Vec3 enemy = eye.Position() + eye.Forward() * distance;
        enemy.y = aim.y;
        const Hit hit =
            Physics::CastLine(enemy, aim, {.layers = MaskOf(MatchLayer::PlayerBody, MatchLayer::Shield)});
        return hit && hit.collider->layer == static_cast<int>(MatchLayer::Shield);
    };
    int stopped = 0;
    // 100 frames with three distances and two sides make 600 shots, of which more than nine in ten
    // have to be stopped. Single gaps may open while the pose moves.
    for (int i = 0; i < 100; ++i) {  // he breathes
        RunFrames(1, 0.02f);
        for (const float distance : {10.f, 14.f, 24.f})
            for (const float aside : {-0.12f, 0.12f}) stopped += isStopped(distance, aside);
    }
    EXPECT_GT(stopped, 540) << "of 600";
}

TEST_F(TrialTest, WhoHasLandedTurnsToWhereHeLooks) {
    WholeMatch match(ClassType::Gunner, 1);
    auto& hero = *Gameplay::Current->LocalPlayer;
    const Vec3 perch = AddPerch();
    const auto aim = hero.object->Find("Avatar/Rigs/Aim")->Get<Rig>();
    // Leaves the ground in two ways: at height 0 he jumps, at 7 he just falls. In the air the rig
    // that turns him to his aim has no weight, and after each landing it has to get it back in
    // full.
    for (const float height : {0.f, 7.f}) {
        hero.Teleport(perch + Vec3{0, height, 0});
        RunFrames(10, 0.02f);
        if (height == 0) hero.Jump();
        RunFrames(10, 0.02f);
        EXPECT_EQ(aim->weight, 0) << height;
        RunFrames(100, 0.02f);
        EXPECT_TRUE(hero.IsGrounded());
        EXPECT_EQ(aim->weight, 1) << height;
    }
}

// The connection was lost with the question for its reload.
TEST_F(TrialTest, AnEmptyWeaponIsLoadedWhenOneShoots) {
    WholeMatch match(ClassType::Gunner, 1);
    ASSERT_TRUE(match.hasBegun);
    UserSettingManager::Current->AutoSwitchGunType = 0;
    auto& hero = *Gameplay::Current->LocalPlayer;
    hero.RestoreWeaponAmmo(0, 0, 0);
    // The button is pressed and stays so. Nobody has asked for a reload, so the attempt to shoot
    // has to do it.
    GameplayUi::Instance->OnFireButtonPressed(1);
    // Stops in the first frame with ammunition, since the pressed button would use it up again.
    // The limit is 5 s.
    for (int i = 0; i < 250 && hero.CurrentWeapon->Ammo == 0; ++i) RunFrames(1, 0.02f);
    EXPECT_GT(hero.CurrentWeapon->Ammo, 0);
}

TEST_F(TrialTest, ABotThatLeavesTheMapDiesAndComesBack) {
    WholeMatch match(ClassType::Guardian, 1);
    Ref<IPlayerInGameplay> bot;
    for (const auto& [name, player] : Gameplay::Current->Players) {
        // Takes a bot of the second team, so that the point for its death has to go to the first.
        if (player->PlayerKind() == IPlayerInGameplay::KindBot && player->TeamId == 2) bot = player;
    }
    for (int i = 0; i < 60 && bot->LifeState != PlayerLifeState::Alive; ++i) match.RunFrame();
    bot->PushBackByExplosion(bot->CenterPosition(), false);
    // One metre below the lowest height of the map, where a single frame has to be enough for it
    // to die.
    bot->RootTransform()->SetPosition({0, MapInfo::Instance->minHeight - 1, 0});
    match.RunFrame();
    EXPECT_EQ(bot->LifeState, PlayerLifeState::Die_By_Falling);
    EXPECT_EQ(Gameplay::Current->TeamScore1, 1);
    // Gives it up to 480 frames to come back. Its deaths are counted only then and have to be
    // exactly one, so a bot that dies again on the way would be noticed.
    for (int i = 0; i < 60 * 8 && bot->LifeState != PlayerLifeState::Alive; ++i) match.RunFrame();
    EXPECT_EQ(bot->LifeState, PlayerLifeState::Alive);
    EXPECT_EQ(Gameplay::Current->Book.scores.at(bot->Nickname)->D, 1);
}
