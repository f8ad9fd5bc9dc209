/*
 * Drives a text field the way a player does, by taps, typed text and raw key events, and checks
 * its text, its label and when it reports its end. The fixture writes a small scene and collects
 * each report in told, so a test also sees reports that come too early or twice. The field takes
 * typing after a tap and until it ends.
 */
#include "engine/canvas/input_field.h"

#include <SDL.h>

#include "engine/input/clipboard.h"
#include "engine/input/key.h"
#include "tests/engine/canvas/canvas_test.h"
#include "tests/player.h"

class InputFieldTest : public CanvasTest {
protected:
    InputFieldTest() {
        // The scene lies in a temporary content folder without fonts, so the real ones are linked
        // into it.
        std::filesystem::create_directory_symlink(std::filesystem::absolute("content/fonts"),
                                                  contentFolder + "/fonts");
        Open(R"(
Interface:
    Canvas
    Field:
        RectTransform  size = 400 100
        Image
        InputField  label = Text, placeholder = Hint, caret = Text/Caret, selection = Text/Selection
        Hint:
            RectTransform
        Text:
            RectTransform  anchorMin = 0 0, anchorMax = 1 1, size = 0 0
            Text  align = Left, breaksLines = false, hasTags = false, isTouchTarget = false
            Selection:
                RectTransform
            Caret:
                RectTransform
)");
        field = Find<InputField>("Interface/Field");
        field->ended.Add({field, [this](const std::string& text) { told += "ended " + text; }});
    }

    void Press(int key, bool shift = false, bool ctrl = false) {
        // Sends the press without a release: the field has to act as the key goes down.
        rawEvents.push_back(
            {.kind = RawEvent::Kind::KeyDown, .key = key, .hasCtrl = ctrl, .hasShift = shift});
        RunFrames(1);
    }

    Player player;
    Ref<InputField> field;
    std::string told;
};

TEST_F(InputFieldTest, TakesWhatIsTyped) {
    player.Type("lost");
    EXPECT_EQ(field->text, "") << "nobody has tapped it";
    EXPECT_TRUE(Player::Find("Hint"));

    player.Tap("Field");
    player.Type("ไม่é");
    EXPECT_EQ(field->text, "ไม่é");
    EXPECT_FALSE(Player::Find("Hint"));
    // Removes é. Left then passes the consonant together with the mark above it, so x lands before
    // both and never between them.
    Press(Key::Backspace);
    Press(Key::Left);  // over the letter and its mark
    player.Type("x");
    EXPECT_EQ(field->text, "ไxม่");
    // Selects from the caret, behind x, back to the start. Cutting leaves the last letter with its
    // mark, and pasting at the end swaps the two halves.
    Press(Key::Home, true);
    Press('x', false, true);
    EXPECT_EQ(Clipboard::Get(), "ไx");
    Press(Key::End);
    Press('v', false, true);
    EXPECT_EQ(field->text, "ม่ไx");
    // With everything selected, the first letter typed replaces the whole text.
    Press('a', false, true);
    player.Type("new");
    EXPECT_EQ(told, "");
    Press(Key::Return);
    EXPECT_EQ(told, "ended new");
    player.Type("lost");
    EXPECT_EQ(field->text, "new");
}

TEST_F(InputFieldTest, LeavesOutWhatDoesNotFit) {
    field->maxLetters = 4;
    player.Tap("Field");
    // The line break is dropped and does not count. The accented letter counts as one though it
    // takes more than one byte, so d is the fourth letter and e is left out.
    player.Type("àbc\nde");
    EXPECT_EQ(field->text, "àbcd");
    field->text.clear();
    field->type = InputType::WholeNumber;
    // The letter, the point and the second minus go: a minus is taken at the front alone. The
    // limit of four still holds, and "-123" just fits.
    player.Type("-1a2.-3");
    EXPECT_EQ(field->text, "-123");
    field->type = InputType::Password;
    RunFrames(1);
    // The label shows one dot for each of the four letters.
    EXPECT_EQ(Player::Find("Text")->Get<Text>()->text, "••••");
}

TEST_F(InputFieldTest, ATapBringsAHiddenKeyboardBack) {
    player.Tap("Field");
    // The field is not told and still counts as tapped, so the second tap must ask for the
    // keyboard again, not pass as nothing new.
    SDL_StopTextInput();  // as the player does who hides it
    player.Tap("Field");
    EXPECT_TRUE(SDL_IsTextInputActive());
}

// A phone's keyboard presses a key for each letter of a word, and takes back what it corrects.
TEST_F(InputFieldTest, AWordOfAPhonesKeyboardComesAtOnce) {
    player.Tap("Field");
    player.Type("wrogn");
    // Two Backspaces leave "wro". The keys n and g must write nothing themselves, since the same
    // letters come as text; otherwise the result would be "wrongng".
    for (const int key : {Key::Backspace, Key::Backspace, int('n'), int('g')}) {
        for (const auto kind : {RawEvent::Kind::KeyDown, RawEvent::Kind::KeyUp})
            rawEvents.push_back({.kind = kind, .key = key});
    }
    player.Type("ng");
    EXPECT_EQ(field->text, "wrong");
}

TEST_F(InputFieldTest, ALongPressPastes) {
    Clipboard::Set("GIFT");
    player.Press("Field");
    // Held for a second in all, long enough to count as a long press.
    RunFrames(2, 0.5f);
    player.Lift();
    player.Type("5");
    // A short tap must not paste a second time.
    player.Tap("Field");
    EXPECT_EQ(field->text, "GIFT5");
}

TEST_F(InputFieldTest, EndsByATapElsewhereOrWhenItIsHidden) {
    player.Tap("Field");
    rawEvents.push_back({.kind = RawEvent::Kind::FingerDown, .position = {5, 5}});
    RunFrames(1);
    EXPECT_EQ(std::exchange(told, {}), "ended ");
    player.Lift();
    player.Tap("Field");
    field->object->SetActive(false);
    // No frame has run since, so hiding the field must report the end at once.
    EXPECT_EQ(told, "ended ");
}
