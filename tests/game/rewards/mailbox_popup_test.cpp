/*
 * Reads, empties and deletes mails in the mailbox, with lists and replies sent by hand. Mail
 * writes one entry as JSON, Open delivers the list and opens the popup from the lobby, and Read
 * taps a row and answers with its content. Much of it is about order: replies that are late, lost
 * or overtaken by a new list must neither offer gifts twice nor touch another mail. The list
 * belongs to MailboxPopup itself and not to an open popup, so it is there before the popup opens
 * and after it closes.
 */
#include "game/rewards/mailbox_popup.h"

#include "engine/canvas/button.h"
#include "engine/canvas/scroll_view.h"
#include "game/data/reward_records.h"
#include "game/texts/mailbox_popup.h"
#include "game/texts/network_error_code.h"
#include "tests/game/rewards/reward_test.h"

class MailboxPopupTest : public RewardTest {
protected:
    // The list is static and would be found by the next test, so it is emptied here.
    ~MailboxPopupTest() override { MailboxPopup::SetMailList({}); }

    static std::string Mail(int id, double ago, bool hasGifts, bool isReceived, bool isOpened = false) {
        // JSON needs the words true and false, without quotes.
        const auto text = [](bool is) { return is ? "true" : "false"; };
        return Join(R"({"ID":)", std::to_string(id), R"(,"SD":"Sender_name_3","SJ":"Mail_title_2","ST":")",
                    Days(ago), R"(","IO":)", text(isOpened), R"(,"IT":)", text(hasGifts), R"(,"IR":)",
                    text(isReceived), "}");
    }
    void Open(const std::string& mails) {
        Receive(NetworkKey::MailList, Join(R"({"EC":0,"D":[)", mails, "]}"));
        finger.Tap("LobbyPanel/Mail");
        Wait(0.5f);
        // Opening may send requests of its own. They are cleared, so that HasAsked speaks of what
        // the test does next.
        Asked();
    }
    static Ref<Object> Row(int index) { return Player::Find("MailboxPopup/List/Mails")->Child(index); }
    void Read(int row, const std::string& gifts = "") {
        // The row is clicked through its Button, so it need not be in view. The reply is sent in
        // any case, so use this for a mail that has not been read yet.
        Row(row)->Get<Button>()->Click();
        Receive(NetworkKey::ReadMail, Join(R"({"EC":0,"CT":"Mail_content_4","IT":")", gifts, R"("})"));
        Wait(0.3f);
    }
};

TEST_F(MailboxPopupTest, SaysHowLongEachMailStays) {
    Open(Join(Mail(1, 0, false, true), ",", Mail(2, 28, false, true), ",", Mail(3, 29, false, true), ",",
              Mail(4, 40, false, true), ",", Mail(5, -3, false, true)));
    std::string days;
    for (int row = 0; row < 5; ++row) days += Row(row)->Find("Date")->Get<Text>()->text + ", ";
    // A mail stays 30 days, and the number is kept between 1 and 30: 28 days old leaves 2, 40 days
    // old still shows 1, and a date three days ahead shows 30.
    EXPECT_EQ(days, "30 days left, 2 days left, 1 day left, 1 day left, 30 days left, ");
    EXPECT_EQ(Row(0)->Find("Sender")->Get<Text>()->text, "The shop");
    // No mail has gifts left to take, so the button for deleting all stands where gifts would
    // bring the one for taking all.
    EXPECT_TRUE(IsShown("MailboxPopup/DeleteAll"));
    EXPECT_FALSE(IsShown("MailboxPopup/TakeAll"));
}

TEST_F(MailboxPopupTest, ALateMailDoesNotTakeThePlaceOfTheOneThatWasTappedAfterIt) {
    Open(Join(Mail(1, 1, false, true), ",", Mail(2, 1, false, true)));
    Read(1);
    // Row 0 is asked for, but row 1, whose content is known, is opened before the reply. The late
    // content must not replace it, yet it is kept, as the last tap shows it without another reply.
    Row(0)->Get<Button>()->Click();
    Row(1)->Get<Button>()->Click();
    Receive(NetworkKey::ReadMail, R"({"EC":0,"CT":"Mail_content_2"})");
    EXPECT_EQ(TextOf("Paper/Words"), LocalizeSystem::GetText(StringKey::Mail_content_4));
    Row(0)->Get<Button>()->Click();
    EXPECT_EQ(TextOf("Paper/Words"), LocalizeSystem::GetText(StringKey::Mail_content_2));
}

