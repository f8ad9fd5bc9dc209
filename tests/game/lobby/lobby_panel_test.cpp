/*
 * Drives the lobby as a player does: a test prepares the character, the saved data or the session,
 * enters the lobby, taps controls or triggers events, and reads which controls are shown and what
 * they say. The base fixture notes the requests to the server, so a test checks them with HasAsked
 * and plays the answer with Receive. HasAsked also uses up the notes, so a second call sees only
 * what was sent after the first. Much of the state is static and outlives the panel, so it has to
 * be set before the step that reads it.
 */
#include "game/lobby/lobby_panel.h"

#include "engine/time/time.h"
#include "game/core/matches_today.h"
#include "game/data/ranking_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/shop_records.h"
#include "game/events/race_system.h"
#include "game/lobby/lobby_dots.h"
#include "game/results/scoreboard_panel.h"
#include "game/shop/moneti_icon_lobby.h"
#include "game/texts/toast_manager.h"
#include "tests/game/lobby/lobby_test.h"

class LobbyPanelTest : public LobbyTest {
protected:
    // Without a weapon in WE the equipment check answers code 10, as ChecksTheEquipment shows, so
    // the tests start with one.
    LobbyPanelTest() {
        player->WE = {Share<ItemRecord>()};
        player->WE[0]->IsWeapon = true;
    }
    // The flag is static and some tests here set it, so it is put back for whichever test runs
    // next.
    ~LobbyPanelTest() override { ScoreboardPanel::isNextBattleRequested = false; }

    static bool IsShown(const char* control) { return bool(Player::Find(control)); }
    // Imitates a return from another screen: the panel goes off and on, then gets OnRevealed.
    // Tests call it after changing data behind the panel's back, and the frames let it react
    // before they look.
    void Reveal() {
        const auto panel = UiManager::Instance->GetPopup<LobbyPanel>();
        panel->object->SetActive(false);
        panel->object->SetActive(true);
        panel->OnRevealed(nullptr);
        RunFrames(4, 0.02f);
    }
};

TEST_F(LobbyPanelTest, TheHeroWearsWhatHeOwnsAndLooksAbout) {
    // The slot fills both PIID and PK, and a slot below 10 makes the item a weapon. So item(6, 2)
    // and item(1, 1) are weapons, while item(61, 10) is not.
    const auto item = [](int id, int slot) {
        const auto made = Share<ItemRecord>();
        made->ResourceAssetId = id;
        made->PIID = made->PK = slot;
        made->IsWeapon = slot < 10;
        return made;
    };
    player->AV->SAI = 100004;
    // The weapon of slot 2 comes first on purpose: the hero must hold the one of slot 1, whatever
    // the order of the list. That is why replacing WE[1] below changes what he holds.
    player->WE = {item(6, 2), item(1, 1), item(61, 10)};
    EnterLobby();
    RunFrames(40, 0.02f);
    const auto hero = UiManager::Instance->GetPopup<LobbyPanel>()->object->Find("Stage/Hero");
    const auto held = [&] {
        const auto weapon = hero->GetBelow<CharacterWeaponInGameplay>();
        return weapon ? NameOf(weapon->subItemType) : "nothing";
    };
    EXPECT_EQ(hero->Get<PlayerAvatarController>()->CurrentAvatarData()->Id, 100004);
    EXPECT_EQ(held(), "SMG");
    EXPECT_TRUE(hero->GetBelow<Wing>());

    player->WE[1] = item(16, 1);  // put on in another screen
    Reveal();
    EXPECT_EQ(held(), "Shotgun");
    EXPECT_TRUE(hero->IsActive());

    const auto face = hero->Find("head");
    // The direction is read while the finger is still down. The finger then moves far away before
    // it lifts, so that the press does not count as a tap on the control.
    const auto look = [&](const char* control) {
        finger.Press(control);
        RunFrames(30, 0.02f);
        const float side = face->Forward().x;
        finger.Move({0, 500});  // or the door would open
        finger.Lift();
        return side;
    };
    const float left = look("LobbyPanel/Daily"), right = look("LobbyPanel/Settings");
    // Only the difference counts, so the test does not depend on which of the two controls lies on
    // which side.
    EXPECT_GT(std::abs(left - right), 0.3f) << "he looks at the finger";
}

