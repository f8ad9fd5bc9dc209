/*
 * Checks the rules of the game without a server: damage, scores, skills, items, objectives, spawn
 * places and rewards. Most tests hand small made-up values to one rule and compare the result with
 * numbers worked out by hand. Others go through the whole Catalogue, so a change to the published
 * tables can fail them although no code has changed. Helpers above the tests build a plain weapon
 * and play out a fight for the balance of weapons.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/data/random.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "rules/bag.h"
#include "rules/combat.h"
#include "rules/equipment_stats.h"
#include "rules/match_result.h"
#include "rules/objectives.h"
#include "rules/respawn.h"
#include "rules/rewards.h"
#include "rules/score_book.h"
#include "rules/skills.h"
#include "tests/temporary_content.h"

namespace {

// Round numbers that make the shares easy to follow: full damage 100, a range from 10 to 20, and
// half the damage left at the far end.
ItemRecord Weapon(SubItemType kind) {
    ItemRecord weapon;
    weapon.SubItemType = kind;
    weapon.DM = 100;
    weapon.RS = 10;
    weapon.RE = 20;
    weapon.DR = 5.5f;
    weapon.DD = 0.5f;
    return weapon;
}

/// Seconds until somebody who never misses has killed a target, from its best distance.
double TimeToKill(const ItemRecord& weapon, int health) {
    // A sniper rifle does its full damage at the far end of its range, the others close by.
    const float distance = weapon.SubItemType == SubItemType::Sniper ? weapon.RE : 0;
    double seconds = 0;
    for (int shot = 1, loaded = weapon.OC;; ++shot) {
        for (int pellet = 0; pellet < std::max(weapon.SBC, 1); ++pellet) {
            // What is left counts as the full health too, so the extra damage to weak targets
            // stays out of the time.
            const Target target{health, health};
            health = TakeDamage(target, RollDamage(weapon, distance, Cover::None, target).amount).health;
        }
        // Stands before the pause is added, so the first shot costs nothing: three shots with 0.5
        // s between them take 1 s.
        if (health == 0) return seconds;
        const bool isEmpty = weapon.CD > 0 && --loaded == 0;
        // Reloading and the pause between shots run together, and the longer one counts: 0.1 s and
        // 2 s make 2 s. Without a CD the weapon never runs empty.
        seconds += std::max(weapon.FS, isEmpty ? weapon.CD : 0);
        if (isEmpty) loaded = weapon.OC;
    }
}

}  // namespace

TEST(Combat, DistanceChangesTheDamage) {
    const struct {
        SubItemType kind;
        float distance, share;
    } cases[] = {
        {SubItemType::Pistol, 10, 1},    {SubItemType::Pistol, 15, 0.75f}, {SubItemType::Pistol, 20, 0.5f},
        {SubItemType::Sniper, 10, 0.5f}, {SubItemType::Sniper, 20, 1},     {SubItemType::Rpg, 1.5f, 1},
        {SubItemType::Rpg, 3.5f, 0.75f}, {SubItemType::Rpg, 5.5f, 0.5f},   {SubItemType::Rpg, 5.6f, 0},
        {SubItemType::Knife, 99, 1},
    };
    // Between the ends the share changes evenly: a pistol at 15 is halfway from 10 to 20, so it
    // keeps 0.75. For the sniper rifle it grows with the distance. The Rpg has its middle at 3.5,
    // between 1.5 and 5.5, and does nothing beyond. A knife keeps its full share at any distance.
    for (const auto& [kind, distance, share] : cases) {
        EXPECT_FLOAT_EQ(DamageShareAt(Weapon(kind), distance), share) << NameOf(kind) << " " << distance;
    }
}

TEST(Combat, WeakTargetsAndStrongWeaponsCount) {
    auto weapon = Weapon(SubItemType::Knife);
    const Target healthy{1000, 1000}, weak{300, 1000};
    EXPECT_EQ(RollDamage(weapon, 0, Cover::None, healthy).amount, 100);
    EXPECT_EQ(RollDamage(weapon, 0, Cover::Ground, healthy).amount, 30);
    EXPECT_EQ(RollDamage(weapon, 0, Cover::None, weak).amount, 130);
    weapon.EnhancePluses["DN"] = 4.5f;
    // Makes the critical hit certain, so that the test does not depend on chance.
    weapon.CR = 100;
    weapon.CDM = 2;
    const auto damage = RollDamage(weapon, 0, Cover::None, healthy);
    // 100 and 4.5 make 104.5, which is rounded to 105 before it is doubled; rounding at the end
    // would give 209.
    EXPECT_EQ(damage.amount, 210);
    EXPECT_TRUE(damage.isCritical);
}

TEST(Combat, HitsTakeWhatTheShieldLetsThrough) {
    const struct {
        Target target;
        int damage, health;
        bool isKill;
    } cases[] = {
        {{1000, 1000}, 250, 750, false},
        {{80, 1000}, 5000, 0, true},
        {{1000, 1000, 300}, 400, 900, false},
        {{100, 1000, 300}, 300, 100, false},
        {{0, 1000}, 50, 0, false},
    };
    // A shield of 300 takes its part of 400 first, and the remaining 100 go to the health. Damage
    // beyond the health stops at 0, and hitting somebody already dead is no second kill.
    for (const auto& [target, damage, health, isKill] : cases) {
        const auto outcome = TakeDamage(target, damage);
        EXPECT_EQ(outcome.health, health);
        EXPECT_EQ(outcome.isKill, isKill);
    }
    EXPECT_EQ(PointsForKill(GameMode::TEAM_DEATH, 2).streak, 100);
    EXPECT_EQ(PointsForKill(GameMode::TEAM_DEATH, 5).streak, 50);
    EXPECT_EQ(PointsForKill(GameMode::OCCUPY, 2).kill, 0);
}

TEST(GameModes, RoomsNumberThoseForFriends) {
    for (const auto& rules : gameModes) {
        const int number = NumberInRooms(rules.mode);
        EXPECT_EQ(number > 0, rules.isForFriends);
        // The number must lead back to the same mode; 0 stands for all modes that are not for
        // friends.
        EXPECT_TRUE(number == 0 || ModeInRooms(number) == rules.mode);
    }
}

// Whoever only hears of the hits comes to the same scores as the judge.
TEST(ScoreBook, KillsBringStreaksRevengeAndHelp) {
    ScoreBook judge(GameMode::TEAM_DEATH), listener;
    const std::array books{&judge, &listener};
    for (const std::string name : {"Ada", "Bob", "Cem", "Dan"}) {
        for (auto* book : books)
            book->scores[name] = Share(ScoreRecord{.N = name, .TI = name == "Ada" ? 1 : 2});
    }
    // Outside the lambda, because the checks below read what the judge has written into the last
    // hit.
    PlayerHitNews hit;
    const auto shoot = [&](double now, const std::string& shooter, const std::string& victim, int damage) {
        hit = {.N = shooter, .PA = victim, .D = damage};
        // Comes before the listener counts, who needs the hit as the judge has filled it in. Each
        // victim is at full health again, so 100 kills and 10 does not.
        const auto kill = judge.Judge(hit, {.health = 100, .maxHealth = 100}, now);
        listener.CountHit(hit, now);
        if (kill) listener.CountKill(shooter, victim, now);
        return kill.value_or(ScoreBook::Kill());
    };
    shoot(0, "Bob", "Ada", 10);
    shoot(0.2, "Cem", "Ada", 10);
    // Bob's hit is 4.1 s old by now and no longer counts as help; Cem's is 3.9 s old and does.
    EXPECT_EQ(shoot(4.1, "Dan", "Ada", 100).helpers, std::vector<std::string>{"Cem"});
    EXPECT_TRUE(shoot(10, "Ada", "Dan", 100).isRevenge);
    EXPECT_FALSE(shoot(20, "Ada", "Dan", 100).isRevenge);  // he has had it
    EXPECT_EQ(hit.CP, 100);
    // A fall is a death as well: it ends Ada's streak, so her next kill brings no CP, and makes
    // the 2 in "3/2".
    for (auto* book : books) book->CountFall("Ada");
    shoot(30, "Ada", "Bob", 100);
    EXPECT_EQ(hit.CP, 0);
    EXPECT_EQ(hit.DP, "3/2");
    EXPECT_EQ(judge.MaxCombo("Ada"), 2);

    for (const auto* book : books) {
        // Each kill brings 55 and one more point for its 100 damage; the 100 are for the streak of
        // two.
        EXPECT_EQ(book->scores.at("Ada")->MP, 3 * (55 + 1) + 100 + 45);
        EXPECT_EQ(book->scores.at("Ada")->K, 3);
        EXPECT_EQ(book->scores.at("Ada")->D, 2);
        EXPECT_EQ(book->scores.at("Cem")->MP, 6);
    }
}

TEST(ScoreBook, SmallHitsAndHealsAddUpToPoints) {
    // Parts of a point must be kept between calls. 50 hits of 42 are 2100 damage, one point for
    // each 100, and 50 heals bring 0.6 each. Rounding every call by itself would miss both sums.
    ScoreBook book;
    int ofHits = 0, ofHeals = 0;
    for (int i = 0; i < 50; ++i) {
        PlayerHitNews hit{.N = "Ada", .PA = "Bob", .D = 42};
        book.Judge(hit, {.health = 1000, .maxHealth = 1000}, 0);
        ofHits += hit.OP;
        ofHeals += book.Earn("Cem", PointsForHeal(40, false));
    }
    EXPECT_EQ(ofHits, 21);
    EXPECT_EQ(ofHeals, 30);
}

TEST(Combat, WhatIsWornChangesALittle) {
    struct Case {
        int armour, piercing;
        bool isProtected;
        int damage;
    };
    // Piercing takes away armour but adds nothing beyond it. Armour of 26 costs 13 of the 200;
    // piercing of 13 halves that loss, and 30 removes it without going above 200. Protection lets
    // nothing through.
    for (const auto& [armour, piercing, isProtected, damage] : {Case{0, 0, false, 200},
                                                                {0, 13, false, 200},
                                                                {26, 0, false, 187},
                                                                {26, 13, false, 193},
                                                                {26, 30, false, 200},
                                                                {0, 0, true, 0}}) {
        const Target target{.health = 100, .maxHealth = 100, .armour = armour, .isProtected = isProtected};
        EXPECT_EQ(DamageThrough(200, target, piercing), damage) << armour << " " << piercing;
    }
}

TEST(Skills, ReachFriendsNearbyAfterTheirCaster) {
    Standing caster{.team = 1, .isAlive = true}, ally{1, true, {8, 0, 0}}, distant{1, true, {8.1f, 0, 0}};
    Standing enemy{2, true, {}}, dead{1, false, {}};
    const std::vector<Standing*> all{&ally, &distant, &enemy, &dead, nullptr, &caster};
    // The caster comes first although he is last in the list. A distance of exactly 8 still
    // counts, 8.1 does not. The enemy stands on the caster's own place, so only his team keeps him
    // out, and an empty entry is passed over.
    EXPECT_EQ(AlliesNear<Standing>(all, caster, 8, [](const Standing& player) { return player; }),
              std::vector({&caster, &ally}));
}

TEST(Skills, HealAndShieldAsFarAsTheyGo) {
    EXPECT_EQ(Healed(900, 300, 1000), 1000);
    // The last number is a bonus in percent: 100 and 20 of 100 on top of 500 make 620.
    EXPECT_EQ(Healed(500, 100, 1000, 20), 620);
    EXPECT_EQ(ShieldOf({{SkillStatKey::Probability, 0.15f}}, 1000), 150);

    // Heals at most 40 at a time out of a store of 100, and never more than is lacking. After 40,
    // 10 and 0 there are 50 left; damage draws on the same store and stops at 0.
    HealMachine machine({{SkillStatKey::Total_Hp_Recovery, 100}, {SkillStatKey::Hp_Recovery_Per_Time, 40}});
    EXPECT_EQ(machine.Heal(500, 1000), 40);
    EXPECT_EQ(machine.Heal(990, 1000), 10);
    EXPECT_EQ(machine.Heal(1000, 1000), 0);
    EXPECT_EQ(machine.left, 50);
    machine.TakeDamage(60);
    EXPECT_EQ(machine.left, 0);

    const Catalogue catalogue;
    EXPECT_EQ(HealOf(*catalogue.items.at(106)).repeats, 0);
    const auto medicine = HealOf(*catalogue.items.at(antidote));
    EXPECT_EQ(medicine.repeats, 6);
    EXPECT_EQ(medicine.health, 60);
}

TEST(Skills, ReachAsFarAsTheirTextsSay) {
    // The table of skills is read with an icon for each skill; which one does not matter to this
    // test.
    OrderedMap<int, std::string> icons;
    for (const auto& skill : ValuesOf<SkillType>()) icons[static_cast<int>(skill.value)] = "icon";
    const struct {
        SkillType skill;
        SkillStatKey stat;
        float value;
    } cases[] = {{SkillType::Shield, SkillStatKey::Duration, shieldSeconds},
                 {SkillType::Snare, SkillStatKey::Radius, snareReach},
                 {SkillType::Machine_Heal, SkillStatKey::Radius, machineReach}};
    const auto skills = ReadSkills(PublishedTable("tables/skills.csv"), icons);
    // The code uses constants while the players read the table, so this fails as soon as one is
    // changed without the other, at any level.
    for (const auto& [type, stat, value] : cases) {
        const auto skill = std::ranges::find(skills, static_cast<int>(type), &SkillDatabase::SkillId);
        for (const auto& level : (*skill)->LevelInfo)
            EXPECT_EQ(StatOf(level.Stats, stat), value) << NameOf(type);
    }
}

// The second one would silently replace what players own.
TEST(Tables, NoTwoItemsHaveTheSameId) {
    const TemporaryContent content;
    // Takes the place of the published table for this test: two names, one id.
    content.Write("tables/items.csv", "ItemName,SIID\nHornet,3\nNeedle,3\n");
    try {
        const Catalogue catalogue;
        // Reached only when the catalogue accepts both items.
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "tables/items.csv: there are two items 3");
    }
}

TEST(Tables, SomethingGivesEachValueOnTheSheetOfAHero) {
    const Catalogue catalogue;
    std::vector<Shared<ItemRecord>> everything;
    for (const auto& [id, item] : catalogue.items) {
        // Set by hand before the items are added up, because here nobody has put them into a bag.
        item->MainItemType = static_cast<MainItemType>(item->IT);
        item->UpdateData();
        everything.push_back(item);
    }
    // As if one hero wore everything at once: a value is above 0 only when some item gives it.
    const auto worn = EquipmentStats::Of(everything);
    for (const int value : {worn.health, worn.defence, worn.healing, worn.recovery, worn.piercing})
        EXPECT_GT(value, 0);
}

TEST(Results, TheBestOfEachTeamAreNamed) {
    const auto row = [](const std::string& name, int team, int points) {
        const auto score = Share<ScoreRecord>();
        score->N = name;
        score->TI = team;
        score->MP = points;
        return score;
    };
    const std::vector scores{row("Ada", 1, 10), row("Bob", 2, 50), row("Cem", 1, 30)};
    // Team 1 wins by 3 to 2, so Cem is its best with 30 points, although Bob has 50; Bob is the
    // best of those who lost.
    const auto won = JudgeMatch(scores, 3, 2);
    EXPECT_EQ(won.W, MatchWinner::Team_Win_1);
    EXPECT_EQ(OutcomeFor(won, "Cem", 1), GameOverResult::Win_MVP);
    EXPECT_EQ(OutcomeFor(won, "Ada", 1), GameOverResult::Win);
    EXPECT_EQ(OutcomeFor(won, "Bob", 2), GameOverResult::Lose_SVP);
    // Without a winner the best of all comes first, and then the best of the other team.
    const auto drawn = JudgeMatch(scores, 2, 2);
    EXPECT_EQ(drawn.MW, "Bob");
    EXPECT_EQ(drawn.ML, "Cem");
    EXPECT_EQ(OutcomeFor(drawn, "Ada", 1), GameOverResult::Draw);
    EXPECT_EQ(JudgeMatch({scores[0]}, 0, 0).MW, "");
}

TEST(Bag, EveryThingHasAPlaceOfItsOwn) {
    const auto placed = [](std::vector<int> places) {  // of things 1, 2 and so on
        std::vector<BagPlace> things;
        // Each thing points into the list of places, so CloseGaps changes what is returned. The
        // things are numbered from 1 in the order of the list.
        for (int& place : places) things.push_back({std::ssize(things) + 1, &place});
        std::ranges::reverse(things);  // it does not matter how they come
        CloseGaps(things);
        return places;
    };
    EXPECT_EQ(placed({1, 3, 4}), (std::vector{1, 2, 3}));
    // Things 1 and 3 both want place 3. Thing 3 keeps it, and thing 1 goes to the gap at 2.
    EXPECT_EQ(placed({3, 1, 3}), (std::vector{2, 1, 3})) << "the newer one makes room";
}

// What designers agreed on: nobody dies at once, and no weapon is a toy.
TEST(Balance, EveryWeaponNeedsItsTimeToKill) {
    const Catalogue catalogue;
    // A fixed seed gives the same critical hits in each run, so the limits cannot fail by chance.
    Random::engine.seed(1);
    for (const auto& [id, item] : catalogue.items) {
        if (item->IT != static_cast<int>(MainItemType::Weapons)) continue;
        // The table holds the short number; TimeToKill and the damage go by the full kind.
        item->SubItemType = static_cast<SubItemType>(20000 + item->IST);
        for (const auto& [classType, stats] : catalogue.classes) {
            double seconds = 0;
            // The mean of 50 fights, since the damage is partly a matter of chance.
            for (int i = 0; i < 50; ++i) seconds += TimeToKill(*item, stats->Health) / 50;
            const double longest = item->SubItemType == SubItemType::Grenade ? 13 : 6;
            EXPECT_GT(seconds, 1) << item->ItemName << " against " << NameOf(classType);
            EXPECT_LT(seconds, longest) << item->ItemName << " against " << NameOf(classType);
        }
    }
}

TEST(Objectives, WhoTakeTwoFlagsAtTheSameTimeAreAllPaid) {
    const Vec3 north{0, 0, 20}, south{0, 0, -20};
    Objectives flags(GameMode::OCCUPY, {north, south}, RCD());
    const auto ada = Share(ScoreRecord{.N = "Ada"}), bob = Share(ScoreRecord{.N = "Bob"});
    // Collected over all ticks, as each Advance tells only its own news. Were one capture to hide
    // the other, a name would be missing here.
    std::vector<std::string> captors;
    for (double second = 0; second < 12; second += Objectives::secondsOfATick) {
        const auto news = flags.Advance({{1, north, ada}, {2, south, bob}});
        captors.insert(captors.end(), news.captors.begin(), news.captors.end());
    }
    EXPECT_EQ(captors, (std::vector<std::string>{"Ada/50", "Bob/50"}));
}

TEST(Objectives, AFlagBringsPointsAsLongAsItShowsTheColoursOfATeam) {
    const Vec3 place;
    Objectives flags(GameMode::OCCUPY, {place}, RCD());
    const auto ada = Share(ScoreRecord{.N = "Ada"}), bob = Share(ScoreRecord{.N = "Bob"});
    const auto pass = [&](int seconds, const std::vector<Objectives::Player>& players) {
        // Five ticks make a second.
        for (int tick = 0; tick < seconds * 5; ++tick) flags.Advance(players);
        const auto colours = flags.FlagStates();
        return std::array{colours.TO1[0] > 0, colours.TO2[0] > 0};
    };
    EXPECT_EQ(pass(4, {{1, place, ada}}), (std::array{true, false}));
    EXPECT_EQ(flags.Score(1), 4 * 3);
    EXPECT_EQ(pass(5, {{2, place, bob}}), (std::array{false, true}));
    // Team 1 had 12 points and gets 9 more while Bob undoes its colours. Only then does the flag
    // count for team 2, which has 3 by the end.
    EXPECT_EQ(flags.Score(1), 7 * 3) << "until it is undone";
    EXPECT_EQ(flags.Score(2), 3);
}

TEST(Objectives, WhoHoldEachOtherUpHearOfItAsLongAsTheyDo) {
    const Vec3 place;
    const auto ada = Share(ScoreRecord{.N = "Ada"}), bob = Share(ScoreRecord{.N = "Bob"});
    for (const auto mode : {GameMode::CONTENTION, GameMode::OCCUPY}) {
        Objectives zone(mode, {place}, RCD());
        EXPECT_TRUE(zone.Advance({{1, place, ada}}).isCapture);
        // An enemy who steps in does not end the news of the capture; both must go on hearing of
        // it.
        EXPECT_TRUE(zone.Advance({{1, place, ada}, {2, place, bob}}).isCapture);
        // Long enough for Ada alone to take the zone, in either mode.
        for (int tick = 0; tick < 100; ++tick) zone.Advance({{1, place, ada}});
        EXPECT_FALSE(zone.Advance({{1, place, ada}}).isCapture) << "it is taken";
    }
}

TEST(Respawn, IsWhereNobodyStandsAndNoEnemySeesIt) {
    const std::vector<Vec3> places{{-8, 0, 0}, {0, 0, 0}, {8, 0, 0}};
    const struct {
        std::vector<LivingPlayer> players;
        std::set<int> expected;
        bool hasWall = false;  // before the last place
    } cases[] = {
        {{}, {0, 1, 2}},
        {{{2, {0, 0, 40}}}, {0, 1, 2}},
        {{{1, {0.5f, 0, 0}}}, {0, 2}},
        {{{2, {8, 0, 10}}}, {0}},
        {{{2, {8, 0, 10}}, {1, {-8, 0, 0}}}, {1}},
        {{{2, {0, 0, 18}}}, {2}, true},
    };
    // The choice is for team 1. Someone standing on a place rules it out, and an enemy 40 away
    // rules out nothing. When a near enemy sees all the places, the farthest free one is expected:
    // from {8, 0, 10} the first is about 18.9 away, the middle one 12.8 and the last 10.
    for (const auto& [players, expected, hasWall] : cases) {
        // The wall hides only the last place, at x 8, from everybody.
        const auto sees = [=](Vec3, Vec3 place) { return !hasWall || place.x < 5; };
        std::set<int> chosen;
        // The choice among good places is random. A hundred draws make it all but certain that
        // each one turns up, so the set shows both what is chosen and what never is.
        for (int i = 0; i < 100; ++i) chosen.insert(ChooseSpawnPlace(places, 1, players, sees));
        EXPECT_EQ(chosen, expected);
    }
}

TEST(Rewards, FollowTheOutcomeAndTheLimitOfTheDay) {
    const Catalogue catalogue;
    const auto won = RewardForMatch(catalogue, GameOverResult::Win_MVP, 500, 20000, 0);
    const auto lost = RewardForMatch(catalogue, GameOverResult::Lose, 0, 20000, 30);
    EXPECT_GT(won.Gold, lost.Gold + 99);
    EXPECT_GT(won.Stars, 0);
    EXPECT_LT(lost.Stars, 0);
    EXPECT_EQ(won.Experience, 130);
    EXPECT_EQ(lost.Experience, 40);
    // Only 10 gold are left for the day, so that is all he gets; a limit already passed gives 0
    // and takes nothing away.
    EXPECT_EQ(RewardForMatch(catalogue, GameOverResult::Win, 500, 10, 0).Gold, 10);
    EXPECT_EQ(RewardForMatch(catalogue, GameOverResult::Win, 500, -10, 0).Gold, 0);

    for (const auto& [box, contents] : catalogue.boxes) EXPECT_TRUE(OpenBox(catalogue, box));
    // An id that is no box opens to nothing.
    EXPECT_FALSE(OpenBox(catalogue, 1));

    // A copy, so that the catalogue keeps the item without its bonuses.
    ItemRecord weapon = *catalogue.items.at(2);
    weapon.RP = EnhanceBonuses(weapon, 10);
    // Has to follow the new RP, since it turns that text into the EnhancePluses checked below.
    weapon.UpdateData();
    EXPECT_EQ(weapon.EnhancePluses.at("DN"), 10);
    EXPECT_EQ(weapon.EnhancePluses.at("OC"), 4);
    EXPECT_EQ(EnhanceBonuses(*catalogue.items.at(87), 10), "HP=40");
    ItemRecord grinder = *catalogue.items.at(12);
    grinder.RP = EnhanceBonuses(grinder, 15);
    grinder.UpdateData();
    EXPECT_EQ(FireStatsOf(grinder).magazine, grinder.OC + 15) << "as its card says";
}

TEST(Rewards, EveryLevelOfARingBringsMore) {
    const Catalogue catalogue;
    for (const auto& [id, item] : catalogue.items) {
        if (item->IT != static_cast<int>(MainItemType::Rings)) continue;
        for (int level = 1; level <= 10; ++level)
            EXPECT_NE(EnhanceBonuses(*item, level), EnhanceBonuses(*item, level - 1)) << id << " " << level;
    }
}
