/*
 * Checks the voice panel against a fake chat service, whose callbacks the tests call themselves.
 * Come, Speak and participantRemoved play the mates, and a finger taps the buttons. What follows
 * is read from the rows of the panel, from the mute of the service and from whether the sound of
 * the game is lowered.
 */
#include "engine/object/scene_file.h"
#include "game/core/sound_manager.h"
#include "game/hud/vivox_controller.h"
#include "tests/game/chat/fake_chat.h"
#include "tests/game/net/player_test.h"
#include "tests/player.h"

namespace {

/// The controls of a match in which the player hears his team.
class Voice : public PlayerTest {
protected:
    Voice() {
        const auto object = Object::Create("chat");
        service = object->Add<FakeChat>();
        object->Add<VivoxManager>();
        const auto canvas = Object::Create("canvas");
        canvas->Add<Canvas>();
        BuildFromFile("hud/Voice.prefab", *canvas);
        RunFrames(2);
        finger.Tap("Voice/Speaker");
    }

    Shared<ChatParticipant> Come(const std::string& name, bool isSelf = false) {
        const auto participant = Share<ChatParticipant>();
        participant->DisplayName = name;
        participant->IsSelf = isSelf;
        service->participantAdded(participant);
        return participant;
    }
    static void Speak(const Shared<ChatParticipant>& participant, bool isSpeaking) {
        participant->SpeechDetected = isSpeaking;
        // The flag is set before either callback, so whoever listens finds the new state. The end
        // of speech has no callback of its own here and is told as a change of energy.
        isSpeaking ? participant->speechDetected() : participant->audioEnergyChanged();
    }
    static std::string Names() {
        std::string names;
        for (const auto row : {"First", "Second", "Third", "Fourth"}) {
            // A row without a mate is not found and adds nothing.
            if (const auto name = Player::Find(Join("Panel/", row, "/Name")))
                names += name->Get<Text>()->text + " ";
        }
        return names;
    }
    static bool IsQuiet() { return VivoxManager::Instance->isGameSoundDucked; }

    Ref<FakeChat> service;
    Player finger;
};

TEST_F(Voice, ShowsFourMates) {
    // Open at first, so that it is the player's own arrival that must mute him.
    service->isInputMuted = false;
    Come("Lan", true);
    EXPECT_TRUE(service->isInputMuted);
    for (const auto name : {"Ann", "Bob", "Cem", "Dan"}) Come(name);
    const auto eve = Come("Eve");
    EXPECT_EQ(Names(), "Ann Bob Cem Dan ");
    // Another object with the same name: the row has to be found by name, not by pointer. Eve, the
    // fifth, then moves up into the free row.
    const auto bob = Share<ChatParticipant>();
    bob->DisplayName = "Bob";
    service->participantRemoved(bob);
    EXPECT_EQ(Names(), "Ann Cem Dan Eve ");
    finger.Tap("Fourth/On");
    EXPECT_TRUE(Player::Find("Fourth/Off"));
    EXPECT_FALSE(Player::Find("Fourth/On"));
}

TEST_F(Voice, TheGameIsQuieterWhileAMateSpeaks) {
    const auto ann = Come("Ann"), bob = Come("Bob");
    Speak(ann, true);
    EXPECT_TRUE(IsQuiet());
    Speak(ann, false);
    EXPECT_FALSE(IsQuiet());
    Speak(bob, true);
    // He never reports the end of his speech, so his leaving alone must bring the sound back.
    service->participantRemoved(bob);  // in the middle of a word
    EXPECT_FALSE(IsQuiet());
    // After this tap a mate who speaks no longer lowers the sound of the game.
    finger.Tap("Voice/Talk");
    Speak(ann, true);
    EXPECT_FALSE(IsQuiet());
}

}  // namespace
