/*
 * Feeds JSON replies to the session by message key and checks what they change: the login data
 * kept on the device, the current character, the inventory, the balances and the reply records
 * held by the session. No server takes part, as Receive hands the text straight to the session and
 * the effects can be checked right after the call. Much of the state is static, in
 * SaveLoadData::Data, NetworkManager::PlayerData and GameManager, so the order of replies within a
 * test matters: later ones build on what earlier ones left.
 */
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/shop_records.h"
#include "game/data/sign_in_records.h"
#include "game/match/gameplay_controller.h"
#include "game/startup/authentication_service_manager.h"
#include "game/startup/game_manager.h"
#include "tests/game/net/player_test.h"

class LobbyMessagesTest : public PlayerTest {
protected:
    // Gold and gems need item records here because replies that raise a balance list the gain as
    // an item. Their SIIDs are what Shown prints, so "1000000 x 100" means 100 gold and "1000001 x
    // 2" means 2 gems.
    LobbyMessagesTest() {
        GameManager::GemBalance = 10;
        GameManager::GoldItemInfo = Share(ItemRecord{});
        GameManager::GoldItemInfo->SIID = 1000000;
        GameManager::GemItemInfo = Share(ItemRecord{});
        GameManager::GemItemInfo->SIID = 1000001;
        GameEventHub::Register(GameEvent::Gold_Gem_Currency_Changed, {listener, [this] { ++moves; }});
    }
    // The hub, the two item records and the player name are static and would outlive the test. The
    // hub's callback also captures this fixture, so it must not stay registered.
    ~LobbyMessagesTest() override {
        GameEventHub::ClearAll();
        GameManager::GoldItemInfo = GameManager::GemItemInfo = nullptr;
        AuthenticationServiceManager::PlayerName.clear();
    }

    /// What a reward screen lists: "item x units".
    static std::string Shown(const std::vector<Shared<ItemRecord>>& items) {
        std::string text;
        for (const auto& item : items) {
            text +=
                (text.empty() ? "" : ", ") + std::to_string(item->SIID) + " x " + std::to_string(item->UN);
        }
        return text;
    }

    int moves = 0;  // of the balances
};

// The handler is added once and hears every reply to key 6 in this test, so the first and the last
// entry of its list can be compared at the end.
TEST_F(LobbyMessagesTest, ALoginMakesTheLastCharacterCurrent) {
    auto& saved = SaveLoadData::Data;
    session->AddResponseHandler(NetworkKey::Login, hear);
    // With UId 0 the session id is saved, yet the character in the reply does not take the place
    // of the current one.
    Receive(6, R"({"EC":0,"EM":"hi","Ss":"s1","UId":0,"P":[{"Id":1,"N":"A"}]})");
    EXPECT_EQ(saved.SessionGetByLogin, "s1");
    EXPECT_EQ(NetworkManager::PlayerData, player);

    struct Case {
        std::string last;
        int index;
        std::string current;
        int celebrated, celebratedNow;
    };
    // What a hero has reached elsewhere is not celebrated here, but all that comes is.
    for (const auto& [last, index, current, celebrated, celebratedNow] :
         {Case{"B", 1, "B", 3, 3}, {"B", 1, "B", -1, 1}, {"gone", 0, "A", 3, 1}}) {
        saved.LastCharacterNicknamePlay = last;
        saved.LastCharacterLevel = celebrated;
        Receive(6, R"({"Ss":"s2","UId":5,"GM":70,"GN":"gina","DR":"3,,x,5","P":[{"Id":1,"N":"A"},
            {"Id":2,"N":"B","WE":[{"IT":2,"PIID":4,"OC":30},{"IT":9,"PIID":5}]}]})");
        EXPECT_EQ(saved.LastCharacterPlay, index);
        EXPECT_EQ(NetworkManager::PlayerData->N, current);
        EXPECT_EQ(saved.LastCharacterNicknamePlay, current);
        EXPECT_EQ(saved.LastCharacterLevel, celebratedNow);
        // B wears two things, but just the one with IT 2 gets fire stats. A wears nothing, so B's
        // stats from the case before must be gone.
        EXPECT_EQ(NetworkManager::WeaponFireStatsById.size(), current == "B" ? 1u : 0u);
    }
    EXPECT_EQ(GameManager::GemBalance, 70);
    // The empty part and the "x" of "3,,x,5" are skipped and do not spoil the days around them.
    EXPECT_EQ(session->DailyLoginReceivedDays, std::vector({3, 5}));
    EXPECT_EQ(saved.LastGooglePlayName, "gina");

    // The server names first whom it has seen last.
    for (const auto& [last, match, current] : {std::tuple{"A", "0", "A"}, {"", "0", "B"}, {"A", "9", "B"}}) {
        saved.LastCharacterNicknamePlay = last;
        Receive(6, Join(R"({"UId":5,"TId":)", match, R"(,"P":[{"Id":2,"N":"B"},{"Id":1,"N":"A"}]})"));
        EXPECT_EQ(NetworkManager::PlayerData->N, current) << last << match;
        EXPECT_EQ(saved.CharacterData.at(0)->N, "A");
    }

    // A login without characters leaves nobody current, but the two saved characters are not
    // thrown away.
    Receive(6, R"({"UId":5,"P":[]})");
    EXPECT_EQ(NetworkManager::PlayerData, nullptr);
    EXPECT_EQ(saved.CharacterData.size(), 2u);
    ReceiveRefusal(6, R"({"EC":2,"EM":"unknown"})");
    EXPECT_EQ(listener->heard.front(), "6: 0 hi");
    EXPECT_EQ(listener->heard.back(), "6: 2 unknown");
}

