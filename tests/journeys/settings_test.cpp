/*
 * Walks through the settings panel as a player does and checks what each choice leads to, after
 * restarts, on signing out, on linking accounts and on deleting one. Most tests begin with
 * OpenAsANewPlayer, which ends with the panel open, and use OpenInTheLobby to get back to it after
 * a new start or login. Both expect to begin where their first tap can be found.
 */
#include "engine/canvas/scroll_view.h"
#include "engine/input/key.h"
#include "game/data/room_records.h"
#include "game/texts/confirm_popup.h"
#include "tests/journeys/journey.h"

class Settings : public Journey {
protected:
    void OpenAsANewPlayer() {
        SignIn();
        Tap("CreateCharacterPanel/Create");
        OpenInTheLobby();
    }
    void OpenInTheLobby() {
        Tap("LobbyPanel/Settings");
        WaitFor("SettingPanel/Back");
    }
    // The chosen option is the one with a Piece below it. This looks once and does not wait, so
    // the right tab has to be open already.
    void ExpectChosen(const std::string& option) {
        EXPECT_TRUE(Player::Find("SettingPanel/" + option + "/Piece")) << option;
    }
};

TEST_F(Settings, AreThereAtTheNextStartAndOnOtherDevices) {
    OpenAsANewPlayer();
    Tap("SettingPanel/Tabs/Controls");
    Tap("SettingPanel/Aim/Off");
    Tap("SettingPanel/Layout/Three");
    Tap("SettingPanel/Back");
    WaitFor("LobbyPanel/Settings");

    for (const bool isOtherDevice : {false, true}) {
        Restart();
        // Empties the local copy before the panel opens. In this second pass the choices cannot
        // come from that copy, as they could in the first.
        if (isOtherDevice) SaveLoadData::Data.SettingOfCharacter.clear();
        OpenInTheLobby();
        Tap("SettingPanel/Tabs/Controls");
        ExpectChosen("Aim/Off");
        ExpectChosen("Layout/Three");
    }
}

TEST_F(Settings, ShowTheWeaponsInTheEditorAsTheyWereJustChosen) {
    OpenAsANewPlayer();
    Tap("SettingPanel/Tabs/Controls");
    Tap("SettingPanel/Weapons/Bar");
    Tap("SettingPanel/Own/Change");
    WaitFor("CustomGameplayUiPanel/Weapon Bar");
}

TEST_F(Settings, SignThePlayerOut) {
    OpenAsANewPlayer();
    Tap("SettingPanel/LogOut");
    WaitFor("LoginPanel/Guest");
}

TEST_F(Settings, LinkServicesThatLeadBackToThePlayer) {
    OpenAsANewPlayer();
    const auto hero = NetworkManager::PlayerData->N;
    // Starts in the open panel and ends at the login, so whoever calls it next must first sign in
    // again.
    const auto link = [this](const std::string& service) {
        Tap("SettingPanel/" + service + "/Bind");
        WaitFor("SettingPanel/" + service + "/Bound");
        Tap("SettingPanel/LogOut");
    };
    link("Google");
    // Facebook is not linked yet, so this login must fail with its message; Guest then leads back
    // to the same player, who can link it.
    Tap("LoginPanel/Facebook");
    WaitFor("ConfirmPopup/Confirm");
    EXPECT_EQ(Player::Find("ConfirmPopup/Message")->Get<Text>()->text,
              LocalizeSystem::GetText(StringKey::Confirm_login_fb_failed));
    Tap("ConfirmPopup/Confirm");
    Tap("LoginPanel/Guest");
    OpenInTheLobby();
    link("Facebook");
    for (const std::string service : {"Google", "Facebook"}) {
        Tap("LoginPanel/" + service);
        OpenInTheLobby();
        EXPECT_EQ(NetworkManager::PlayerData->N, hero) << service;
        Tap("SettingPanel/LogOut");
    }
}

TEST_F(Settings, DeleteTheAccountForGood) {
    OpenAsANewPlayer();
    const auto player = SaveLoadData::Data.LastPlayerId;
    // Kept for the last check, which asks whether the signed-out session still remembers its room.
    const auto session = NetworkManager::Instance;
    // Puts a room into the session, or its absence at the end would say nothing about the
    // deletion.
    session->SendDataToServer(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"}, {}, 5, 1);
    EXPECT_TRUE(WaitUntil([&] { return bool(session->RoomInfoRespondData); }));
    Player::Find("SettingPanel/General")->Get<ScrollView>()->SetPosition({0, 0});
    Tap("SettingPanel/Delete/Open");
    Tap("ConfirmDeletePopup/Field");
    // The local player holds an id and hides the fixture's member of that name, hence this->.
    this->player.Type("DELETE");
    this->player.PressKey(Key::Return);
    Tap("ConfirmDeletePopup/Delete");
    WaitFor("LoginPanel/Guest");
    EXPECT_EQ(SaveLoadData::Data.LastPlayerId, "");
    // Without this the empty id above could be one that was never set.
    EXPECT_NE(player, "");
    EXPECT_FALSE(session->RoomInfoRespondData) << "nobody could invite the next player";
}

TEST_F(Settings, LeadDevelopersToTheSceneOfTestsAndBack) {
    OpenAsANewPlayer();
    Player::Find("SettingPanel/General")->Get<ScrollView>()->SetPosition({0, 0});
    Tap("SettingPanel/Effects/Open");
    WaitFor("Interface/Launch");
    Tap("Interface/Launch");
    Tap("Interface/Back");
    // The way back leads to the lobby and not to the panel the player came from.
    WaitFor("LobbyPanel/Settings");
}
