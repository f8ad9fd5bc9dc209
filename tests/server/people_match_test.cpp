/*
 * Plays matches between signed-in people on the server and checks what each step makes the others
 * hear, from movement, shots and skills to zones, pay and the search for opponents. The fixture's
 * constructor signs in three players and starts a match of Ada1 in team 1 against Bob1 in team 2,
 * while Cem1 stays outside. As chooses who speaks, and that holds until somebody else is chosen or
 * signs in. Do clears heard before it sends, so a check after it sees the effect of that message.
 * The fixture keeps its own notes in places and start, which Move, Hit and the tests use to build
 * believable messages, and which must be renewed when a player spawns elsewhere.
 */
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "game/data/inventory_records.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/match_state_records.h"
#include "game/data/reasons.h"
#include "game/data/room_records.h"
#include "game/data/skill_records.h"
#include "rules/combat.h"
#include "rules/skills.h"
#include "server/fighter.h"
#include "server/match_start.h"
#include "server/replies.h"
#include "server/tables.h"
#include "tests/server/test_player.h"

namespace {

constexpr int rifle = 0;  // the first weapon of a guardian
// Long enough for the protection of somebody who has just come to run out. Tests let it pass
// before they expect a hit to hurt.
constexpr double safeSeconds = 3.1;

/// Ada1 plays against Bob1, in a match that has just begun.
class PeopleMatch : public ServerTest {
public:
    // GoogleTest builds the fixture anew for each test, so each begins with the same seed, the
    // same three players and a fresh match.
    PeopleMatch() {
        Random::engine.seed(1);  // weapons do not always do the same damage
        for (const auto name : {"Ada1", "Bob1", "Cem1"}) SignIn(name);
        Begin("TEAM_DEATH_PRACTICE");
    }

    void Begin(const std::string& mode, const std::string& host = "Ada1") {
        Announce(mode, host);
        Pass(secondsUntilStart);
    }
    // Stops before the countdown has run, so a test can act while the players still wait; Begin
    // lets that time pass as well. Bob1 is the opponent whoever the host is.
    void Announce(const std::string& mode, const std::string& host = "Ada1") {
        As(host).Ask(NetworkKey::CreateRoom, CreateRoomRequest{mode});
        room = Heard<RoomRecord>(NetworkKey::Room).TId;
        Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{1});
        As("Bob1").Ask(NetworkKey::JoinRoom, JoinRoomRequest{room});
        Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{2});
        Ask(NetworkKey::Ready);
        EXPECT_EQ(As(host).Ask(NetworkKey::StartMatch, StartMatchRequest{0}).EC, 0);
        for (const auto& message : heard) {
            if (message.key != NetworkKey::PlayerSpawned) continue;
            const auto place = FromJson<PlayerSpawnedNews>(message.text);
            // The coordinates stand before the first '&' in N, and P is the player's name.
            // Whatever follows the '&' is cut off before reading.
            ReadPlace(place.N.substr(0, place.N.find('&')), places[place.P]);
        }
        heard.clear();
        // Move counts its clock from here, so this must be the moment at which the match begins
        // and not the one at which it was announced.
        start = now + TimeSpan::FromSeconds(secondsUntilStart);
    }

    /// Somebody of another class takes Ada1's place, and runs to Bob1.
    void BeginBesideBob(const std::string& name, std::uint8_t classId) {
        // With Ada1 gone so early, her match is cancelled and Bob1 is free for the next one.
        As("Ada1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
        SignIn(name, classId);
        Begin("TEAM_DEATH_PRACTICE", name);
        // Time for the way to Bob1: a jump there right after the start would be refused. The
        // protection of both has to wait for nothing else but their first movement or attack.
        Pass(30);
        EXPECT_TRUE(As(name).Move(places["Bob1"] + Vec3{1}));
    }

    // Changes the speaker for good, not just for the chained call. Lines that follow without an As
    // still speak for the same player.
    PeopleMatch& As(const std::string& name) {
        TalkAs(name);
        return *this;
    }
    /// A message that has no answer.
    template <class Request>
    void Do(int key, const Request& request) {
        // What was heard before is dropped, so that HasHeard and Heard answer for this message
        // alone. Who needs older messages must save them first, as Stay does.
        heard.clear();
        server.Receive(session, {key, ToJson(request, JsonForm::Full)});
    }
    static std::string TextOf(Vec3 place) {
        return Join(std::to_string(place.x), "/", std::to_string(place.y), "/", std::to_string(place.z));
    }
    /// Whether the others see him there.
    bool Move(Vec3 place, int team = 1, double ahead = 0, const std::string& action = "") {
        // The clock is that of the player's device, in seconds since the start. A negative ahead
        // makes a sample that arrives late, a positive one a clock that runs fast. Two seconds
        // into the match, Vec3{1} in team 1 becomes "1.000000/0.000000/0.000000&2.000000&0&1".
        const auto clock = std::to_string((now - start).TotalSeconds() + ahead);
        // N says Cem1 whoever moves. The others must still hear the true name, which the server
        // can know from the session.
        Do(NetworkKey::MoveSamples,
           MoveSamplesRequest{.SP = Join(TextOf(place), "&", clock, "&0&", std::to_string(team), action),
                              .R = "0/0/0",
                              .V = "&0/0/0",
                              .N = "Cem1"});
        return HasHeard(NetworkKey::OtherPlayerMoved);
    }
    /// So that his device is known to be there.
    void Stay(const std::string& name, Vec3 place, int seconds) {
        As(name);
        // Each Move clears heard, so the messages of every second are collected here and put back
        // at the end. Without that, a caller would find the last second alone.
        std::vector<MessageFrame> all;
        for (; seconds > 0; --seconds) {
            Move(place, name == "Bob1" ? 2 : 1);
            Pass(1);
            all.insert(all.end(), heard.begin(), heard.end());
        }
        heard = std::move(all);
    }
    // Announces one shot. A hit by a weapon counts when such a shot is still open, so this comes
    // before Hit.
    void Fire() { Do(NetworkKey::Fire, Respond()); }
    /// The damage that the others hear of; -1 when they hear nothing.
    int Hit(const std::string& victim, int bullet, int weapon = rifle, float aside = 0,
            HitKind kind = HitKind::Plain) {
        // Aims one metre above the place noted for the victim, moved sideways by aside. A result
        // of 0 means that the hit counted but did no harm, as with a protected victim, while -1
        // means that it was refused. D is sent as 5 each time, yet the news carries other numbers,
        // so the damage is not the shooter's to choose.
        const auto place = places.at(victim) + Vec3{aside, 1, 0};
        Do(NetworkKey::HitPlayer,
           HitPlayerRequest{
               .W = weapon, .I = bullet, .PA = victim, .SP = TextOf(place), .B = 1, .D = 5, .F = kind});
        const auto hit = std::ranges::find(heard, NetworkKey::PlayerHit, &MessageFrame::key);
        return hit == heard.end() ? -1 : FromJson<PlayerHitNews>(hit->text).D;
    }
    // A skill has no bullet and no weapon, so both fields carry their markers for none. The victim
    // is Bob1, and the speaker must be his enemy.
    int HitBySkill(HitKind kind) { return Hit("Bob1", -1, noWeapon, 0, kind); }
    /// The result code.
    int UseSkill(SkillType skill) {
        Do(NetworkKey::UseSkill, UseSkillRequest{static_cast<std::uint8_t>(skill)});
        // -1 stands for no message at all, which is different from a refusal: using a skill again
        // too soon gives 22.
        return heard.empty() ? -1 : int{FromJson<Respond>(heard[0].text).EC};
    }
    /// To use up a thing that he wears.
    UseItemRequest Carried(int kind) {
        const auto id = ItemId(kind);
        // Slots count from 1 and K from 0, so a thing in slot 10 is sent as 9. It must be worn:
        // slot 0 would wrap round to 255. Its owner must be the speaker, since Hero is looked up
        // here.
        return {.K = static_cast<std::uint8_t>(Hero().FindItem(id)->Slot - 1), .PID = id};
    }
    /// As who comes now is told.
    MatchStateReply State() { return Ask<MatchStateReply>(NetworkKey::MatchState); }
    int Health() { return Ask<SpawnInfoReply>(NetworkKey::SpawnInfo).HP; }
    bool HasHeard(int key) const { return std::ranges::count(heard, key, &MessageFrame::key) > 0; }
    /// With as many magazines as it takes. Returns the last hit.
    PlayerHitNews Kill(const std::string& victim) {
        // A refused hit is taken for an empty magazine, so the rifle is reloaded and two seconds
        // pass. Hits on a protected victim give 0 and cost rounds until he can be hurt. The victim
        // must stand where places has him, or no shot counts and the loop gives up after 200.
        for (int shots = 0; shots < 200; ++shots) {
            Pass(0.2);
            Fire();
            if (Hit(victim, ++lastBullet) < 0) {
                Do(NetworkKey::ReloadWeapon, ReloadWeaponRequest{rifle});
                Pass(2);
            } else if (const auto hit = Heard<PlayerHitNews>(NetworkKey::PlayerHit); hit.HP == 0) {
                return hit;
            }
        }
        // The failure is recorded but does not stop the test, so the caller goes on with an empty
        // record.
        ADD_FAILURE() << victim << " cannot be killed";
        return {};
    }

    std::int64_t room = 0;
    // Where each player last spawned, not where he is now: Move does not change it. After a death
    // the new place must be read from the spawn news.
    std::map<std::string, Vec3> places;
    DateTime start;
    // Kill and several tests count on from here, away from the small bullet numbers that tests
    // write out themselves. A number that has already hit would be refused.
    int lastBullet = 100;
};

