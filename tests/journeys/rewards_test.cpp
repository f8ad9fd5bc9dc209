/*
 * Plays through the rewards of the lobby, from daily login, mail and gift codes to quests and the
 * pay for a match, and checks that the server really keeps them. The tests act through the buttons
 * and compare the player's data before and after. For what buttons can't do they reach behind the
 * client: they change the account, move the server's clock, or pause and restart the server. The
 * quest table is written in the constructor, so each test finds the same six quests.
 */
#include "engine/canvas/button.h"
#include "game/core/countdown.h"
#include "game/data/reward_records.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/rewards/daily_quest_item.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/texts/gift_code_popup.h"
#include "game/ui/ui_manager.h"
#include "tests/client.h"
#include "tests/journeys/journey.h"

class Rewards : public Journey {
protected:
    /// One match fulfils the first of six quests; five are given out.
    Rewards() {
        // Quest 1 has a target of 1 and pays 300 gold, the sum a test below expects; the other
        // five need 90 and can't be fulfilled by one match.
        const auto tables = OwnContentOfTheServer("tables");
        std::ofstream(tables + "/quests.csv")
            << "ID,Target,M,Gold,Gems\n0,4,RANDOM,0,10\n"
               "1,1,RANDOM,300,0\n30,90,RANDOM,300,0\n17,90,RANDOM,300,0\n"
               "18,90,RANDOM,300,0\n20,90,RANDOM,300,0\n21,90,RANDOM,300,0\n";
        server.Kill();  // it reads its tables at the start
        server.Start();
        EnterLobby();
    }

    void Press(const Ref<DailyQuestItem>& row, const char* button) {
        row->object->Find(button)->Get<Button>()->Click();
    }
    static Ref<DailyQuestItem> FindQuest(const std::function<bool(const std::string& progress)>& fits) {
        // The popup must be open, as its list is searched for rows. Null when no row in use fits,
        // so the call also serves as a condition to wait for.
        for (const auto& row : Player::Find("DailyQuestPopup/Daily")->GetAllBelow<DailyQuestItem>()) {
            const auto& progress = row->object->Find("Track/Bar/Progress")->Get<Text>()->text;
            if (row->object->IsActive() && fits(progress)) return row;
        }
        return nullptr;
    }
    // Fits both "0/1" and "1/1", so the same quest is found before and after the match; "0/90"
    // does not fit.
    static bool IsShort(const std::string& progress) { return progress.ends_with("/1"); }
    /// Then all six have been given out.
    void SwapForShortQuest() {
        Tap("LobbyPanel/Quests");
        WaitFor("DailyQuestPopup/Daily");
        // Only a long quest is swapped. If the short one is already in the list it stays there,
        // and if not, it is the sixth, which the swap brings.
        const auto isLong = [](const std::string& progress) { return progress == "0/90"; };
        ASSERT_TRUE(WaitUntil([&] { return bool(FindQuest(isLong)); }));
        Press(FindQuest(isLong), "Swap");
        ASSERT_TRUE(WaitUntil([&] { return bool(FindQuest(IsShort)); }));
        Tap("DailyQuestPopup/Close");
    }
    /// Against bots, on the client's word. The server pays only for a match that has lasted long enough.
    void PlayMatch(bool isWhole) {
        Tap("LobbyPanel/Battle");
        ASSERT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
        // A reference into the session: setting it to 0 ends the match for the client. The
        // server's clock is moved on by the same seconds first, while the number can still be
        // read; without that the server sees a match that was too short.
        auto& secondsLeft = NetworkManager::Instance->MatchDurationSeconds;
        if (isWhole) server.Pass(TimeSpan::FromSeconds(secondsLeft));
        secondsLeft = 0;
        LeaveResult();
        WaitFor("LobbyPanel/Battle");
    }
    void EnterCode(const std::string& code) {
        Tap("LobbyPanel/GiftCode");
        Tap("GiftCodePopup/Code");
        player.Type(code);
        Tap("GiftCodePopup/Confirm");
    }

    /// All that the player owns, as one text.
    static std::string Possessions() {
        const auto& player = *NetworkManager::PlayerData;
        // The same kind may lie in several stacks or tabs, so the units are added up: two stacks
        // of 2 give "x4". The map sorts by kind, so the text does not depend on the order in which
        // the server sends the items.
        std::map<int, std::int64_t> units;  // by kind
        for (const auto& [tab, list] : player.InventoryItemDatas) {
            if (!list) continue;
            for (const auto& item : *list) units[item->SIID] += item->UN;
        }
        auto all =
            Join(std::to_string(player.G), " gold, ", std::to_string(GameManager::GemBalance), " gems: ");
        for (const auto& [kind, count] : units)
            all += Join(std::to_string(kind), "x", std::to_string(count), " ");
        return all;
    }
};

