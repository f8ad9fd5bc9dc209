/*
 * Plays whole matches without a server: requests sent through the session are answered by
 * ServerFake, and the tests read the outcome from Gameplay::Current, its score book, the session
 * and the quests. Dummies stand in for the players and simply take over the state they are told.
 * The fixture sets up session, scene, match and dummies in that order, starts the game and then
 * sets state and time by hand. Tests that change what is read at the start of a game trigger
 * Gameplay_Start_New_Game again. SlowServer replaces the fake where a report of a result must stay
 * unanswered.
 */
#include "engine/content/content.h"
#include "engine/object/scene_file.h"
#include "engine/physics/body.h"
#include "engine/storage/preferences.h"
#include "game/core/pool_manager.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/sign_in_records.h"
#include "game/data/skill_records.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/match_layers.h"
#include "game/match/match_timer.h"
#include "game/match/player_entry.h"
#include "game/match/player_in_gameplay.h"
#include "game/offline/server_fake.h"
#include "game/player/player_controller_attacked.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/reconnect_popup.h"
#include "game/ui/ui_manager.h"
#include "game/weapons/bullet.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/weapon_knife.h"
#include "tests/game/net/player_test.h"
#include "tests/temporary_folder.h"

/// Stands where it is put and takes what comes.
class Dummy : public Component, public IPlayerInGameplay {
public:
    int PlayerKind() const override { return kind; }
    Ref<Object> RootTransform() const override { return object; }
    Task<> SpawnAsync(std::string, Vec3, Vec3) override { co_return; }
    void Respawn(const std::string&, Vec3, Vec3) override {}
    // Hits from the own side change nothing. True is returned for the hit that kills, not for a
    // mere wound.
    bool TakeHit(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>&, bool fromEnemy) override {
        return fromEnemy && Lose(hit.HP, PlayerLifeState::Die_By_Shoot);
    }
    bool TakeFallDamage(int hp) override { return Lose(hp, PlayerLifeState::Die_By_Falling); }
    void Heal(int, int, float hp, bool) override { Hp = hp; }
    void HealByMachine(int hp) override { Hp = static_cast<float>(hp); }
    void HealBySkill(int hp) override { Hp = static_cast<float>(hp); }
    void ApplyBuff(BuffType type, float) override { buffs.push_back(type); }
    // Buffs are added and not taken away again, so a test can ask for them at any later time.
    bool HasBuff(BuffType type) const override { return std::ranges::count(buffs, type) > 0; }
    void PlayFootstepSound() override {}
    // Keeps where the wave came from, which tells a test both that it arrived and from whose
    // place.
    void PushBackByShockWave(int, Vec3 origin, float) override { pushedFrom = origin; }
    void PushBackByTransfer(Vec3) override { ++pushes; }
    void PushBackByExplosion(Vec3, bool) override { ++pushes; }
    void ReloadWeapon(int, float) override {}

    // Brings the dummy back with full health; to be called after MaxHp is changed too, since that
    // alone leaves Hp as it was.
    void Live() {
        Hp = static_cast<float>(MaxHp);
        LifeState = PlayerLifeState::Alive;
    }

    using IPlayerInGameplay::bodyColliders;
    using IPlayerInGameplay::UseHealMachinesInRange;

    // The fixture changes this for Lan, who is the local player.
    int kind = KindBot;
    int pushes = 0;
    Vec3 pushedFrom;
    std::vector<BuffType> buffs;

private:
    // Takes the health that is left, not the loss: 50 sets Hp to 50 and returns false, while 0 or
    // less sets it to 0, notes the kind of death and returns true.
    bool Lose(int hp, PlayerLifeState death) {
        Hp = static_cast<float>(std::max(hp, 0));
        if (hp < 1) LifeState = death;
        return hp < 1;
    }
};

COMPONENT(Dummy)

/// Is told how matches have ended, and has not answered yet.
class SlowServer : public ServerSubstitute {
public:
    // Takes nothing but reports of results. It counts them and stays silent, so the tests hand in
    // the answer themselves with Receive().
    bool HasHandler(int key) const override { return key == NetworkKey::OfflineResult; }
    void HandleRequest(int, const Any&) override { ++reports; }
    void ResetState() override {}
    int reports = 0;
};