TEST_F(MailboxPopupTest, AMailThatComesMeanwhileIsSeenAndClosesNone) {
    const auto old = Mail(1, 1, false, true);
    Open(old);
    Read(0);
    // The open mail moves from row 0 to row 1. The deletion must name its ID 1, not whatever now
    // stands in the old row.
    Receive(NetworkKey::MailList, Join(R"({"EC":0,"D":[)", Mail(2, 0, true, false), ",", old, "]}"));
    EXPECT_EQ(Count("List/Mails"), 2);
    EXPECT_EQ(TextOf("Paper/Words"), LocalizeSystem::GetText(StringKey::Mail_content_4));
    EXPECT_TRUE(IsShown("Paper/Delete"));
    finger.Tap("Paper/Delete");
    EXPECT_NE(AskedFor(NetworkKey::DeleteMail).find(R"("MI":1)"), std::string::npos);
}

TEST_F(MailboxPopupTest, AMailBringsGiftsAndGoes) {
    Open(Join(Mail(1, 1, true, false), ",", Mail(2, 1, false, true)));
    EXPECT_EQ(MailboxPopup::UnreadMailCount, 2);
    // Entries are parted by | and their fields by commas. "1,2" has too few fields and "x" is no
    // number, so both are left out. The two entries that begin with 0 need GoldItemInfo, which is
    // why three or one remain.
    Read(0, "7,1,0,100007,5|0,500,1,,7|1,2|x,1,1,1,1|0,20,2,,7");
    EXPECT_EQ(TextOf("Paper/Words"), LocalizeSystem::GetText(StringKey::Mail_content_4));
    EXPECT_EQ(Count("Gifts/Row"), GameManager::GoldItemInfo ? 3 : 1) << "what does not read is left out";
    EXPECT_EQ(MailboxPopup::UnreadMailCount, 1);
    EXPECT_FALSE(IsShown("Paper/Delete"));
    Asked();
    Row(0)->Get<Button>()->Click();
    EXPECT_FALSE(HasAsked(NetworkKey::ReadMail)) << "it is known";

    finger.Tap("Paper/Take");
    // This refusal leaves the gifts in the mail, so after the message they can be taken again.
    ReceiveRefusal(NetworkKey::MailAttachments, R"({"EC":27})");
    Wait(0.3f);
    finger.Tap("ConfirmPopup/Confirm");
    Wait(0.3f);
    finger.Tap("Paper/Take");
    Receive(NetworkKey::MailAttachments, R"({"EC":0,"Items":[]})");
    EXPECT_TRUE(IsShown("Gifts/Taken"));
    EXPECT_TRUE(IsShown("MailboxPopup/DeleteAll"));
    Asked();
    finger.Tap("Paper/Delete");
    EXPECT_FALSE(HasAsked(NetworkKey::DeleteMail)) << "he has tapped twice to take the gifts";
    // The delete button appears under a finger that may still be tapping. Taps right after the
    // taking are ignored, and after this pause the same tap counts.
    Wait(0.4f);

    finger.Tap("Paper/Delete");
    Receive(NetworkKey::DeleteMail, R"({"EC":0})");
    EXPECT_EQ(TextOf("MailboxPopup/Notice"), LocalizeSystem::GetText(StringKey::Click_to_read_mail));
    EXPECT_EQ(Count("List/Mails"), 1);
    // One mail without gifts is left. When it goes too, the notice changes from choosing a mail to
    // an empty mailbox.
    finger.Tap("MailboxPopup/DeleteAll");
    Receive(NetworkKey::DeleteMail, R"({"EC":0})");
    EXPECT_EQ(TextOf("MailboxPopup/Notice"), LocalizeSystem::GetText(StringKey::Mailbox_empty));
    finger.Tap("MailboxPopup/Close");
    Wait(0.3f);
    EXPECT_FALSE(IsShown("Mail/New"));
}

