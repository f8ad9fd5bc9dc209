// What the client works out from the replies of the server.

#include "game/core/game_event_hub.h"
#include "game/data/friend_records.h"
#include "game/data/game_tables.h"
#include "game/data/match_result_records.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "game/events/race_system.h"
#include "game/net/network_manager.h"
#include "tests/world_test.h"

// Fixture for tests that hand reply records to the client and check what it derives from them.
// NetworkManager keeps the player and its instance in statics, so the constructor fills them
// before a record is initialised; the local player is "me" throughout.
class RepliesTest : public WorldTest {
protected:
    RepliesTest() {
        Object::Create("NetworkManager")->Add<NetworkManager>();
        NetworkManager::PlayerData = Share<CharacterRecord>();
        NetworkManager::PlayerData->N = "me";
        NetworkManager::Instance->ShopRespondData = Share<ShopListReply>();
    }
    // The handlers capture this fixture, while the hub is reached through static calls, so they
    // have to be dropped before the fixture goes.
    ~RepliesTest() override { GameEventHub::ClearAll(); }

    /// The server's time so many hours from now, as text.
    static std::string InHours(double hours) {
        return (NetworkManager::GetServerTime() + TimeSpan::FromSeconds(hours * 3600)).ToString();
    }
    /// How often an event was raised until now.
    int& CountOf(GameEvent event) {
        // One counter serves every event registered here. The caller must keep the result as a
        // reference, since a copy would stay at the value it had on registration.
        GameEventHub::Register(event, {listener, [this] { ++count; }});
        return count;
    }
    static Shared<RankingPlaceRecord> Standing(int rank, std::string name) {
        return Share(RankingPlaceRecord{.rank = rank, .characterName = std::move(name)});
    }

    const Ref<Object> listener = Object::Create("listener");
    int count = 0;
};

TEST_F(RepliesTest, ShopEntriesKnowWhetherTheyAreForSale) {
    // AC is the number allowed and QT the number already taken: with 3 and 1, a free entry adds 2
    // to the shop's count of free items.
    const auto Entry = [](int tab, bool isFree, int bought, std::string last, std::string end = "") {
        OfferRecord entry;
        entry.SS = tab;
        entry.FR = isFree;
        entry.AC = 3;
        entry.QT = bought;
        entry.LB = std::move(last);
        entry.ET = std::move(end);
        entry.SID = 15;
        entry.RES = "x";
        return entry;
    };
    // The last two columns are QT and the shop's free count after Initialize. In tab 3 a purchase
    // 23 hours old still counts, while one 24.1 hours old sets QT back to 0, which makes all 3
    // free again. An entry that isn't free adds nothing either way. An end 0.01 hours ago, 36
    // seconds, hides the entry.
    const struct {
        OfferRecord entry;
        bool isShown;
        int bought, free;
    } cases[] = {
        {Entry(6, false, 1, ""), true, 1, 0},
        {Entry(6, false, 1, "", InHours(-0.01)), false, 1, 0},
        {Entry(6, false, 1, "", InHours(1)), true, 1, 0},
        {Entry(6, true, 1, ""), true, 1, 2},
        {Entry(3, true, 3, InHours(-23)), true, 3, 0},
        {Entry(3, true, 3, InHours(-24.1)), true, 0, 3},
        {Entry(3, false, 3, InHours(-24.1)), true, 0, 0},
    };
    // Each entry is taken by value because Initialize changes it, and the shop's count starts from
    // 0 again so that the cases don't add up.
    for (auto [entry, isShown, bought, free] : cases) {
        NetworkManager::Instance->ShopRespondData->NumberItemFreeInShop = 0;
        EXPECT_EQ(entry.Initialize(), isShown);
        EXPECT_EQ(entry.QT, bought);
        EXPECT_EQ(NetworkManager::Instance->ShopRespondData->NumberItemFreeInShop, free);
        // Information is read only for entries that are shown; a hidden one compares 15 with
        // itself. RES holds no number here, and the id expected is that of SID.
        EXPECT_EQ(isShown ? entry.Information->ResourceAssetId : 15, 15);
    }
    OfferRecord banner = Entry(1, false, 0, "");
    // With DT at 1 the entry stays hidden until LI names something.
    banner.DT = 1;
    EXPECT_FALSE(banner.Initialize());
    banner.LI = "picture";
    EXPECT_TRUE(banner.Initialize());

    NetworkManager::Instance->ShopRespondData->NumberItemFreeInShop = 0;
    auto free = Entry(3, true, 0, "");
    EXPECT_TRUE(free.Initialize());
    // Registered after Initialize, so only what the purchase and the resets raise is counted.
    const int& changes = CountOf(GameEvent::Number_Item_Free_Changed);
    free.BuyItemSuccess();
    EXPECT_EQ(NetworkManager::Instance->ShopRespondData->NumberItemFreeInShop, 2);
    // The purchase is fresh, so purchase and reset together raise the event just once. Once LB
    // lies 25 hours back, the same call clears QT and raises it again.
    free.ResetFreeItem();
    EXPECT_EQ(changes, 1);
    free.LB = InHours(-25);
    free.ResetFreeItem();
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(free.QT, 0);
}

