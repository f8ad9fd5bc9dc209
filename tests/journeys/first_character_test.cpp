/*
 * Plays the making of a first hero on the screens: names that are refused, turning back to the
 * login, and a connection lost on the way. TryName and ExpectRefusal work as a pair, as the second
 * closes the popup that the first has caused and so frees the panel for another try.
 */
#include <SDL_keycode.h>

#include "engine/canvas/input_field.h"
#include "game/core/localize_system.h"
#include "tests/client.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/network.h"

class FirstCharacter : public Journey {
protected:
    void TryName(const std::string& name) {
        Tap("CreateCharacterPanel/Who/Name");
        const auto field = Player::Find("CreateCharacterPanel/Who/Name")->Get<InputField>();
        // The length is read once, before the first backspace shortens the text.
        for (auto letters = field->text.size(); letters > 0; --letters) player.PressKey(SDLK_BACKSPACE);
        player.Type(name);
        Tap("CreateCharacterPanel/Create");
    }

    void ExpectRefusal(const char* key) {
        WaitFor("ConfirmPopup/Confirm");
        EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetTextByName(key));
        Tap("ConfirmPopup/Confirm");
    }

    static std::string TextOf(const std::string& control) { return Player::Find(control)->Get<Text>()->text; }
};

TEST_F(FirstCharacter, IsMadeOnceAndWelcomedBack) {
    Client rival(server.Address());
    rival.SignIn();
    // The rival has to own the name before Ada tries it, or Error_Code_7 would not come.
    ASSERT_EQ(rival.CreateCharacter("AdaFox").EC, 0);

    SignIn();
    using Refusal = std::pair<const char*, const char*>;
    for (const auto& [name, reason] :
         {Refusal{"Ada", "Error_Code_6"}, {"Ada Fox", "Error_Code_6"}, {"AdaFox", "Error_Code_7"}}) {
        TryName(name);
        ExpectRefusal(reason);
    }
    Tap("Classes/Assassin");
    Tap("Who/Female");
    TryName("AdaWolf");
    WaitFor("LobbyPanel/Battle");
    EXPECT_EQ(TextOf("LobbyPanel/Plate/Name"), "AdaWolf");

    Begin();  // the next day
    WaitFor("LobbyPanel/Battle");
    EXPECT_EQ(TextOf("LobbyPanel/Plate/Name"), "AdaWolf");
}

TEST_F(FirstCharacter, WhoTurnsBackSignsInAgain) {
    SignIn();
    Tap("CreateCharacterPanel/Back");
    Tap("LoginPanel/Guest");
    WaitFor("CreateCharacterPanel/Create");
    TryName("AdaWolf");
    WaitFor("LobbyPanel/Battle");
}

TEST_F(FirstCharacter, IsMadeAfterALostConnection) {
    SignIn();
    CutConnections();
    WaitFor("ReconnectPopup/Seconds");
    // The popup was seen first; without that, its absence would also hold before the loss was
    // noticed.
    ASSERT_TRUE(WaitUntil([] { return !Player::Find("ReconnectPopup"); }));
    // No name is typed, so the one the panel holds must do.
    Tap("CreateCharacterPanel/Create");
    WaitFor("LobbyPanel/Battle");
}