// Of the saved settings, 7 is still unsent and stays, while 8 is dropped. Character 9 is marked as
// unsent but has no settings, and none are made up for it, which leaves one entry.
TEST_F(LobbyMessagesTest, AnotherAccountLeavesSettingsThatTheServerLacks) {
    auto& saved = SaveLoadData::Data;
    for (const int id : {7, 8}) saved.SettingOfCharacter[id] = Share<UserSettingData>();
    saved.UnsentSettings = {7, 9};
    Receive(NetworkKey::LoginGoogle, R"({"EC":0,"Un":"player2","Pw":"secret"})");
    EXPECT_EQ(saved.LastUsername, "player2");
    EXPECT_EQ(saved.SettingOfCharacter.size(), 1u);
    EXPECT_TRUE(saved.SettingOfCharacter.contains(7));
}

TEST_F(LobbyMessagesTest, ANewCharacterSharesTheStorage) {
    // PI names the owner: 7 is the fixture's hero Lan, while 8 is not known yet and gives an empty
    // name. The reply has no SEQ, so the second item gets its place in the list, 2.
    Receive(20, R"({"Items":[{"PIID":1,"IT":2,"PI":7},{"PIID":2,"IT":2,"PI":8}]})");
    EXPECT_EQ(session->SharedItems->at(0)->NicknameCharacterShare, "Lan");
    EXPECT_EQ(session->SharedItems->at(1)->NicknameCharacterShare, "");
    EXPECT_EQ(session->SharedItems->at(1)->SEQ, 2);
    // The new hero becomes current at index 1, after Lan. Both must hold the same storage, or a
    // change made with one would not show with the other.
    Receive(9, R"({"P":{"Id":8,"N":"Minh"}})");
    EXPECT_EQ(NetworkManager::PlayerData->N, "Minh");
    EXPECT_EQ(SaveLoadData::Data.LastCharacterPlay, 1);
    EXPECT_EQ(NetworkManager::PlayerData->InventoryItemDatas[InventoryTab::Share],
              player->InventoryItemDatas[InventoryTab::Share]);
}

// The hero who plays stays as he is, the others are made anew.
TEST_F(LobbyMessagesTest, ALoginDuringAMatchKeepsTheStorageForAll) {
    SaveLoadData::Data.LastCharacterNicknamePlay = "Lan";
    Receive(20, R"({"Items":[{"PIID":1,"IT":2,"PI":8}]})");
    // The team and the GameplayController must be in place before the login, since it is the
    // running match that makes the session keep the hero's object.
    player->TI = 1;
    Object::Create("match")->Add<GameplayController>();
    Receive(6, R"({"UId":5,"P":[{"Id":7,"N":"Lan"},{"Id":8,"N":"Minh"}]})");
    EXPECT_EQ(NetworkManager::PlayerData, player);
    // Both are checked, because Lan is the old object and Minh a new one, and each has to get the
    // storage that came before the login.
    for (const auto& hero : SaveLoadData::Data.CharacterData)
        EXPECT_EQ(hero->InventoryItemDatas[InventoryTab::Share]->size(), 1u) << hero->N;
}

// His line breaks before the match is there: it would begin without a team.
TEST_F(LobbyMessagesTest, ALoginWhileAMatchLoadsKeepsTheTeam) {
    SaveLoadData::Data.LastCharacterNicknamePlay = "Lan";
    constexpr auto login = R"({"UId":5,"P":[{"Id":7,"N":"Lan"}]})";
    for (const int map : {2, -1}) {
        // Set through PlayerData and not through player, as the login of the round before may have
        // put another object there.
        NetworkManager::PlayerData->TI = 2;
        // There is no GameplayController here, so the map index alone tells that a match is
        // loading. With map 2 the team 2 survives the login, with -1 it falls back to 0.
        AppState::MapIndex = map;
        Receive(6, login);
        EXPECT_EQ(NetworkManager::PlayerData->TI, map == 2 ? 2 : 0);
    }
}