TEST_F(MailboxPopupTest, ListsBeginWithTheirFirstAgain) {
    std::string mails, gifts;
    for (int id = 1; id <= 10; ++id) {
        mails += Join(id > 1 ? "," : "", Mail(id, 1, true, false));
        gifts += Join(id > 1 ? "|" : "", "93,5,3,93,5");
    }
    Open(mails);
    Read(0, gifts);
    const auto list = Player::Find("MailboxPopup/List")->Get<ScrollView>();
    const auto row = Player::Find("Paper/Gifts")->Get<ScrollView>();
    // Positions run from 0 to 1: for the list 1 is the top and 0 the bottom, for the gifts 0 is
    // the beginning and 1 the end. Both are moved away from their first entry here.
    list->SetPosition({0, 0});
    row->SetPosition({1, 0});
    // Another mail brings the gifts back to their beginning, but the list must stay where the
    // player tapped. It returns to the top when the mailbox is opened again.
    Read(9, gifts);
    EXPECT_EQ(row->Position().x, 0);
    EXPECT_EQ(list->Position().y, 0) << "where he has tapped";
    finger.Tap("MailboxPopup/Close");
    Wait(0.3f);
    finger.Tap("LobbyPanel/Mail");
    Wait(0.5f);
    EXPECT_EQ(list->Position().y, 1);
}

TEST_F(MailboxPopupTest, GiftsAreNotDeletedWithoutAQuestion) {
    Open(Mail(1, 1, true, false));
    Read(0, "93,5,3,93,5");
    // The delete button is not shown while gifts are waiting, so the method is called directly. It
    // has to ask first, and cancelling must send nothing.
    UiManager::Instance->GetPopup<MailboxPopup>()->Click_DeleteMail();
    Wait(0.3f);
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Warning_delete_mail));
    Asked();
    finger.Tap("ConfirmPopup/Cancel");
    EXPECT_FALSE(HasAsked(NetworkKey::DeleteMail));
}

TEST_F(MailboxPopupTest, AFailedListDoesNoHarmToWhatIsOpen) {
    Open(Join(Mail(1, 1, false, true), ",", Mail(2, 1, false, true)));
    Read(0);
    ReceiveRefusal(NetworkKey::MailList, R"({"EC":1})");
    finger.Tap("Paper/Delete");
    Receive(NetworkKey::DeleteMail, R"({"EC":0})");
    // Had the other mail still been listed, the notice would be the one to choose a mail. The
    // failed list has left nothing but the open letter, which can still be deleted.
    EXPECT_EQ(TextOf("MailboxPopup/Notice"), LocalizeSystem::GetText(StringKey::Mailbox_empty));
}

TEST_F(MailboxPopupTest, ALetterThatHasJustComeIsSeenBeforeAllAreDeleted) {
    Open(Mail(1, 1, false, true));
    Receive(NetworkKey::MailList,
            Join(R"({"EC":0,"D":[)", Mail(2, 0, false, true), ",", Mail(1, 1, false, true), "]}"));
    // Tapped right after a new letter has arrived, the button does nothing, so the letter is not
    // lost unseen. A second later it works.
    finger.Tap("MailboxPopup/DeleteAll");
    EXPECT_FALSE(HasAsked(NetworkKey::DeleteMail));
    EXPECT_EQ(Count("List/Mails"), 2);
    Wait(1);
    finger.Tap("MailboxPopup/DeleteAll");
    EXPECT_TRUE(HasAsked(NetworkKey::DeleteMail));
}

