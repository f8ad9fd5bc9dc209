/*
 * Tests the character sheet with its pages for details, skills and gems. A test opens a page, taps
 * controls, confirms the questions that pop up and compares the one request that results; gold,
 * points and levels change when the test gives the server's answer. Many tests break in between
 * with a purchase or a lost connection, because a plan or a chosen gem has to outlive both,
 * whereas an open question outlives just the purchase. The numbers build on the set-up: 20,000
 * gold, 100 points and five skills of level 2.
 */
#include "game/characters/character_information_panel.h"

#include "game/data/character_records.h"
#include "game/data/inventory_records.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/item_information_panel.h"
#include "game/inventory/skill_level_up_popup.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/texts/toast_manager.h"
#include "tests/game/lobby/lobby_test.h"

/// The sheet of a gunner of level 12. The server only notes what it is asked: the tests answer.
class CharacterInformationPanelTest : public LobbyTest {
protected:
    // The order of the ids decides the place on the page: 1 is First, 4 is Second, up to 12 as
    // Fifth. PSID is the id plus 100, so requests for skill 4 carry 104.
    CharacterInformationPanelTest() {
        player->CurrentCharacterLevel = 12;
        player->G = 20'000;
        player->GS = 6;
        player->TotalSkillPointRemain = 100;
        for (const int skill : {1, 4, 7, 10, 12}) {
            GameData::SkillData[skill] =
                Share(SkillDatabase{.SkillId = skill, .SkillIcon = "pictures/white.png"});
            GameData::SkillData[skill]->LevelInfo.resize(6);
            player->SE.push_back(Share(SkillRecord{.SID = skill, .LV = 2, .PSID = 100 + skill}));
        }
    }

    // Enters the lobby each time, so a test can call it again after hiding the panel. Requests
    // made on the way are dropped, or AskedOnce would count them.
    void Open(CharacterInfoTab tab) {
        EnterLobby();
        CharacterInformationPanel::Open(tab);
        RunFrames(30, 0.02f);
        Asked();
    }
    void Tap(const std::string& control) {
        finger.Tap("CharacterInformationPanel/" + control);
        RunFrames(20, 0.02f);
    }
    void Confirm(const std::string& popup) {
        finger.Tap(popup + "/Confirm");
        RunFrames(20, 0.02f);
    }
    /// What was bought is shown over all else.
    static void BuySomething(const std::function<void()>& meanwhile = [] {}) {
        // The panel is gone while the gift is shown and has to be rebuilt when that is hidden.
        // What is passed as meanwhile runs in between, when there is no panel on the screen to
        // react.
        const auto thing = Share<ItemRecord>(ItemRecord(106, 3, 1, 1, 3, 101, "106"));
        UiManager::Instance->ShowPopup<ReceiveGiftPanel>({.data = ReceiveGiftData{.itemDatas = {thing}}});
        RunFrames(4);
        EXPECT_FALSE(Player::Find("CharacterInformationPanel"));
        meanwhile();
        UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Hide(nullptr);
        RunFrames(4);
    }
    // Gives key and text of the first message, but only if exactly two have gone out since the
    // last look. Any other number gives an empty text, so a request sent twice fails the
    // comparison. Looking takes the messages away.
    std::string AskedOnce() {
        const auto all = Asked();
        return all.size() == 2 ? Join(std::to_string(all[0].key), " ", all[0].text) : "";
    }
    // Adds a gem to the bag that has not been put in yet. SEQ counts from 1, so the first gem is
    // Gem1 on the page; the tests pass ids that agree with this. Its 14 HP are what the sums of
    // health below rely on.
    Shared<ItemRecord> OwnGem(int id) {
        const auto gem = Share<ItemRecord>(ItemRecord(231, 10, 1, 1, 1, 101, "231"));
        auto& gems = *player->InventoryItemDatas[InventoryTab::Gems];
        gem->PIID = id;
        gem->SEQ = static_cast<int>(gems.size()) + 1;
        gem->CE = gem->IsGetSecondaryInformation = true;
        gem->ItemPluses = {{"HP", 14}};
        gems.push_back(gem);
        return gem;
    }
};

