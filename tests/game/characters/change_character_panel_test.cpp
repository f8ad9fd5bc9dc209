/*
 * Tests the panel where a player changes, deletes and keeps heroes. Each test prepares the saved
 * heroes, opens the panel from the lobby, taps its controls and plays the server by hand: it
 * checks which requests went out and feeds in answers or refusals. The heroes stand in the order
 * Lan, Ben, Cleo, which the panel shows as First, Second and Third; when one is gone, the later
 * ones move up. Much here is about what has to survive a lost connection or a hero who vanishes
 * meanwhile.
 */
#include "game/characters/change_character_panel.h"

#include "engine/canvas/button.h"
#include "engine/draw/screen.h"
#include "game/characters/create_character_panel.h"
#include "game/data/character_records.h"
#include "game/data/inventory_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/shop_records.h"
#include "game/data/sign_in_records.h"
#include "game/ui/confirm_delete_popup.h"
#include "tests/game/lobby/lobby_test.h"

/// Lan is played; Ben and Cleo have played, too.
class ChangeCharacterPanelTest : public LobbyTest {
protected:
    // The refused ids are static and would otherwise reach from one test into the next. A new
    // hero's id is that of Lan plus the number of heroes so far, so Ben gets one more than Lan and
    // Cleo two more. Each hero has settings of his own, which Leave needs, as it looks them up
    // with at().
    ChangeCharacterPanelTest() {
        ChangeCharacterElement::refusedDeleteIds.clear();
        auto& saved = SaveLoadData::Data;
        saved.LastCharacterNicknamePlay = player->N;
        for (const auto* name : {"Ben", "Cleo"}) {
            const auto hero = Share(CharacterRecord(1));
            hero->Id = player->Id + std::ssize(saved.CharacterData);
            hero->N = name;
            hero->Initialize();
            saved.CharacterData.push_back(hero);
        }
        for (const auto& hero : saved.CharacterData) {
            hero->E = 500;
            saved.SettingOfCharacter[hero->Id] = Share<UserSettingData>();
        }
    }

    // Dates the start of a hero's deletion back from the server's time, so a test need not wait.
    // The hero is given by his place in the list, 0 for Lan, and must have settings.
    static void Leave(std::size_t hero, double secondsAgo) {
        const auto& saved = SaveLoadData::Data;
        saved.SettingOfCharacter.at(saved.CharacterData[hero]->Id)->TimeStartDeleteCharacter =
            (NetworkManager::GetServerTime() - TimeSpan::FromSeconds(secondsAgo))
                .ToString("yyyy-MM-dd HH:mm:ss");
    }
    // Forgets what entering the lobby has asked for, so that the tests see the requests from the
    // panel on.
    void Open() {
        EnterLobby();
        Asked();
        Tap("LobbyPanel/Swap");
    }
    // Waits until the panel has loaded, as its controls may not be there before, and then gives
    // the tap 40 frames of 0.02, so 0.8 in all, to take effect.
    void Tap(const char* control) {
        RunUntil([] { return !Player::Find("ChangeCharacterPanel/Loading"); });
        finger.Tap(control);
        RunFrames(40, 0.02f);
    }
    // Joins the texts of the requests with this key, so a request sent twice shows up as a doubled
    // text and none as an empty one. The requests are taken away by this, those with other keys as
    // well: ask for one key and the rest is lost.
    std::string Asked(int key) {
        std::string text;
        for (const auto& each : LobbyTest::Asked()) {
            if (each.key == key) text += each.text;
        }
        return text;
    }
    using LobbyTest::Asked;
};

TEST_F(ChangeCharacterPanelTest, WhoseTimeIsOverIsDeletedOneByOneAndAskedForOnce) {
    Leave(1, 60);
    Leave(2, 60);
    // The test keeps the same list as the session, so it sees what the deletion does to it. The
    // first thing belongs to Cleo, the second is in place 2.
    const auto shared = session->SharedItems = Share(std::vector{Share<ItemRecord>(), Share<ItemRecord>()});
    shared->at(0)->PI = SaveLoadData::Data.CharacterData[2]->Id;
    shared->at(1)->SEQ = 2;
    Open();
    EXPECT_EQ(Asked(NetworkKey::DeleteCharacter), R"({"N":"Ben"})");
    // A refusal must not hold up the queue: Cleo is next, and Ben stays but is not asked for
    // again, as the empty text further down shows.
    ReceiveRefusal(NetworkKey::DeleteCharacter, R"({"EC":33})");
    EXPECT_EQ(Asked(NetworkKey::DeleteCharacter), R"({"N":"Cleo"})");
    Receive(NetworkKey::DeleteCharacter, R"({"EC":0})");
    RunFrames(4);
    const auto& heroes = SaveLoadData::Data.CharacterData;
    ASSERT_EQ(heroes.size(), 2u);
    EXPECT_EQ(heroes[1]->N, "Ben");
    EXPECT_TRUE(Player::Find("ChangeCharacterPanel/Third/Free"));
    EXPECT_EQ(Asked(NetworkKey::DeleteCharacter), "");
    EXPECT_FALSE(IsWaiting());
    ASSERT_EQ(shared->size(), 1u) << "what Cleo had shared is gone with her";
    EXPECT_EQ(shared->at(0)->SEQ, 1) << "and the rest moves up";
}