TEST_F(LobbyPanelTest, LooksForRankingRewardsOnceADay) {
    struct Case {
        std::string lastCheck;
        bool isOn, isChecked;
    };
    EnterLobby();
    // The cases are: never checked, checked yesterday, checked today, and checked yesterday with
    // EFR off. Only the first two may ask the server.
    for (const auto& [lastCheck, isOn, isChecked] :
         {Case{"", true, true}, {Days(1), true, true}, {Days(0), true, false}, {Days(1), false, false}}) {
        SaveLoadData::Data.lastDateCheckRankingLobby = lastCheck;
        RemoteConfigManager::Config->EFR = isOn;
        // Throws away what entering the lobby or the case before has sent, so that the next
        // HasAsked sees only what Reveal causes.
        Asked();
        Reveal();
        EXPECT_EQ(HasAsked(NetworkKey::PreviousRanks), isChecked) << lastCheck;
        // The date moves to today only together with a question. With EFR off yesterday's date
        // stays, so the day does not count as checked.
        EXPECT_EQ(SaveLoadData::Data.lastDateCheckRankingLobby, isChecked ? Days(0) : lastCheck);
        EXPECT_EQ(IsWaiting(), isChecked);
        if (isChecked) Receive(NetworkKey::PreviousRanks, R"({"EC":0,"lstPreviousRank":[]})");
        EXPECT_FALSE(IsWaiting());
        // The HasAsked above has used up the earlier notes, so this looks only at what followed
        // the answer. An empty list of former ranks must not lead to a second question.
        EXPECT_FALSE(HasAsked(NetworkKey::RankingResult));
    }
}

TEST_F(LobbyPanelTest, ShowsTheMedalsOfFormerRankings) {
    // The fixture sets this date to today, which would keep the lobby from asking at all.
    SaveLoadData::Data.lastDateCheckRankingLobby = Days(1);
    EnterLobby();
    EXPECT_TRUE(HasAsked(NetworkKey::PreviousRanks));
    // Ranks 1 and 2 but no third: the second medal must show and the third must not. Unlike an
    // empty list, this one makes the lobby ask for the ranking results too.
    Receive(NetworkKey::PreviousRanks,
            R"({"EC":0,"lstPreviousRank":[{"rank":1,"rankType":1},{"rank":2,"rankType":2}]})");
    EXPECT_TRUE(HasAsked(NetworkKey::RankingResult));
    Receive(NetworkKey::RankingResult, R"({"EC":0,"lstData":[]})");
    EXPECT_FALSE(IsWaiting());
    EXPECT_TRUE(IsShown("Achievements/Second"));
    EXPECT_FALSE(IsShown("Achievements/Third"));
    // This answer is played without a question, because the date of the last check is today by
    // now. The empty list has to take away the medals that the earlier one brought.
    Receive(NetworkKey::PreviousRanks, R"({"EC":0,"lstPreviousRank":[]})");
    Reveal();
    EXPECT_FALSE(IsShown("Achievements/First")) << "he plays another hero now";
}

TEST_F(LobbyPanelTest, CelebratesANewLevelUntilThePlayerHasSeenIt) {
    auto& saved = SaveLoadData::Data;
    // The panel is called for by the gap between the level saved as seen, 4, and the level of the
    // character, 5.
    saved.LastCharacterLevel = 4;
    player->CurrentCharacterLevel = 5;
    EnterLobby();
    EXPECT_EQ(TextOf("CharacterLevelUpPanel/Number"), "5");
    finger.Tap("CharacterLevelUpPanel");
    RunFrames(10);
    // The first tap comes right after the panel has opened and must change nothing. The second,
    // ten frames later, closes it, and only then is level 5 saved as seen.
    EXPECT_EQ(saved.LastCharacterLevel, 4) << "too soon";
    finger.Tap("CharacterLevelUpPanel");
    RunFrames(4);
    EXPECT_EQ(saved.LastCharacterLevel, 5);
    // Closing the panel also leaves a mark for the character screen, which the lobby shows as the
    // dot on the hero button.
    EXPECT_TRUE(saved.Indicator(player->Id).IsShowIndicatorCharacterGem);
    EXPECT_FALSE(IsShown("CharacterLevelUpPanel"));
    EXPECT_TRUE(IsShown("LobbyPanel/Hero/New"));
}