TEST_F(LobbyMessagesTest, OnlyASuccessfulReplyChangesThePenalty) {
    const auto end = NetworkManager::GetServerTime() + TimeSpan::FromDays(1);
    Receive(35, R"({"TPA":"2001-01-01 00:00:00","TPH":")" + end.ToString() + R"("})");
    const auto shown = session->PenanceEndTime;
    // Compared as text, since text is what the reply carried and a DateTime may hold finer parts
    // than its text does.
    EXPECT_EQ(shown.ToString(), end.ToString());
    ReceiveRefusal(35, R"({"EC":9})");
    EXPECT_EQ(session->PenanceEndTime, shown);
    // An empty reply still counts as a success and says that there is no penalty, so the end moves
    // to the present. The exact comparison works because the server time stands still while no
    // frame runs.
    Receive(35, "{}");
    EXPECT_EQ(session->PenanceEndTime, NetworkManager::GetServerTime());
}

// The worn item 31 is also in the reply and 33 is not, which lets the test see both how a worn
// thing is brought up to date and how it is taken off.
TEST_F(LobbyMessagesTest, TheInventoryIsSortedAndShowsWhatIsNew) {
    const auto worn = Share(ItemRecord(5, 0, 31, MainItemType::Weapons, 1));
    const auto usedUp = Share(ItemRecord(106, 0, 33, MainItemType::Items, 4));
    usedUp->InventoryTab = InventoryTab::Items;
    player->WE = {usedUp, worn};
    // The counts of the last visit. Weapons grow from 1 to 2 and get a mark, while Gems had 1
    // already and get none.
    SaveLoadData::Data.LastNumberItemInTab = R"({"Weapons":1,"Gems":1})";
    Receive(11, R"({"Items":[{"PIID":30,"IT":2,"SEQ":2},{"PIID":31,"IT":2,"SEQ":1,"REXP":9},
                             {"PIID":32,"IT":10,"SEQ":1}]})");
    // The order follows SEQ and not the reply: 31 has SEQ 1 and comes before 30 with SEQ 2.
    EXPECT_EQ(IdsIn(InventoryTab::Weapons), std::vector<std::int64_t>({31, 30}));
    // The reply is written into the object that the hero wears, so those who hold it see the new
    // values.
    EXPECT_EQ(worn->REXP, 9);
    EXPECT_EQ(player->WE, std::vector{worn}) << "the server has no such thing any more";
    EXPECT_EQ(SaveLoadData::Data.Indicator(7).IsShowIndicatorInventoryTab,
              std::vector({InventoryTab::Weapons}));

    // The server says ISN each time, but for an item that is already in the tab the local flag
    // wins. At first 30 is there as seen, so it stays seen. After the tab is emptied it comes as
    // new, and the next reply finds it as new and leaves it so.
    const auto isNew = [&] {
        Receive(11, R"({"Items":[{"PIID":30,"IT":2,"ISN":true}]})");
        return player->InventoryItemDatas[InventoryTab::Weapons]->at(0)->ISN;
    };
    EXPECT_FALSE(isNew()) << "the player had seen it";
    player->InventoryItemDatas[InventoryTab::Weapons]->clear();
    EXPECT_TRUE(isNew());
    EXPECT_TRUE(isNew());

    player->IsNeedCheckInventoryDataFromServer = true;
    Receive(11, "{}");  // keeps what is there
    EXPECT_EQ(IdsIn(InventoryTab::Weapons).size(), 1u);
    EXPECT_FALSE(player->IsNeedCheckInventoryDataFromServer);
    Receive(14, R"({"G":250})");
    EXPECT_EQ(player->G, 250);
}

