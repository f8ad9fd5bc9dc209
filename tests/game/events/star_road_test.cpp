/*
 * Plays the star road panel against a made-up table of four rewards, with the test answering as
 * the server. Open sets the stars and the rewards already claimed before it taps the lobby button;
 * Take presses a reward's button, checks that a request went out and delivers the reply. States
 * condenses the four rewards into letters, so that a whole road is compared at once. The player
 * record, the tutorial flag and the reward table are global state of the game, which the tests
 * change to set their scenes.
 */
#include "game/data/character_records.h"
#include "game/data/ranking_records.h"
#include "game/events/varnok_road_panel.h"
#include "game/offline/tutorial_controller.h"
#include "game/rewards/gacha_box_panel.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/texts/varnok_road_panel.h"
#include "tests/game/events/event_test.h"

/// Gold at 5 stars, a crate at 10, medicine at 20, an outfit at 40.
class StarRoadTest : public EventTest {
protected:
    StarRoadTest() {
        const auto tier = [](int stars, int siid, MainItemType type, SubItemType kind) {
            return Share(VarnokRoadRewardData{.VarnokStar = stars,
                                              .IconIndex = stars == 20 ? 0 : -1,
                                              .Siid = siid,
                                              .Amount = 3,
                                              .UnitType = 3,
                                              .Grade = 2,
                                              .MainItemType = type,
                                              .SubItemType = kind,
                                              .ResourceAssetId = siid});
        };
        // The key is the hero's CID. The player of these tests walks road 2, and the last test
        // adds a road 1.
        GameData::VarnokRoadRewardDatas = {
            {2,
             {tier(5, 1000000, MainItemType::Currency, SubItemType::Gold_Currency),
              tier(10, 10001, MainItemType::Items, SubItemType::Gacha_Box),
              tier(20, 93, MainItemType::Items, SubItemType::Region_Equipment),
              tier(40, 100007, MainItemType::Avatar, SubItemType::Region_Avatar)}}};
        // Otherwise the tutorial could lie over the panel; the test about new players sets this
        // back to false.
        UserSettingManager::Current->IsTutorialVarnokRoadDone = true;
        EnterLobby();
    }
    // The table is static and would otherwise reach into later tests.
    ~StarRoadTest() override { GameData::VarnokRoadRewardDatas.clear(); }

    // Claimed rewards are named by their stars, as in "5,10". The reply has to come before the
    // tap, so that the panel opens with these numbers.
    void Open(int stars, const std::string& claimed = "") {
        Receive(NetworkKey::StarPoints,
                Join(R"({"EC":0,"P":)", std::to_string(stars), R"(,"R":")", claimed, "\"}"));
        finger.Tap("LobbyPanel/Road");
        Wait();
    }
    // The rewards begin at the third child, so place 0 is Child(2).
    static Ref<Object> Node(int place) { return Player::Find("Road/Rewards")->Child(place + 2); }
    /// For each reward: taken, to be taken, or later.
    static std::string States() {
        // Taken is looked at first and wins over Take: 15 stars with the reward at 5 claimed give
        // "tnll".
        std::string states;
        for (int i = 0; i < 4; ++i)
            states += Node(i)->Find("Taken")->IsActive()  ? 't'
                      : Node(i)->Find("Take")->IsActive() ? 'n'
                                                          : 'l';
        return states;
    }
    void Take(int place, const std::string& reply) {
        Node(place)->Find("Take")->Get<Button>()->Click();
        EXPECT_TRUE(HasAsked(NetworkKey::StarReward));
        Receive(NetworkKey::StarReward, reply);
        Wait(0.3f);
    }
};