TEST_F(LobbyPanelTest, TheHintOfTheRoadStaysInTheLobby) {
    // This state calls for the hint: three finished matches, the road tutorial not done, level 7
    // and the indicator set.
    UserSettingManager::Current->CountFinishMatch = 3;
    UserSettingManager::Current->IsTutorialVarnokRoadDone = false;
    player->CurrentCharacterLevel = 7;
    SaveLoadData::Data.Indicator(player->Id).IsShowIndicatorVarnokRoad = true;
    const auto* hint = "Tutorial/RoadHint";
    EnterLobby();
    EXPECT_TRUE(IsShown(hint));
    const auto placeOf = [](const char* name) {
        return Player::Find(name)->Get<RectTransform>()->ScreenRect();
    };
    RunFrames(60, 0.01f);  // it grows
    // Y grows upwards here, so the top edge of the hint has to stay below the bottom edge of the
    // label. The frames before let the hint reach its full size, as an earlier measurement could
    // pass too easily.
    EXPECT_LT(placeOf(hint).YMax(), placeOf("LobbyPanel/Race/Label").yMin) << "it covers another name";
    finger.Tap("LobbyPanel/Settings");
    RunFrames(4);
    EXPECT_TRUE(IsShown("SettingPanel"));
    EXPECT_FALSE(IsShown(hint));
    // The event arrives while the settings lie over the lobby. Handling it must not bring the hint
    // back before the lobby is on top again.
    GameEventHub::Trigger(GameEvent::Language_Changed);
    RunFrames(2, 0.02f);
    EXPECT_FALSE(IsShown(hint)) << "it would cover the settings";
    GamePopup::GetTop()->CloseImmediately();
    RunFrames(4, 0.02f);
    EXPECT_TRUE(IsShown(hint));
}

TEST_F(LobbyPanelTest, NobodyIsLedAwayFromTheMatchHeWants) {
    SaveLoadData::Data.LastCharacterLevel = 1;
    player->CurrentCharacterLevel = 2;
    ScoreboardPanel::isNextBattleRequested = true;
    UserSettingManager::Current = Share<UserSettingData>();  // there are hints for him
    // EnterLobby would mark the tutorials as done in the fresh settings, and then no hint could
    // compete with the match.
    EnterLobbyAnew();
    RunFrames(10);
    finger.Tap("CharacterLevelUpPanel");
    RunFrames(10, 0.02f);
    // The search begins although a level-up panel came first, and the hints keep quiet meanwhile.
    // Once the search is cancelled, the same settings do bring the highlight, which shows that it
    // was only held back.
    EXPECT_TRUE(LobbyPanel::IsAutoMatching);
    EXPECT_FALSE(IsShown("Tutorial/Highlight"));

    UiManager::Instance->GetPopup<LobbyPanel>()->CancelAutoMatch();
    Reveal();
    EXPECT_TRUE(IsShown("Tutorial/Highlight"));
}

TEST_F(LobbyPanelTest, ANewLevelPromisesWhatItOpens) {
    const auto& config = *RemoteConfigManager::Config;
    // Gathers the levels at which something opens, from the remote config and from the game modes.
    // It is a set, so several things may open at one level.
    std::set opening{config.LOFEWR, config.LOFSG, config.LOFCG, config.LOFSI};
    opening.insert(config.LUSGS.begin(), config.LUSGS.end());
    for (const auto& [mode, data] : GameData::GameModeDatas) opening.insert(data->levelUnlock);
    // Level 1 is where a character starts, so nobody reaches it by rising, and the loop below
    // begins at 2.
    opening.erase(1);
    std::set<int> promised;
    for (int level = 2; level <= 50; ++level) {
        if (!LocalizeSystem::GetFeatureUnlockText(level).empty()) promised.insert(level);
    }
    // Equality works both ways: it fails for a level that opens something without a text, and for
    // a text at a level that opens nothing. An opening level above 50 would fail too, since the
    // loop ends there.
    EXPECT_EQ(promised, opening);
}

TEST_F(LobbyPanelTest, SaysWhatKeepsTheNextMatchFromBeginning) {
    player->WE[0]->UT = 2;  // wears out
    player->WE[0]->InventoryTab = InventoryTab::Weapons;
    ScoreboardPanel::isNextBattleRequested = true;
    EnterLobby();
    EXPECT_NE(TextOf("ConfirmPopup/Message").find("Weapons"), std::string::npos);
    // The wish is dropped together with the message, so that it does not start a match later on.
    EXPECT_FALSE(ScoreboardPanel::isNextBattleRequested);
}