TEST_F(ChangeCharacterPanelTest, WhoWasDeletedWhenTheConnectionBrokeIsGone) {
    Open();
    Tap("ChangeCharacterPanel/First/Body");
    // Stands for the new sign-in, after which Cleo is no longer among the heroes. The event then
    // has to make the panel read the list again, though Lan is being looked at.
    SaveLoadData::Data.CharacterData.pop_back();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunFrames(40, 0.02f);
    EXPECT_TRUE(Player::Find("ChangeCharacterPanel/Third/Free"));
}

TEST_F(ChangeCharacterPanelTest, AQuestionThatOutlivesTheConnectionIsStillAboutTheSameHero) {
    Open();
    Tap("ChangeCharacterPanel/Second/Body");
    Tap("ChangeCharacterPanel/Delete");
    // The question stays open across the new connection, and its answer must still start the
    // deletion of Ben.
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunFrames(40, 0.02f);
    Player::Find("ConfirmDeletePopup")->Get<ConfirmDeletePopup>()->OnInputNameToConfirmDone("Ben");
    Tap("ConfirmDeletePopup/Delete");
    const auto& saved = SaveLoadData::Data;
    EXPECT_NE(saved.SettingOfCharacter.at(saved.CharacterData[1]->Id)->TimeStartDeleteCharacter, "");
}

TEST_F(ChangeCharacterPanelTest, WhoIsDeletedWhileAnotherOneIsLookedAtIsGone) {
    Leave(0, 4);
    Open();
    Tap("ChangeCharacterPanel/Second/Body");
    Tap("ChangeCharacterPanel/Delete");
    // 60 frames of 0.1 are 6 more on top of the 4 from above and the taps. By then Lan's time is
    // over, while the question about Ben is still open.
    RunFrames(60, 0.1f);
    EXPECT_EQ(Asked(NetworkKey::DeleteCharacter), R"({"N":"Lan"})");
    Receive(NetworkKey::DeleteCharacter, R"({"EC":0})");
    RunFrames(4);
    Player::Find("ConfirmDeletePopup")->Get<ConfirmDeletePopup>()->OnInputNameToConfirmDone("Ben");
    Tap("ConfirmDeletePopup/Delete");
    // With Lan gone, Ben has moved from the second place to the first. The answer must follow the
    // hero and not the place, or Cleo would be the one to leave.
    EXPECT_TRUE(Player::Find("ChangeCharacterPanel/First/Keep")) << "Ben";
    EXPECT_FALSE(Player::Find("ChangeCharacterPanel/Second/Keep")) << "Cleo";
    EXPECT_TRUE(Player::Find("ChangeCharacterPanel/Third/Free"));
}

TEST_F(ChangeCharacterPanelTest, BackPlaysNobodyWhoIsLeaving) {
    SaveLoadData::Data.SettingOfCharacter.clear();  // the server has not told them
    Open();
    Tap("ChangeCharacterPanel/First/Body");
    // The first Back leaves the hero, the second one the panel.
    Tap("ChangeCharacterPanel/Back");
    Tap("ChangeCharacterPanel/Back");
    EXPECT_EQ(Asked(NetworkKey::SelectCharacter), "") << "he is played already";

    Tap("LobbyPanel/Swap");
    Tap("ChangeCharacterPanel/First/Body");
    Tap("ChangeCharacterPanel/Delete");
    Player::Find("ConfirmDeletePopup")->Get<ConfirmDeletePopup>()->OnInputNameToConfirmDone("Lan");
    Tap("ConfirmDeletePopup/Delete");
    // Somebody who has played is not deleted at once: his time begins to run, and no request goes
    // out yet.
    EXPECT_EQ(Asked(NetworkKey::DeleteCharacter), "") << "he has played";
    EXPECT_EQ(SaveLoadData::Data.LastCharacterNicknamePlay, "Ben") << "if the program ends here";
    Tap("ChangeCharacterPanel/Back");
    EXPECT_EQ(Asked(NetworkKey::SelectCharacter), R"({"N":"Ben"})");
    // The refusal leaves the player in the panel, where Lan can be kept after all.
    ReceiveRefusal(NetworkKey::SelectCharacter, R"({"EC":9})");
    RunFrames(4);
    Tap("ConfirmPopup/Confirm");

    Tap("ChangeCharacterPanel/First/Keep");
    Tap("ChangeCharacterPanel/Back");
    // Unlike at the first Back, Lan is asked for though he was played before, because Ben has been
    // asked for in between.
    EXPECT_EQ(Asked(NetworkKey::SelectCharacter), R"({"N":"Lan"})") << "the server may have switched";
}