TEST_F(RepliesTest, FriendsComeAndGoOnce) {
    const auto person = Share<FriendRecord>();
    const int& arrivals = CountOf(GameEvent::Have_Friend_Online);
    const auto presence = Share(FriendPresence{.Availability = Availability::Online});
    presence->Activity = Share(FriendActivity{.CharacterName = "Ann", .CharacterLevel = 7});
    person->UpdatePresenceData(presence);
    // The same presence a second time is no new arrival, so the event must not be raised again.
    person->UpdatePresenceData(presence);
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(person->PN, "Ann");
    person->UpdatePresenceData(nullptr);
    EXPECT_FALSE(person->IsOnline);

    // A friend is online if the login is later than the logout or there is no logout. The same
    // record passes through all three cases, so the last one also shows that it can go offline
    // again.
    for (const auto& [login, logout, isOnline] : {std::tuple("2024-05-01 10:00:00", "", true),
                                                  {"2024-05-01 10:00:00", "2024-05-01 09:00:00", true},
                                                  {"2024-05-01 08:00:00", "2024-05-01 09:00:00", false}}) {
        FriendRecord newer;
        newer.LL = login;
        newer.LO = logout;
        person->UpdateDataFromServer(newer);
        EXPECT_EQ(person->IsOnline, isOnline) << login << " " << logout;
    }
}

TEST_F(RepliesTest, QuestsCountTowardsTheirBonus) {
    // Condition and progress are texts of the form "key=number"; "7=5" with "7=9" means 9 reached
    // where 5 were asked for.
    const auto Quest = [](int id, int place, std::string condition, std::string progress) {
        auto quest = Share<QuestRecord>();
        quest->SQID = id;
        quest->L = place;
        quest->C = std::move(condition);
        quest->P = std::move(progress);
        quest->M = "OCCUPY";
        return quest;
    };
    const auto quests = NetworkManager::Instance->DailyQuestRespondData = Share<DailyQuestsReply>();
    // Quests 1 and 2 are done and quest 4 stands at 1 of 3, which gives an NQD of 2. Quest 3, with
    // place 0 and no condition, is the bonus: it comes first after sorting by L and reads 2 of 4.
    quests->ITQ = {Quest(1, 1, "7=5", "7=9"), Quest(2, 2, "8=2", "8=2"), Quest(3, 0, "", ""),
                   Quest(4, 3, "9=3", "9=1")};
    quests->UpdateData();
    EXPECT_EQ(quests->NQD, 2);
    EXPECT_EQ(quests->ITQ[0]->SQID, 3);
    EXPECT_EQ(quests->ITQ[0]->Parameter, 2);
    EXPECT_EQ(quests->ITQ[0]->Condition, 4);
    // The progress of 9 is cut to the 5 that the condition asks for.
    EXPECT_EQ(quests->ITQ[1]->Parameter, 5);
    EXPECT_EQ(quests->ITQ[1]->GameModeBot, GameMode::OCCUPY);
    EXPECT_TRUE(quests->ITQ[3]->IsNewQuest);

    NewQuestReply reply;
    // Quest 1 is known already, so only quest 9 is new. It replaces quest 2, which held the same
    // place 2; SQIDS is expected in ascending order, not in the order of places.
    reply.ITQ = {Quest(1, 1, "7=5", ""), Quest(9, 2, "10=3", "10=1")};
    reply.UpdateNewQuest();
    EXPECT_EQ(quests->ITQ[2]->SQID, 9);
    EXPECT_EQ(quests->SQIDS, (std::vector<std::int64_t>{1, 3, 4, 9}));
    // Applying the reply twice finds nothing new: NewQuest then carries the place -1 and the list
    // keeps its four quests.
    reply.UpdateNewQuest();
    EXPECT_EQ(reply.NewQuest->L, -1);
    EXPECT_EQ(quests->ITQ.size(), 4u);
}