TEST_F(MailboxPopupTest, WhatWasTakenStaysTakenWhenANewListHasCome) {
    const auto mail = Mail(1, 1, true, false);
    Open(mail);
    Read(0, "93,5,3,93,5");
    // The same mail arrives anew, still marked as full, while its letter is open. Taking the gifts
    // has to mark the entry in the new list, or they would be offered again after the mailbox is
    // reopened.
    Receive(NetworkKey::MailList, Join(R"({"EC":0,"D":[)", mail, "]}"));
    finger.Tap("Paper/Take");
    Receive(NetworkKey::MailAttachments, R"({"EC":0,"Items":[]})");
    EXPECT_TRUE(IsShown("MailboxPopup/DeleteAll"));
    finger.Tap("MailboxPopup/Close");
    Wait(0.3f);
    finger.Tap("LobbyPanel/Mail");
    Wait(0.5f);
    EXPECT_TRUE(IsShown("MailboxPopup/DeleteAll"));
}

TEST_F(MailboxPopupTest, AllGiftsAreSeenBeforeThePlayerHearsWhatHadNoRoom) {
    Open(Join(Mail(1, 1, true, false), ",", Mail(2, 1, true, false)));
    finger.Tap("MailboxPopup/TakeAll");
    // The amount of gold in the reply is the new total, so 100 more than the player has counts as
    // a gift. The two items are of the same kind and are shown as one: 2 + 3 = 5.
    Receive(NetworkKey::MailAttachments,
            Format(R"({"EC":0,"G":{0},"Items":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2},)"
                   R"({"PIID":6,"SIID":93,"IT":3,"UT":3,"UN":3}]})",
                   player->G + 100));
    // The second mail still has its gifts in the new list, which is how it is known that something
    // had no room. That message waits until the reveal is closed.
    Receive(NetworkKey::MailList,
            Join(R"({"EC":0,"D":[)", Mail(1, 1, true, true, true), ",", Mail(2, 1, true, false), "]}"));
    Wait();
    EXPECT_EQ(Count("Summary/Things"), 2) << "medicine and gold";
    EXPECT_EQ(Player::Find("Summary/Things")->Child(0)->Find("Thing/Amount")->Get<Text>()->text, "5");
    finger.Tap("ReceiveGiftPanel");
    Wait(0.3f);
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Error_Code_27));
    finger.Tap("ConfirmPopup/Confirm");
    Wait(0.3f);
    EXPECT_TRUE(IsShown("MailboxPopup/TakeAll"));
}

TEST_F(MailboxPopupTest, AllGiftsAreSeenAlsoWhenTheyComeLate) {
    Open(Join(Mail(1, 1, true, false), ",", Mail(2, 1, true, false)));
    finger.Tap("MailboxPopup/TakeAll");
    // Lets the request run out. The gifts arrive before the message is confirmed and must be
    // revealed once the new list is there too.
    Wait(6);
    TakeLoggedErrors();
    Receive(NetworkKey::MailAttachments, R"({"EC":0,"Items":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2}]})");
    finger.Tap("ConfirmPopup/Confirm");
    Receive(NetworkKey::MailList,
            Join(R"({"EC":0,"D":[)", Mail(1, 1, true, true, true), ",", Mail(2, 1, true, true, true), "]}"));
    Wait();
    EXPECT_EQ(Count("Summary/Things"), 1);
}

TEST_F(MailboxPopupTest, AllGiftsAreSeenThoughTheListOfWhatIsLeftWasLost) {
    Open(Mail(1, 1, true, false));
    finger.Tap("MailboxPopup/TakeAll");
    Receive(NetworkKey::MailAttachments, R"({"EC":0,"Items":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2}]})");
    // Here the gifts have come, but the list that should follow has not. They must be kept over
    // the message until the second list arrives.
    Wait(6);
    TakeLoggedErrors();
    finger.Tap("ConfirmPopup/Confirm");
    Receive(NetworkKey::MailList, Join(R"({"EC":0,"D":[)", Mail(1, 1, true, true, true), "]}"));
    Wait();
    EXPECT_EQ(Count("Summary/Things"), 1);
}

TEST_F(MailboxPopupTest, GiftsWhoseReplyWasLostAreNotOfferedAgain) {
    Open(Mail(1, 1, true, false));
    Read(0, "93,5,3,93,5");
    finger.Tap("Paper/Take");
    // The refusal means that the gifts were given before, so the mail is treated as emptied.
    ReceiveRefusal(NetworkKey::MailAttachments, R"({"EC":53})");
    EXPECT_TRUE(IsShown("Gifts/Taken"));
}