COMPONENT(SlowServer)

/// A team fight of one player against nine dummies. All shots do 100 damage.
class OfflineMatchTest : public PlayerTest {
protected:
    OfflineMatchTest() {
        GameManager::CurrentGameMode = GameMode::TEAM_DEATH;
        session->serverFake = session->object->Add<ServerFake>();
        Object::Create("manager")->Add<GameManager>();
        RunFrames(1);
        ChangeSceneManager::CurrentSceneType = SceneType::Gameplay;
        GameEventHub::Trigger(GameEvent::Start_Change_Scene);

        session->CurrentRoomState = RoomState::Playing;
        session->MatchStartTime = NetworkManager::GetServerTime();
        // Ten seconds more than the 300 that the match is given to play below.
        session->MatchDurationSeconds = 310;
        session->BotCount = 9;
        player->TI = 1;
        session->PlayersInRoom["Lan"] = player;
        for (int i = 1; i <= 9; ++i) {
            const auto bot = session->PlayersInRoom["Bot" + std::to_string(i)] = Share<CharacterRecord>();
            bot->N = "Bot" + std::to_string(i);
            // Odd numbers fall into team 2 and even ones into team 1, so Lan with Bot2, 4, 6 and 8
            // faces five enemies.
            bot->TI = i % 2 + 1;
            bot->IsBot = true;
        }
        Object::Create("map")->Add<MapInfo>();
        BuildFromFile("Gameplay/Match.prefab", World::Scene());
        AppState::HasServer = false;
        // The dummies are entered as players before the game starts, so that its start already
        // finds them.
        for (const auto& [name, data] : session->PlayersInRoom) AddDummy(*data);
        Find("Lan").kind = IPlayerInGameplay::KindLocalPlayer;
        GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
        Gameplay::Current->State = GameplayState::Playing;
        Gameplay::Current->TimeLeft = 300;
    }
    ~OfflineMatchTest() override {
        // Events and AppState outlive the test, so they are put back here, and errors still in the
        // log are taken out. Otherwise the next test would begin with them.
        GameEventHub::ClearAll();
        GameEventHub::ClearEvent(GameEvent::Start_Change_Scene);
        AppState::HasServer = true;
        TakeLoggedErrors();
    }

    void AddDummy(const CharacterRecord& data) {
        const auto dummy = Object::Create(data.N)->Add<Dummy>();
        dummy->Nickname = data.N;
        dummy->TeamId = data.TI;
        dummy->MaxHp = 100;
        dummy->Live();
        const auto gun = dummy->object->Add<WeaponKnife>();
        gun->Item = Share<ItemRecord>();
        gun->Item->DM = 100;
        gun->Item->RE = 50;
        gun->Item->DD = 1;
        dummy->Weapons = {gun};
        Gameplay::Current->Players[data.N] = dummy;
    }
    static Dummy& Find(const std::string& name) {
        // The cast is not checked: the player must be there, and must be one of the dummies that
        // AddDummy() made.
        return static_cast<Dummy&>(*Gameplay::Current->FindPlayer(name));
    }
    // Throws when the player has no score, so a missing entry is not taken for a score of zero.
    static ScoreRecord& Score(const std::string& name) { return *Gameplay::Current->Book.scores.at(name); }

    /// Bot1, 3, 5, 7 and 9 are the enemies of Lan and his friends.
    void Shoot(const std::string& shooter, const std::string& victim) {
        // Lan's hits go out under the key of the local player and without a shooter's name; those
        // of the bots need another key and carry the name. The outcome can be read as soon as this
        // returns.
        const bool isBot = shooter != "Lan";
        session->SendDataToServer(
            isBot ? NetworkKey::BotHitPlayer : NetworkKey::HitPlayer,
            HitPlayerRequest{.I = -1, .PA = victim, .SP = "0/0/0", .N = isBot ? shooter : ""}, {}, 5, 1);
    }
};

