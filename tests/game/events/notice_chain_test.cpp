/*
 * Checks which popups come over the lobby, in which order and under which conditions. The fixture
 * prepares something for each step: a daily gift, a ranking result, an offer, a race result and a
 * running race. A test takes away what would disturb it, enters the lobby and compares the string
 * from Notices, which closes the popups in turn and lists their names. Begin starts the chain once
 * more, in place of another visit. Where needRefresh is set, the chain waits for news of the race,
 * so the test has to answer with KnowRace and TellRacer before it goes on.
 */
#include "game/characters/character_level_up_panel.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "game/events/check_show_inform_lobby_manager.h"
#include "game/events/race_system.h"
#include "game/results/scoreboard_panel.h"
#include "game/shop/monetization_manager.h"
#include "game/texts/daily_login.h"
#include "tests/game/events/event_test.h"

class NoticeChainTest : public EventTest {
protected:
    NoticeChainTest() {
        Receive(NetworkKey::DailyLogin, R"({"EC":0,"Info":"2020-01-01|2099-01-01|0|1|1","Items":[]})");
        session->DailyLoginRespondData->IsActive = true;
        session->DailyLoginDay = 1;
        KnowRankings(20);
        Receive(NetworkKey::PreviousRanks, R"({"EC":0,"lstPreviousRank":[{"rank":1}]})");
        // Lan is third of nine, which the popup shows as "Top 3".
        const RankingResultRecord ranking{.rankTop = RankCategory::KILL, .lstPlayer = Ranked(9, "Lan", 3)};
        Receive(NetworkKey::RankingResult, Join(R"({"EC":0,"lstData":[)", ToJson(ranking), "]}"));
        const auto shop = session->ShopRespondData = Share<ShopListReply>();
        shop->ShopItems[ShopTab::Recommended] = {Share<OfferRecord>()};
        // No offer has been shown yet; the first one sets this to 0.
        MonetizationManager::Instance->shownOfferIndex = -1;
        // The question goes out before its two answers, the race itself and then who has joined
        // it.
        RaceSystem::Instance->RequestRaceInfo({});
        KnowRace(-10, 3600);
        TellRacer("");
        // Set after TellRacer, whose reply has no racers and would take this result away again.
        // Second place earns Lan 7000.
        session->GetResultRaceRespondData->data->playerRaces = Racers({{"Ada", 900}, {"Lan", 300}});
        session->GetResultRaceRespondData->rank = 2;
        RaceSystem::Instance->isReminderOff = false;
    }

    /// What covers the lobby, one after the other; each is closed.
    std::string Notices() {
        std::string all;
        // A chain that does not end stops after ten popups, and the "..." at the end makes the
        // comparison fail instead of letting the test hang.
        for (int i = 0; i < 10; ++i) {
            Wait();
            const auto top = GamePopup::GetTop();
            // A name without a space stays whole, since find then gives npos.
            const auto name = top->object->name.substr(0, top->object->name.find(' '));  // "copy"
            if (name == "LobbyPanel") return all;
            all += name + " ";
            // A popup with a Confirm button is taken for one of the two results. It asks the
            // server when it is confirmed, so the matching answer is given here to let the chain
            // go on. Other popups are simply closed.
            if (const auto confirm = top->object->Find("Confirm")) {
                confirm->Get<Button>()->Click();
                Wait(0.1f);
                Receive(name == "ShowResultRacePopup" ? NetworkKey::RaceResultSeen
                                                      : NetworkKey::RankingResultSeen,
                        R"({"EC":0})");
            } else {
                top->Close(true);
            }
        }
        return all + "...";
    }
    static void Begin() { CheckShowInformLobbyManager::Instance->StartNoticeChain(); }
};

TEST_F(NoticeChainTest, TellsEverythingInItsOrderAndOnlyOnce) {
    EnterLobby();
    EXPECT_EQ(Notices(), "DailyLoginPanel ShowResultRankPopup ShowResultRacePopup RaceIsCommingPopup ");
    EXPECT_EQ(MonetizationManager::Instance->shownOfferIndex, 0) << "it came and went, without its picture";
    // Two starts in a row must still give one chain. Both results have been confirmed by now, so
    // the invitation alone is left.
    Begin();
    Begin();  // by a check of the lobby that has ended meanwhile
    EXPECT_EQ(Notices(), "RaceIsCommingPopup ") << "until he has joined or wants no more of it";
    RaceSystem::Instance->isReminderOff = true;
    Begin();
    EXPECT_EQ(Notices(), "");
    // Days(0) counts as shown today and Days(1) as not, so the gift is due again.
    SaveLoadData::Data.lastDateShowDailyLogin = Days(1);
    Begin();
    EXPECT_EQ(Notices(), "DailyLoginPanel ") << "he has a gift each day, and never signs out";
}

