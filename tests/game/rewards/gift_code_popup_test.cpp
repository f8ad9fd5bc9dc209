/*
 * Types gift codes into the popup and plays the server's answers. Send enters a code and confirms
 * it, and Answer delivers a reply, waits until the popup has let the result through and returns
 * the message. An accepted code leads to the reveal of the gifts, a refused one to a message, and
 * the popup closes in both cases. The typed text and the waiting time after wrong codes outlast
 * the closing, so several tests open the popup more than once.
 */
#include "game/rewards/gift_code_popup.h"

#include "engine/canvas/input_field.h"
#include "game/data/inventory_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/gift_code_popup.h"
#include "game/texts/varnok_road_panel.h"
#include "tests/game/rewards/reward_test.h"

class GiftCodePopupTest : public RewardTest {
protected:
    void Open() {
        finger.Tap("LobbyPanel/GiftCode");
        Wait(0.4f);
    }
    void Send(const std::string& code) {
        finger.Tap("GiftCodePopup/Code");
        finger.Type(code);
        Wait(0.3f);
        // Clears the requests noted so far, so that what Asked returns afterwards was caused by
        // the confirmation.
        Asked();
        finger.Tap("GiftCodePopup/Confirm");
    }
    /// What the player reads.
    std::string Answer(const std::string& reply) {
        Receive(NetworkKey::GiftCode, reply);
        // The popup holds the result back for a while, so the message cannot be read right after
        // the reply. It is confirmed here as well, to leave the lobby free for the next Open.
        Wait(2.3f);
        const auto text = TextOf("ConfirmPopup/Message");
        if (IsShown("ConfirmPopup")) finger.Tap("ConfirmPopup/Confirm");
        Wait(0.3f);
        return text;
    }
};

TEST_F(GiftCodePopupTest, GivesWhatTheCodeIsGoodFor) {
    Open();
    EXPECT_FALSE(IsShown("GiftCodePopup/Confirm"));
    Send("HELLO");
    const auto asked = Asked();
    ASSERT_FALSE(asked.empty());
    EXPECT_EQ(asked[0].text, R"({"C":"HELLO"})");
    Receive(NetworkKey::GiftCode, R"({"EC":0,"Items":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2}]})");
    // The input field can report its end again while the request runs. That must not bring the
    // button back and allow a second request.
    UiManager::Instance->GetPopup<GiftCodePopup>()->OnEnterGiftCodeDone("HELLO");
    EXPECT_FALSE(IsShown("GiftCodePopup/Confirm")) << "it is under way";
    // The reply is there but not yet shown, so closing is ignored until the gifts are revealed.
    finger.Tap("GiftCodePopup/Close");
    Wait(1);
    EXPECT_TRUE(IsShown("GiftCodePopup")) << "not before the player knows";
    Wait();
    EXPECT_TRUE(IsShown("ReceiveGiftPanel"));
    EXPECT_FALSE(IsShown("GiftCodePopup"));
}

TEST_F(GiftCodePopupTest, ShowsThatItWaitsForALateAnswer) {
    Open();
    Send("HELLO");
    Wait(3);
    EXPECT_TRUE(IsShown("GiftCodePopup/Wait"));
    ReceiveRefusal(NetworkKey::GiftCode, R"({"EC":32})");
    Wait(0.3f);
    EXPECT_TRUE(IsShown("ConfirmPopup"));
    EXPECT_FALSE(IsShown("GiftCodePopup"));
}

TEST_F(GiftCodePopupTest, RevealsGiftsOnceTheConnectionIsBack) {
    Open();
    Send("HELLO");
    Receive(NetworkKey::GiftCode, R"({"EC":0,"Items":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2}]})");
    // The flag is static, so the test sets it back itself. While it is set the reveal is put off,
    // and it follows within half a second once the flag is cleared.
    GamePopup::isConnectionPopupShowing = true;  // it breaks before the player knows
    Wait(4);
    GamePopup::isConnectionPopupShowing = false;
    Wait(0.5f);
    EXPECT_TRUE(IsShown("ReceiveGiftPanel"));
    EXPECT_FALSE(IsShown("GiftCodePopup"));
}

// After 32 the text stays, so a mistyped code can be corrected or sent again. After 35 the code is
// spent and the field is emptied.
TEST_F(GiftCodePopupTest, ACodeStaysUntilItIsUsedUp) {
    const auto typed = [] { return Player::Find("GiftCodePopup/Code")->Get<InputField>()->text; };
    Open();
    Send("HELO-1234");
    Answer(R"({"EC":32})");
    Open();
    EXPECT_EQ(typed(), "HELO-1234");
    EXPECT_TRUE(IsShown("GiftCodePopup/Confirm"));
    finger.Tap("GiftCodePopup/Confirm");
    Answer(R"({"EC":35})");
    Open();
    EXPECT_EQ(typed(), "");
    EXPECT_FALSE(IsShown("GiftCodePopup/Confirm"));
    TakeLoggedErrors();
}

TEST_F(GiftCodePopupTest, SaysWhatIsWrongAndMakesGuessersWait) {
    const auto text = [](TextKey key) { return LocalizeSystem::GetText(key); };
    struct Case {
        std::string reply, text;
        bool bringsMail = false;
    };
    // The refusals 31 and 35 also make the popup ask for the mail list, the others do not. The
    // wrong code comes last, because it is followed by the waiting time checked below.
    for (const auto& [reply, said, bringsMail] :
         {Case{R"({"EC":31})", text(StringKey::Inventory_full), true},
          Case{R"({"EC":33})", text(StringKey::Error_Code_33)},
          Case{R"({"EC":34})", text(StringKey::Gift_code_used_by_other_user)},
          Case{R"({"EC":35})", text(StringKey::Gift_code_used_by_user), true},
          Case{R"({"EC":32})", text(StringKey::Gift_code_invalid) + "(2)"}}) {
        Open();
        EXPECT_FALSE(IsShown("GiftCodePopup/Wait")) << reply;
        Send("X");
        EXPECT_EQ(Answer(reply), said);
        EXPECT_EQ(HasAsked(NetworkKey::MailList), bringsMail) << reply;
    }
    // Answers the requests that the refusals have set off, so that none is left open for the rest
    // of the test.
    for (const int key : std::vector<int>{NetworkKey::Inventory, NetworkKey::MailList})
        Receive(key, R"({"EC":1})");
    TakeLoggedErrors();
    Open();
    EXPECT_EQ(TextOf("GiftCodePopup/Wait/Seconds"), "10");
    finger.Tap("GiftCodePopup/Close");
    // The waiting time runs on while the popup is closed: 10 seconds less 4 leave 6. Until it is
    // over, a typed code does not bring the button.
    Wait(4);
    Open();
    EXPECT_EQ(TextOf("GiftCodePopup/Wait/Seconds"), "6");
    finger.Tap("GiftCodePopup/Code");
    finger.Type("X");
    EXPECT_FALSE(IsShown("GiftCodePopup/Confirm"));
    Wait(6);
    EXPECT_TRUE(IsShown("GiftCodePopup/Confirm"));
}