TEST_F(LobbyPanelTest, ChecksTheEquipment) {
    // The expiry goes through Days in the calls below, which counts backwards: Days(2) is two days
    // ago, and Days(-2) is two days ahead.
    const auto item = [](InventoryTab tab, int unitType, int durability, const std::string& expiry = "") {
        const auto made = Share<ItemRecord>();
        made->IsWeapon = tab == InventoryTab::Weapons;
        made->InventoryTab = tab;
        made->UT = unitType;
        made->DUR = durability;
        made->ED = expiry;
        return made;
    };
    CharacterRecord character;
    character.WE = {item(InventoryTab::Rings, 2, 0)};
    // The ring is worn out as well, but the missing weapon is reported first, with code 10 and not
    // 11.
    EXPECT_EQ(LobbyPanel::CheckEquipmentForMatch(character).code, 10);
    // All three pass: the weapon has one use left, the item of type 3 is not judged by its
    // durability of 0, and the ring expires only in two days.
    character.WE = {item(InventoryTab::Weapons, 2, 1), item(InventoryTab::Items, 3, 0),
                    item(InventoryTab::Rings, 4, 0, Days(-2))};
    EXPECT_EQ(LobbyPanel::CheckEquipmentForMatch(character).code, 0);
    // Here the first ring has expired, and the weapon and the second ring are worn out.
    character.WE = {item(InventoryTab::Rings, 4, 0, Days(2)), item(InventoryTab::Weapons, 2, 0),
                    item(InventoryTab::Rings, 2, 0)};
    const auto check = LobbyPanel::CheckEquipmentForMatch(character);
    EXPECT_EQ(check.code, 11);
    // The tabs are named in the order of the items. The full stop straight after Weapons shows
    // that the second ring does not add Rings again at the end.
    EXPECT_NE(check.text.find("Rings</color>, <color=#00A3FF>Weapons</color>."), std::string::npos)
        << check.text;
}

TEST_F(LobbyPanelTest, QuestsCallForThePlayerWhenTheyPay) {
    EnterLobby();
    GameEventHub::Trigger(GameEvent::Change_Character_Done);  // a new player, to whom the day is new
    const auto quests = session->DailyQuestRespondData = Share<DailyQuestsReply>();
    quests->Day = NetworkManager::GetServerTime().Date();
    quests->ITQ = {Share<QuestRecord>()};
    auto& quest = *quests->ITQ[0];
    quest.Condition = 100;
    quest.L = 1;
    struct Case {
        int stage, progress;
        bool isNewDay, isClaimable;
    };
    // With a Condition of 100 the quest pays at 50 in stage 0, at 75 in stage 1 and at 100 in
    // stage 2, and the cases lie below and exactly on these borders. The mark of the new day shows
    // only in the first case, the one without any progress.
    for (const auto& [stage, progress, isNewDay, isClaimable] : {Case{0, 0, true, false},
                                                                 {0, 49, false, false},
                                                                 {0, 50, false, true},
                                                                 {1, 70, false, false},
                                                                 {1, 75, false, true},
                                                                 {2, 99, false, false},
                                                                 {2, 100, false, true}}) {
        quest.S = stage;
        quest.Parameter = progress;
        // Nothing is really claimed. The event makes the lobby look at the quests again after the
        // record was changed directly.
        GameEventHub::Trigger(GameEvent::Claim_Quest);
        EXPECT_EQ(IsShown("Quests/NewDay"), isNewDay) << stage << " " << progress;
        EXPECT_EQ(IsShown("Quests/New"), isClaimable) << stage << " " << progress;
    }
    // Back to the values of the first case, where the mark was shown, so that only the click can
    // explain why it is gone.
    quest.S = quest.Parameter = 0;
    UiManager::Instance->GetPopup<LobbyPanel>()->Click_Quest();
    GameEventHub::Trigger(GameEvent::Claim_Quest);
    EXPECT_FALSE(IsShown("Quests/NewDay")) << "the player has seen them";
}