TEST_F(NoticeChainTest, AResultIsSeenBeforeATapPutsItAway) {
    session->DailyLoginRespondData->IsActive = false;
    EnterLobby();
    // The first tap lands as soon as the button can be found, while the popup is still coming in,
    // and must not ask the server. After the wait the same tap counts.
    for (const bool isSeen : {false, true}) {
        RunUntil([] { return IsShown("ShowResultRankPopup/Confirm"); });
        finger.Tap("ShowResultRankPopup/Confirm");
        EXPECT_EQ(HasAsked(NetworkKey::RankingResultSeen), isSeen);
        Wait();
    }
}

TEST_F(NoticeChainTest, WhoFollowsAnOfferToTheShopIsLeftAloneThere) {
    // Without the gift and the two results, the offer and the invitation are what remains.
    session->DailyLoginRespondData->IsActive = false;
    session->RankingResultRespondData->lstData.clear();
    session->GetResultRaceRespondData->data->playerRaces.clear();
    session->ShopRespondData->ShopItems[ShopTab::Recommended] = {
        Share(OfferRecord{.CU = OfferRecord::paidInGold,
                          .PR = "100",
                          .AC = 1,
                          .lobbyBackground = Texture::Load("pictures/icons/gift.png"),
                          .Information = Share<ItemRecord>()})};
    // One short of the price, so that confirming the purchase leads to MonetizationPopup.
    player->G = 99;
    EnterLobby();
    Wait();
    finger.Tap("LobbyPanel/Race");
    Wait();
    EXPECT_TRUE(IsShown("RaceIsCommingPopup")) << "the lobby can be used beside the offer";
    // The tap on Race has opened this popup, not the chain, so closing it must leave the offer
    // usable.
    GamePopup::GetTop()->Close(true);
    Wait();
    finger.Tap("MonetiLobbyPopup/Buy");
    Wait();
    finger.Tap("ConfirmMonetizationPopup/Confirm");
    Wait();
    EXPECT_TRUE(Player::Find("MonetizationPopup"));
    // The chain would come to the invitation now, but it must neither cover the shop nor follow
    // when the shop is closed.
    EXPECT_FALSE(Player::Find("RaceIsCommingPopup"));
    finger.Tap("MonetizationPopup/Close");
    EXPECT_EQ(Notices(), "");
    Begin();
    EXPECT_EQ(Notices(), "RaceIsCommingPopup ") << "at the next visit";
}

TEST_F(NoticeChainTest, LeavesTheSearchForAMatchAlone) {
    // The next battle requested on the scoreboard makes the lobby look for a match as soon as it
    // is entered.
    ScoreboardPanel::isNextBattleRequested = true;
    player->WE = {Share<ItemRecord>()};
    player->WE[0]->IsWeapon = true;
    EnterLobby();
    Wait();
    EXPECT_EQ(Notices(), "");
    EXPECT_TRUE(LobbyPanel::IsAutoMatching);
    // The flag is static and has to be put back by hand. After that the match id alone holds the
    // chain back, until it is 0 again.
    LobbyPanel::IsAutoMatching = false;
    session->MatchId = 7;  // which goes on without him
    Begin();
    EXPECT_EQ(Notices(), "");
    session->MatchId = 0;
    Begin();
    EXPECT_TRUE(Notices().starts_with("DailyLoginPanel ")) << "it is told later";
}

TEST_F(NoticeChainTest, FollowsWhenThePlayerDoesNotComeBackToHisMatch) {
    session->MatchId = 7;
    EnterLobby();
    Wait();
    // With a match id the lobby first asks whether he wants to return. The chain begins once he
    // has declined and the server has answered that he left the room.
    finger.Tap("ConfirmPopup/Cancel");
    Receive(NetworkKey::LeaveRoom, "{}");
    EXPECT_TRUE(Notices().starts_with("DailyLoginPanel "));
}

