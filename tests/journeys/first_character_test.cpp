#include <SDL_keycode.h>

#include "engine/canvas/input_field.h"
#include "game/core/localize_system.h"
#include "tests/journeys/journey.h"

class FirstCharacter : public Journey {
protected:
    void SignIn() {
        Begin();
        Tap("SelectLanguagePopup/Close");
        Tap("LoginPanel/Guest");
        WaitFor("CreateCharacterPanel/Create");
    }

    void TryName(const std::string& name) {
        Tap("CreateCharacterPanel/Who/Name");
        const auto field = Player::Find("CreateCharacterPanel/Who/Name")->Get<InputField>();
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
    SignIn();
    for (const auto* name : {"Ada", "Ada Fox", "Ada_Fox"}) {
        TryName(name);
        ExpectRefusal("Error_Code_6");
    }
    Tap("Classes/Assassin");
    Tap("Who/Female");
    TryName("AdaFox");
    WaitFor("LobbyPanel/Battle");
    EXPECT_EQ(TextOf("LobbyPanel/Plate/Name"), "AdaFox");

    Begin();  // the next day
    WaitFor("LobbyPanel/Battle");
    EXPECT_EQ(TextOf("LobbyPanel/Plate/Name"), "AdaFox");
}