// The answer to a hit comes before the report of it returns.
TEST_F(OfflineMatchTest, EachBulletGoesToItsPoolOnce) {
    const auto target = Find("Bot1").object;
    target->Add<Body>();
    target->Add<PlayerControllerAttacked>();
    target->SetPosition({0, 0, 5});
    // Gives the enemy a body on the layer of players, 5 ahead, for the bullet to meet.
    const auto part = target->Add<SphereCollider>();
    part->layer = static_cast<int>(MatchLayer::PlayerBody);
    Find("Bot1").bodyColliders = {part};
    const auto loading = Content::Load("projectiles/bullet.prefab");
    // A frame without time lets the loading finish before its result is taken.
    RunFrames(1, 0);
    const auto original = (*loading.Result())->Get<Bullet>();

    const auto bullet = PoolManager::GetPooledComponent(original);
    bullet->object->SetActive(true);
    bullet->Launch(0, Gameplay::Current->FindPlayer("Lan"));
    RunFrames(3, 0.02f);
    EXPECT_LT(Find("Bot1").Hp, 100);
    EXPECT_FALSE(bullet->object->IsActive());
    // The first request gives back the bullet that has just hit, so it was returned. The second
    // must give another one: a bullet returned twice would be handed out twice.
    EXPECT_EQ(PoolManager::GetPooledComponent(original), bullet);
    EXPECT_NE(PoolManager::GetPooledComponent(original), bullet);
    // The pool outlives the test, and its objects belong to this scene.
    PoolManager::Reset();
}

TEST_F(OfflineMatchTest, EachQuestCountsAnEventOnce) {
    const auto quests = session->DailyQuestRespondData = Share<DailyQuestsReply>();
    // Two quests with the same ID, of which one has progress already, so both must follow the same
    // event without disturbing each other.
    for (const int before : {3, 0})
        quests->ITQ.push_back(Share(QuestRecord{.L = 1, .ID = 6, .Parameter = before}));
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    for (int i = 0; i < 2; ++i) {
        GameEventHub::Trigger(GameEvent::Daily_Quest_Kill,
                              CountedEventArgs{.Event = GameEvent::Daily_Quest_Kill});
    }
    // Brings the match to its end before the quests are read.
    Gameplay::Current->TimeLeft = 0;
    session->MatchDurationSeconds = 0;
    RunFrames(2);
    // The two events are added to what was there: 3 + 2 = 5 here and 0 + 2 = 2 below.
    EXPECT_EQ(quests->ITQ[0]->P, "6=5");
    EXPECT_EQ(quests->ITQ[1]->P, "6=2");
}

TEST_F(OfflineMatchTest, TheFirstMatchAfterMidnightCountsForTheNewQuests) {
    session->DailyQuestRespondData = Share<DailyQuestsReply>();  // of yesterday
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    // The new quests arrive after the game has started, and the event that follows must count for
    // them and not for the list known at the start.
    Receive(NetworkKey::DailyQuests, R"({"EC":0,"ITQ":[{"L":1,"M":"RANDOM","P":"6=0","C":"6=10"}]})");
    GameEventHub::Trigger(GameEvent::Daily_Quest_Kill,
                          CountedEventArgs{.Event = GameEvent::Daily_Quest_Kill});
    Gameplay::Current->TimeLeft = 0;
    session->MatchDurationSeconds = 0;
    RunFrames(2);
    EXPECT_EQ(session->DailyQuestRespondData->ITQ.at(0)->P, "6=1");
}

TEST_F(OfflineMatchTest, EndsOnceTheServerKnowsThePlayerAgain) {
    ReconnectPopup::IsReconnecting = true;
    Gameplay::Current->TimeLeft = 0;
    session->MatchDurationSeconds = 0;
    // The time is up, but while the player is reconnecting the end has to wait; it follows within
    // two frames once the flag is gone.
    RunFrames(2);
    EXPECT_FALSE(session->MatchResultRespondData) << "it would never be paid";
    ReconnectPopup::IsReconnecting = false;
    RunFrames(2);
    EXPECT_TRUE(session->MatchResultRespondData);
}