TEST_F(CharacterInformationPanelTest, ASkillCostsPointsAndGoldAndStaysNearTheOthers) {
    Open(CharacterInfoTab::Skill);
    Tap("First/Plus");
    Tap("First/Plus");
    // From level 2 the first two taps lead to 4 and cost 10 and 20 points, so 70 of 100 are left.
    // The third would be three levels above the others and brings just a message.
    Tap("First/Plus");
    EXPECT_EQ(CharacterSkillElement::AvailableSkillPoints, 70) << "two levels for 10 and 20 points";
    EXPECT_TRUE(Player::Find("Toast/Message")) << "two levels above the others are the most";

    Tap("Tabs/Detail");  // not before the player has decided
    EXPECT_TRUE(Player::Find("ConfirmUpgradeSkillPopup"));
    Confirm("ConfirmUpgradeSkillPopup");
    // The two levels cost 22,000 and the player has 20,000, so 2,000 are missing. Cancelling must
    // send nothing and keep the plan, which is then paid for to the last coin.
    EXPECT_NE(TextOf("ConfirmMonetizationPopup/Message").find("2,000"), std::string::npos) << "of 22000 gold";
    finger.Tap("ConfirmMonetizationPopup/Cancel");
    RunFrames(20, 0.02f);
    EXPECT_EQ(AskedOnce(), "");

    player->AddGold(2000);
    Tap("Buttons/Upgrade");
    Confirm("ConfirmUpgradeSkillPopup");
    EXPECT_EQ(AskedOnce(), R"(21 {"SID":1,"LV":4,"PSID":101,"PK":0})");
    EXPECT_EQ(player->SE[0]->LV, 2) << "until the server has answered";
    Receive(NetworkKey::SkillLevel, R"({"EC":0})");
    RunFrames(4, 0.02f);
    EXPECT_EQ(player->SE[0]->LV, 4);
    EXPECT_EQ(player->G, 0);
    EXPECT_EQ(player->TotalSkillPointRemain, 70);
    EXPECT_TRUE(Player::Find("SkillLevelUpPopup"));
    EXPECT_FALSE(UiManager::Instance->object->Find("Popups/Dusk")->IsActive()) << "it would be dark twice";
}

TEST_F(CharacterInformationPanelTest, WhoCannotPayForALevelIsToldSoOnce) {
    player->G = 100;
    Open(CharacterInfoTab::Skill);
    for (const std::string skill : {"First", "Second"}) {
        Tap(skill);
        Tap(skill + "/Plus");
        Tap("Back");
        Confirm("ConfirmUpgradeSkillPopup");
        // For the second skill the message may stay away, since the player has been told already.
        if (Player::Find("ConfirmMonetizationPopup")) finger.Tap("ConfirmMonetizationPopup/Cancel");
        RunFrames(20, 0.02f);
        EXPECT_TRUE(Player::Find("CharacterInformationPanel"));
    }
    // Each plan costs 10 points. Had the first one been kept beside the second, 80 would be left.
    EXPECT_EQ(CharacterSkillElement::AvailableSkillPoints, 90) << "the first one was given up";
    // A level is still planned, yet the player cannot pay for it, so going back closes the panel
    // without another question.
    Tap("Back");
    EXPECT_FALSE(Player::Find("ConfirmUpgradeSkillPopup"));
    EXPECT_FALSE(Player::Find("CharacterInformationPanel"));
}

TEST_F(CharacterInformationPanelTest, WhoGoesBackIsAskedForTheLevelThatHeHasPlanned) {
    Open(CharacterInfoTab::Skill);
    Tap("First/Plus");
    Tap("Back");
    Confirm("ConfirmUpgradeSkillPopup");
    EXPECT_EQ(AskedOnce(), R"(21 {"SID":1,"LV":3,"PSID":101,"PK":0})");
    Receive(NetworkKey::SkillLevel, R"({"EC":0})");
    RunFrames(4);
    UiManager::Instance->GetPopup<SkillLevelUpPopup>()->Hide(nullptr);
    // The planned level is now learned, so there is nothing left to ask about and Back closes the
    // panel at once.
    Tap("Back");
    EXPECT_FALSE(Player::Find("CharacterInformationPanel"));
}

TEST_F(CharacterInformationPanelTest, PointsForOneSkillAreNotPromisedToTheOthers) {
    // A step from level 2 to 3 costs 10. With 15 points either skill can grow, but once the first
    // has taken 10, the remaining 5 are too few for the second.
    player->TotalSkillPointRemain = 15;
    Open(CharacterInfoTab::Skill);
    const auto isPromised = [] {
        return Player::Find("Dials/Second/CanGrow")->Get<CanvasGroup>()->alpha == 1;
    };
    EXPECT_TRUE(isPromised());
    Tap("First/Plus");
    EXPECT_FALSE(isPromised());
    Tap("First/Minus");
    EXPECT_TRUE(isPromised());
}