TEST_F(PeopleMatch, MovementIsRelayedAsFarAsItIsPossible) {
    const Vec3 home = places["Ada1"];
    Pass(0.1);
    // 0.4 metres in a tenth of a second are 4 metres a second, which a runner can do. The 30
    // metres below, along the ground or upwards, are not possible in no time.
    EXPECT_TRUE(Move(home + Vec3{0.4f}));
    EXPECT_EQ(Heard<OtherPlayerMovedNews>(NetworkKey::OtherPlayerMoved).N, "Ada1");
    EXPECT_FALSE(Move(home + Vec3{30}));
    EXPECT_FALSE(Move(home + Vec3{0, 30, 0}));
    EXPECT_FALSE(Move(home, 2));  // in the other team's clothes

    const auto moment = TextOf(home) + "&1&0&1";
    // The number of moments and angles must agree: none at all, one moment with two angles, and an
    // empty second moment are each dropped whole.
    for (const auto& [moments, angles] : {std::pair<std::string, std::string>{"", ""},
                                          {moment, "0/0/0_0/0/0"},
                                          {moment + "_", "0/0/0_0/0/0"}}) {
        Do(NetworkKey::MoveSamples, MoveSamplesRequest{.SP = moments, .R = angles, .V = "&0/0/0"});
        EXPECT_FALSE(HasHeard(NetworkKey::OtherPlayerMoved)) << "nobody could replay " << moments;
    }
    for (const auto motion : {"x", "&x", "1e30/0/0&0/0/0"}) {
        Do(NetworkKey::MoveSamples, MoveSamplesRequest{.SP = moment, .R = "0/0/0", .V = motion});
        EXPECT_FALSE(HasHeard(NetworkKey::OtherPlayerMoved)) << "nobody could replay " << motion;
    }
    // A clock that far ahead, once accepted, would make each later sample look older than the last
    // one.
    EXPECT_FALSE(Move(home, 1, 1e9)) << "nobody would see what follows";

    float way = 0;
    int seen = 0;
    // One metre in each tenth of a second is 10 metres a second. The claimed place runs on even
    // when a step is refused, so he falls further and further behind it, and few of the 50 steps
    // are passed on.
    for (int i = 0; i < 50; ++i, way += 1) {  // three times too fast
        Pass(0.1);
        seen += Move(home + Vec3{way});
    }
    EXPECT_LT(seen, 10);
    Pass(10);
    // The loop left way at 50, and ten seconds are time enough to get there honestly.
    EXPECT_TRUE(Move(home + Vec3{way}));
    // No time passes here, and the device's clock runs up to 49 seconds ahead. Time that a client
    // merely claims must not buy him the 20 metres.
    for (int i = 0; i < 50; ++i) EXPECT_FALSE(Move(home + Vec3{way + 20}, 1, i));  // or by a fast clock
    Pass(10);
    // After ten more seconds the distance would be no obstacle, so the height alone is what gets
    // it refused.
    EXPECT_FALSE(Move(home + Vec3{way, -10, 0}));  // under the ground nobody could hit him

    // Three seconds without network, then everything at once.
    Pass(3);
    // About thirty samples come in one moment, each 0.37 metres and a tenth of a second after the
    // one before, which is 3.7 metres a second. They have to be judged by their own clocks, since
    // by their arrival all of them would be impossibly fast.
    for (double late = 3; late >= 0; late -= 0.1) EXPECT_TRUE(Move(home + Vec3{way += 0.37f}, 1, -late));

    // The others hear little of who talks much.
    const std::string padding(15'000, ' ');
    heard.clear();
    // Each message is valid JSON with 15,000 spaces behind it, 4.5 million characters in all. They
    // go straight to Receive because Do would clear heard each time, and the count at the end
    // would mean nothing.
    for (int i = 0; i < 300; ++i) {
        const auto text =
            Join(TextOf(home + Vec3{way}), "&", std::to_string((now - start).TotalSeconds()), "&0&1");
        server.Receive(
            session,
            {NetworkKey::MoveSamples,
             ToJson(MoveSamplesRequest{.SP = text, .R = "0/0/0", .V = "&0/0/0", .N = "Ada1"}) + padding});
    }
    EXPECT_LT(heard.size(), 20u);
}

TEST_F(PeopleMatch, WhoComesIntoTheMatchIsSafeUntilHeAttacks) {
    const auto shoot = [&](const std::string& shooter, const std::string& victim) {
        As(shooter).Fire();
        return Hit(victim, ++lastBullet);
    };
    // The hit is passed on with a damage of 0: protection takes away the harm, not the news. Ada1
    // has given up her own protection by shooting, and Bob1 loses his when he shoots back.
    EXPECT_EQ(shoot("Ada1", "Bob1"), 0);
    EXPECT_GT(shoot("Bob1", "Ada1"), 0);  // she has attacked
    EXPECT_GT(shoot("Ada1", "Bob1"), 0);
    Kill("Bob1");
    // The dead come back after six seconds, at a new place, which must be read before anybody can
    // aim at him again. Protection then begins anew.
    Pass(6);
    const auto place = Heard<PlayerSpawnedNews>(NetworkKey::PlayerSpawned);
    ReadPlace(place.N.substr(0, place.N.find('&')), places["Bob1"]);
    EXPECT_EQ(shoot("Ada1", "Bob1"), 0);
    Pass(safeSeconds);
    EXPECT_GT(shoot("Ada1", "Bob1"), 0);
}

TEST_F(PeopleMatch, WhoHasLoadedForLongIsSafeWhenHeComes) {
    const auto shoot = [&] {
        As("Ada1").Fire();
        return Hit("Bob1", ++lastBullet);
    };
    // Bob1 has sent nothing since the start. His protection begins with his first movement, so ten
    // seconds of loading do not use it up.
    Pass(10);
    EXPECT_TRUE(State().Fighters.at(1).IsProtected) << "as who comes now will see him";
    As("Bob1").Move(places["Bob1"], 2);
    EXPECT_EQ(shoot(), 0);
    Pass(safeSeconds);
    EXPECT_GT(shoot(), 0);
    As("Bob1").Ask(NetworkKey::EnterRoom, EnterRoomRequest{room});  // he comes back
    Move(places["Bob1"], 2);
    // Entering the same match again does not protect him a second time, or anybody could make
    // himself safe by reconnecting.
    EXPECT_GT(shoot(), 0);
}

TEST_F(PeopleMatch, WhoComesLateLearnsHowItStands) {
    const auto stateOf = [this](const std::string& name) {
        const auto fighters = State().Fighters;
        // The fighter is copied out of the reply, which is gone when the lambda returns. The name
        // must be that of somebody in the match, since the result of the search is used unchecked.
        return *std::ranges::find(fighters, name, &FighterState::Name);
    };
    As("Bob1").Move(places["Bob1"], 2);
    EXPECT_TRUE(stateOf("Bob1").IsProtected);
    Pass(safeSeconds);
    EXPECT_FALSE(stateOf("Bob1").IsProtected);
    As("Ada1");
    const int points = Kill("Bob1").KP;
    EXPECT_EQ(stateOf("Ada1").Kills, 1);
    EXPECT_GE(stateOf("Ada1").Points, points);
    EXPECT_EQ(stateOf("Bob1").Deaths, 1);
    EXPECT_EQ(stateOf("Bob1").Health, 0);
    EXPECT_EQ(State().Score1, 1);
    Pass(10);
    EXPECT_GT(stateOf("Bob1").Health, 0);
    As("Cem1");
    EXPECT_EQ(Ask(NetworkKey::MatchState).EC, -1) << "he does not play";
}

TEST_F(PeopleMatch, OnlyShotsThatWereFiredHurt) {
    Pass(safeSeconds);
    EXPECT_EQ(As("Ada1").Hit("Bob1", 1), -1);
    Fire();
    // Refused hits do not use up the bullet: number 1 fails 1.2 metres beside him and with a
    // weapon that does not fit, and still counts two lines further down.
    EXPECT_EQ(Hit("Bob1", 1, rifle, 1.2f), -1);  // he is not there
    EXPECT_EQ(Hit("Bob1", 1, 9), -1);
    EXPECT_GT(Hit("Bob1", 1), 0);
    EXPECT_EQ(std::ranges::count(heard, NetworkKey::PlayerHit, &MessageFrame::key), 2);  // both hear of it
    EXPECT_EQ(Hit("Bob1", 1), -1);                                                       // the same bullet
    EXPECT_EQ(Hit("Bob1", 2), -1);

    // The rifle holds 30 rounds and one is gone. Of 190 shots in one moment fewer than 15 may
    // count, and the following hundred, a second apart, use up what is left, so the two loops
    // together give exactly 29. A shot refused for coming too fast must therefore cost no round.
    int hits = 0;
    for (int i = 10; i < 200; ++i) {  // all in one moment
        Fire();
        hits += Hit("Bob1", i) >= 0;
    }
    EXPECT_LT(hits, 15);
    for (int i = 200; i < 300; ++i) {  // without reloading
        Pass(1);
        Fire();
        hits += Hit("Bob1", i) >= 0;
    }
    EXPECT_EQ(hits, 29);  // and the first one
    Do(NetworkKey::ReloadWeapon, ReloadWeaponRequest{rifle});
    Fire();
    // A shot during the reload does not count. 1.8 seconds later it is over, and the same bullet
    // number can be used, as it has not hit anybody yet.
    EXPECT_EQ(Hit("Bob1", 300), -1);
    Pass(1.8);
    Fire();
    // Bob1 claims a bullet that Ada1 has fired. His claim is refused and must not spend it, for
    // her own hit with the same number comes next.
    EXPECT_EQ(As("Bob1").Hit("Ada1", 300), -1);  // it is not his
    EXPECT_GE(As("Ada1").Hit("Bob1", 300), 0);
}

TEST_F(PeopleMatch, WhoComesBackFindsHisWeaponsLoadedWhenTheReloadIsOver) {
    As("Ada1").Fire();
    Do(NetworkKey::ReloadWeapon, ReloadWeaponRequest{rifle});
    const auto rounds = [this] {
        const auto state = Ask<SpawnInfoReply>(NetworkKey::SpawnInfo).WE;
        // The search for '/' begins at index 2, behind the first one, so "0/29/..." is cut to
        // "0/29": the weapon's number and its rounds.
        return state.substr(0, state.find('/', 2));
    };
    // The rounds stay at 29 while she reloads. Two seconds later they are 30 without another
    // message from her, since the reload ends by the server's clock.
    EXPECT_EQ(rounds(), "0/29");
    Pass(2);
    EXPECT_EQ(rounds(), "0/30");
}

// Who shoots sees him where he was a moment ago.
TEST_F(PeopleMatch, WhoHasLeftAPlaceCanBeHitThereForTwoSeconds) {
    Pass(3);
    // places keeps the spot that he leaves. A plain Hit therefore aims at his old place, and an
    // aside of 5 at the new one.
    EXPECT_TRUE(As("Bob1").Move(places["Bob1"] + Vec3{5}, 2));
    Pass(1.9);
    EXPECT_TRUE(As("Bob1").Move(places["Bob1"] + Vec3{5.05f}, 2));
    As("Ada1").Fire();
    // 1.9 seconds after he left, the old place still counts. After 0.2 more it does not, and the
    // same bullet then hits him where he stands.
    EXPECT_GE(Hit("Bob1", 1), 0);
    Pass(0.2);
    EXPECT_TRUE(As("Bob1").Move(places["Bob1"] + Vec3{5.1f}, 2));
    As("Ada1").Fire();
    EXPECT_EQ(Hit("Bob1", 2), -1);
    EXPECT_GE(Hit("Bob1", 2, rifle, 5), 0);
}

TEST_F(PeopleMatch, LateShotsCountButNobodyFiresFasterThanHisWeapon) {
    const auto knife = Share<ItemRecord>();
    knife->SubItemType = SubItemType::Knife;
    knife->FS = 0.65f;
    // Works on the gun alone, without a match. With an FS of 0.65, a hundred blows take 65
    // seconds.
    Fighter::Gun late(knife), fast(knife);
    constexpr int blows = 100;
    const double seconds = blows * 0.65;
    for (int i = 0; i < blows; ++i) {
        const double fired = i * 0.65, silence = 3;  // nothing comes through in each fourth second
        // What is struck in the last second of each four arrives at the end of it. The blows of
        // 3.25 and 3.9 seconds both arrive at 4, closer together than the knife allows, and still
        // each of them must count.
        const double heard = std::fmod(fired, 4) > silence ? std::ceil(fired / 4) * 4 : fired;
        EXPECT_TRUE(late.Fire(now + TimeSpan::FromSeconds(heard))) << i;
    }
    int fired = 0;
    for (double second = 0; second < seconds; second += 0.1)
        fired += fast.Fire(now + TimeSpan::FromSeconds(second));
    // The second knife tries every tenth of a second, about 650 times in the same 65 seconds.
    // Making up for a late network may gain it less than 30 percent over the hundred honest blows.
    EXPECT_LT(fired, blows * 1.3);
}

TEST_F(PeopleMatch, WhatEnhancingHasAddedToARingProtects) {
    constexpr int ringOfGuard = 94, armour = 26, added = 21;
    Character hero;
    hero.Class = 1;
    // The ring alone is worn, and its experience is what enhancing has put into it. The fighter
    // must have 26 + 21 = 47 of defence.
    hero.Items.push_back({.Kind = ringOfGuard, .Slot = 11, .Experience = 1'000'000});
    const Fighter fighter({.player = RoomPlayerOf(hero)}, hero);
    EXPECT_EQ(fighter.worn.defence, armour + added);
}

// Else each of its shots could hurt all enemies, wherever they are.
TEST_F(PeopleMatch, ARifleDoesNotExplode) {
    As("Ada1").Fire();
    const auto there = TextOf(places["Bob1"]);
    // B is 255 here, where Hit sends 1. A rifle must gain nothing from it, so the damage has to
    // stay small.
    Do(NetworkKey::HitPlayer, HitPlayerRequest{.W = rifle, .I = 1, .PA = "Bob1", .SP = there, .B = 255});
    EXPECT_LT(Heard<PlayerHitNews>(NetworkKey::PlayerHit).D, 45);  // as from afar
}

TEST_F(PeopleMatch, TheDeadComeBackAndTheBestTeamIsPaidOnce) {
    const auto before = As("Ada1").Hero().Gold;
    const auto stars = Hero().Stars;
    const auto death = Kill("Bob1");
    EXPECT_EQ(death.DP, "1/0");
    EXPECT_EQ(death.KP, 55);
    EXPECT_NE(Ask(NetworkKey::Equipment, EquipmentRequest()).EC, 0) << "what he wears wears out";
    // A dead player's shot and movement are both sent, and the movement must not reach the others.
    // Move has cleared heard, so the silence of the next five seconds can be checked.
    As("Bob1").Fire();
    EXPECT_FALSE(Move(places["Bob1"], 2));
    Pass(5);
    EXPECT_TRUE(heard.empty());
    Pass(1);
    EXPECT_EQ(HeardKeys(), std::vector<int>{NetworkKey::PlayerSpawned});
    const auto place = Heard<PlayerSpawnedNews>(NetworkKey::PlayerSpawned);
    ReadPlace(place.N.substr(0, place.N.find('&')), places["Bob1"]);
    EXPECT_TRUE(Move(places["Bob1"], 2));

    // A fall that kills him is his own doing. He ends with two deaths, while Ada1 keeps one kill.
    As("Bob1").Do(NetworkKey::Fall, FallRequest{255});
    EXPECT_EQ(Heard<PlayerFellNews>(NetworkKey::PlayerFell).H, 0);
    heard.clear();
    Pass(300);
    const auto result = Heard<MatchResultNews>(NetworkKey::MatchResult);
    EXPECT_EQ(result.W, MatchWinner::Team_Win_1);
    EXPECT_EQ(result.MW, "Ada1");
    ASSERT_EQ(result.LP.size(), 2u);
    EXPECT_EQ(result.LP[0]->K, 1);
    EXPECT_EQ(result.LP[1]->D, 2);
    EXPECT_GT(result.LP[0]->G, 0);
    EXPECT_EQ(As("Ada1").Hero().Gold, before + result.LP[0]->G);
    EXPECT_EQ(Player().MatchesToday, 1);
    // Friends could agree who wins.
    EXPECT_TRUE(result.LP[0]->RW.empty());
    EXPECT_EQ(Hero().Stars, stars);
    EXPECT_TRUE(server.scores.Best(RankingPeriod::DAILY, RankCategory::KILL, now.Date()).empty());

    heard.clear();
    // The match must be gone for good: no second result in 1000 seconds, no way back in, and no
    // claim to pay by the report meant for matches against bots.
    Pass(1000);
    EXPECT_TRUE(heard.empty());
    EXPECT_NE(Ask(NetworkKey::EnterRoom, EnterRoomRequest{room}).EC, 0);
    EXPECT_NE(Ask(NetworkKey::OfflineResult, OfflineResultRequest()).EC, 0);
    EXPECT_EQ(Ask(NetworkKey::MoveSamples, MoveSamplesRequest()).EC, -1);
}

TEST_F(PeopleMatch, WhoLosesTheConnectionComesBackOrIsPaidAllTheSame) {
    Pass(safeSeconds);
    As("Bob1").Fire();
    Hit("Ada1", 1);
    // Noted before he goes, to compare with what he is told when he comes back.
    const int wounded = Heard<PlayerHitNews>(NetworkKey::PlayerHit).HP;
    As("Ada1");
    Kill("Bob1");
    server.Leave(players["Bob1"]);
    // More than the six seconds after which the dead come back, so he is alive again although he
    // was away.
    Pass(20);
    SignIn("Bob1");
    EXPECT_NE(Ask(NetworkKey::EnterRoom, EnterRoomRequest{room + 1}).EC, 0);
    EXPECT_EQ(Ask(NetworkKey::EnterRoom, EnterRoomRequest{room}).EC, 0);
    const auto record = Heard<RoomRecord>(NetworkKey::Room);
    EXPECT_EQ(record.S, RoomState::Playing);
    EXPECT_EQ(record.P[0]->NK, 1);
    EXPECT_EQ(record.SC, "1-0");
    EXPECT_GT(Ask<SpawnInfoReply>(NetworkKey::SpawnInfo).HP, 0);
    EXPECT_EQ(State().Fighters.at(0).Health, wounded) << "he sees how the others are";
    EXPECT_TRUE(Move(places["Bob1"], 2));  // where his client begins
    Fire();
    // Bullet 1 has hit her before. Entering again must forget the used numbers, or the first shots
    // of a restarted client would be lost.
    EXPECT_GT(Hit("Ada1", 1), 0) << "his client numbers its bullets anew";

    server.Leave(players["Bob1"]);
    Pass(300);
    SignIn("Bob1");
    // The match ended without him and still counts as his. The next sign-in tells him of the pay
    // in MG, and the one after that says 0, so that he does not hear of it twice.
    EXPECT_EQ(Player().MatchesToday, 1);
    EXPECT_GT(entry.MG, 0) << "he does not know that it was paid";
    SignIn("Bob1");
    EXPECT_EQ(entry.MG, 0);
    EXPECT_NE(Ask(NetworkKey::EnterRoom, EnterRoomRequest{room}).EC, 0);
    const LeaveRoomRequest leave{LeaveRoomRequest::LeaveRoomType_PlayerLeave};
    EXPECT_TRUE(Ask(NetworkKey::LeaveRoom, leave).EC == Reason::NoRoom) << "he learns that it was paid";
}

TEST_F(PeopleMatch, EndsForAllWhoeverCannotBePaid) {
    server.Leave(players.at("Bob1"));
    // Without its table no account can be written, so paying fails for both. Ada1, who still
    // speaks since the constructor, must hear the result and be out of the room all the same.
    server.database.Run("ALTER TABLE accounts RENAME TO lost");
    Pass(300);
    EXPECT_TRUE(HasHeard(NetworkKey::MatchResult));
    EXPECT_FALSE(server.rooms.Of(Player().Id));
}

TEST_F(PeopleMatch, FriendsFindTheirRoomAgainAfterIt) {
    // By now the match is over and the room stands empty. It is not offered in the list, but those
    // who know its number can join it.
    Pass(500);
    EXPECT_TRUE(As("Cem1").Ask<RoomListReply>(NetworkKey::RoomList).LR.empty()) << "nobody is there yet";
    for (const auto name : {"Bob1", "Ada1"})
        EXPECT_EQ(As(name).Ask(NetworkKey::JoinRoom, JoinRoomRequest{room}).EC, 0);
    const auto seen = Heard<RoomRecord>(NetworkKey::Room);
    EXPECT_EQ(seen.S, RoomState::Idle);
    ASSERT_EQ(seen.P.size(), 2u);
    EXPECT_EQ(seen.P[0]->TI, 2) << "Bob comes first, and keeps his team";
    EXPECT_EQ(seen.P[1]->TI, 1);
    EXPECT_EQ(Heard<HostChangedNews>(NetworkKey::HostChanged).H, "Ada1") << "the room is hers";
    // A room with people in it may stay for 400 seconds and longer. After the next match nobody
    // returns, and it must be gone 900 seconds after that match began, though not yet after 500.
    Pass(400);
    EXPECT_TRUE(server.rooms.Find(room));
    Begin("TEAM_DEATH_PRACTICE");
    Pass(500);
    EXPECT_TRUE(server.rooms.Find(room));
    Pass(400);
    EXPECT_FALSE(server.rooms.Find(room)) << "they have not come back";
}

TEST_F(PeopleMatch, WhoeverStaysAloneHasWonUnlessItWasTooShort) {
    // Leaving at the very start cancels the match for both. After 100 seconds it counts instead:
    // who stays has won and has played one match today, and who left has none to show.
    As("Bob1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    EXPECT_EQ(HeardKeys(), (std::vector<int>{NetworkKey::PlayerLeft, NetworkKey::MatchCancelled}));
    Begin("TEAM_DEATH_PRACTICE");
    Pass(100);
    As("Ada1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});  // the host
    EXPECT_EQ(Heard<MatchResultNews>(NetworkKey::MatchResult).W, MatchWinner::Team_Win_2);
    EXPECT_EQ(Player().MatchesToday, 0);
    EXPECT_EQ(As("Bob1").Player().MatchesToday, 1);
}

TEST_F(PeopleMatch, GivesBackWhatWasUsedUpWhenItIsCancelled) {
    As("Bob1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    const auto kit = As("Ada1").Carried(106);
    // A copy, not a pointer: the stack disappears when its last unit is used, and its slot is
    // needed afterwards.
    const auto before = *Hero().FindItem(kit.PID);
    // All but one are used up beforehand, so the use in the match empties the stack. Giving it
    // back then means making the stack anew in its old slot, not just counting up.
    server.Change(session, [&](Visit& visit) { UseUp(visit.PlayedCharacter(), 106, before.Units - 1); });
    Begin("TEAM_DEATH_PRACTICE");
    As("Ada1").Do(NetworkKey::UseItem, kit);
    EXPECT_FALSE(Hero().FindItem(kit.PID)) << "it was the last one";
    As("Bob1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    ASSERT_TRUE(HasHeard(NetworkKey::MatchCancelled));
    const auto* back = As("Ada1").Hero().FindItem(kit.PID);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->Units, 1);
    EXPECT_EQ(back->Slot, before.Slot);
}

TEST_F(PeopleMatch, NobodyWaitsForAStartWithoutEnemies) {
    for (const auto name : {"Ada1", "Bob1"}) As(name).Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    // Announce leaves the countdown running, and Bob1 goes before it ends. Ada1 must be released
    // at once and not be taken into a match without enemies.
    Announce("TEAM_DEATH_PRACTICE");
    As("Bob1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    EXPECT_EQ(HeardKeys(), (std::vector<int>{NetworkKey::PlayerLeft, NetworkKey::MatchCancelled}));
    EXPECT_FALSE(server.rooms.Of(As("Ada1").Player().Id));
}

TEST_F(PeopleMatch, NobodyWaitsForATeamThatIsGone) {
    As("Ada1");
    int seconds = 0;
    const auto waitFor = [&](int key) {
        // seconds goes on counting over both calls, so the 30 and the 90 are both measured from
        // the start. The limit of 200 ends the wait if the news never comes.
        for (heard.clear(); seconds < 200 && !HasHeard(key); ++seconds) {
            // A sign of life each second. Bob1 sends none, which is why his team counts as gone
            // and hers does not.
            Move(places["Ada1"]);
            Pass(1);
        }
    };
    waitFor(NetworkKey::EnemiesGone);
    EXPECT_NEAR(seconds, 30, 2);
    // The news at second 30 already names second 90 as the time of victory, and the result must
    // come then.
    EXPECT_NEAR(Heard<EnemiesGoneNews>(NetworkKey::EnemiesGone).Victory, 90, 2);
    waitFor(NetworkKey::MatchResult);
    EXPECT_NEAR(seconds, 90, 2);
    EXPECT_EQ(Heard<MatchResultNews>(NetworkKey::MatchResult).W, MatchWinner::Team_Win_1);
    EXPECT_EQ(As("Bob1").Player().MatchesToday, 1);
}

TEST_F(PeopleMatch, WhoIsAloneHearsWhenAnEnemyIsBack) {
    Stay("Ada1", places["Ada1"], 40);
    EXPECT_TRUE(HasHeard(NetworkKey::EnemiesGone));
    As("Bob1").Move(places["Bob1"], 2);
    heard.clear();
    Pass(1);
    // A Victory of 0 takes the announced win back. One copy is sent, to Ada1, for whom the enemy
    // is back.
    EXPECT_EQ(Heard<EnemiesGoneNews>(NetworkKey::EnemiesGone).Victory, 0);
    EXPECT_EQ(std::ranges::count(heard, NetworkKey::EnemiesGone, &MessageFrame::key), 1)
        << "Bob1 is not alone";
}

TEST_F(PeopleMatch, NobodyIsPunishedForLeavingAMatchThatAllOthersHaveLeft) {
    // In the first round Bob1 has been silent for 40 seconds, so Ada1 may go without a penance. In
    // the second, a single movement shows that he is there, and her leaving is punished.
    for (const bool isBobThere : {false, true}) {
        for (const auto name : {"Ada1", "Bob1"}) {
            As(name).Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{});
            server.Change(session, [](Visit& visit) { visit.account.MatchesLeft = 5; });
            Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
        }
        const auto place = places["Ada1"];
        Pass(secondsUntilStart + 40);
        start = now;
        if (isBobThere) As("Bob1").Move(place, 2);
        As("Ada1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{LeaveRoomRequest::LeaveRoomType_PlayerLeave});
        EXPECT_EQ(Ask<PenanceReply>(NetworkKey::Penance).TPA.empty(), !isBobThere);
    }
}

TEST_F(PeopleMatch, SkillsAndThingsHealAndNeedTheirTime) {
    const int full = As("Bob1").Health();
    As("Ada1");
    // He must lose at least 450, because the skill and the kit together give back that much. With
    // less missing, full health would cut the healing short and the sums below would be wrong. The
    // limit of 30 shots is one magazine.
    for (int shot = 0, left = full; left > full - 450; ++shot) {
        ASSERT_LT(shot, 30);
        Pass(0.2);
        Fire();
        Hit("Bob1", shot);
        left = Heard<PlayerHitNews>(NetworkKey::PlayerHit).HP;
    }
    const int hurt = As("Bob1").Health();
    EXPECT_EQ(UseSkill(SkillType::Auto_Heal), 0);
    const auto healed = Heard<HealSkillNews>(NetworkKey::HealSkill).N;
    ASSERT_EQ(healed.size(), 1u);  // the other team gets nothing
    EXPECT_EQ(healed[0], Join("Bob1/", std::to_string(hurt + 100), "/1"));
    EXPECT_EQ(Health(), hurt + 100);
    // The skill is still resting, which gives 22. Spurt is refused for another reason, as it is
    // not one of his skills.
    EXPECT_EQ(UseSkill(SkillType::Auto_Heal), 22);
    EXPECT_NE(UseSkill(SkillType::Spurt), 0);

    const auto kit = Carried(106);
    const auto use = [&](const UseItemRequest& request) {
        Do(NetworkKey::UseItem, request);
        return int{FromJson<Respond>(heard.at(0).text).EC};
    };
    const int units = Hero().FindItem(kit.PID)->Units;
    EXPECT_EQ(use(kit), 0);
    // The skill has brought 100 and the kit brings 350 more. The second use is refused and must
    // not take another unit.
    EXPECT_EQ(Health(), hurt + 450);
    EXPECT_EQ(use(kit), 22);
    EXPECT_EQ(Hero().FindItem(kit.PID)->Units, units - 1);
    EXPECT_NE(use({.K = 99}), 0);

    // Death ends the waiting times. After seven seconds he is back, and the kit that was refused
    // with 22 works at once.
    Do(NetworkKey::Fall, FallRequest{255});
    Pass(7);
    EXPECT_EQ(use(kit), 0) << "a new life begins with everything ready";
}

TEST_F(PeopleMatch, AHealMachineHealsItsTeamUntilItIsWornOut) {
    const auto place = [&](const std::string& name) {
        Do(NetworkKey::PlaceMachineHeal, PlaceMachineHealRequest{.I = 1, .P = TextOf(places[name])});
        return HasHeard(NetworkKey::MachineHealPlaced);
    };
    const auto ask = [&] {
        Do(NetworkKey::AskMachineHeal, AskMachineHealRequest{.N = "Bob1"});
        return HasHeard(NetworkKey::MachineHealed);
    };
    Pass(safeSeconds);
    As("Ada1").Fire();
    EXPECT_GT(Hit("Bob1", 1), 0);
    As("Bob1");
    // The skill allows one machine. A try that is refused, as the one too far away, does not use
    // up that permission, while a successful one does.
    EXPECT_FALSE(place("Bob1"));  // the skill has not been used
    EXPECT_EQ(UseSkill(SkillType::Machine_Heal), 0);
    EXPECT_FALSE(place("Ada1"));  // nobody throws so far
    EXPECT_TRUE(place("Bob1"));
    EXPECT_FALSE(place("Bob1"));

    const int hurt = Health();
    EXPECT_TRUE(ask());
    EXPECT_GT(Health(), hurt);
    // The machine heals once a second, and its owner's team alone: Ada1 asks for the same machine
    // and gets nothing.
    EXPECT_FALSE(ask());  // it needs a second
    Pass(1);
    EXPECT_TRUE(ask());
    As("Ada1");
    EXPECT_FALSE(ask());

    const auto left = [&](int bullet) {
        Do(NetworkKey::HitMachineHeal,
           HitMachineHealRequest{.W = rifle, .I = bullet, .N = "Bob1", .SP = TextOf(places["Bob1"])});
        // The health that the machine has left, which the news carries as text, or -1 when the hit
        // was refused.
        return HasHeard(NetworkKey::MachineHealHit)
                   ? std::stoi(Heard<MachineHealHitNews>(NetworkKey::MachineHealHit).H)
                   : -1;
    };
    EXPECT_EQ(left(2), -1);  // nobody has fired
    int shots = 0;
    const auto known = State().Machines;
    ASSERT_EQ(known.size(), 1u);
    EXPECT_EQ(known[0].N, "Bob1");
    EXPECT_GT(known[0].U, 0) << "it has healed him";
    EXPECT_LT(known[0].U, known[0].H);
    // Shots at 0.2 seconds apart, each with its own bullet number from 10 on, must destroy it
    // within 25 and take more than 5. Afterwards it is gone from the state and heals nobody.
    for (int health = 1; health > 0; ++shots) {
        ASSERT_LT(shots, 25);
        Pass(0.2);
        Fire();
        health = left(10 + shots);
    }
    EXPECT_GT(shots, 5);
    EXPECT_TRUE(State().Machines.empty());
    As("Bob1");
    EXPECT_FALSE(ask());
}

TEST_F(PeopleMatch, AHealMachineIsHitOnlyWhereItStands) {
    constexpr int pistol = 1, dagger = 2;
    BeginBesideBob("Dan1", 3);
    const Vec3 machine = places["Bob1"];
    EXPECT_EQ(As("Bob1").UseSkill(SkillType::Machine_Heal), 0);
    Do(NetworkKey::PlaceMachineHeal, PlaceMachineHealRequest{.I = 1, .P = TextOf(machine)});
    As("Dan1");
    const auto hits = [&](int weapon, Vec3 point) {
        Pass(1);
        Do(NetworkKey::SwitchWeapon, SwitchWeaponRequest{weapon});
        Fire();
        Do(NetworkKey::HitMachineHeal,
           HitMachineHealRequest{.W = weapon, .I = ++lastBullet, .N = "Bob1", .SP = TextOf(point)});
        return HasHeard(NetworkKey::MachineHealHit);
    };
    // The first report of the new place comes when the old one, beside the machine, may still
    // count. Five seconds and a second report later, he counts as standing ten metres away and
    // nowhere else.
    for (int i = 0; i < 2; ++i) {  // others may still see him where he was a moment ago
        Pass(5);
        EXPECT_TRUE(Move(machine + Vec3{10}));
    }
    // The dagger does not reach ten metres. The pistol does, but the point it names must be at the
    // machine, and three metres beside it is not. From two metres the dagger hits as well.
    EXPECT_FALSE(hits(dagger, machine));
    EXPECT_FALSE(hits(pistol, machine + Vec3{3}));
    EXPECT_TRUE(hits(pistol, machine));
    Pass(5);
    EXPECT_TRUE(Move(machine + Vec3{2}));
    EXPECT_TRUE(hits(dagger, machine));
}

TEST_F(PeopleMatch, ASnareHurtsOnceWhomItCatches) {
    BeginBesideBob("Dan1", 3);
    const auto place = [&] {
        Do(NetworkKey::PlaceSnare, PlaceSnareRequest{.I = 5, .P = TextOf(places["Bob1"]), .R = "0/0/0"});
        return HasHeard(NetworkKey::SnarePlaced);
    };
    // Neither placing a snare nor a hit by one counts before the skill is used. One use allows one
    // snare, and one snare one hit of 300.
    EXPECT_FALSE(place());
    EXPECT_EQ(HitBySkill(HitKind::BySnare), -1);
    EXPECT_EQ(UseSkill(SkillType::Snare), 0);
    EXPECT_TRUE(place());
    EXPECT_EQ(State().Snares.at(0).N, "Dan1");
    EXPECT_EQ(HitBySkill(HitKind::BySnare), 300);
    EXPECT_EQ(HitBySkill(HitKind::BySnare), -1);
    Do(NetworkKey::RemoveSnare, RemoveSnareRequest{5});
    EXPECT_TRUE(HasHeard(NetworkKey::SnareRemoved));
    EXPECT_TRUE(State().Snares.empty());
    EXPECT_EQ(UseSkill(SkillType::Snare), 22);
    EXPECT_FALSE(place());
}

// The device of its owner may have seen the shot miss.
TEST_F(PeopleMatch, TheOwnerOfASnareHearsThatItWasShot) {
    BeginBesideBob("Dan1", 3);
    const Vec3 snare = places["Bob1"];
    EXPECT_EQ(UseSkill(SkillType::Snare), 0);
    Do(NetworkKey::PlaceSnare, PlaceSnareRequest{.I = 5, .P = TextOf(snare), .R = "0/1/0"});
    const auto isTold = [&](const std::string& shooter, Vec3 point) {
        As(shooter).Fire();
        // A shot at a snare comes in the same message as one at a heal machine, with the owner's
        // name in N. His own shot does not count, nor one aimed three metres beside it.
        Do(NetworkKey::HitMachineHeal,
           HitMachineHealRequest{.W = rifle, .I = ++lastBullet, .N = "Dan1", .SP = TextOf(point)});
        return HasHeard(NetworkKey::SnareRemoved);
    };
    EXPECT_FALSE(isTold("Dan1", snare));
    EXPECT_FALSE(isTold("Bob1", snare + Vec3{3}));
    EXPECT_TRUE(isTold("Bob1", snare));
    EXPECT_EQ(Heard<SnareRemovedNews>(NetworkKey::SnareRemoved).Id, 5);
    EXPECT_EQ(As("Dan1").HitBySkill(HitKind::BySnare), 300) << "it goes off on his device first";
}

TEST_F(PeopleMatch, ADashHurtsOnceWhoIsInItsWay) {
    BeginBesideBob("Eve1", 2);
    EXPECT_EQ(HitBySkill(HitKind::ByDash), -1);
    EXPECT_EQ(UseSkill(SkillType::Transfer), 0);
    EXPECT_GT(HitBySkill(HitKind::ByDash), 0);
    EXPECT_EQ(HitBySkill(HitKind::ByDash), -1);
    // She stands one metre beside Bob1, so this is a leap of 8 metres in no time, which the dash
    // alone allows. The 11 metres after it are too many.
    EXPECT_TRUE(Move(places["Bob1"] + Vec3{9}));  // so far it carries at once
    EXPECT_FALSE(Move(places["Bob1"] + Vec3{20}));

    As("Eve1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    Begin("TEAM_DEATH_PRACTICE", "Eve1");
    EXPECT_EQ(As("Eve1").UseSkill(SkillType::Transfer), 0);
    EXPECT_TRUE(Move(places["Eve1"]));
    EXPECT_TRUE(Move(places["Eve1"] + Vec3{9}));  // also as the first thing in a match

    constexpr int launcher = 1;
    Pass(30);
    EXPECT_TRUE(Move(places["Eve1"] + Vec3{9}));
    EXPECT_EQ(UseSkill(SkillType::Transfer), 0);
    // Switching and firing after the skill must not cancel the dash: the leap from 9 to 18 metres
    // still has to reach the others.
    Do(NetworkKey::SwitchWeapon, SwitchWeaponRequest{launcher});
    Fire();
    EXPECT_TRUE(Move(places["Eve1"] + Vec3{18})) << "its blast would end the dash";
}

TEST_F(PeopleMatch, WhoThrowsSomebodyToHisDeathHasKilledHim) {
    BeginBesideBob("Eve1", 2);
    EXPECT_EQ(UseSkill(SkillType::Transfer), 0);
    EXPECT_GT(HitBySkill(HitKind::ByDash), 0);
    Pass(3);
    // Three seconds after the blow his fall is reported as a hit by Eve1, with the same score and
    // the same 55 points as a kill by shots. Ten seconds later he lives again, the blow is
    // forgotten, and the next fall is his own.
    As("Bob1").Do(NetworkKey::Fall, FallRequest{FallRequest::killZone});
    const auto hit = Heard<PlayerHitNews>(NetworkKey::PlayerHit);
    EXPECT_EQ(hit.N, "Eve1");
    EXPECT_EQ(hit.HP, 0);
    EXPECT_EQ(hit.DP, "1/0");
    EXPECT_EQ(hit.KP, 55);
    Pass(10);
    Do(NetworkKey::Fall, FallRequest{FallRequest::killZone});
    EXPECT_TRUE(HasHeard(NetworkKey::PlayerFell)) << "his own fall";
}

TEST_F(PeopleMatch, AWeakShieldDoesNotTakeTheBetterOneOfAFriend) {
    constexpr std::uint8_t gunner = 2;
    As("Ada1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    SignIn("Eve1", gunner);
    SignIn("Dan1", gunner);
    // Changes the account that signed in last, so Dan1 has to come after Eve1. His shield is then
    // worth 378 and hers 210.
    server.Change(session, [](Visit& visit) {
        for (auto& skill : visit.PlayedCharacter().Skills) skill.LV = 5;
    });
    Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
    room = Heard<RoomRecord>(NetworkKey::Room).TId;
    for (const auto& [name, team] : {std::pair("Dan1", 1), {"Eve1", 1}, {"Bob1", 2}}) {
        As(name).Ask(NetworkKey::JoinRoom, JoinRoomRequest{room});
        Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{team});
        Ask(NetworkKey::Ready);
    }
    As("Dan1").Ask(NetworkKey::StartMatch, StartMatchRequest{0});
    Pass(secondsUntilStart);

    const auto shields = [this](const std::string& caster) {
        EXPECT_EQ(As(caster).UseSkill(SkillType::Shield), 0);
        auto given = Heard<ShieldBuffNews>(NetworkKey::ShieldBuff).N;
        // Sorted, so that the comparison does not depend on the order in which the two are named.
        std::ranges::sort(given);
        return Join(given.at(0), " ", given.at(1));
    };
    EXPECT_EQ(shields("Dan1"), "Dan1/378 Eve1/378");
    // Her weaker shield must leave his in place on both of them. After 31 seconds his has run out,
    // and hers counts.
    EXPECT_EQ(shields("Eve1"), "Dan1/378 Eve1/378");
    Pass(31);
    EXPECT_EQ(shields("Eve1"), "Dan1/210 Eve1/210");
}

TEST_F(PeopleMatch, WhoHasTwoBowsGoesOnWithTheOneInHisHandAfterASkill) {
    // static lets the lambda, which captures nothing, pass shotgun to std::ranges::find by
    // reference.
    static constexpr int shotgun = 16, bow = 43, secondBow = 2;
    As("Ada1");
    server.Change(session, [](Visit& visit) {
        // One weapon becomes a second bow before the new match begins, so that she enters it with
        // two. The arrows of the skill must then belong to the one she holds, number 2, and not to
        // the first that is found.
        std::ranges::find(visit.PlayedCharacter().Items, shotgun, &Item::Kind)->Kind = bow;
    });
    Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    Begin("TEAM_DEATH_PRACTICE");
    Pass(safeSeconds);
    As("Ada1").Do(NetworkKey::SwitchWeapon, SwitchWeaponRequest{secondBow});
    EXPECT_EQ(UseSkill(SkillType::Rain_Of_Arrow), 0);
    Fire();
    EXPECT_GE(Hit("Bob1", 1, secondBow), 0) << "its arrows hurt nobody";
}

TEST_F(PeopleMatch, ThePoisonOfADaggerBitesSixTimes) {
    constexpr int dagger = 2;
    BeginBesideBob("Dan1", 3);
    As("Bob1").Do(NetworkKey::SwitchWeapon, SwitchWeaponRequest{1});
    As("Dan1").Do(NetworkKey::SwitchWeapon, SwitchWeaponRequest{1});
    // The stab names the dagger although he holds weapon 1, and it counts through the skill:
    // before it is used, neither the stab nor a bite is accepted.
    const auto stab = [&] { return Hit("Bob1", 1, dagger, 0, HitKind::BySpurt); };
    EXPECT_EQ(stab(), -1);
    EXPECT_EQ(HitBySkill(HitKind::ByBite), -1);
    EXPECT_EQ(UseSkill(SkillType::Spurt), 0);
    EXPECT_GT(stab(), 0);
    EXPECT_TRUE(HasHeard(NetworkKey::PoisonDebuff));
    EXPECT_EQ(stab(), -1);
    int bites = 0;
    // A hundred claims in 20 seconds, far more than the poison has bites. Exactly six may do harm,
    // however often his client asks.
    for (int i = 0; i < 100; ++i) {
        Pass(0.2);
        bites += HitBySkill(HitKind::ByBite) > 0;
    }
    EXPECT_EQ(bites, 6);
}

TEST_F(PeopleMatch, MedicineEndsPoison) {
    static constexpr int dagger = 2, kit = 106;
    As("Bob1");
    server.Change(session, [](Visit& visit) {
        // Bob1's kit becomes the antidote before BeginBesideBob starts the match in which he needs
        // it, and keeps its slot.
        std::ranges::find(visit.PlayedCharacter().Items, kit, &Item::Kind)->Kind = antidote;
    });
    BeginBesideBob("Dan1", 3);
    UseSkill(SkillType::Spurt);
    EXPECT_GT(Hit("Bob1", 1, dagger, 0, HitKind::BySpurt), 0);
    EXPECT_GT(HitBySkill(HitKind::ByBite), 0);
    // As runs before Carried is evaluated, which C++17 guarantees, so the antidote is looked up
    // among Bob1's things and not Dan1's.
    As("Bob1").Do(NetworkKey::UseItem, Carried(antidote));
    Pass(2);
    EXPECT_EQ(As("Dan1").HitBySkill(HitKind::ByBite), -1);
}

TEST_F(PeopleMatch, WhoRollsAgainAndAgainIsSeenAllTheWay) {
    BeginBesideBob("Eve1", 2);  // the slowest class
    const float run = Settings().CRS[1] * runForwards;
    float way = 1;
    for (int i = 0; i < 200; ++i) {
        Pass(0.1);
        // Rolls for 5 of each 21 steps and runs for the other 16: half a second of rolling, then
        // 1.6 of running. Over 20 seconds each step must be passed on, so the faster rolls may not
        // add up to a refusal.
        way += 0.1f * (i % 21 < 5 ? spinSpeed : run);
        ASSERT_TRUE(Move(places["Bob1"] + Vec3{way})) << i;
    }
}

TEST_F(PeopleMatch, WingsCarryWhoHasThemAndNeedRest) {
    constexpr auto flyForward = "&102";
    /// How far he comes in five seconds at 8 metres a second, which nobody runs.
    const auto fly = [&](const std::string& name) {
        As(name);
        const int team = name == "Bob1" ? 2 : 1;
        float way = 0;
        for (int i = 1; i <= 50; ++i) {
            Pass(0.1);
            const float next = static_cast<float>(i) * 0.8f;
            // The request to fly goes with the first sample alone. way takes over a step when the
            // others see it, so it ends at the last accepted place: 50 steps of 0.8 metres are 40
            // when none is refused.
            if (Move(places[name] + Vec3{next}, team, 0, i == 1 ? flyForward : "")) way = next;
        }
        // The next flight starts where this one ended, or its first step would be a jump back.
        places[name] = places[name] + Vec3{way};
        return way;
    };
    As("Ada1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    Own(62);
    server.Change(session, [](Visit& visit) { visit.account.Current()->Items.back().Slot = 10; });
    Begin("TEAM_DEATH_PRACTICE");
    EXPECT_FLOAT_EQ(fly("Ada1"), 40);
    // Without a rest the wings do not carry her the whole way again, and Bob1, who has none, does
    // not get that far either.
    EXPECT_LT(fly("Ada1"), 35);
    EXPECT_LT(fly("Bob1"), 35);
}

TEST_F(PeopleMatch, AZoneIsTakenAndHeldUntilItIsWon) {
    As("Ada1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    Begin("CONTENTION_PRACTICE");
    const Vec3 zone;  // of the first map
    Pass(30);
    Stay("Ada1", zone, 1);
    // Alone in the zone, she adds 60 a second: 60 after one second and 180 after three, when it
    // belongs to team 1.
    EXPECT_EQ(Heard<ContentionCaptureNews>(NetworkKey::ContentionCapture).TC1, 60);
    Stay("Ada1", zone, 2);
    EXPECT_EQ(Heard<ContentionCaptureNews>(NetworkKey::ContentionCapture).TC1, 180);
    EXPECT_EQ(Heard<ContentionScoreNews>(NetworkKey::ContentionScore).N, std::vector<std::string>{"Ada1/50"});
    EXPECT_EQ(State().Zone.TC1, 180);
    EXPECT_EQ(State().ZoneOwner, 1);
    // The team has to hold it for 150 seconds, counted downwards, so 1 is left after 149. The last
    // state shows 0 for team 1 and the untouched 150 for team 2.
    Pass(149);  // it stays theirs, whoever is there
    EXPECT_EQ(Heard<ContentionScoreNews>(NetworkKey::ContentionScore).TH1, 1);
    heard.clear();
    Pass(2);
    EXPECT_EQ(Heard<MatchResultNews>(NetworkKey::MatchResult).W, MatchWinner::Team_Win_1);
    const auto last = Heard<MatchStateReply>(NetworkKey::MatchState);  // for who has missed some of it
    EXPECT_EQ(last.Score1, 0);
    EXPECT_EQ(last.Score2, 150);
}

TEST_F(PeopleMatch, FlagsBringPointsUntilSomebodyElseTakesThem) {
    As("Ada1").Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    Begin("OCCUPY_PRACTICE");
    const Vec3 flag{-7.6f, 0, 15.8f};  // the first one of the first map
    Pass(30);
    Stay("Ada1", flag, 20);
    const auto flags = Heard<OccupyFlagsNews>(NetworkKey::OccupyFlags);
    EXPECT_EQ(flags.TO1, (std::vector<std::int16_t>{100, 0, 0, 0}));
    EXPECT_EQ(Heard<OccupyScorersNews>(NetworkKey::OccupyScorers).N, std::vector<std::string>{"Ada1/50"});
    EXPECT_NEAR(Heard<OccupyScoreNews>(NetworkKey::OccupyScore).PO1, 60, 3);
    EXPECT_EQ(State().Flags.TO1, flags.TO1);

    // His program has ended: his body stays there, and holds nothing.
    Pass(10);
    // Ada1 has sent nothing for ten seconds and no longer defends the flag. Bob1 needs ten seconds
    // to bring her team's 100 down to 0 and ten more to raise his own to 100.
    Stay("Bob1", flag, 10);
    EXPECT_EQ(Heard<OccupyFlagsNews>(NetworkKey::OccupyFlags).TO1[0], 0);
    Stay("Bob1", flag, 10);
    EXPECT_EQ(Heard<OccupyFlagsNews>(NetworkKey::OccupyFlags).TO2[0], 100);
    // Held for the rest of the match, the flag brings team 2 past the points that team 1 has
    // gathered.
    Pass(300);
    EXPECT_EQ(Heard<MatchResultNews>(NetworkKey::MatchResult).W, MatchWinner::Team_Win_2);
}

TEST_F(PeopleMatch, WhoSearchesTheSameModeMeets) {
    for (const auto name : {"Ada1", "Bob1"}) As(name).Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    for (const auto name : {"Cem1", "Ada1", "Bob1"}) {
        Pass(5);
        // name is a plain pointer, so one side is made a std::string to compare the text and not
        // the addresses.
        As(name).Ask(NetworkKey::AutoMatch,
                     AutoMatchRequest{name == std::string("Cem1") ? "CONTENTION" : "OCCUPY"});
    }
    const auto match = Heard<RoomRecord>(NetworkKey::Room);
    EXPECT_EQ(match.GameMode, GameMode::OCCUPY);
    ASSERT_EQ(match.P.size(), 2u);
    EXPECT_NE(match.P[0]->TI, match.P[1]->TI);
    EXPECT_EQ(match.S, RoomState::Waiting);
    SignIn("Dan1");
    Ask(NetworkKey::AutoMatch, AutoMatchRequest{"RANDOM"});  // a beginner, for whom zones are too early
    heard.clear();
    Pass(20);
    // Cem1 still waits for CONTENTION, but a beginner's RANDOM must not lead there.
    EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).GameMode, GameMode::TEAM_DEATH);
    Pass(60);
    EXPECT_EQ(Heard<Respond>(NetworkKey::MatchFound).EC, 12);  // Cem1 is told that nobody came

    As("Cem1").Ask(NetworkKey::AutoMatch, AutoMatchRequest{"CONTENTION"});
    SignIn("Eve1");
    server.Change(session, [](Visit& visit) { visit.account.Current()->Experience = 100'000; });
    Ask(NetworkKey::AutoMatch, AutoMatchRequest{"RANDOM"});
    // With enough experience RANDOM may lead to a zone, and Eve1 meets the waiting Cem1 at once.
    EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).GameMode, GameMode::CONTENTION);

    EXPECT_EQ(As("Ada1").Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}).EC, 0);
    // The search itself is answered with 0. That she is already in a match comes afterwards, as
    // the code in a room message.
    EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).EC, 50);  // he plays already
    Pass(20);
    EXPECT_EQ(Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2}).EC, 0);
    // Unlike a room opened by friends, a match found by searching gives reward cards.
    EXPECT_FALSE(Heard<MatchResultNews>(NetworkKey::MatchResult).LP.at(0)->RW.empty());
}