// The program has ended meanwhile, or the connection was lost for long.
TEST_F(OfflineMatchTest, WhoComesBackIntoItHasLostNothing) {
    const TemporaryFolder folder;
    Preferences::Open(folder.path);
    RoomRecord room;
    room.Uuid = "room";
    room.S = RoomState::Playing;
    room.TM = 310;
    // Describes the same players as the fixture's session, so that the room coming from the server
    // fits the match in progress.
    for (const auto& [name, data] : session->PlayersInRoom) {
        const auto entry = room.P.emplace_back(Share<RoomPlayerRecord>());
        entry->N = name;
        entry->TI = data->TI;
        if (data->IsBot) entry->SX = RoomPlayerRecord::bot;
    }
    const auto quests = session->DailyQuestRespondData = Share<DailyQuestsReply>();
    quests->ITQ.push_back(Share(QuestRecord{.L = 1, .ID = 6, .Parameter = 3}));
    // One entry into the match: the room arrives, the game starts, then one kill and one event for
    // the quest follow.
    const auto enterAndKill = [&](const std::string& victim) {
        GameEventHub::ClearEvent(GameEvent::Daily_Quest_Kill);  // as a change of scenes does
        Receive(NetworkKey::Room, ToJson(room));
        GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
        Shoot("Lan", victim);
        GameEventHub::Trigger(GameEvent::Daily_Quest_Kill,
                              CountedEventArgs{.Event = GameEvent::Daily_Quest_Kill});
    };
    enterAndKill("Bot1");
    // Gives the match some seconds in which it is saved, before the second entry has to restore
    // it.
    RunFrames(4, 1);
    while (!std::filesystem::exists(folder.path + "/match.json"))
        RunFrames(1, 0);  // another thread writes it

    enterAndKill("Bot3");
    EXPECT_EQ(player->ScoreLastBattle->K, 1);
    // One kill before the interruption and one after it; a match begun from nothing would stand at
    // 1.
    EXPECT_EQ(Gameplay::Current->TeamScore1, 2);
    Gameplay::Current->TimeLeft = 0;
    session->MatchDurationSeconds = 0;
    RunFrames(2);
    // 3 from before the match and one event from each of the two entries make 5.
    EXPECT_EQ(quests->ITQ[0]->P, "6=5");
    // Turns the preferences away from the folder before it goes out of scope.
    Preferences::Open("");
}

TEST_F(OfflineMatchTest, WhoHasLeftStaysOffTheScoreboard) {
    const auto& scores = Gameplay::Current->Book.scores;
    Receive(NetworkKey::PlayerLeft, R"({"N": "Bot1"})");
    EXPECT_FALSE(scores.contains("Bot1"));
    // A newcomer changes the scoreboard, which must not bring back the one who left before.
    Receive(NetworkKey::PlayerInfo, R"({"P": {"N": "Bob", "TI": 1, "WE": "3|0|1"}})");
    EXPECT_TRUE(scores.contains("Bob"));
    EXPECT_FALSE(scores.contains("Bot1"));
}

TEST_F(OfflineMatchTest, WhoLeavesWhileTheHeroIsStillMadeIsGoneToo) {
    // In both states the match is not being played yet, and still the score and the player himself
    // must go.
    for (const auto& [state, name] :
         {std::pair(GameplayState::None, "Bot1"), {GameplayState::Init, "Bot2"}}) {
        Gameplay::Current->State = state;
        Receive(NetworkKey::PlayerLeft, Join(R"({"N": ")", name, R"("})"));
        EXPECT_FALSE(Gameplay::Current->Book.scores.contains(name));
        EXPECT_FALSE(Gameplay::Current->FindPlayer(name)) << "he would stand there until the end";
    }
}

TEST_F(OfflineMatchTest, WhoLeavesWhileTheMatchLoadsHasNoScore) {
    // Without a controller nobody in the scene can act on the news; the match built afterwards has
    // to find out that Bot1 is gone.
    GameplayController::Instance->object->Destroy();
    RunFrames(1);
    Receive(NetworkKey::PlayerLeft, R"({"N": "Bot1"})");
    BuildFromFile("Gameplay/Match.prefab", World::Scene());
    // Bot2 shows that the scores were filled in at all, without which the next check would prove
    // nothing.
    EXPECT_TRUE(Gameplay::Current->Book.scores.contains("Bot2"));
    EXPECT_FALSE(Gameplay::Current->Book.scores.contains("Bot1"));
}