TEST_F(StarRoadTest, TheStarStandsWhereThePlayerHasComeTo) {
    struct Case {
        int stars;
        const char *states, *shown;
        float width;
    };
    // The first stretch is 161 wide for 5 stars, and the others are 322 each. With 15 stars the
    // way covers the first stretch, the one from 5 to 10 and half of that from 10 to 20: 161 + 1.5
    // * 322. With 90 it ends at the last reward, 161 + 3 * 322 = 3.5 * 322, and the number stops
    // at 40.
    for (const auto& [stars, states, shown, width] : {Case{3, "tlll", "3", 3 * 161 / 5.f},
                                                      {15, "tnll", "15", 161 + 322 * 1.5f},
                                                      {90, "tnnn", "40", 3.5f * 322}}) {
        Open(stars, "5");
        EXPECT_EQ(States(), states) << stars;
        EXPECT_EQ(TextOf("Way/Star/Number"), shown);
        EXPECT_FLOAT_EQ(Player::Find("Rewards/Way")->Get<RectTransform>()->size.x, width + 600);
        finger.Tap("VarnokRoadPanel/Back");
        Wait();
    }
    Open(0);
    EXPECT_FALSE(IsShown("Way/Star"));
}

TEST_F(StarRoadTest, TheWayBackToTheStarIsOneButton) {
    Open(90);
    const auto button = Player::Find("VarnokRoadPanel")->Find("Right");
    // Switched on by hand, because this test is about where the button's parts lie and not about
    // when it appears.
    button->SetActive(true);
    const auto rect = button->Get<RectTransform>()->ScreenRect();
    for (const auto* part : {"Arrow", "Picture"})
        EXPECT_TRUE(rect.Contains(button->Find(part)->Get<RectTransform>()->ScreenRect().Center())) << part;
}

TEST_F(StarRoadTest, ARewardIsTakenByATapOnItsPictureToo) {
    Open(50);
    // Raw finger events go to whatever lies at this point, whereas a Click would reach the button
    // directly. Fifty stars are enough for this reward, which needs 20.
    const auto place = Node(2)->Find("Card/Picture")->Get<RectTransform>()->ScreenRect().Center();
    for (const auto kind : {RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp}) {
        rawEvents.push_back({.kind = kind, .position = place});
        RunFrames(1);
    }
    EXPECT_TRUE(HasAsked(NetworkKey::StarReward));
}

TEST_F(StarRoadTest, EachRewardIsRevealedInItsWayAndTakenOnce) {
    Open(50);
    EXPECT_EQ(States(), "nnnn");
    // The record becomes another object with the same contents. Claims must go into this one, as
    // the list of received rewards at the end confirms.
    NetworkManager::PlayerData = Share(CharacterRecord(*player));  // he has signed in anew
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    Take(0, R"({"EC":0,"G":400})");
    EXPECT_TRUE(IsShown("ReceiveGiftPanel"));
    UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Close(false);
    Wait();
    EXPECT_EQ(TextOf("VarnokRoadPanel/Gold/Amount"), "400");
    Take(1, R"({"EC":0,"G":400,"I":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2}]})");
    EXPECT_TRUE(IsShown("GachaBoxPanel"));
    EXPECT_FALSE(IsShown("GachaBoxPanel/Left")) << "the three crates open as one";
    UiManager::Instance->GetPopup<GachaBoxPanel>()->Close(false);
    Wait();
    // A refusal leaves the reward open to be taken, and its message must be confirmed before the
    // next attempt.
    Node(2)->Find("Take")->Get<Button>()->Click();
    ReceiveRefusal(NetworkKey::StarReward, R"({"EC":54})");
    Wait();
    EXPECT_EQ(States(), "ttnn");
    finger.Tap("ConfirmPopup/Confirm");
    Wait();
    Take(2, R"({"EC":0,"G":400,"F":1})");
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Inventory_full));
    // Reads the flag and lowers it in one step, so that it is not left raised for what follows.
    EXPECT_TRUE(std::exchange(NetworkManager::Instance->IsMailRefreshNeeded, false));
    finger.Tap("ConfirmPopup/Confirm");
    EXPECT_FALSE(NetworkManager::Instance->InventoryFullNotice) << "he knows";
    Wait();
    // The table promises outfit 100007, but with this avatar chosen the hero in the reveal wears
    // 100008.
    NetworkManager::PlayerData->AV->SAI = 100002;
    Take(3, R"({"EC":0,"G":400})");
    const auto hero = Player::Find("Grade2/Hero");
    ASSERT_TRUE(hero);
    EXPECT_EQ(hero->Get<PlayerAvatarController>()->CurrentAvatarData()->Id, 100008) << "hers";
    UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Close(false);
    Wait();
    EXPECT_EQ(States(), "tttt");
    EXPECT_EQ(NetworkManager::PlayerData->VarnokStarRewardReceived, (std::vector{5, 10, 20, 40}));

    // After a new outfit the way out depends on a fresh avatar list. A refusal keeps the panel
    // open; the second try closes it once the list has come.
    finger.Tap("VarnokRoadPanel/Back");
    Wait();
    EXPECT_TRUE(HasAsked(NetworkKey::AvatarList)) << "a look is new";
    ReceiveRefusal(NetworkKey::AvatarList, R"({"EC":33})");
    Wait();
    finger.Tap("ConfirmPopup/Confirm");
    Wait();
    EXPECT_TRUE(IsShown("VarnokRoadPanel/Back"));
    finger.Tap("VarnokRoadPanel/Back");
    Wait();
    Receive(NetworkKey::AvatarList, R"({"EC":0})");
    Wait();
    EXPECT_FALSE(IsShown("VarnokRoadPanel"));
}