TEST_F(NoticeChainTest, FollowsWhenThereIsNoWayBackToTheMatch) {
    session->MatchId = 7;
    EnterLobby();
    Wait();
    finger.Tap("ConfirmPopup/Confirm");
    ReceiveRefusal(NetworkKey::EnterRoom, R"({"EC":33})");
    Wait();
    // This is a second popup of the same name, which tells of the refusal. The wait before it lets
    // the first one go and this one come in.
    finger.Tap("ConfirmPopup/Confirm");
    EXPECT_TRUE(Notices().starts_with("DailyLoginPanel "));
    TakeLoggedErrors();
}

TEST_F(NoticeChainTest, ARaceThatEndedDuringAMatchIsToldAfterIt) {
    session->RaceConfigRespondData->dateEndRace = After(-1);
    RaceResultReply result;
    // Moves the racers out of the session into the reply, so the lobby knows of no race result
    // until the server tells it.
    result.data->playerRaces = std::exchange(session->GetResultRaceRespondData->data->playerRaces, {});
    EnterLobby();
    finger.Tap("LobbyPanel/Race");  // he does not wait for it
    // Answers twice, because the tap on Race can ask once more while the lobby's own question is
    // still open.
    for (int i = 0; i < 2; ++i) {
        KnowRace(3600, 7200);
        Receive(NetworkKey::RaceResult, ToJson(result));
    }
    // Other notices come before and after this one, so its name is searched for in the whole
    // string.
    EXPECT_NE(Notices().find("ShowResultRacePopup "), std::string::npos);
}

TEST_F(NoticeChainTest, NothingCoversANewLevel) {
    // One level below the present one, so that entering the lobby opens CharacterLevelUpPanel.
    SaveLoadData::Data.LastCharacterLevel = player->CurrentCharacterLevel - 1;
    RaceSystem::Instance->needRefresh = true;  // he has just signed in
    // Four seconds are ample for a popup to come in, so a notice that wrongly covered the panel
    // would be on top when it is checked.
    const auto answer = [this] {
        KnowRace(-10, 3600);
        TellRacer("");
        Wait(4);
    };
    EnterLobby();
    answer();
    EXPECT_EQ(GamePopup::GetTop(), UiManager::Instance->GetPopup<CharacterLevelUpPanel>());
    finger.Tap("CharacterLevelUpPanel");
    Wait();
    answer();
    EXPECT_TRUE(Notices().starts_with("DailyLoginPanel "));
}

TEST_F(NoticeChainTest, WaitsForAPlayerWhoHasGoneToAnotherScreen) {
    // With this set, the chain cannot go on before the race is known, which leaves time to open
    // the settings.
    RaceSystem::Instance->needRefresh = true;  // he has just signed in, on a slow line
    EnterLobby();
    finger.Tap("LobbyPanel/Settings");
    Wait();
    KnowRace(-10, 3600);
    TellRacer("");
    Wait();
    // The answers have come while the settings are open. The chain must hold back until the lobby
    // is in view again.
    EXPECT_FALSE(IsShown("DailyLoginPanel"));
    finger.Tap("SettingPanel/Back");
    EXPECT_TRUE(Notices().starts_with("DailyLoginPanel "));
}

TEST_F(NoticeChainTest, IsNotToldAgainAfterTheFirstScreenOfTheDay) {
    // The check of the rankings is due today while the gift has been shown. TellRacer("") removes
    // the race result as well, so only the invitation is left.
    SaveLoadData::Data.lastDateCheckRankingLobby = Days(1);
    SaveLoadData::Data.lastDateShowDailyLogin = Days(0);  // the lobby stays in view below all others
    session->RankingResultRespondData->lstData.clear();
    RaceSystem::Instance->needRefresh = true;  // he has just signed in
    EnterLobby();
    KnowRace(-10, 3600);
    TellRacer("");
    EXPECT_EQ(Notices(), "RaceIsCommingPopup ");
    finger.Tap("LobbyPanel/Settings");
    Wait();
    finger.Tap("SettingPanel/Back");
    Wait();
    EXPECT_FALSE(HasAsked(NetworkKey::PreviousRanks)) << "the sign-in has brought them";
    EXPECT_EQ(Notices(), "");
}