TEST_F(MailboxPopupTest, GiftsWhoseReplyComesLateAreNotOfferedAgain) {
    Open(Mail(1, 1, true, false));
    Read(0, "93,5,3,93,5");
    finger.Tap("Paper/Take");
    // The reply is late, so the popup asks for the list after the message and learns from it that
    // the gifts are gone. The letter stays open and can then be deleted.
    Wait(6);
    TakeLoggedErrors();
    Receive(NetworkKey::MailAttachments, R"({"EC":0,"Items":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":5}]})");
    Asked();
    finger.Tap("ConfirmPopup/Confirm");
    EXPECT_TRUE(HasAsked(NetworkKey::MailList));
    Receive(NetworkKey::MailList, Join(R"({"EC":0,"D":[)", Mail(1, 1, true, true, true), "]}"));
    EXPECT_TRUE(IsShown("Gifts/Taken"));
    EXPECT_TRUE(IsShown("Paper/Delete"));
}

TEST_F(MailboxPopupTest, ALetterGoesThoughTheReplyToItsDeletionWasLost) {
    Open(Join(Mail(1, 1, false, true), ",", Mail(2, 1, false, true)));
    Read(0);
    finger.Tap("Paper/Delete");
    // The server no longer has the mail, so the row goes as it would after a success.
    ReceiveRefusal(NetworkKey::DeleteMail, R"({"EC":38})");
    EXPECT_EQ(Count("List/Mails"), 1);
}

TEST_F(MailboxPopupTest, AMailThatCannotBeReadStaysClosed) {
    Open(Mail(1, 1, true, false));
    Row(0)->Get<Button>()->Click();
    // The same code on reading leaves the mail in place and unread, and the next tap asks again.
    ReceiveRefusal(NetworkKey::ReadMail, R"({"EC":38})");
    EXPECT_FALSE(IsShown("MailboxPopup/Letter"));
    EXPECT_EQ(MailboxPopup::UnreadMailCount, 1);
    Asked();
    Row(0)->Get<Button>()->Click();
    EXPECT_TRUE(HasAsked(NetworkKey::ReadMail));
}

TEST_F(MailboxPopupTest, WhoTapsOnThroughTheRevealOfAllGiftsDeletesNoMail) {
    Open(Mail(1, 0, true, false));
    // Noted before the first tap, because the button for deleting all appears later where this one
    // was.
    const Vec2 place = Player::Find("MailboxPopup/TakeAll")->Get<RectTransform>()->ScreenRect().Center();
    const auto tapOn = [&](float seconds) {
        // One tap is a frame with the finger down and four with it up, 5 * 0.05 = 0.25 seconds.
        // Six seconds therefore make 24 taps on the same spot.
        for (float passed = 0; passed < seconds; passed += 0.25f) {
            rawEvents.push_back({.kind = RawEvent::Kind::FingerDown, .position = place});
            RunFrames(1, 0.05f);
            rawEvents.push_back({.kind = RawEvent::Kind::FingerUp, .position = place});
            RunFrames(4, 0.05f);
        }
    };
    tapOn(0.25f);
    Receive(NetworkKey::MailAttachments, R"({"G":100,"D":10,"I":[{"SIID":9,"IT":2}]})");
    Receive(NetworkKey::MailList, Join(R"({"D":[)", Mail(1, 0, true, true), "]}"));
    RunFrames(4);
    EXPECT_TRUE(Player::Find("ReceiveGiftPanel"));
    // These taps close the reveal and go on afterwards, onto the spot where all mails could be
    // deleted. None of them may send the deletion.
    tapOn(6);
    EXPECT_FALSE(Player::Find("ReceiveGiftPanel"));
    EXPECT_TRUE(IsShown("MailboxPopup/DeleteAll"));
    EXPECT_FALSE(HasAsked(NetworkKey::DeleteMail));
}