TEST_F(OfflineMatchTest, CountsKillsAssistsAndRevenge) {
    Shoot("Lan", "Bot2");  // a friend
    EXPECT_EQ(Find("Bot2").Hp, 100);

    // With 1000 health Bot1 survives the 100 of his first hit, so that Bot2 has helped without
    // killing.
    Find("Bot1").MaxHp = 1000;
    Find("Bot1").Live();
    Shoot("Bot2", "Bot1");  // helps
    // Less than one shot takes, so the next one from Lan kills.
    Find("Bot1").Hp = 50;
    Shoot("Lan", "Bot1");
    EXPECT_EQ(Find("Bot1").LifeState, PlayerLifeState::Die_By_Shoot);
    EXPECT_EQ(Score("Lan").K, 1);
    EXPECT_EQ(Score("Bot1").D, 1);
    EXPECT_EQ(Score("Bot2").A, 1);
    EXPECT_EQ(Gameplay::Current->TeamScore1, 1);
    const int points = Score("Lan").MP;
    Shoot("Lan", "Bot1");  // he is dead already
    EXPECT_EQ(Score("Lan").MP, points);

    // One shot is enough for the 100 health of Lan, and his killer is remembered for the revenge.
    Shoot("Bot3", "Lan");
    EXPECT_EQ(Gameplay::Current->TeamScore2, 1);
    EXPECT_EQ(Gameplay::Current->LocalPlayerKiller, Gameplay::Current->FindPlayer("Bot3"));
    Find("Lan").Live();
    Shoot("Lan", "Bot3");
    // Killing the killer clears the memory, so the revenge is paid once.
    EXPECT_FALSE(Gameplay::Current->LocalPlayerKiller);
    EXPECT_GE(Score("Lan").MP - points, 55 + 45);  // a kill and a revenge
}

TEST_F(OfflineMatchTest, WhatIsWornActsAndWhoComesBackIsSafe) {
    const auto ring = Share<ItemRecord>();
    ring->MainItemType = MainItemType::Rings;
    ring->ItemPluses = {{"armor", 400}, {"recovery", 10}};
    session->PlayersInRoom.at("Bot1")->WE = {ring};
    // Starts the game again with the ring already worn, so that its pluses count.
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    auto& bot = Find("Bot1");
    bot.MaxHp = 1000;
    bot.Live();
    Shoot("Lan", "Bot1");
    // Armor of 400 halves the 100 of a shot: 1000 - 50 = 950.
    EXPECT_EQ(bot.Hp, 950);
    RunFrames(51);
    // The ring's recovery has given its 10 once within these frames.
    EXPECT_EQ(bot.Hp, 960);

    bot.IsImmortal = true;
    Shoot("Lan", "Bot1");
    EXPECT_EQ(bot.Hp, 960);
    Shoot("Bot1", "Lan");  // he gives it up by that
    Shoot("Lan", "Bot1");
    // Now the halved shot hits again: 960 - 50 = 910. Before Bot1 fired himself, the same shot
    // took nothing.
    EXPECT_EQ(bot.Hp, 910);
}

TEST_F(OfflineMatchTest, EndsOnceWhenATeamHasWon) {
    // Two points are enough to win here.
    RemoteConfigManager::Config->MTDSM = 2;
    int ends = 0;
    GameEventHub::Register(GameEvent::Gameplay_Over, {GameplayController::Instance, [&] { ++ends; }});
    Shoot("Lan", "Bot1");
    EXPECT_EQ(ends, 0);
    Shoot("Lan", "Bot3");
    // This hit comes after the deciding second kill. It must neither end the match again nor raise
    // Lan's kills above 2.
    Shoot("Lan", "Bot5");
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(Gameplay::Current->State, GameplayState::GameOver);
    const auto result = session->MatchResultRespondData;
    EXPECT_EQ(result->W, MatchWinner::Team_Win_1);
    EXPECT_EQ(result->GameOverResult, GameOverResult::Win_MVP);
    EXPECT_EQ(result->LocalPlayerScore->K, 2);
}

TEST_F(OfflineMatchTest, EndsWhenTheTimeIsUp) {
    Gameplay::Current->TimeLeft = 0.1f;
    session->MatchDurationSeconds = 0;
    RunFrames(2);
    EXPECT_EQ(Gameplay::Current->State, GameplayState::GameOver);
    // Nobody has scored, so neither team wins.
    EXPECT_EQ(session->MatchResultRespondData->W, MatchWinner::Draw);
}