TEST_F(CharacterInformationPanelTest, TheDotOfSkillsGoesWhenThereIsNothingToLearn) {
    for (const int points : {100, 0}) {  // they were spent, but the answer was lost
        auto& known = SaveLoadData::Data.Indicator(player->Id);
        // Both marks are set by hand in each round, so with 0 points it must be the opening of the
        // page that clears them.
        known.IsShowIndicatorCharacter = known.IsShowIndicatorCharacterSkill = true;
        player->TotalSkillPointRemain = points;
        Open(CharacterInfoTab::Skill);
        EXPECT_EQ(bool(Player::Find("CharacterInformationPanel/Tabs/Skill/New")), points > 0);
        EXPECT_EQ(known.IsShowIndicatorCharacter, points > 0);
        UiManager::Instance->GetPopup<CharacterInformationPanel>()->Hide(nullptr);
    }
}

TEST_F(CharacterInformationPanelTest, WhoHasLearnedAllIsPromisedNothingMore) {
    const auto highest = static_cast<int>(RemoteConfigManager::Config->SPUC.size());
    // In the first round the fifth skill lacks one level, in the second it has them all. The other
    // four are at the top both times, so the hints depend on the fifth alone.
    for (const int last : {highest - 1, highest}) {
        for (const auto& skill : player->SE) skill->LV = highest;
        player->SE.back()->LV = last;
        Open(CharacterInfoTab::Skill);
        Tap("Dials/Fifth");
        const bool hasMore = last < highest;
        EXPECT_EQ(bool(Player::Find("Skills/Card/Levels/Next")), hasMore);
        EXPECT_EQ(bool(Player::Find("Skills/Points/Source")), hasMore);
        EXPECT_EQ(bool(Player::Find("Skills/Points/Complete")), !hasMore);
        UiManager::Instance->GetPopup<CharacterInformationPanel>()->Hide(nullptr);
    }
}

TEST_F(CharacterInformationPanelTest, ALostConnectionLeavesTheLevelThatIsPlanned) {
    Open(CharacterInfoTab::Skill);
    Tap("Dials/Second");
    Tap("Second/Plus");
    Tap("Buttons/Upgrade");
    EXPECT_TRUE(Player::Find("ConfirmUpgradeSkillPopup"));
    // A new connection brings a new record, so the panel must not go on with the old one. The
    // question closes, but the plan of level 3 for the second skill stays and can be confirmed
    // without another tap on Plus.
    NetworkManager::PlayerData = Share(*player);
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunFrames(4);
    EXPECT_FALSE(Player::Find("ConfirmUpgradeSkillPopup"));
    Tap("Buttons/Upgrade");
    Confirm("ConfirmUpgradeSkillPopup");
    EXPECT_EQ(AskedOnce(), R"(21 {"SID":4,"LV":3,"PSID":104,"PK":0})");
}

TEST_F(CharacterInformationPanelTest, WhoHasNoGemsReadsWhereTheyComeFrom) {
    Open(CharacterInfoTab::Gem);
    EXPECT_TRUE(Player::Find("Bag/Source"));
    EXPECT_FALSE(Player::Find("Bag/Title"));
    Tap("Back");
    // The gem arrives while the panel is closed, and the next opening has to show the bag in place
    // of the hint.
    OwnGem(1);
    CharacterInformationPanel::Open(CharacterInfoTab::Gem);
    RunFrames(30, 0.02f);
    EXPECT_FALSE(Player::Find("Bag/Source"));
    EXPECT_TRUE(Player::Find("Bag/Title"));
}

TEST_F(CharacterInformationPanelTest, ALostConnectionLeavesTheGemThatIsChosen) {
    OwnGem(1);
    Open(CharacterInfoTab::Gem);
    Tap("Gem1");
    Tap("Sockets/First");
    EXPECT_TRUE(Player::Find("ConfirmEquipGemPopup"));
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunFrames(4);
    EXPECT_FALSE(Player::Find("ConfirmEquipGemPopup"));
    // The gem is not tapped again: the choice has outlived the connection, and the socket alone
    // brings the question back.
    Tap("Sockets/First");
    Confirm("ConfirmEquipGemPopup");
    EXPECT_EQ(AskedOnce(), R"(25 {"Id":1,"PK":1})");
}

