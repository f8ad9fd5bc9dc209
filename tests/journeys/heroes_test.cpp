/*
 * Raises skills, sets gems and chooses, makes and deletes heroes on the screens, then checks that
 * client and server hold the same. BeginWithTwo must come first: it enriches the account on the
 * server's side and starts the game again so that the client loads it. The comparison works by
 * text: Everything writes down what the client believes, ExpectTheServerAgrees starts again and
 * writes it down a second time, and a change that never reached the server shows up as a
 * difference. The last test stops the server in the middle of a request to see which state wins.
 */
#include "engine/canvas/input_field.h"
#include "engine/data/format.h"
#include "game/characters/character_skill_element.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "tests/journeys/journey.h"

/// What players do with their heroes. After each thing the server must think of them as the client does.
class Heroes : public Journey {
protected:
    static constexpr int roughRuby = 231;

    /// Ada and Ben have played a while, Ada is played.
    void BeginWithTwo() {
        EnterLobby();
        ChangeAccount([](Account& account) {
            // A reference into Characters, which hides the member of the same name; push_back may
            // move the elements, so it comes last.
            auto& ada = account.Characters.at(0);
            ada.Experience = GameData::ExpCharacterDatas.at(9);
            ada.Gold = 200'000;
            ada.SkillPoints = 100;
            account.Gems = 500;
            for (int i = 1; i <= 2; ++i)
                ada.Items.push_back({.Id = account.NextId(), .Kind = roughRuby, .Order = i});
            // Copied after Ada has got everything, so Ben owns the same; then his name and the ids
            // are made his own.
            auto ben = ada;
            ben.Id += 1000;
            ben.Name = "BenWolf";
            for (auto& item : ben.Items) item.Id = account.NextId();
            for (auto& avatar : ben.Avatars) avatar.Id = account.NextId();
            account.Characters.push_back(ben);
        });
        // Goes with the experience at index 9 above, so that no new level is celebrated over the
        // lobby.
        SaveLoadData::Data.LastCharacterLevel = 10;  // it was celebrated
        StartAgain();
        // Kept for Delete, which has to type it.
        ada = NetworkManager::PlayerData->N;
    }
    // Hides the method of Journey, so each restart through it, also the one in
    // ExpectTheServerAgrees, saves first.
    void StartAgain() {
        SaveLoadData::Save();  // as a phone does when it puts the game aside
        Journey::StartAgain();
    }

    /// All heroes with what can change on these screens.
    static std::string Everything() {
        std::string text = Format("{0} gems, {1} is played\n", GameManager::GemBalance,
                                  SaveLoadData::Data.LastCharacterNicknamePlay);
        for (const auto& hero : SaveLoadData::Data.CharacterData) {
            text += Format("{0}: {1} gold, {2} points", hero->N, hero->G, hero->TotalSkillPointRemain);
            for (const auto& skill : hero->SE) text += Format(", skill {0} at {1}", skill->SID, skill->LV);
            // A map sorts by its key, so the order in which the list arrives makes no difference:
            // 7 and 3 print as 3 and 7. Heroes and skills keep their list order, which is
            // therefore compared as well.
            std::map<std::int64_t, int> worn;
            for (const auto& item : hero->WE) worn[item->PIID] = item->PK;
            for (const auto& [item, place] : worn) text += Format(", wears {0} at {1}", item, place);
            text += '\n';
        }
        return text;
    }
    void ExpectTheServerAgrees() {
        // Must be taken before the restart, which replaces the client's data.
        const auto believed = Everything();
        StartAgain();
        EXPECT_EQ(Everything(), believed);
    }

    void OpenRoster() {
        Tap("LobbyPanel/Swap");
        WaitForHeroes();
    }
    void WaitForHeroes() {
        WaitFor("ChangeCharacterPanel/Roster/First");
        // The first place alone does not suffice, as the panel may still be loading.
        ASSERT_TRUE(WaitUntil([] { return !Player::Find("ChangeCharacterPanel/Loading"); }));
    }
    void Delete(const std::string& place, const std::string& name) {
        Tap("ChangeCharacterPanel/" + place + "/Body");
        Tap("ChangeCharacterPanel/Chosen/Delete");
        Tap("ConfirmDeletePopup/Field");
        player.Type(name);
        // The character '\r' is also SDL's key code for Return.
        player.PressKey('\r');
        Tap("ConfirmDeletePopup/Delete");
        WaitForHeroes();
    }
    static std::size_t Count() { return SaveLoadData::Data.CharacterData.size(); }

    std::string ada;
};

