/*
 * Plays the screen on which a player makes a hero, by taps and typed names, and compares the
 * requests that leave for the server. The fixture enters the lobby with no player data and no
 * known characters, so the creation panel is what the tests find there. Choices go through Choose,
 * and Create returns the text of the creation request. Answers, refusals and reconnects are then
 * fed in by hand, to see whether the panel goes on to select the new hero.
 */
#include "game/characters/create_character_panel.h"

#include "game/data/character_records.h"
#include "game/texts/network_error_code.h"
#include "tests/game/lobby/lobby_test.h"

class CreateCharacterPanelTest : public LobbyTest {
protected:
    CreateCharacterPanelTest() {
        // Both have to be emptied before the lobby is entered, as the creation panel is for a
        // player who has no hero yet.
        NetworkManager::PlayerData = nullptr;
        SaveLoadData::Data.CharacterData.clear();
        EnterLobby();
        RunFrames(4);
    }

    /// The hero dresses in a few frames.
    void Choose(const char* control) {
        finger.Tap(control);
        RunFrames(4);
    }

    /// What the server hears of it.
    std::string Create(const std::string& name) {
        Player::Find("Who/Name")->Get<InputField>()->text = name;
        // Takes away what was asked before the tap, so the loop below sees only requests that the
        // tap caused. If none of them creates a character, the result is an empty string, which is
        // how the tests recognise a refused name.
        Asked();
        finger.Tap("CreateCharacterPanel/Create");
        for (const auto& request : Asked()) {
            if (request.key == NetworkKey::CreateCharacter) return request.text;
        }
        return "";
    }
    static void ExpectFace(const char* control, const char* hero) {
        EXPECT_EQ(Player::Find(control)->Get<Image>()->sprite,
                  Texture::Load(Join("pictures/faces/", hero, ".png")));
    }
    void CloseNotice() {
        RunFrames(4);
        finger.Tap("ConfirmPopup/Confirm");
        RunFrames(4);
    }
};

TEST_F(CreateCharacterPanelTest, NamesThatCannotBeAreNotSent) {
    // Three letters are too few and fifteen too many, while 4 and 14 are accepted in these tests.
    // The others have a fitting length but hold a space, an underscore or letters beyond ASCII.
    for (const auto* name : {"", "Fox", "FoxFoxFoxFoxFox", "Ada Fox", "Ada_Fox", "Cáo Lửa"}) {
        EXPECT_EQ(Create(name), "") << name;
        RunFrames(4);
        EXPECT_FALSE(IsWaiting());
        EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Error_Code_6));
        CloseNotice();
    }
    // The space at the end is cut off before the name is sent, and the four characters that remain
    // are enough.
    EXPECT_EQ(Create("Fox7 "), R"({"CID":1,"N":"Fox7","SX":0,"AID":100001})");
}

TEST_F(CreateCharacterPanelTest, ANameThatIsTypedReplacesTheSuggestedOne) {
    finger.Tap("Who/Name");
    finger.Type("Be");
    // Only the first input after the tap replaces the suggestion; the second is appended, hence
    // "BeFox".
    finger.Type("Fox");
    EXPECT_EQ(Player::Find("Who/Name")->Get<InputField>()->text, "BeFox");
    finger.Tap("Who/Dice");
    finger.Tap("Who/Name");
    finger.Type("Kai");
    EXPECT_EQ(Player::Find("Who/Name")->Get<InputField>()->text, "Kai");
}

TEST_F(CreateCharacterPanelTest, AnotherClassBeginsWithItsFirstHero) {
    Choose("Who/Female");
    ExpectFace("Guardian/Face", "guardian_female");
    Choose("Classes/Gunner");
    // The first tap made the guardian female. Changing the class drops that, so the guardian's
    // face is male again although a female gunner is now chosen.
    Choose("Who/Female");
    ExpectFace("Guardian/Face", "guardian_male");
    ExpectFace("Assassin/Face", "assassin_male");
    EXPECT_EQ(Create("FoxFoxFoxFoxFo"), R"({"CID":2,"N":"FoxFoxFoxFoxFo","SX":1,"AID":100004})");
    ReceiveRefusal(NetworkKey::CreateCharacter, R"({"EC":7})");
    CloseNotice();
    Choose("Classes/Assassin");
    EXPECT_EQ(Create("FoxFox"), R"({"CID":3,"N":"FoxFox","SX":0,"AID":100005})");
}

TEST_F(CreateCharacterPanelTest, AHeroWhoWasMadeUnheardLeadsIntoTheLobby) {
    Create("FoxFox");
    // The creation request has had no answer. A reconnect alone must not select anybody; only once
    // the character list holds the hero does the panel go on.
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_FALSE(HasAsked(NetworkKey::SelectCharacter)) << "the server knows of nobody";
    SaveLoadData::Data.CharacterData = {Share(CharacterRecord(1))};  // a new sign-in has told of him
    SaveLoadData::Data.CharacterData[0]->N = "FoxFox";
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_TRUE(HasAsked(NetworkKey::SelectCharacter));
    EXPECT_TRUE(Player::Find("CreateCharacterPanel"));
}

TEST_F(CreateCharacterPanelTest, AStepThatFailsIsTriedAgain) {
    Create("FoxFox");
    Receive(NetworkKey::CreateCharacter, R"({"EC":0,"P":{"Id":8,"N":"FoxFox","CID":1}})");
    EXPECT_TRUE(HasAsked(NetworkKey::SelectCharacter));
    ReceiveRefusal(NetworkKey::SelectCharacter, R"({"EC":9})");
    RunFrames(4);
    // The wait ends with the refusal so that the notice can be closed, and closing it sends the
    // selection again. The hero exists by then, so only this step is repeated.
    EXPECT_FALSE(IsWaiting());
    CloseNotice();
    EXPECT_TRUE(HasAsked(NetworkKey::SelectCharacter));
    EXPECT_TRUE(IsWaiting());
}