TEST_F(CharacterInformationPanelTest, AGemWhosePageOffersToEquipItIsChosenForASocket) {
    OwnGem(1);
    const auto wanted = OwnGem(2);
    Open(CharacterInfoTab::Gem);
    // Gem 1 is chosen first, so that an old choice is there to be replaced. The request must name
    // gem 2, whose page was used.
    Tap("Gem1");
    Tap("Back");
    UiManager::Instance->ShowPopup<ItemInformationPanel>({.data = wanted});
    RunFrames(30, 0.02f);
    finger.Tap("ItemInformationPanel/Details/Equip");
    RunFrames(30, 0.02f);
    Tap("Sockets/First");
    Confirm("ConfirmEquipGemPopup");
    EXPECT_EQ(AskedOnce(), R"(25 {"Id":2,"PK":1})");
}

TEST_F(CharacterInformationPanelTest, AResetGivesPointsBack) {
    player->SE[0]->LV = 4;
    Open(CharacterInfoTab::Skill);
    Tap("Buttons/Reset");
    Confirm("ConfirmUpgradeSkillPopup");
    // From 4 down to 1 the steps give back 20, 10 and 5 points. The player has 20,000 gold, so
    // 22,000 more make it exact and leave 0.
    EXPECT_EQ(AskedOnce(), "") << "35 points for 42000 gold are too dear";
    finger.Tap("ConfirmMonetizationPopup/Cancel");
    RunFrames(20, 0.02f);
    player->AddGold(22'000);
    Tap("Buttons/Reset");
    Confirm("ConfirmUpgradeSkillPopup");
    EXPECT_EQ(AskedOnce(), R"(21 {"SID":1,"LV":1,"PSID":101,"PK":0})");
    Receive(NetworkKey::SkillLevel, R"({"EC":0})");
    // The 100 points of the start plus the 35 given back.
    EXPECT_EQ(player->TotalSkillPointRemain, 135);
    EXPECT_EQ(player->G, 0);
}

TEST_F(CharacterInformationPanelTest, WhatMustKeepUpWithTheOthersHasNoReset) {
    // Reset would put the first skill at 1, three levels below the second at 4, and two are the
    // most. The second may fall to 1, as the others are at 2.
    player->SE[0]->LV = 2;
    player->SE[1]->LV = 4;
    Open(CharacterInfoTab::Skill);
    EXPECT_FALSE(Player::Find("Buttons/Reset"));
    Tap("Dials/Second");
    EXPECT_TRUE(Player::Find("Buttons/Reset"));
}

TEST_F(CharacterInformationPanelTest, AGemGoesWhereItMay) {
    const auto gem = OwnGem(1), strong = OwnGem(2), used = OwnGem(3);
    // The player is of level 12, so a gem of level 30 is too strong, and the fifth socket, which
    // opens at 25, is still shut. The third gem is worn already.
    strong->LV = 30;
    used->ISE = true;
    Open(CharacterInfoTab::Gem);
    const auto tapWith = [&](const char* cell, const char* socket) {
        Tap(cell);
        Tap(socket);
        return TextOf("Toast/Message");
    };
    EXPECT_EQ(tapWith("Gem2", "Sockets/First"),
              LocalizeSystem::GetText(StringKey::Toast_not_enough_level_use_item));
    EXPECT_EQ(tapWith("Gem3", "Sockets/First"),
              LocalizeSystem::GetText(StringKey::Toast_gem_already_equipped));
    EXPECT_NE(tapWith("Gem1", "Sockets/Fifth").find("25"), std::string::npos) << "the level that opens it";
    EXPECT_FALSE(Player::Find("ConfirmEquipGemPopup"));

    const auto health = std::stoi(TextOf("Values/Health/Value"));
    // Gem 1 is still chosen from the last try, so the socket is enough. PK is the number of the
    // socket, here 2.
    Tap("Sockets/Second");
    Confirm("ConfirmEquipGemPopup");
    EXPECT_EQ(AskedOnce(), R"(25 {"Id":1,"PK":2})");
    // Nothing is worn and no gold is taken before the answer. Then the gem counts at once: 1,000
    // gold less and 14 more health on both pages.
    EXPECT_TRUE(player->WE.empty());
    Receive(NetworkKey::GemSocket, R"({"EC":0})");
    EXPECT_EQ(player->WE.size(), 1u);
    EXPECT_EQ(player->G, 19'000);
    EXPECT_EQ(std::stoi(TextOf("Values/Health/Value")), health + 14);
    Tap("Tabs/Detail");
    EXPECT_EQ(std::stoi(TextOf("Summary/Stats/Health/Value")), health + 14);
}

TEST_F(CharacterInformationPanelTest, AGemThatWasLookedAtIsNotNewAnyMore) {
    OwnGem(1)->ISN = true;
    Open(CharacterInfoTab::Gem);
    // Shows that the mark was there to begin with; otherwise its absence below would prove
    // nothing.
    EXPECT_TRUE(Player::Find("CharacterInformationPanel/Gem1/New"));
    Tap("Gem1");
    BuySomething();  // then all is drawn anew
    EXPECT_TRUE(Player::Find("CharacterInformationPanel/Gem1"));
    EXPECT_FALSE(Player::Find("CharacterInformationPanel/Gem1/New"));
}

TEST_F(CharacterInformationPanelTest, AllPagesTellTheSameHealth) {
    const auto ring = player->WE.emplace_back(Share(ItemRecord(87, 9, 3, 1, 2, 103, "87")));
    // A worn thing that is no gem adds to health as well. Its own 50 and the 40 from enhancing
    // make 90, and both pages must count the two.
    ring->ItemPluses = {{"HP", 50}};
    ring->EnhancePluses = {{"HP", 40}};
    Open(CharacterInfoTab::Gem);
    EXPECT_EQ(std::stoi(TextOf("Values/Health/Value")), player->HP + 90);
    Tap("Tabs/Detail");
    EXPECT_EQ(std::stoi(TextOf("Summary/Stats/Health/Value")), player->HP + 90);
}

TEST_F(CharacterInformationPanelTest, AGemThatMissingGoldHasDelayedIsPutIn) {
    const auto gem = OwnGem(1);
    Open(CharacterInfoTab::Gem);
    Tap("Gem1");
    Tap("Sockets/First");
    BuySomething();
    // No new tap on gem or socket: the question itself has to come back after the purchase.
    Confirm("ConfirmEquipGemPopup");
    EXPECT_EQ(AskedOnce(), R"(25 {"Id":1,"PK":1})");
    Receive(NetworkKey::GemSocket, R"({"EC":0})");
    EXPECT_TRUE(gem->ISE);
    EXPECT_EQ(player->G, 19'000);
}

TEST_F(CharacterInformationPanelTest, ALossBehindAPurchaseEndsTheQuestionAboutAGem) {
    OwnGem(1);
    Open(CharacterInfoTab::Gem);
    Tap("Gem1");
    Tap("Sockets/First");
    BuySomething([this] {
        // The connection is replaced while the panel is hidden, so it must notice on its return
        // that the question belongs to an old record.
        NetworkManager::PlayerData = Share(*player);
        GameEventHub::Trigger(GameEvent::Reconnect_Done);
    });
    EXPECT_FALSE(Player::Find("ConfirmEquipGemPopup")) << "the gem would seem not to be worn";
    Tap("Sockets/First");
    Confirm("ConfirmEquipGemPopup");
    EXPECT_EQ(AskedOnce(), R"(25 {"Id":1,"PK":1})");
    Receive(NetworkKey::GemSocket, R"({"EC":0})");
    // Checked on the new record, since player still points to the old one.
    EXPECT_EQ(NetworkManager::PlayerData->WE.size(), 1u);
}

TEST_F(CharacterInformationPanelTest, WhoHasBoughtGoldForASkillComesBackToIt) {
    Open(CharacterInfoTab::Skill);
    Tap("Dials/Second");
    Tap("Second/Plus");
    Tap("Second/Plus");
    BuySomething();
    // The purchase must lead back to the page of skills, not to the first page. The two planned
    // levels are still there, so the request is for level 4.
    EXPECT_FALSE(Player::Find("CharacterInformationPanel/Summary"));
    player->AddGold(2000);
    Tap("Buttons/Upgrade");
    Confirm("ConfirmUpgradeSkillPopup");
    EXPECT_EQ(AskedOnce(), R"(21 {"SID":4,"LV":4,"PSID":104,"PK":0})");
    UiManager::Instance->GetPopup<CharacterInformationPanel>()->Hide(nullptr);
    // Opened without naming a page. The return to the last page holds for a purchase and must not
    // carry over to a new opening.
    UiManager::Instance->ShowPopup<CharacterInformationPanel>();
    RunFrames(4);
    EXPECT_TRUE(Player::Find("CharacterInformationPanel/Summary")) << "when it is opened anew";
}

TEST_F(CharacterInformationPanelTest, WhatIsNotOpenYetLeadsToTheFirstPage) {
    // At level 4 the page of gems is still closed, so asking for it has to end on the details and
    // not on an empty page.
    player->CurrentCharacterLevel = 4;
    Open(CharacterInfoTab::Gem);
    EXPECT_TRUE(Player::Find("CharacterInformationPanel/Summary"));
    EXPECT_FALSE(Player::Find("CharacterInformationPanel/Sockets"));
}
