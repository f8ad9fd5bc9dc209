/*
 * Plays through the daily quests in the popup and their hint in the lobby. Quest writes one quest
 * as JSON, Know delivers a list of them as the server's reply, and Open taps the lobby entry and
 * clears the requests noted so far. ActionOf then tells which button a row offers, which is how
 * most of the tests judge the outcome. Popups, lobby and session share the same quest list, so a
 * new list sent while the popup is open needs a redraw or an event where the test expects it to
 * show.
 */
#include "game/rewards/daily_quest_popup.h"

#include "engine/data/format.h"
#include "engine/time/time.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/texts/quest.h"
#include "game/texts/toast_manager.h"
#include "tests/game/rewards/reward_test.h"

class DailyQuestPopupTest : public RewardTest {
protected:
    /// A quest as the server sends it.
    static std::string Quest(int place, int kind, int progress, int target, int claimed = 0) {
        // The numbers are places in the argument list and do not stand in order: {4} is claimed
        // and {5} the target. Quest(1, 6, 5, 10) gives SQID 107, C "6=10", P "6=5" and S 0.
        return Format(R"({"SQID":{0},"L":{1},"M":"TEAM_DEATH","S":{4},"C":"{2}={5}","P":"{2}={3}","IT":[)"
                      R"({"Item_Type":7,"Sub_Type":1,"Unit_Type":3,"Unit":1500,"Order":1},)"
                      R"({"Item_Type":7,"Sub_Type":2,"Unit_Type":3,"Unit":1500,"Order":3}]})",
                      100 + place + kind, place, kind, progress, claimed, target);
    }
    void Know(const std::string& quests) {
        Receive(NetworkKey::DailyQuests, Join(R"({"EC":0,"ITQ":[)", quests, "]}"));
    }
    void Open() {
        finger.Tap("LobbyPanel/Quests");
        Wait(0.5f);
        Asked();
    }
    static Ref<Object> Row(int index) { return Player::Find("DailyQuestPopup/Daily")->Child(index); }
    static std::string ActionOf(int row) {
        // At most one name is returned, the first that is active. An empty string means that the
        // row offers nothing.
        for (const auto* action : {"Take", "Swap", "Done"}) {
            if (Row(row)->Find(action)->IsActive()) return action;
        }
        return "";
    }
    static void SetTimeOfDay(double seconds) {
        // Keeps the date and replaces the time of day, so 86400 - 3 is three seconds before
        // midnight.
        Time::SetServerNow(std::floor(Time::ServerNow() / 86400) * 86400 + seconds);
    }
};

TEST_F(DailyQuestPopupTest, OffersWhatCanBeDoneWithAQuest) {
    struct Case {
        int progress, claimed;
        std::string action;
    };
    Open();
    // Claimed counts the steps already paid. Of a target of 10 the first step is due at 5, the
    // second at 8 and the third at 10: progress 7 with one step paid offers nothing, 8 offers the
    // next reward. A quest can be swapped before its first step is reached, and is done after
    // three.
    for (const auto& [progress, claimed, action] : {Case{4, 0, "Swap"},
                                                    {5, 0, "Take"},
                                                    {7, 1, ""},
                                                    {8, 1, "Take"},
                                                    {9, 2, ""},
                                                    {10, 2, "Take"},
                                                    {10, 3, "Done"}}) {
        Know(Quest(1, 6, progress, 10, claimed));
        // Draws the popup again, so that the row shows the quest that Know has just delivered.
        UiManager::Instance->GetPopup<DailyQuestPopup>()->Show(true, nullptr, {}, true);
        EXPECT_EQ(ActionOf(0), action) << progress << " " << claimed;
    }
    // The quest with place 0 is sent fourth but stands in row 0. Its own progress is sent as 0,
    // and the three finished quests are what counts for it.
    Know(Join(Quest(1, 6, 1, 1), ",", Quest(2, 6, 1, 1), ",", Quest(3, 6, 1, 1), ",", Quest(0, 0, 0, 4), ",",
              Quest(4, 6, 0, 9)));
    UiManager::Instance->GetPopup<DailyQuestPopup>()->Show(true, nullptr, {}, true);
    EXPECT_EQ(TextOf("DailyQuestPopup/Daily/Progress"), "0/9");
    EXPECT_EQ(ActionOf(0), "") << "3 of 4";
    EXPECT_EQ(ActionOf(4), "") << "it has replaced another one";
    const auto rewards = Row(1)->Find("Track/Rewards");
    // Both rewards are 1500 units. The first, with Sub_Type 1, is shortened, and the second, with
    // Sub_Type 2, is written out.
    EXPECT_EQ(rewards->Child(0)->Find("Chip/Amount")->Get<Text>()->text, "1.5K");
    EXPECT_EQ(rewards->Child(1)->Find("Chip/Amount")->Get<Text>()->text, "1,500");
}