TEST_F(RepliesTest, TheDailyLoginReadsItsEvent) {
    DailyLoginReply event;
    // The text arrives inside quotation marks, which must not spoil the first date or the id 12 at
    // its end. The last day counts in full, up to 23:59:59.
    event.Info = "\"2024-05-01|2024-05-07|a (text|1|12\"";
    event.Items = {"1,5,2,3,3,11,9,15,0"};
    event.UpdateData();
    EXPECT_EQ(event.EventId, 12);
    EXPECT_TRUE(event.IsActive);
    EXPECT_EQ(event.EndTime.ToString(), "2024-05-07 23:59:59");
    EXPECT_EQ(event.DailyLoginReward[0]->Siid, 5);

    // Too few fields: an error is logged and the dates read before are kept.
    event.Info = "2030-05-01|2030-05-07";
    event.UpdateData();
    EXPECT_EQ(event.EndTime.Year(), 2024);
    EXPECT_NE(TakeLoggedErrors(), "");
}

TEST_F(RepliesTest, AchievementsShowTheBestFirst) {
    RoomPlayerRecord player;
    // Without earlier rankings there is still a record to read, with rank -1, so HighestLastRank
    // isn't null.
    player.ResolvePreviousRanking();
    EXPECT_EQ(player.HighestLastRank->rank, -1);
    const auto Achievement = [](RankingPeriod period, int rank, RankCategory category) {
        return Share(AchievementRecord{.rank = rank, .rankTop = category, .rankType = period});
    };
    // The period outweighs the rank: monthly 7 comes before daily 2. At equal period and rank,
    // WINNER comes before SCORE. The monthly rank 7 is then read as 4.
    player.lstRankPrevious = {Achievement(RankingPeriod::DAILY, 2, RankCategory::SCORE),
                              Achievement(RankingPeriod::MONTHLY, 7, RankCategory::WINNER),
                              Achievement(RankingPeriod::DAILY, 2, RankCategory::WINNER)};
    player.ResolvePreviousRanking();
    EXPECT_EQ(player.HighestLastRank->rankType, RankingPeriod::MONTHLY);
    EXPECT_EQ(player.HighestLastRank->rank, 4);
    EXPECT_EQ(player.lstRankPrevious[2]->rankTop, RankCategory::SCORE);
}

TEST_F(RepliesTest, RankingsMakeRoomForTheLocalPlayer) {
    const auto config = NetworkManager::Instance->RankingConfigRespondData = Share<RankingConfigReply>();
    // Times are moved 7 hours ahead: 01:30 becomes 08:30. 17:00 lands on midnight, written 00:00
    // as a start and 24:00 as an end. A text that is no time gives an empty one.
    config->lstConfigRankDetail = {
        Share(RankingTimesRecord{
            .maxRank = 3, .rankType = RankingPeriod::WEEKLY, .timeStart = "17:00", .timeEnd = "17:00"}),
        Share(RankingTimesRecord{
            .maxRank = 9, .rankType = RankingPeriod::DAILY, .timeStart = "01:30", .timeEnd = "x"})};
    config->UpdateData();
    EXPECT_EQ(config->timeStartWeekly + "-" + config->timeEndWeekly, "00:00-24:00");
    EXPECT_EQ(config->timeStartDaily + "-" + config->timeEndDaily, "08:30-");
    EXPECT_EQ(config->outTopWeekly, "3+");

    // The weekly list holds 3. After 0 or 2 others the unranked player is given the next rank, 1
    // or 3. After 3 others the list is full, so the player is found in localPlyer only and keeps
    // rank 0.
    for (const int others : {0, 2, 3}) {
        RankingListReply ranking;
        ranking.rankType = RankingPeriod::WEEKLY;
        for (int rank = others; rank >= 1; --rank) ranking.lstData.push_back(Standing(rank, "other"));
        ranking.lstData.push_back(Standing(0, "me"));
        ranking.GetLocalPlayerData();
        EXPECT_EQ(ranking.localPlyer->characterName, "me");
        EXPECT_EQ(ranking.lstData.size(), others == 0 ? 1u : 3u);
        EXPECT_EQ(ranking.localPlyer->rank, others < 3 ? others + 1 : 0);
    }
    RankingListReply ranked;
    ranked.lstData = {Standing(2, "me"), Standing(1, "other")};
    ranked.GetLocalPlayerData();
    EXPECT_EQ(ranked.localPlyer->rank, 2);
    // An empty list has no local player to find; the call only has to get through.
    RankingListReply().GetLocalPlayerData();
}