// Each case starts with 100 gold and 10 gems, and G and D in the replies are new totals, not
// gains. Thus G 200 is shown as 100 gold and D 12 as 2 gems, and the listeners are told once per
// reply or, when nothing changes, not at all.
TEST_F(LobbyMessagesTest, RewardsMoveTheBalancesOnce) {
    struct Case {
        int key;
        std::string reply;
        std::int64_t gold, gems;
        int moves;
        std::string shown;
    };
    const Case cases[] = {
        {36, R"({"G":200,"D":10,"Items":[{"SIID":5,"IT":2,"UN":1}]})", 200, 10, 1, "5 x 1, 1000000 x 100"},
        {36, R"({"G":100,"D":10})", 100, 10, 0, ""},
        {34, R"({"G":100,"D":12,"F":1,"I":[{"SIID":5,"IT":2}]})", 100, 12, 1, "5 x 0, 1000001 x 2"},
        {72, R"({"G":90,"D":10})", 100, 10, 0, ""},  // a reward takes nothing
        {24, R"({"G":90,"D":10})", 90, 10, 1, ""},
    };
    for (const auto& [key, reply, gold, gems, expectedMoves, shown] : cases) {
        player->G = 100;
        GameManager::GemBalance = 10;
        moves = 0;
        Receive(key, reply);
        EXPECT_EQ(player->G, gold) << reply;
        EXPECT_EQ(GameManager::GemBalance, gems) << reply;
        EXPECT_EQ(moves, expectedMoves) << reply;
        if (key == 36) {
            EXPECT_EQ(Shown(session->GiftCodeRespondData->Items), shown);
        }
        if (key == 34) {
            EXPECT_EQ(Shown(session->VarnokRoadRewardRespondData->I), shown);
        }
    }
    // The tab is not emptied between the cases. Two replies bring an item with IT 2, one of them
    // with F set, and a single one has arrived at the end.
    EXPECT_EQ(IdsIn(InventoryTab::Weapons).size(), 1u);
}

TEST_F(LobbyMessagesTest, PurchasesShowWhatWasOffered) {
    struct Case {
        std::string reply, shown;
        bool isFull;
        std::size_t weapons;
    };
    const Case cases[] = {
        {R"({"G":50,"D":10,"I":[{"SIID":9,"IT":2},{"SIID":7,"IT":2}],"L":[{"Id":7},{"Id":1000000,"Quantity":5}]})",
         "7 x 0, 1000000 x 5", false, 2},
        {R"({"G":50,"D":10,"I":[{"SIID":9,"IT":2}]})", "9 x 0", false, 1},
        {R"({"G":130,"D":5})", "1000000 x 30", false, 0},
        {R"({"G":50,"D":10,"L":[{"Id":1000000,"Quantity":500}]})", "1000000 x 500", false,
         0},  // a poor crate
        {R"({"G":50,"D":10,"L":[{"Id":1000000,"Quantity":500},{"Id":7,"Quantity":1},{"Id":1000001,"Quantity":20},
            {"Id":9,"Quantity":2}]})",
         "1000000 x 500, 7 x 1, 1000001 x 20, 9 x 2", true, 0},
    };
    for (const auto& [reply, shown, isFull, weapons] : cases) {
        // Balances, tab and notice go back to their start for each case, or the gain and the count
        // would include those of the case before.
        player->G = 100;
        GameManager::GemBalance = 10;
        player->InventoryItemDatas[InventoryTab::Weapons]->clear();
        session->InventoryFullNotice = false;
        Receive(43, reply);
        EXPECT_EQ(Shown(session->PurchaseRespondData->I), shown);
        EXPECT_EQ(session->PurchaseRespondData->F, isFull);
        EXPECT_EQ(session->InventoryFullNotice, isFull);
        EXPECT_EQ(IdsIn(InventoryTab::Weapons).size(), weapons) << reply;
    }
    // Looks at the last case, whose reply has no PIID at all. Item 9 still carries one, 2, being
    // the second entry after 7 that is neither gold nor gems.
    EXPECT_EQ(session->PurchaseRespondData->I.back()->PIID, 2);
    ReceiveRefusal(43, R"({"EC":31,"G":100,"D":10,"I":[{"SIID":9,"IT":2}]})");  // in the mailbox, and here
    // The last case left the tab empty, so this weapon came with the refusal.
    EXPECT_EQ(IdsIn(InventoryTab::Weapons).size(), 1u);
}

// The free entry 2 comes before 1, and the gold packs go by UN, so 4 with 1000 precedes 3 with
// 5000. Entry 6 ended in 2001 and is left out, and SS 99 finds no tab.
TEST_F(LobbyMessagesTest, TheShopIsSortedByTab) {
    Receive(42, R"({"Items":[{"ID":1,"SS":3},{"ID":2,"SS":3,"FR":true,"AC":1},{"ID":3,"SS":7,"UN":5000},
        {"ID":4,"SS":7,"UN":1000},{"ID":5,"SS":8},{"ID":6,"SS":3,"ET":"2001-01-01"},{"ID":7,"SS":99}]})");
    auto& shop = *session->ShopRespondData;
    const auto ids = [&](ShopTab tab) {
        std::vector<std::int64_t> all;
        for (const auto& entry : shop.ShopItems[tab]) all.push_back(entry->ID);
        return all;
    };
    EXPECT_EQ(ids(ShopTab::Daily_Offer), std::vector<std::int64_t>({2, 1}));
    EXPECT_EQ(ids(ShopTab::Gold_Pack), std::vector<std::int64_t>({4, 3}));
    EXPECT_EQ(ids(ShopTab::Gem_Top_Up).size(), 0u);
    // The icon follows the place after sorting: entry 3 came first in the reply but is second in
    // its tab.
    EXPECT_EQ(shop.ShopItems[ShopTab::Gold_Pack][1]->GoldGemPackIconIndex, 1);
    EXPECT_EQ(shop.NumberItemFreeInShop, 1);
}