// After it the server would be asked for a place, and refuse it once the time is up there.
TEST_F(OfflineMatchTest, NoCountdownFollowsWhenItHasBegunWhileItLoaded) {
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_LoadSuccess;
    AppState::MatchStartTime = NetworkManager::GetServerTime() + TimeSpan::FromSeconds(1);
    EXPECT_NO_THROW(GameManager::Instance->OnMatchSceneReady()) << "nobody is there to show it";
}

// The server, which waits for the report, tells a longer time when the match has already begun.
TEST_F(OfflineMatchTest, LastsFiveMinutes) {
    Receive(NetworkKey::MatchTime, ToJson(MatchTimeNews{.TimeMatch = 310}));
    MatchTimer::Synchronise();
    EXPECT_EQ(Gameplay::Current->TimeLeft, 300);
}

TEST_F(OfflineMatchTest, ItsClockWaitsForWhoIsCalledAway) {
    // The start lies two minutes back, yet the clock must begin at 0 and not at 120.
    session->MatchStartTime = NetworkManager::GetServerTime() - TimeSpan::FromSeconds(120);  // he was loading
    MatchTimer::Synchronise();
    EXPECT_EQ(Gameplay::Current->MatchClock, 0);
    RunFrames(10, 0.1f);
    // Ten frames of 0.1 make one second of play; the 60 seconds away must not be added, so the
    // clock stays near 1 and does not read 61.
    Time::Skip(60);
    PlayerEntry::Instance->CompleteReconnect(true, {});
    EXPECT_NEAR(Gameplay::Current->MatchClock, 1, 0.5f);
}

TEST_F(OfflineMatchTest, ItIsStillTheSameWhenTheServerHasCeasedToWaitForIt) {
    session->MatchId = 5;
    // The reply to the login names no match, and that must not wipe out the one still being played
    // here.
    Receive(NetworkKey::Login, R"({"UId":7,"P":[{"Id":7,"N":"Lan","CID":2}]})");
    EXPECT_EQ(session->MatchId, 5) << "by which its scores are kept";
}

TEST_F(OfflineMatchTest, AResultWithoutAnAnswerIsSentAgainDuringTheNextMatch) {
    const auto server = session->object->Add<SlowServer>();
    session->serverFake = server;
    session->MatchId = 5;
    session->MatchDurationSeconds = 0;
    RunFrames(2);
    EXPECT_EQ(server->reports, 1);

    // The next match begins while the report of the first is still unanswered.
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    const auto signIn = [&] {
        session->MatchId = 6;
        Receive(NetworkKey::Login, R"({"EC":0})");
        EXPECT_EQ(session->MatchId, 6) << "this one is not over";
    };
    signIn();
    // Signing in sends the old report once more, under which the number of the running match must
    // not suffer.
    EXPECT_EQ(server->reports, 2);
    Receive(NetworkKey::OfflineResult, R"({"EC":0})");
    signIn();
    // After the answer there is nothing left to send, so another login leaves the count at 2.
    EXPECT_EQ(server->reports, 2);
}

TEST_F(OfflineMatchTest, AResultIsSentUntilTheServerHasJudgedIt) {
    const auto server = session->object->Add<SlowServer>();
    session->serverFake = server;
    session->MatchDurationSeconds = 0;
    RunFrames(2);
    // The count includes the first report. CannotDoNow lets it be sent again within twelve
    // seconds, making 2; BadRequest is a judgement, after which it stays at 2.
    for (const auto& [result, reports] : {std::pair{Reason::CannotDoNow, 2}, {Reason::BadRequest, 2}}) {
        Receive(NetworkKey::OfflineResult, Join(R"({"EC":)", std::to_string(static_cast<int>(result)), "}"));
        RunFrames(12, 1);
        EXPECT_EQ(server->reports, reports);
    }
}