TEST_F(RepliesTest, TheNextRaceIsTheCurrentOne) {
    const auto Race = [](std::string date, std::string time, int target) {
        return Share(RaceRecord{.pointTarget = target,
                                .dateStart = std::move(date),
                                .dateEnd = "2024-05-09",
                                .timeStart = std::move(time),
                                .timeEnd = "17:00"});
    };
    RaceConfigReply config;
    // Without any race the call must do no harm.
    config.UpdateData();
    // The earliest start wins, whatever the order of the list. Two races share it, and the first
    // of them, with target 2, is taken.
    config.lstConfigRaceDetail = {Race("2024-05-03", "01:00", 1), Race("2024-05-02", "18:00", 2),
                                  Race("2024-05-02", "18:00", 3)};
    config.UpdateData();
    EXPECT_EQ(config.targetPoint, 2);
    EXPECT_EQ(config.dateStartRace.ToString(), "2024-05-02 18:00:00");
    // Only the shown time is moved by 7 hours, 18:00 to 01:00; dateStartRace keeps the hour that
    // was sent.
    EXPECT_EQ(config.timeStart, "01:00");

    // The target has to be in the session before UpdateData, as the score of 100 expected below
    // comes from it.
    SessionData::Current->RaceConfigRespondData = Share(RaceConfigReply{.targetPoint = 100});
    RaceStandingsReply standings;
    standings.lstData = {Share(RacerRecord{.rank = 2, .characterName = "me", .score = 130}),
                         Share(RacerRecord{.rank = 1})};
    standings.UpdateData();
    EXPECT_EQ(standings.rank, 2);
    EXPECT_EQ(standings.lstData[1]->score, 100);
}

TEST_F(RepliesTest, RoomsKnowTheirMode) {
    // A mode may come as a name in lower case or as a number. An unknown number, an unknown name
    // and an empty text all end as RANDOM.
    for (const auto& [text, mode] : {std::pair("occupy", GameMode::OCCUPY),
                                     {"2", GameMode::CONTENTION},
                                     {"99", GameMode::RANDOM},
                                     {"", GameMode::RANDOM},
                                     {"chess", GameMode::RANDOM}}) {
        ListedRoomRecord room;
        room.GID = text;
        room.UpdateGameMode();
        EXPECT_EQ(room.GameMode, mode) << text;
    }
}

TEST_F(RepliesTest, ScoresTakeTheTeamFromTheRoom) {
    const auto player = Share<CharacterRecord>();
    player->TI = 2;
    player->CID = 3;
    // Initialize looks the score's name up here and takes TI and CID from the player found. A name
    // that isn't in the room leaves TI at 0.
    NetworkManager::Instance->PlayersInRoom = {{"me", player}};
    ScoreRecord score, stranger;
    score.N = "me";
    score.Initialize();
    EXPECT_TRUE(score.IsScoreLocalPlayer);
    EXPECT_EQ(score.TI, 2);
    EXPECT_EQ(score.CID, 3);
    stranger.N = "gone";
    stranger.Initialize();
    EXPECT_EQ(stranger.TI, 0);
}