TEST_F(NoticeChainTest, WhoHasSignedInAnewBeforeMidnightHearsOfTheRankingsAfterIt) {
    session->DailyLoginRespondData->IsActive = false;
    EnterLobby();
    Notices();
    RaceSystem::Instance->needRefresh = true;  // he has signed in again
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    Wait();
    const auto now = Time::ServerNow();
    // Moves the server's clock on by one day. It is shared by all tests, so the last line sets it
    // back.
    Time::SetServerNow(now + 24 * 3600);
    // Empties the list of requests, so that HasAsked counts only what is asked after midnight.
    Asked();
    // Leaves the lobby and returns twice; the request may go out at either return.
    for (int i = 0; i < 2; ++i) {
        finger.Tap("LobbyPanel/Settings");
        Wait();
        finger.Tap("SettingPanel/Back");
        Wait();
        KnowRace(-10, 3600);
        TellRacer("");
        Notices();
    }
    EXPECT_TRUE(HasAsked(NetworkKey::PreviousRanks));
    Time::SetServerNow(now);
}

TEST_F(NoticeChainTest, ComesInTheMorningAfterAPhoneHasSleptInTheLobby) {
    EnterLobby();
    // Without the invitation, what Notices lists in the loop can only come from new results.
    RaceSystem::Instance->isReminderOff = true;
    Notices();
    // The same new result arrives twice. On a day whose rankings have been checked it stays
    // untold, and on the next day it is told.
    for (const bool isNewDay : {false, true}) {
        SaveLoadData::Data.lastDateCheckRankingLobby = Days(isNewDay ? 1 : 0);
        const RankingResultRecord ranking{.rankTop = RankCategory::KILL, .lstPlayer = Ranked(9, "Lan", 3)};
        Receive(NetworkKey::RankingResult, Join(R"({"EC":0,"lstData":[)", ToJson(ranking), "]}"));
        RaceSystem::Instance->needRefresh = true;    // he has signed in again
        // The chain must not be lost when the reconnection is announced before the connection
        // popup has gone. It has to follow once this flag is false again.
        GamePopup::isConnectionPopupShowing = true;  // it is still closing
        GameEventHub::Trigger(GameEvent::Reconnect_Done);
        Wait();
        GamePopup::isConnectionPopupShowing = false;
        Wait();
        KnowRace(-10, 3600);
        TellRacer("");
        EXPECT_EQ(Notices(), isNewDay ? "ShowResultRankPopup " : "");
    }
}

TEST_F(NoticeChainTest, EachStepHasItsConditions) {
    // Level 5 is too low for the daily login, while results and invitation still come.
    player->CurrentCharacterLevel = 5;
    EnterLobby();
    EXPECT_EQ(Notices(), "ShowResultRankPopup ShowResultRacePopup RaceIsCommingPopup ");
    auto& race = *RaceSystem::Instance;
    race.isJoined = true;
    race.joinedName = "Lan";
    Begin();
    EXPECT_EQ(Notices(), "") << "a racer has seen it";
    // Set back so that it cannot be this count that keeps the invitation away.
    race.reminderShownCount = 0;
    race.joinedName = "Another";
    Begin();
    EXPECT_EQ(Notices(), "");
    race.isJoined = false;
    // An end one second ago is enough to hold the invitation back, though he has not joined.
    session->RaceConfigRespondData->dateEndRace = After(-1);
    Begin();
    EXPECT_EQ(Notices(), "") << "it is over";
    finger.Tap("LobbyPanel/Race");
    // A tap asks the server again. For a race that is over he gets a message, and for one that
    // starts in an hour he gets the popup.
    KnowRace(-9, -1);
    TellRacer("");
    EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(StringKey::Event_closed));
    finger.Tap("LobbyPanel/Race");
    KnowRace(3600, 7200);
    TellRacer("");
    EXPECT_TRUE(IsShown("RaceIsCommingPopup")) << "the next one";
}

TEST_F(NoticeChainTest, GoesOnWithoutWhatTheServerDoesNotTell) {
    SaveLoadData::Data.lastDateCheckRankingLobby = Days(1);
    EnterLobby();
    // Two things are missing here, the race result and the previous ranks. The steps that need
    // them are left out, and those before and after still come.
    session->GetResultRaceRespondData = nullptr;
    Asked();
    ReceiveRefusal(NetworkKey::PreviousRanks, R"({"EC":33})");
    EXPECT_EQ(Notices(), "DailyLoginPanel RaceIsCommingPopup ");
    EXPECT_NE(TakeLoggedErrors().find("GetResultRaceRespondData = null"), std::string::npos);
    EXPECT_FALSE(HasAsked(NetworkKey::PreviousRanks)) << "not at each return from a notice";
    EXPECT_EQ(SaveLoadData::Data.lastDateCheckRankingLobby, "") << "but at the next visit";
}