TEST_F(OfflineMatchTest, WhoHasSeenTheEndDoesNotReadInTheLobbyThatHeWasAway) {
    const TemporaryFolder folder;
    Preferences::Open(folder.path);
    session->RoomInfoRespondData = Share<RoomRecord>();
    session->MatchId = 5;
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    RunFrames(4, 1);
    while (!std::filesystem::exists(folder.path + "/match.json"))
        RunFrames(1, 0);  // another thread writes it
    // Replaced after the match was saved and before it ends, so that its report stays open until
    // the lobby.
    session->serverFake = session->object->Add<SlowServer>();
    session->MatchDurationSeconds = 0;
    RunFrames(2);

    // Puts the player back into the lobby, where a late answer could be shown to him.
    session->ResetRoomState();
    ChangeSceneManager::CurrentSceneType = SceneType::Main_Menu;
    UiManager::isReady = true;
    // Drops earlier errors, because the check below wants the log empty.
    TakeLoggedErrors();
    Receive(NetworkKey::Login, R"({"EC":0})");
    Receive(NetworkKey::OfflineResult, R"({"EC":0,"G":7})");
    RunFrames(2);
    EXPECT_EQ(TakeLoggedErrors(), "") << "no toast was asked for";
    // Set back by hand, as this flag is static and would reach the next test.
    UiManager::isReady = false;
    Preferences::Open("");
}

TEST_F(OfflineMatchTest, WhatTheHeroHasLearnedActs) {
    // Enters a skill with one level and one value into the shared data and gives it to the local
    // player. It takes effect with the next start of a game.
    const auto learn = [&](SkillType skill, SkillStatKey stat, float value) {
        const int id = static_cast<int>(skill);
        GameData::SkillData[id] = Share(SkillDatabase{.LevelInfo = {{.Stats = {{stat, value}}}}});
        player->SE.push_back(Share(SkillRecord{.SID = id}));
    };
    // A probability of 100 takes chance out of the test.
    learn(SkillType::Weaken_Point, SkillStatKey::Probability, 100);
    learn(SkillType::Shock_Wave, SkillStatKey::Radius, 5);
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);

    // Both shooters get the same kind of weapon, so that having learned the skill is what tells
    // them apart.
    for (const auto* name : {"Lan", "Bot3"}) Find(name).Weapons[0]->Item->SubItemType = SubItemType::SMG;
    // Enough health to survive the shot, since the buff is looked for afterwards.
    Find("Bot1").MaxHp = 1000;
    Find("Bot1").Live();
    Shoot("Lan", "Bot1");
    EXPECT_TRUE(Find("Bot1").HasBuff(BuffType::Debuff_Weaken_Point));
    Find("Bot2").MaxHp = 1000;
    Find("Bot2").Live();
    Shoot("Bot3", "Bot2");
    EXPECT_FALSE(Find("Bot2").HasBuff(BuffType::Debuff_Weaken_Point));

    Find("Lan").object->SetPosition({3, 0, 0});
    session->SendDataToServer(NetworkKey::UseSkill,
                              UseSkillRequest{.K = static_cast<int>(SkillType::Shock_Wave)}, {}, 5, 1);
    // Bot1 was pushed from x = 3, where Lan stands, so the wave starts at the hero's own place.
    EXPECT_EQ(Find("Bot1").pushedFrom.x, 3);
}

TEST_F(OfflineMatchTest, AHealMachineHealsAllWhoStandAroundIt) {
    const int id = static_cast<int>(SkillType::Machine_Heal);
    GameData::SkillData[id] =
        Share(SkillDatabase{.LevelInfo = {{.Stats = {{SkillStatKey::Total_Hp_Recovery, 600},
                                                     {SkillStatKey::Hp_Recovery_Per_Time, 40}}}}});
    player->SE.push_back(Share(SkillRecord{.SID = id}));
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    session->SendDataToServer(NetworkKey::PlaceMachineHeal, PlaceMachineHealRequest{}, {}, 5, 1);
    const auto machine = Object::Create("machine")->Add<MachineHeal>();
    // The component is switched off and filled by hand, so that nothing but the calls below makes
    // it heal.
    machine->SetEnabled(false);
    machine->OwnerName = "Lan";
    machine->TeamId = 1;
    machine->IsActive = true;
    Gameplay::Current->RegisterMachineHeal(machine);

    // Lan and two bots of his team, which is also the team of the machine.
    const auto hurt = {"Lan", "Bot2", "Bot4"};
    for (const auto* name : hurt) Find(name).Hp = 10;
    for (int i = 0; i < 25; ++i) {  // half a second
        for (const auto* name : hurt) Find(name).UseHealMachinesInRange();
        RunFrames(1, 0.02f);
    }
    // 25 frames of 0.02 are half a second. In it each of them asks 25 times but gets one portion,
    // 10 + 40 = 50, and nobody takes it from the others.
    for (const auto* name : hurt) EXPECT_EQ(Find(name).Hp, 50) << name;
}