TEST_F(LobbyPanelTest, OffersTakeTurns) {
    player->CurrentCharacterLevel = 50;
    const auto shop = session->ShopRespondData = Share<ShopListReply>();
    for (int i = 0; i < 9; ++i) {
        shop->ShopItems[ShopTab::Recommended].push_back(Share<OfferRecord>());
        shop->ShopItems[ShopTab::Recommended].back()->ID = i;
    }
    shop->ShopItems[ShopTab::Recommended][4]->QT = 1;  // he has it
    EnterLobby();
    const auto icons = UiManager::Instance->object->GetAllBelow<MonetiIconLobby>();
    // Reads the offers that the icons hold and then empties the icons. Otherwise an icon that gets
    // nothing in the next round would still report its old offer: the second round fills two
    // icons, the first one three.
    const auto shown = [&] {
        std::string ids;
        for (const auto& icon : icons) {
            if (icon->shopItemData) ids += std::to_string(icon->shopItemData->ID);
            icon->shopItemData = nullptr;
        }
        return ids;
    };
    // Offer 4 is passed over as well, because its QT was set above. The next event goes on with 6
    // and 7, and the one after that starts from the beginning.
    EXPECT_EQ(shown(), "025") << "1 and 3 are for other classes";
    GameEventHub::Trigger(GameEvent::Buy_Moneti_Done);
    EXPECT_EQ(shown(), "67");
    GameEventHub::Trigger(GameEvent::Buy_Moneti_Done);
    EXPECT_EQ(shown(), "025");
}

TEST_F(LobbyPanelTest, RaceNoticesAreRemembered) {
    EnterLobby();
    auto& saved = SaveLoadData::Data;
    // A notice of a changed score is shown, with 25000 shortened to 25K, and its distance is
    // saved.
    GameEventHub::Trigger(GameEvent::Rank_Change, RankChangeNotice{GameEvent::Score_Change_Up, 25000, 3});
    EXPECT_EQ(TextOf("Notices/Race/Message"), "Points to place 3: 25K");
    EXPECT_EQ(saved.distancePreviousPointRace, 25000);
    // Another kind of notice, with a distance of 1, must not replace the text that is showing.
    GameEventHub::Trigger(GameEvent::Rank_Change, RankChangeNotice{GameEvent::Daily_Quest, 1, 3});
    EXPECT_EQ(TextOf("Notices/Race/Message"), "Points to place 3: 25K");
    RunFrames(30);
    EXPECT_FALSE(IsShown("Notices/Race"));
}

TEST_F(LobbyPanelTest, TheMailIsFetchedAtOnceForAnotherCharacter) {
    EnterLobby();
    EXPECT_TRUE(HasAsked(NetworkKey::MailList));
    Receive(NetworkKey::MailList, R"({"EC":0,"D":[{"ID":1,"IO":true},{"ID":2}]})");
    EXPECT_TRUE(IsShown("Mail/New"));

    const auto panel = UiManager::Instance->GetPopup<LobbyPanel>()->object;
    // Turns the panel off and on without OnRevealed, and tells whether that alone made it fetch
    // the mail. HasAsked uses up the notes, so each call judges its own return.
    const auto comeBack = [&] {
        panel->SetActive(false);
        panel->SetActive(true);
        RunFrames(2);
        return HasAsked(NetworkKey::MailList);
    };
    // The list is fresh, so coming back is no reason to fetch it. The flag that is raised next is
    // one.
    EXPECT_FALSE(comeBack());
    NetworkManager::Instance->IsMailRefreshNeeded = true;
    EXPECT_TRUE(comeBack());
    panel->SetActive(false);
    // The flag is lowered so that only the passing time could call for the mail. Ten frames of 60
    // each go by, and a hidden panel must not ask.
    NetworkManager::Instance->IsMailRefreshNeeded = false;
    RunFrames(10, 60);
    EXPECT_FALSE(HasAsked(NetworkKey::MailList)) << "nobody looks";
}

TEST_F(LobbyPanelTest, TheMailIsFetchedAnewAfterALostConnection) {
    EnterLobby();
    Receive(NetworkKey::MailList, R"({"EC":0,"D":[]})");
    // The question asked on entering would otherwise be taken for the one that the reconnection
    // causes.
    Asked();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_TRUE(HasAsked(NetworkKey::MailList));
    Receive(NetworkKey::MailList, R"({"EC":0,"D":[]})");

    const auto panel = UiManager::Instance->GetPopup<LobbyPanel>()->object;
    panel->SetActive(false);
    // The event comes while the panel is off, so it has to be remembered until the panel is on
    // again.
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    panel->SetActive(true);
    RunFrames(2);
    EXPECT_TRUE(HasAsked(NetworkKey::MailList)) << "once he is back in the lobby";
}

