/*
 * Checks what the player gets to see when the reply to a request comes late, comes just as the
 * connection breaks, or does not come at all. The helpers each walk from the lobby to the point
 * where one request is out: a gift code, a quest, the gift of the day, a star reward or a
 * purchase. The tests then let time pass, hand in the reply with Receive, break the connection or
 * replace the player data. What was won is revealed in ReceiveGiftPanel, while ConfirmPopup
 * carries the message that nothing came. Several helpers tap buttons of the lobby, so it has to be
 * on top when they begin.
 */
#include "game/startup/lost_reply.h"

#include "game/data/reward_records.h"
#include "game/data/shop_records.h"
#include "game/events/varnok_road_panel.h"
#include "game/inventory/confirm_buy_item_popup.h"
#include "game/lobby/lobby_panel.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/network_error_code.h"
#include "tests/game/rewards/reward_test.h"

class LostReplyTest : public RewardTest {
protected:
    LostReplyTest() {
        // The rewards are kept under the CID of the player. The only one needs 5 stars, which is
        // what TakeStarReward reports.
        GameData::VarnokRoadRewardDatas = {
            {player->CID,
             {Share(VarnokRoadRewardData{.VarnokStar = 5,
                                         .Siid = 93,
                                         .Amount = 3,
                                         .UnitType = 3,
                                         .Grade = 2,
                                         .MainItemType = MainItemType::Items,
                                         .SubItemType = SubItemType::Region_Equipment,
                                         .ResourceAssetId = 93})}}};
        UserSettingManager::Current->IsTutorialVarnokRoadDone = true;
    }
    // The rewards are static, and the shop's reply was put there by Buy, so both are cleared for
    // whatever runs next.
    ~LostReplyTest() override {
        GameData::VarnokRoadRewardDatas.clear();
        session->ShopRespondData = nullptr;
    }

    void EnterCode() {
        finger.Tap("LobbyPanel/GiftCode");
        Wait(0.4f);
        finger.Tap("GiftCodePopup/Code");
        finger.Type("HELLO");
        Wait(0.3f);
        finger.Tap("GiftCodePopup/Confirm");
    }
    // The list of quests comes before the popup is opened, so that there is a quest whose reward
    // can be taken.
    void TakeQuest() {
        Receive(NetworkKey::DailyQuests,
                R"({"EC":0,"ITQ":[{"SQID":1,"L":1,"M":"TEAM_DEATH","C":"6=5","P":"6=5","IT":[]}]})");
        finger.Tap("LobbyPanel/Quests");
        Wait();
        finger.Tap("DailyQuestPopup/Take");
    }
    void TakeGiftOfTheDay() {
        // Both stamps are cut to their first ten characters, the length of a day written as
        // YYYY-MM-DD, because the fields between the bars hold days without a time.
        Receive(NetworkKey::DailyLogin,
                Join(R"({"EC":0,"DN":1,"Info":")", Days(0).substr(0, 10), "|", Days(-20).substr(0, 10),
                     R"(|0|1|1","Items":["1,93,3,5,1,102,2,93,0"]})"));
        // Matches the DN of the reply above, so that the first day is the one to take.
        session->DailyLoginDay = 1;
        finger.Tap("LobbyPanel/Daily");
        Wait();
        finger.Tap("DailyLoginPanel/Now");
    }
    void TakeStarReward() {
        Receive(NetworkKey::StarPoints, R"({"EC":0,"P":5,"R":""})");
        finger.Tap("LobbyPanel/Road");
        Wait();
        finger.Tap("VarnokRoadPanel/Take");
    }
    // A paid offer is asked for by the tap on Buy. A free one is asked for without a tap, as soon
    // as its popup is open. The popup takes its offer from the shop's reply, so that reply has to
    // be received first.
    void Buy(bool isFree) {
        ShopListReply shop;
        OfferRecord offer{.ID = 1,
                          .SID = 93,
                          .CU = 1,
                          .PR = "100",
                          .UT = 3,
                          .UN = 5,
                          .SS = static_cast<int>(ShopTab::Supplies),
                          .AC = 9,
                          .DT = 2};
        offer.FR = isFree;
        shop.Items = {Share(offer)};
        Receive(NetworkKey::ShopList, ToJson(shop));
        // Enough for the price of 100; the reply in the test below leaves 900.
        player->G = 1000;
        UiManager::Instance->ShowPopup<ConfirmBuyItemPopup>({.data = session->ShopRespondData->Items[0]});
        Wait();
        if (!isFree) finger.Tap("ConfirmBuyItemPopup/Buy");
    }
};