TEST_F(ChangeCharacterPanelTest, WhoBeginsAnewWithAnotherHeroIsToldOfThatOnesLevels) {
    Open();
    // Set after the panel has opened, so that a 9 left over from Lan could be told from the 1 that
    // is expected for Ben.
    SaveLoadData::Data.LastCharacterLevel = 9;  // of Lan
    Tap("ChangeCharacterPanel/First/Body");
    Tap("ChangeCharacterPanel/Delete");
    Player::Find("ConfirmDeletePopup")->Get<ConfirmDeletePopup>()->OnInputNameToConfirmDone("Lan");
    Tap("ConfirmDeletePopup/Delete");
    // The answer to a new sign-in, with Ben listed before Lan. Lan is leaving, so Ben has to be
    // the one who is played.
    Receive(NetworkKey::Login, R"({"UId":5,"P":[{"Id":2,"N":"Ben"},{"Id":1,"N":"Lan"}]})");
    EXPECT_EQ(NetworkManager::PlayerData->N, "Ben");
    EXPECT_EQ(SaveLoadData::Data.LastCharacterLevel, 1);
}

TEST_F(ChangeCharacterPanelTest, WhoseThingsDidNotArriveIsChosenAgain) {
    Open();
    Tap("ChangeCharacterPanel/Second/Body");
    Tap("ChangeCharacterPanel/Select");
    Receive(NetworkKey::SelectCharacter, R"({"EC":0})");
    // The choice itself was accepted, but the things of the hero failed to come. Confirming the
    // message has to send the whole choice again, not just the request for the things.
    ReceiveRefusal(NetworkKey::Inventory, R"({"EC":33})");
    RunFrames(4);
    // Drops the requests so far, so that the one found below can only be the second try.
    Asked();
    Tap("ConfirmPopup/Confirm");
    EXPECT_EQ(Asked(NetworkKey::SelectCharacter), R"({"N":"Ben"})");
}

TEST_F(ChangeCharacterPanelTest, TheLobbyShowsWhoWasChosenAlsoBelowAMailboxThatWasOpenedWithHim) {
    SaveLoadData::Data.CharacterData[1]->G = 3760;
    EnterLobby();
    // Both buttons are clicked directly and with no frame between them, as a finger could not
    // reach the second one below an open mailbox.
    for (const auto* control : {"LobbyPanel/Mail", "LobbyPanel/Swap"})
        Player::Find(control)->Get<Button>()->Click();
    RunFrames(40, 0.02f);
    Tap("ChangeCharacterPanel/Second/Body");
    Tap("ChangeCharacterPanel/Select");
    Receive(NetworkKey::SelectCharacter, "{}");
    // The answers to what is loaded for a chosen hero. They are empty, so the 3,760 in the lobby
    // can come only from the record of Ben set above.
    for (const int key :
         std::vector<int>{NetworkKey::Inventory, NetworkKey::AvatarList, NetworkKey::DailyQuests,
                          NetworkKey::RankingConfig, NetworkKey::PreviousRanks, NetworkKey::StarPoints,
                          NetworkKey::Penance, NetworkKey::ShopList, NetworkKey::SharedItems})
        Receive(key, "{}");
    RunFrames(4);
    EXPECT_TRUE(Player::Find("MailboxPopup"));
    EXPECT_EQ(TextOf("LobbyPanel/Money/Gold/Amount"), "3,760");
}

TEST_F(ChangeCharacterPanelTest, WhoIsLookedAtStandsAloneAlsoAfterAnotherScreen) {
    Open();
    Tap("ChangeCharacterPanel/Second/Body");
    EXPECT_FALSE(Player::Find("ChangeCharacterPanel/Hero1"));
    // While another screen covers the panel its heroes may go, so afterwards it has to remember
    // that only the second one is shown.
    UiManager::Instance->ShowPopup<CreateCharacterPanel>();  // covers him as a room of friends does
    RunFrames(40, 0.02f);
    Tap("CreateCharacterPanel/Back");
    RunUntil([] { return !Player::Find("ChangeCharacterPanel/Loading"); });
    RunFrames(40, 0.02f);
    EXPECT_TRUE(Player::Find("ChangeCharacterPanel/Hero2"));
    EXPECT_FALSE(Player::Find("ChangeCharacterPanel/Hero1"));
}

TEST_F(ChangeCharacterPanelTest, PlaquesStandBeforeTheirHeroesAlsoWhenThePhoneIsFoldedMeanwhile) {
    Open();
    const auto placeOf = [](const char* plaque) {
        return Player::Find(plaque)->Get<RectTransform>()->anchoredPosition;
    };
    const Vec2 before = placeOf("ChangeCharacterPanel/Third");
    // Half the size at the same shape, so the plaque should keep its place on the canvas to within
    // 1.
    Screen::width = 960, Screen::height = 540;
    RunFrames(3);
    const Vec2 after = placeOf("ChangeCharacterPanel/Third");
    EXPECT_NEAR(after.x, before.x, 1);
    EXPECT_NEAR(after.y, before.y, 1);
    // The size is static and would stay for the tests that follow. The checks above are EXPECT and
    // not ASSERT, so this line is reached even when they fail.
    Screen::width = 1920, Screen::height = 1080;
}