TEST_F(Heroes, AreChosenMadeDeletedAndKept) {
    BeginWithTwo();
    OpenRoster();
    Tap("ChangeCharacterPanel/Second/Body");
    Tap("ChangeCharacterPanel/Chosen/Select");
    WaitFor("LobbyPanel/Bag");
    EXPECT_EQ(NetworkManager::PlayerData->N, "BenWolf");
    ExpectTheServerAgrees();

    OpenRoster();
    Tap("ChangeCharacterPanel/Third/Free");
    // Made with the name the panel offers, which is read from the client afterwards.
    Tap("CreateCharacterPanel/Create");
    WaitFor("LobbyPanel/Bag");
    // Asserted, as the places tapped below depend on it.
    ASSERT_EQ(Count(), 3u);
    const auto third = NetworkManager::PlayerData->N;

    OpenRoster();
    Delete("First", ada);
    EXPECT_EQ(Count(), 3u) << "he has played and leaves only after a day";
    EXPECT_TRUE(Player::Find("ChangeCharacterPanel/First/Keep"));
    Tap("ChangeCharacterPanel/Back");
    // The pending farewell has to survive a restart and can still be taken back after it.
    StartAgain();
    OpenRoster();
    Tap("ChangeCharacterPanel/First/Keep");
    EXPECT_FALSE(Player::Find("ChangeCharacterPanel/First/Keep"));

    Delete("Third", third);
    EXPECT_EQ(Count(), 2u) << "he has not played yet";
    // The deleted hero was the one being played, so another has to be chosen.
    Tap("ChangeCharacterPanel/First/Body");
    Tap("ChangeCharacterPanel/Chosen/Select");
    WaitFor("LobbyPanel/Bag");
    EXPECT_EQ(NetworkManager::PlayerData->N, ada);
    ExpectTheServerAgrees();
    OpenRoster();
    // Looked at once more after the restart, to see that the server has dropped the farewell, too.
    EXPECT_FALSE(Player::Find("ChangeCharacterPanel/First/Keep"));
}

TEST_F(Heroes, WhatTheyLearnAndWearIsThereInTheNextMatch) {
    BeginWithTwo();
    // Asked anew each time, since a reply may replace the data and a kept copy would go stale.
    const auto hero = [] { return NetworkManager::PlayerData; };
    const auto gold = hero()->G;
    const int points = hero()->TotalSkillPointRemain;
    Tap("LobbyPanel/Places/Hero");
    Tap("CharacterInformationPanel/Tabs/Skill");
    const auto raise = [this] {
        Tap("CharacterInformationPanel/Dials/First/Plus");
        Tap("CharacterInformationPanel/Buttons/Upgrade");
        Tap("ConfirmUpgradeSkillPopup/Confirm");
        WaitFor("SkillLevelUpPopup/Tap");
        player.Tap("SkillLevelUpPopup");
        WaitFor("CharacterInformationPanel/Buttons/Reset");
    };
    raise();
    EXPECT_EQ(hero()->SE[0]->LV, 2);
    EXPECT_LT(hero()->TotalSkillPointRemain, points);
    Tap("CharacterInformationPanel/Buttons/Reset");
    Tap("ConfirmUpgradeSkillPopup/Confirm");
    ASSERT_TRUE(WaitUntil([&] { return hero()->SE[0]->LV == 1; }));
    // All points come back, but the gold is less than at the start.
    EXPECT_EQ(hero()->TotalSkillPointRemain, points);
    EXPECT_LT(hero()->G, gold);
    // Raised again so that the match has a level 2 to show.
    raise();

    Tap("CharacterInformationPanel/Tabs/Gem");
    const auto putIn = [this](const std::string& socket) {
        Tap("CharacterInformationPanel/Gem1");
        Tap("CharacterInformationPanel/Sockets/" + socket);
        Tap("ConfirmEquipGemPopup/Confirm");
        // Of the two rubies one is still in the bag, so there is a first gem to wait for.
        WaitFor("CharacterInformationPanel/Gem1");
    };
    const auto gems = [&] {
        return std::ranges::count_if(
            hero()->WE, [](const auto& item) { return item->MainItemType == MainItemType::Gems; });
    };
    putIn("First");
    EXPECT_EQ(gems(), 1);
    Tap("CharacterInformationPanel/Sockets/First");
    Tap("CharacterInformationPanel/Sockets/First/Remove");
    Tap("ConfirmEquipGemPopup/Confirm");
    WaitFor("CharacterInformationPanel/Gem1");
    EXPECT_EQ(gems(), 0);
    // The other socket is tried with the gem that was taken out, which leaves exactly one for the
    // sum below.
    putIn("Second");
    EXPECT_EQ(gems(), 1);
    Tap("CharacterInformationPanel/Back");
    WaitFor("LobbyPanel/Bag");
    ExpectTheServerAgrees();

    // Read while the ruby is worn, yet without its share: a hero with 500 must enter the match
    // with 514.
    const int health = hero()->HP, rubyHealth = 14;
    Tap("LobbyPanel/Battle");
    ASSERT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
    EXPECT_EQ(Gameplay::Current->LocalPlayer->MaxHp, static_cast<float>(health + rubyHealth));
    EXPECT_EQ(hero()->SE[0]->LV, 2);
}

TEST_F(Heroes, ALostReplyLeavesOnePicture) {
    BeginWithTwo();
    Tap("LobbyPanel/Places/Hero");
    Tap("CharacterInformationPanel/Tabs/Skill");
    Tap("CharacterInformationPanel/Dials/First/Plus");
    Tap("CharacterInformationPanel/Buttons/Upgrade");
    WaitFor("ConfirmUpgradeSkillPopup/Confirm");
    // The request can still be sent, but it lies unread until the process runs on.
    kill(server.Process(), SIGSTOP);
    player.Tap("ConfirmUpgradeSkillPopup/Confirm");
    ASSERT_TRUE(WaitUntil([] { return bool(Player::Find("ConfirmPopup/Confirm")); }));
    EXPECT_EQ(NetworkManager::PlayerData->SE[0]->LV, 1) << "nobody knows yet";
    // The server runs on before the confirmation, so it carries out the waiting request and can
    // answer when the client loads the lobby again.
    kill(server.Process(), SIGCONT);
    Tap("ConfirmPopup/Confirm");
    WaitFor("LobbyPanel/Bag");
    EXPECT_EQ(NetworkManager::PlayerData->SE[0]->LV, 2) << "the server had done it";
}