TEST_F(LobbyPanelTest, ANewDayShowsItsQuestsAndItsGift) {
    const auto today = NetworkManager::GetServerTime().Date();
    // The day still runs until tomorrow and its gift has been received, since day 1 is among the
    // received days. So there is nothing to ask for and no dot.
    session->NextDayStartTime = today + TimeSpan::FromDays(1);
    session->DailyLoginDay = 1;
    session->DailyLoginReceivedDays = {1};
    EnterLobby();
    Receive(NetworkKey::MailList, R"({"EC":0,"D":[]})");
    EXPECT_FALSE(HasAsked(NetworkKey::DailyLogin));
    EXPECT_FALSE(IsShown("Daily/New"));

    LobbyDots::questsSeen = today - TimeSpan::FromDays(1);
    session->NextDayStartTime = today;  // midnight has passed
    // The new day is noticed along with the mail: once CheckMail has been called and answered, the
    // lobby asks for the daily login.
    UiManager::Instance->GetPopup<LobbyPanel>()->CheckMail();
    Receive(NetworkKey::MailList, R"({"EC":0,"D":[]})");
    EXPECT_TRUE(HasAsked(NetworkKey::DailyLogin));
    Receive(NetworkKey::DailyQuests, R"({"EC":0,"ITQ":[{"SQID":1,"L":1,"P":"6=0","C":"6=10"}]})");
    EXPECT_TRUE(IsShown("Quests/NewDay"));
    const auto days = Join(today.ToString("yyyy-MM-dd"), "|", today.ToString("yyyy-MM-dd"));
    Receive(NetworkKey::DailyLogin,
            Join(R"({"EC":0,"Info":")", days,
                 R"(|0|1|1","Items":["1,1000000,7,1000,3,1,2,1000000,0"],"DN":2,"DR":[1]})"));
    EXPECT_TRUE(IsShown("Daily/New"));
}

TEST_F(LobbyPanelTest, AModeThatIsStillClosedBecomesTeamFight) {
    SaveLoadData::Data.LastGameModePlay = GameMode::OCCUPY;
    EnterLobby();
    // The mode is replaced both in the saved data and in the running game. If only one changed,
    // the next match could differ from what the lobby remembers.
    EXPECT_EQ(SaveLoadData::Data.LastGameModePlay, GameMode::TEAM_DEATH);
    EXPECT_EQ(GameManager::CurrentGameMode, GameMode::TEAM_DEATH);
}

TEST_F(LobbyPanelTest, ExperienceFallsWithTheMatchesOfTheDay) {
    EnterLobby();
    const auto show = [] { UiManager::Instance->GetPopup<LobbyPanel>()->Show(true, nullptr, {}, true); };
    using Case = std::pair<int, const char*>;
    // The counts lie at the borders: 10 is the last match with double experience and 11 the first
    // with 1.5x, 30 still gives 1x and 31 only half. At 41 the text is empty.
    for (const auto& [matches, text] :
         {Case{10, "2x EXP"}, {11, "1.5x EXP"}, {30, "1x EXP"}, {31, "0.5x EXP"}, {41, ""}}) {
        SetMatchesToday(matches);
        show();
        EXPECT_EQ(TextOf("Plate/Bonus"), text) << matches;
    }
    constexpr double day = 86400;
    // The count of 41 belongs to the day that has now passed. One frame must be enough to show the
    // full bonus again, without another call of show.
    Time::SetServerNow(Time::ServerNow() + day);
    RunFrames(1);
    EXPECT_EQ(TextOf("Plate/Bonus"), "2x EXP") << "the next day";
}

TEST_F(LobbyPanelTest, DoorsStayShutWhileAMatchIsSearched) {
    EnterLobby();
    LobbyPanel::IsAutoMatching = true;
    finger.Tap("LobbyPanel/Settings");
    RunFrames(4);
    EXPECT_FALSE(IsShown("SettingPanel"));
    EXPECT_EQ(TextOf("Toast/Message"),
              LocalizeSystem::GetText(StringKey::Toast_cannot_go_character_while_find_match));
    // The flag is static, so lowering it opens the door again and also keeps it from reaching the
    // next test.
    LobbyPanel::IsAutoMatching = false;
    finger.Tap("LobbyPanel/Settings");
    RunFrames(4);
    EXPECT_TRUE(IsShown("SettingPanel"));
}