TEST_F(PeopleMatch, WhoSearchesComesIntoAMatchThatGoesOnUntilItIsHalfOver) {
    for (const auto name : {"Ada1", "Bob1"}) As(name).Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{2});
    const auto search = [this](const std::string& name) {
        SignIn(name);
        EXPECT_EQ(Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}).EC, 0);
        return server.rooms.Of(Player().Id);
    };
    search("Ada1");
    const auto match = search("Bob1");
    // Nobody calls Announce here, so start is set by hand for the clock that Move sends.
    start = now + TimeSpan::FromSeconds(secondsUntilStart);
    for (int seconds = 0; seconds < 40; ++seconds) Pass(1);
    EXPECT_EQ(search("Dan1"), match);
    EXPECT_TRUE(HasHeard(NetworkKey::PlayerJoined));
    const auto told = Heard<RoomRecord>(NetworkKey::Room);
    EXPECT_EQ(told.S, RoomState::Playing);
    ASSERT_EQ(told.P.size(), 3u);
    const auto spawn = Ask<SpawnInfoReply>(NetworkKey::SpawnInfo);
    EXPECT_GT(spawn.HP, 0);
    const Vec3 place{spawn.SP.at(0), spawn.SP.at(1), spawn.SP.at(2)};
    // The newcomer begins where SpawnInfo puts him, and his first movement is measured from there.
    EXPECT_FALSE(Move(place + Vec3{20}, told.P[2]->TI));
    EXPECT_TRUE(Move(place, told.P[2]->TI));
    search("Eve1");
    // Dan1 made it three, so Eve1 must go to the other team to make it two against two.
    EXPECT_NE(Heard<RoomRecord>(NetworkKey::Room).P.at(3)->TI, told.P[2]->TI);
    for (const auto name : {"Ada1", "Bob1"}) As(name).Move(place, 1);  // they are there
    Pass(80);
    for (const auto name : {"Ada1", "Bob1"}) As(name).Move(place, 1);
    // 40, 80 and 50 seconds have passed since the two met. The match is now more than half over,
    // and Fay1 must not be put into it.
    Pass(50);
    EXPECT_NE(search("Fay1"), match);
}

}  // namespace