TEST_F(StarRoadTest, WhoIsNewIsShownWhatHeCanTake) {
    auto& isDone = UserSettingManager::Current->IsTutorialVarnokRoadDone;
    isDone = false;
    // 4 stars reach no reward, and further down 15 stars have both rewards in reach already
    // claimed, so neither opening starts the tutorial.
    Open(4);
    EXPECT_FALSE(IsShown("SkipRoad"));
    finger.Tap("VarnokRoadPanel/Back");
    Wait();
    Open(15, "5,10");
    finger.Tap("VarnokRoadPanel/Back");
    Wait();
    finger.Tap("LobbyPanel/Road");
    Wait(0.2f);
    EXPECT_TRUE(IsShown("VarnokRoadPanel"));
    EXPECT_FALSE(IsShown("SkipRoad")) << "there is nothing to take";
    finger.Tap("VarnokRoadPanel/Back");
    Wait();
    // The reward at 10 is claimed and the one at 5 is not, so the request must name 5 although 10
    // is the higher one reached.
    Open(15, "10");
    EXPECT_TRUE(IsShown("SkipRoad"));
    finger.Tap("Overlay/Highlight");
    Wait(0.1f);
    EXPECT_TRUE(isDone);
    bool isRight = false;
    for (const auto& message : Asked()) isRight |= message.text == R"({"T":5})";
    EXPECT_TRUE(isRight) << "the one that is not taken yet";
}

TEST_F(StarRoadTest, EachHeroSeesHisOwnRoadAlsoAfterALostConnection) {
    // Copies the record itself and not the pointer to it, so road 2 keeps its first reward at 5
    // stars.
    auto first = VarnokRoadRewardData(*GameData::VarnokRoadRewardDatas[2][0]);
    first.VarnokStar = 7;
    GameData::VarnokRoadRewardDatas[1] = {Share(std::move(first))};
    Open(15);
    finger.Tap("VarnokRoadPanel/Back");
    Wait();

    const auto other = Share(CharacterRecord(*player));
    ++other->Id;
    other->CID = 1;
    NetworkManager::PlayerData = other;
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    Open(15);
    EXPECT_EQ(Node(0)->Find("Stars/Number")->Get<Text>()->text, "7");
    // Road 1 has a single reward, so the nodes that the longer road had filled must be hidden.
    EXPECT_FALSE(Node(1)->IsActive());
}