TEST_F(DailyQuestPopupTest, AllFiveQuestsAreEnoughForTheBonus) {
    std::string quests = Quest(0, 0, 0, 4);
    // All five are finished and fully paid, one more than the bonus asks for. The bar must stop at
    // 4/4, and the bonus must still be on offer.
    for (int place = 1; place <= 5; ++place) quests += "," + Quest(place, 6, 1, 1, 3);
    Know(quests);
    // The event makes the lobby look at the quests again and show its hint before the popup has
    // been opened.
    GameEventHub::Trigger(GameEvent::Claim_Quest);
    EXPECT_TRUE(IsShown("Quests/New"));
    Open();
    EXPECT_EQ(Row(0)->Find("Track/Bar/Progress")->Get<Text>()->text, "4/4");
    EXPECT_EQ(ActionOf(0), "Take");
}

TEST_F(DailyQuestPopupTest, ARewardLeavesTheSearchAndTheHintsAlone) {
    player->WE = {Share<ItemRecord>()};
    player->WE[0]->IsWeapon = true;
    UserSettingManager::Current->IsTutorialLobbyAutoMatchDone = false;  // he would be shown how to fight
    finger.Tap("LobbyPanel/Battle");
    Receive(NetworkKey::AutoMatch, R"({"EC":0})");
    Know(Quest(1, 6, 8, 10));
    Open();
    finger.Tap("DailyQuestPopup/Take");
    Receive(NetworkKey::QuestReward, R"({"EC":0,"I":[],"G":175})");
    Wait();
    UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Close(false);
    Wait();
    EXPECT_TRUE(IsShown("DailyQuestPopup"));
    EXPECT_TRUE(LobbyPanel::IsAutoMatching);
    EXPECT_FALSE(IsShown("Tutorial/Highlight"));
    EXPECT_EQ(TextOf("Gold/Amount"), "175");
    // The setting and the search are reached through static members and would outlast this test,
    // so both are put back.
    UserSettingManager::Current->IsTutorialLobbyAutoMatchDone = true;
    UiManager::Instance->GetPopup<LobbyPanel>()->CancelAutoMatch();
}

// While the reward is shown, both the popup and the lobby are out of sight, and they return when
// it is closed.
TEST_F(DailyQuestPopupTest, TheRewardIsShownAloneThenTheQuestsAgain) {
    Know(Join(Quest(1, 6, 8, 10), ",", Quest(2, 1, 0, 3)));
    Open();
    finger.Tap("DailyQuestPopup/Take");
    EXPECT_TRUE(HasAsked(NetworkKey::QuestReward));
    Receive(NetworkKey::QuestReward, R"({"EC":0,"I":[],"G":175})");
    Wait();
    EXPECT_TRUE(IsShown("ReceiveGiftPanel"));
    EXPECT_FALSE(IsShown("DailyQuestPopup"));
    EXPECT_FALSE(IsShown("LobbyPanel"));
    // The reveal takes two taps until the quests are back.
    for (int i = 0; i < 2; ++i) {
        finger.Tap("ReceiveGiftPanel");
        Wait();
    }
    EXPECT_TRUE(IsShown("LobbyPanel"));
    EXPECT_EQ(ActionOf(0), "") << "both steps were paid";
    // Progress 8 of 10 covers the steps at 5 and 8. One tap on Take pays both, so S goes from 0 to
    // 2.
    EXPECT_EQ(session->DailyQuestRespondData->ITQ[0]->S, 2);
}

// Runs twice, once with a refusal that says the reward was taken and once with a reply that comes
// too late. Both times the popup asks for the list again after the message and follows what it
// says.
TEST_F(DailyQuestPopupTest, ARewardWhoseReplyIsLostOrLateIsNotOfferedAgain) {
    for (const bool isLate : {false, true}) {
        Know(Quest(1, 6, 5, 10));
        Open();
        finger.Tap("DailyQuestPopup/Take");
        if (isLate) {
            // Longer than the popup waits for a reply, so the message appears and an error is
            // logged.
            Wait(6);
            TakeLoggedErrors();
        } else {
            ReceiveRefusal(NetworkKey::QuestReward, R"({"EC":53})");
        }
        Wait(0.5f);
        finger.Tap("ConfirmPopup/Confirm");
        EXPECT_TRUE(HasAsked(NetworkKey::DailyQuests));
        // The late reply arrives between the new request and its answer, and must not bring the
        // button back.
        if (isLate) Receive(NetworkKey::QuestReward, R"({"EC":0,"I":[],"G":175})");
        Know(Quest(1, 6, 5, 10, 1));
        EXPECT_EQ(ActionOf(0), "");
        Wait();
        finger.Tap("DailyQuestPopup/Close");
        Wait();
    }
}

TEST_F(DailyQuestPopupTest, ShowsWhatHasComeWithANewConnection) {
    Know(Quest(1, 6, 5, 10));
    Open();
    EXPECT_EQ(ActionOf(0), "Take");
    Know(Quest(1, 6, 5, 10, 1));  // it was taken, and the reply lost
    // The new list alone is not what the test relies on: the event tells the open popup to read
    // it.
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_EQ(ActionOf(0), "");
}