TEST_F(LostReplyTest, WhatComesWhileThePlayerReadsThatNothingCameIsStillRevealed) {
    const struct {
        const char* name;
        int key;
        std::function<void()> ask;
    } cases[] = {{"code", NetworkKey::GiftCode, [this] { EnterCode(); }},
                 {"quest", NetworkKey::QuestReward, [this] { TakeQuest(); }},
                 {"gift of the day", NetworkKey::DailyLoginReward, [this] { TakeGiftOfTheDay(); }},
                 {"star road", NetworkKey::StarReward, [this] { TakeStarReward(); }},
                 {"purchase", NetworkKey::Purchase, [this] { Buy(false); }},
                 {"free gift", NetworkKey::Purchase, [this] { Buy(true); }}};
    const std::string things = R"([{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2}])";
    for (const auto& [name, key, ask] : cases) {
        ask();
        EXPECT_TRUE(HasAsked(key)) << name;
        // Long enough for the game to give up waiting and show its message. The reply is handed in
        // only after that, while the message is still open.
        Wait(6.5f);
        TakeLoggedErrors();
        EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Error_Code__100))
            << name;
        Receive(key, Join(R"({"EC":0,"G":900,"I":)", things, R"(,"Items":)", things, "}"));
        finger.Tap("ConfirmPopup/Confirm");
        Wait();
        EXPECT_TRUE(IsShown("ReceiveGiftPanel")) << name;
        EXPECT_FALSE(IsShown("ConfirmBuyItemPopup")) << name;
        EXPECT_FALSE(IsWaiting()) << name;
        // The cases share one lobby, so everything above it is closed before the next one taps
        // there. The top is looked up again on each round, as hiding one popup may bring another
        // to the top.
        while (GamePopup::GetTop() != UiManager::Instance->GetPopup<LobbyPanel>()) {
            GamePopup::GetTop()->Hide(nullptr);
            Wait(0.3f);
        }
    }
}

TEST_F(LostReplyTest, NothingIsCountedTwiceWhenTheAccountWasReadAnewMeanwhile) {
    TakeQuest();
    Wait(6.5f);
    TakeLoggedErrors();
    Receive(NetworkKey::QuestReward, R"({"EC":0,"I":[],"G":175})");
    // The copy has the same contents but is another object, so the reply belongs to a record that
    // is no longer in use. The new record may already include the reward, so the quests are asked
    // for again and nothing is revealed.
    NetworkManager::PlayerData = Share(CharacterRecord(*player));  // the line broke, and he has signed in
    Asked();
    finger.Tap("ConfirmPopup/Confirm");
    EXPECT_TRUE(HasAsked(NetworkKey::DailyQuests));
    EXPECT_FALSE(IsShown("ReceiveGiftPanel"));
}

TEST_F(LostReplyTest, WhatCameAsTheConnectionBrokeIsRevealedOnceTheAccountIsReadAnew) {
    const auto own = [](int units) {
        return Share(std::vector{Medicine(2, units), Thing(3, MainItemType::Weapons, 3, 1, 2)});
    };
    SceneState::CurrentSceneType = SceneType::Main_Menu;
    // No reply arrives here, so only the comparison of the old and the new account can tell
    // whether the reward was granted. With 0 more the medicine stays at 5 and nothing is shown.
    // With 3 more it goes from 5 to 8, and the panel shows x3. The weapon is the same in both
    // accounts and must not appear as won.
    for (const int more : {0, 3}) {
        NetworkManager::PlayerData->InventoryItemDatas = {{InventoryTab::Items, own(5)}};
        TakeStarReward();
        session->Disconnect();
        Wait(0.2f);
        const auto readAnew = Share(CharacterRecord(*NetworkManager::PlayerData));
        readAnew->InventoryItemDatas = {{InventoryTab::Items, own(5 + more)}};
        NetworkManager::PlayerData = readAnew;
        Wait();
        EXPECT_EQ(IsShown("ReceiveGiftPanel"), more > 0) << "the request may have been lost, too";
        if (more == 0) {
            // The second round taps the lobby again, so it needs a connection and the road closed.
            Connect();
            UiManager::Instance->GetPopup<VarnokRoadPanel>()->Hide(nullptr);
            Wait();
        }
    }
    EXPECT_EQ(TextOf("ReceiveGiftPanel/Amount"), "x3");
    // The scene type is static and would otherwise stay at the main menu for later tests.
    SceneState::CurrentSceneType = SceneType::Loading;
}

TEST_F(LostReplyTest, ACodeCanBeTriedAgainAfterTheConnectionBroke) {
    EnterCode();
    session->Disconnect();
    // The break ends the waiting without a message, and the popup stays open so that the code can
    // be sent once more.
    Wait(3);
    EXPECT_FALSE(IsShown("ConfirmPopup")) << "it may have been redeemed";
    EXPECT_TRUE(IsShown("GiftCodePopup/Confirm"));
}