TEST_F(Rewards, ReachThePlayerAndStay) {
    const auto gold = [] { return NetworkManager::PlayerData->G; };
    const auto atFirst = gold();
    Tap("LobbyPanel/Daily");
    Tap("DailyLoginPanel/Now");
    CloseReveal();
    EXPECT_EQ(gold(), atFirst + 200);
    WaitFor("DailyLoginPanel/Taken");
    Tap("DailyLoginPanel/Back");

    Tap("LobbyPanel/Mail");
    Tap("List/Mails/Mail");
    Tap("Paper/Take");
    WaitFor("Gifts/Taken");
    Tap("Paper/Delete");
    WaitFor("MailboxPopup/Notice");
    Tap("MailboxPopup/Close");

    EnterCode("HELLOBOLT");
    CloseReveal();
    // A second player uses up EARLYBIRD, so that the first one can be told that somebody else has
    // had it.
    Client other(server.Address(), "other");
    other.SignIn();
    other.CreateCharacter("OtherOwl");
    EXPECT_EQ(other.Ask(NetworkKey::GiftCode, GiftCodeRequest{"EARLYBIRD"}).EC, 0);
    for (const auto& [code, answer] : {std::pair("HELLOBOLT", StringKey::Gift_code_used_by_user),
                                       {"EARLYBIRD", StringKey::Gift_code_used_by_other_user},
                                       {"NOSUCHCODE", StringKey::Gift_code_invalid}}) {
        EnterCode(code);
        WaitFor("ConfirmPopup/Message");
        const auto& message = Player::Find("ConfirmPopup/Message")->Get<Text>()->text;
        EXPECT_TRUE(message.starts_with(LocalizeSystem::GetText(answer))) << message;
        Tap("ConfirmPopup/Confirm");
    }

    // What was given must still be there after a new start, not just in the running client.
    const auto own = Possessions();
    StartAgain();
    EXPECT_EQ(Possessions(), own);
}

TEST_F(Rewards, AQuestIsChangedAndAnotherOnePays) {
    SwapForShortQuest();
    PlayMatch(true);
    Tap("LobbyPanel/Quests");
    WaitFor("DailyQuestPopup/Take");
    // Read after the match has been paid, so that the difference is the quest's 300 gold alone.
    const auto before = NetworkManager::PlayerData->G;
    Press(FindQuest(IsShort), "Take");
    CloseReveal();
    EXPECT_EQ(NetworkManager::PlayerData->G, before + 300);
    WaitFor("DailyQuestPopup/Done");
}

TEST_F(Rewards, AMatchThatTheServerRefusesEndsNoQuest) {
    SwapForShortQuest();
    // The client ends its match at once while the server's clock has not moved, so the quest must
    // not offer its reward.
    PlayMatch(false);
    Tap("LobbyPanel/Quests");
    WaitFor("DailyQuestPopup/Daily");
    EXPECT_FALSE(Player::Find("DailyQuestPopup/Take"));
}

TEST_F(Rewards, AMatchIsPaidOnceTheServerCanBeToldOfItsEnd) {
    Tap("LobbyPanel/Battle");
    ASSERT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
    server.Pass(TimeSpan::FromSeconds(NetworkManager::Instance->MatchDurationSeconds));
    EXPECT_TRUE(HearsTheServer());
    server.Pause(true);  // it never reads the report
    NetworkManager::Instance->MatchDurationSeconds = 0;
    EXPECT_TRUE(WaitUntil([] { return bool(Player::Find("GameplayOverPopup")); }));
    // The report that was never read goes down with this server, so the client has to tell the new
    // one again.
    server.Kill();
    server.Start();
    EXPECT_TRUE(WaitUntil([this] {
        // Which windows appear, and in which order, is not fixed here. Each round taps whatever
        // stands in the way, until the lobby is there.
        for (const auto* way : {"ReconnectPopup/Again", "DisconnectPopup/Restart", "CharacterLevelUpPanel",
                                "ConfirmPopup/Confirm", "ScoreboardPanel/Lobby", "ScoreboardPanel/Next"})
            if (!IsBusy() && Player::Find(way)) player.Tap(way);
        return bool(Player::Find("LobbyPanel"));
    }));
    WaitFor("LobbyPanel/Battle");
    // Copied, to be compared with the server's account: one match today means that the report was
    // neither lost nor counted twice.
    const auto hero = *NetworkManager::PlayerData;
    ChangeAccount([&](Account& account) {
        EXPECT_EQ(account.MatchesToday, 1);
        EXPECT_GT(hero.E, 0);
        EXPECT_EQ(account.Characters.at(0).Experience, hero.E);
    });
}