TEST_F(DailyQuestPopupTest, WhatIsTakenAfterALossBehindARewardIsKnownToTheLobby) {
    Know(Join(Quest(1, 6, 5, 10), ",", Quest(2, 1, 3, 3)));
    Open();
    finger.Tap("DailyQuestPopup/Take");
    Receive(NetworkKey::QuestReward, R"({"EC":0,"I":[],"G":175})");
    Wait();
    // The rest makes sense only if the popup is hidden when the connection returns, so the test
    // stops here if it is not.
    ASSERT_FALSE(IsShown("DailyQuestPopup"));
    Know(Join(Quest(1, 6, 5, 10, 1), ",", Quest(2, 1, 3, 3)));
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Close(false);
    Wait();
    // The first quest has one step paid and nothing due, so this is the button of the second one,
    // finished at 3 of 3.
    finger.Tap("DailyQuestPopup/Take");
    Receive(NetworkKey::QuestReward, R"({"EC":0,"I":[],"G":475})");
    Wait();
    UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Close(false);
    Wait();
    finger.Tap("DailyQuestPopup/Close");
    EXPECT_FALSE(IsShown("Quests/New")) << "nothing is left to take";
}

TEST_F(DailyQuestPopupTest, ChangesAQuestOnce) {
    Know(Quest(1, 6, 0, 10));
    Open();
    finger.Tap("DailyQuestPopup/Swap");
    EXPECT_TRUE(HasAsked(NetworkKey::NewQuest));
    // The answer carries a quest for the same place, which takes over the row. It has no progress
    // yet, but cannot be swapped a second time.
    Receive(NetworkKey::NewQuest, Join(R"({"EC":0,"ITQ":[)", Quest(1, 1, 0, 3), "]}"));
    EXPECT_EQ(TextOf("DailyQuestPopup/Daily/Progress"), "0/3");
    EXPECT_EQ(ActionOf(0), "");
    EXPECT_FALSE(IsWaiting());
}

TEST_F(DailyQuestPopupTest, TheNextDayBringsNewQuestsWhileItIsOpen) {
    SetTimeOfDay(86400 - 3);
    Know(Quest(1, 6, 5, 10));
    Open();
    EXPECT_NE(TextOf("DailyQuestPopup/Time/Label").find("s left"), std::string::npos);
    // Runs past midnight, which lies three seconds ahead.
    Wait(5);
    EXPECT_TRUE(HasAsked(NetworkKey::DailyQuests));
    EXPECT_TRUE(IsShown("DailyQuestPopup/Loading"));
    // Without new quests the old ones stay visible but offer nothing, although 5 of 10 would be
    // due, and the time turns red. Opening the popup again asks once more.
    ReceiveRefusal(NetworkKey::DailyQuests, R"({"EC":1})");
    EXPECT_EQ(ActionOf(0), "");
    EXPECT_EQ(Player::Find("DailyQuestPopup/Time/Label")->Get<Text>()->color, (Color{1, 0, 0}));

    finger.Tap("DailyQuestPopup/Close");
    Wait(0.3f);
    finger.Tap("LobbyPanel/Quests");
    EXPECT_TRUE(HasAsked(NetworkKey::DailyQuests)) << "those of yesterday do not count";
    Know(Quest(1, 1, 0, 3));
    EXPECT_EQ(TextOf("DailyQuestPopup/Daily/Progress"), "0/3");
    EXPECT_EQ(Player::Find("DailyQuestPopup/Time/Label")->Get<Text>()->color, (Color{1, 1, 1}));
    EXPECT_NE(TextOf("DailyQuestPopup/Time/Label").find("23h"), std::string::npos);
}

TEST_F(DailyQuestPopupTest, ExplainsItselfUntilTheFingerIsElsewhere) {
    Know(Quest(1, 6, 5, 10));
    Open();
    finger.Tap("DailyQuestPopup/Info");
    EXPECT_EQ(TextOf("Help/Text"), LocalizeSystem::GetText(StringKey::Introduce_daily));
    // A second tap on the button closes the text. A tap on the text itself keeps it open, and one
    // elsewhere in the popup closes it.
    finger.Tap("DailyQuestPopup/Info");
    EXPECT_FALSE(IsShown("DailyQuestPopup/Help"));
    finger.Tap("DailyQuestPopup/Info");
    finger.Tap("DailyQuestPopup/Help");
    EXPECT_TRUE(IsShown("DailyQuestPopup/Help"));
    finger.Tap("DailyQuestPopup");
    EXPECT_FALSE(IsShown("DailyQuestPopup/Help"));
    // The weekly tab answers with a message, and the daily quests stay in view.
    finger.Tap("Tabs/Weekly/Touch");
    Wait(0.2f);
    EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(StringKey::Toast_coming_soon));
    EXPECT_TRUE(IsShown("DailyQuestPopup/Daily"));
}