TEST_F(OfflineMatchTest, GivesThePointOfAFallToTheOthers) {
    // A height of -14 is still survived; at -15, below, the bot has fallen out of the map.
    session->SendDataToServer(NetworkKey::BotMoved, MoveSamplesRequest{.N = "Bot1", .P = {0, -14, 0}}, {}, 5,
                              1);
    EXPECT_EQ(Find("Bot1").LifeState, PlayerLifeState::Alive);
    session->SendDataToServer(NetworkKey::BotMoved, MoveSamplesRequest{.N = "Bot1", .P = {0, -15, 0}}, {}, 5,
                              1);
    EXPECT_EQ(Find("Bot1").LifeState, PlayerLifeState::Die_By_Falling);
    // Bot1 belongs to team 2, so his fall gives the point to team 1.
    EXPECT_EQ(Gameplay::Current->TeamScore1, 1);

    session->SendDataToServer(NetworkKey::Fall, FallRequest{.H = 255}, {}, 5, 1);
    EXPECT_EQ(Find("Lan").LifeState, PlayerLifeState::Die_By_Falling);
    EXPECT_EQ(Gameplay::Current->TeamScore2, 1);
    Find("Lan").Live();
    Shoot("Lan", "Bot3");  // the server has counted the same
    // One point from the fall of Bot1 and one from this kill; the point for Lan's own fall stays
    // with team 2.
    EXPECT_EQ(Gameplay::Current->TeamScore1, 2);
    EXPECT_EQ(Gameplay::Current->TeamScore2, 1);
}

TEST_F(OfflineMatchTest, WhoThrowsAnEnemyOutOfTheMapHasKilledHim) {
    // The push itself is no shot, but it is remembered: when the victim then falls, the death
    // counts as a kill by the one who pushed.
    HitPlayerRequest dash{
        .W = noWeapon, .I = -1, .PA = "Bot1", .SP = "0/0/0", .B = BodyPart::None, .F = HitKind::ByDash};
    session->SendDataToServer(NetworkKey::HitPlayer, dash, {}, 5, 1);
    session->SendDataToServer(NetworkKey::BotMoved, MoveSamplesRequest{.N = "Bot1", .P = {0, -15, 0}}, {}, 5,
                              1);
    EXPECT_EQ(Find("Bot1").LifeState, PlayerLifeState::Die_By_Shoot);
    EXPECT_EQ(Score("Lan").K, 1);
    EXPECT_EQ(Gameplay::Current->TeamScore1, 1);

    // The same the other way round: a bot pushes Lan, so the request now names its sender and goes
    // out under the key of the bots.
    dash.N = "Bot3";
    dash.PA = "Lan";
    session->SendDataToServer(NetworkKey::BotHitPlayer, dash, {}, 5, 1);
    session->SendDataToServer(NetworkKey::Fall, FallRequest{.H = 255}, {}, 5, 1);
    EXPECT_EQ(Find("Lan").LifeState, PlayerLifeState::Die_By_Shoot);
    EXPECT_EQ(Score("Bot3").K, 1);
    EXPECT_EQ(Gameplay::Current->TeamScore2, 1);
}

TEST_F(OfflineMatchTest, NumbersProjectilesAnew) {
    // Two below the greatest int: the next number is one below it, and the one after that is 0
    // again, so the counter does not overflow.
    Gameplay::Current->Flying.NextBulletId = std::numeric_limits<int>::max() - 2;
    EXPECT_EQ(Gameplay::Current->Flying.RegisterBullet("Lan", nullptr), std::numeric_limits<int>::max() - 1);
    EXPECT_EQ(Gameplay::Current->Flying.RegisterBullet("Lan", nullptr), 0);
}