// The server's midnight counts, also when the player's clock is ahead.
TEST_F(Rewards, TheNextDayBringsQuestsToTheOpenList) {
    constexpr int shortly = 80;  // seconds; after more silence the session asks for the time by itself
    const auto secondsLeft = [] { return Countdown::ToMidnight().Left().TotalSeconds(); };
    const auto skipToMidnight = [&] {
        // Counts down its own copy in frames of one second. Asking secondsLeft again each time
        // would not end the loop, as the countdown starts over with a whole day at midnight.
        for (auto left = secondsLeft(); left > 0; --left) RunFrame(1);
    };
    const auto quests = [] { return NetworkManager::Instance->DailyQuestRespondData->SQIDS; };
    const auto midnight = DateTime::UtcNow().Date() + TimeSpan::FromDays(2);  // the server may be a day ahead
    // The clock is set before the restart, so that the client begins 80 seconds before the
    // server's midnight.
    server.SetClock(midnight - TimeSpan::FromSeconds(shortly));
    Restart();
    Tap("LobbyPanel/Quests");
    WaitFor("DailyQuestPopup/Daily");
    const auto old = quests();
    ASSERT_LT(secondsLeft(), shortly);
    // Now it is past midnight for the client alone. The server still has the old day, so its
    // answer must bring the old quests.
    skipToMidnight();
    const auto isAnswered = [&] {
        // Past midnight the client's countdown shows nearly a day, about 86400 seconds. Less than
        // 80 means that its clock has been set back to the server's time.
        return secondsLeft() < shortly && !Player::Find("DailyQuestPopup/Loading");
    };
    ASSERT_TRUE(WaitUntil(isAnswered)) << "the clock was not set right";
    EXPECT_EQ(quests(), old);

    // This time the server passes midnight too, so the same wait must end with other quests.
    server.Pass(TimeSpan::FromSeconds(shortly));
    skipToMidnight();
    EXPECT_TRUE(WaitUntil([&] { return quests() != old; }));
}

TEST_F(Rewards, WhoComesBackHasTheNewCalendar) {
    const auto event = [] { return NetworkManager::Instance->DailyLoginRespondData->EventId; };
    const auto old = event();
    ChangeAccount([](Account& account) { ++account.DailyLogin.Event; });  // the connection is lost meanwhile
    // No button is tapped: the new calendar has to arrive when the client connects again.
    EXPECT_TRUE(WaitUntil([&] { return event() == old + 1; }));
}

TEST_F(Rewards, AllMailsGiveTheirGiftsAtOnce) {
    ChangeAccount([](Account& account) {
        // Three mails with 100 each make the 300 expected below. Two of them hold the same
        // medicine, so equal gifts from different mails are covered too.
        for (const int medicine : {93, 93, 106})
            account.Mails.push_back({.Id = account.NextId(),
                                     .Sent = DateTime::Now(),
                                     .Title = "Mail_title_2",
                                     .Content = "Mail_content_2",
                                     .Gifts = {{1000000, 100}, {medicine, 2}}});
    });
    Restart();
    Tap("LobbyPanel/Mail");
    const auto before = NetworkManager::PlayerData->G;
    Tap("MailboxPopup/TakeAll");
    CloseReveal();
    WaitFor("MailboxPopup/DeleteAll");
    // At least 300, since other mail in the box is taken along.
    EXPECT_GE(NetworkManager::PlayerData->G, before + 300);
    Tap("MailboxPopup/DeleteAll");
    WaitFor("MailboxPopup/Notice");
    Tap("MailboxPopup/Close");
    const auto own = Possessions();
    StartAgain();
    EXPECT_EQ(Possessions(), own);
    // The sign for new mail must not come back after a new start either.
    EXPECT_FALSE(Player::Find("LobbyPanel/Mail/New"));
}