TEST_F(LobbyMessagesTest, ANewQuestReplacesTheClaimedOne) {
    Receive(
        71,
        R"({"ITQ":[{"SQID":1,"L":1,"C":"7=5","P":"7=9"},{"SQID":2,"L":2,"C":"8=2","P":"8=1"},{"SQID":3}]})");
    // Taken once and used after the second reply too, which must therefore change this record and
    // not put another in its place.
    const auto quests = session->DailyQuestRespondData;
    EXPECT_EQ(quests->ITQ.front()->Parameter, 1);  // the bonus quest counts the others
    // Progress 9 for a goal of 5 is cut to 5. That makes quest 1 the one finished quest that the
    // bonus counts, as quest 2 stands at 1 of 2.
    EXPECT_EQ(quests->ITQ[1]->Parameter, 5);
    // Quest 1 is known and quest 4 is new with the same L, so 4 takes its place at index 1 while 2
    // and 3 stay.
    Receive(73, R"({"ITQ":[{"SQID":1,"L":1},{"SQID":4,"L":1}]})");
    EXPECT_EQ(quests->SQIDS, std::vector<std::int64_t>({2, 3, 4}));
    EXPECT_EQ(quests->ITQ[1]->SQID, 4);
}

TEST_F(LobbyMessagesTest, WhoIsChosenHasLevelsOfHisOwnAlsoWhenTheGameEndsBeforeTheLobby) {
    Receive(6, R"({"UId":5,"P":[{"Id":8,"N":"Minh"},{"Id":9,"N":"Hoa"}]})");
    SaveLoadData::Data.LastCharacterLevel = 9;
    // The reply to key 10 is empty and does not name the hero, so the choice has to be made first
    // for the session to know whom it confirms.
    session->SelectCharacter("Hoa", {});
    Receive(10, "{}");
    EXPECT_EQ(SaveLoadData::Data.LastCharacterLevel, 1);
}

TEST_F(LobbyMessagesTest, ARewardOnTheRoadShinesForEachHero) {
    const auto roads = std::exchange(GameData::VarnokRoadRewardDatas,
                                     {{1, {Share(VarnokRoadRewardData{.VarnokStar = 10})}}});
    auto& saved = SaveLoadData::Data;
    saved.LastCharacterNicknamePlay = "Lan";
    // Left from Lan and higher than the single reward here. If it still held for Minh or Hoa,
    // their 12 points would pass the reward at 10 without a mark.
    saved.LastIndexVarnokStarPassed = 5;
    Receive(6, R"({"UId":5,"P":[{"Id":8,"N":"Minh","CID":1},{"Id":9,"N":"Hoa","CID":1}]})");
    Receive(33, R"({"P":12})");
    EXPECT_TRUE(saved.Indicator(8).IsShowIndicatorVarnokRoad) << "another one signs in";

    session->SelectCharacter("Hoa", {});
    Receive(10, "{}");
    Receive(33, R"({"P":12})");
    EXPECT_TRUE(saved.Indicator(9).IsShowIndicatorVarnokRoad) << "another one is chosen";
    // The rewards are static game data, so they are put back for the tests that follow.
    GameData::VarnokRoadRewardDatas = roads;
}

TEST_F(LobbyMessagesTest, AFailedReplyKeepsTheStarPoints) {
    Receive(33, R"({"P":12,"R":"10,x,20"})");
    EXPECT_EQ(player->VarnokStarPoint, 12);
    EXPECT_EQ(player->VarnokStarRewardReceived, std::vector({10, 20}));
    ReceiveRefusal(33, R"({"EC":5})");
    EXPECT_EQ(player->VarnokStarPoint, 12);
    // The record of the last reply is emptied by a refusal, while the points on the hero stay.
    // Code that needs the points after a failure has to read them from the hero.
    EXPECT_EQ(session->StarPointRespondData, nullptr);
}