TEST_F(NoticeChainTest, ADoubleTapPassesOneOfTwoResults) {
    const auto& results = session->RankingResultRespondData;
    // A copy of the first result gives the popup two to show, one after the other.
    results->lstData.push_back(Share(*results->lstData[0]));
    player->CurrentCharacterLevel = 4;
    EnterLobby();
    Wait();
    // The first tap passes to the second result. The second tap comes too soon for the player to
    // have seen that one, so it must not count, and the server is not asked until the last result
    // is confirmed.
    for (int tap = 0; tap < 2; ++tap) finger.Tap("ShowResultRankPopup/Confirm");
    EXPECT_FALSE(HasAsked(NetworkKey::RankingResultSeen));
    Wait();
    finger.Tap("ShowResultRankPopup/Confirm");
    EXPECT_TRUE(HasAsked(NetworkKey::RankingResultSeen));
}

TEST_F(NoticeChainTest, ARefusedRewardIsOfferedAgain) {
    player->CurrentCharacterLevel = 4;
    EnterLobby();
    Wait();
    EXPECT_EQ(TextOf("ShowResultRankPopup/Middle/Place"), "Top 3");
    finger.Tap("ShowResultRankPopup/Confirm");
    Wait();
    // A refusal opens ConfirmPopup, and closing that leads on to the race result instead of ending
    // the chain.
    ReceiveRefusal(NetworkKey::RankingResultSeen, R"({"EC":33})");
    Wait();
    EXPECT_TRUE(IsShown("ConfirmPopup"));
    finger.Tap("ConfirmPopup/Confirm");
    Wait(1);
    EXPECT_EQ(TextOf("ShowResultRacePopup/Place"), "Place 2") << "the chain goes on";
    EXPECT_EQ(Column("ShowResultRacePopup/Rows", "Data/Name"), "Ada Lan ");
    EXPECT_EQ(TextOf("ShowResultRacePopup/Amount"), "7,000");
    finger.Tap("ShowResultRacePopup/Confirm");
    Wait();
    Receive(NetworkKey::RaceResultSeen, R"({"EC":0})");
    Wait(1);
    Begin();
    // The race result was accepted and is gone. The refused ranking result is still there and is
    // told again.
    EXPECT_EQ(Notices(), "ShowResultRankPopup ");
}

TEST_F(NoticeChainTest, AResultIsToldOnceAlsoWhenTheServerIsSlow) {
    player->CurrentCharacterLevel = 4;
    EnterLobby();
    for (const auto* result : {"ShowResultRankPopup/Confirm", "ShowResultRacePopup/Confirm"}) {
        Wait(1);
        finger.Tap(result);
        // Longer than the game waits for an answer, so ConfirmPopup tells that none came. Unlike a
        // refusal, this silence does not bring the result back at the next start.
        Wait(6);
        finger.Tap("ConfirmPopup/Confirm");
    }
    Wait(1);
    Begin();
    EXPECT_EQ(Notices(), "");
}

TEST_F(NoticeChainTest, WhoLosesTheConnectionWithHisLastResultDoesNotBeginAnew) {
    const auto& rankings = session->RankingResultRespondData->lstData;
    // The same record stands in the list twice, so a popup that began anew would need two taps to
    // reach its request.
    session->RankingResultRespondData->lstData.push_back(rankings[0]);
    session->DailyLoginRespondData->IsActive = false;
    EnterLobby();
    Wait();
    finger.Tap("ShowResultRankPopup/Confirm");
    Wait(1);
    finger.Tap("ShowResultRankPopup/Confirm");
    session->Disconnect();
    Wait();
    Connect();
    Asked();
    // One tap has to be enough: the popup is still at its last result and sends the lost request
    // again.
    finger.Tap("ShowResultRankPopup/Confirm");
    EXPECT_TRUE(HasAsked(NetworkKey::RankingResultSeen));
}
