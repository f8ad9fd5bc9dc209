#pragma once

#include "engine/canvas/text.h"
#include "game/chat/vivox_manager.h"

/// A team mate whom the player can mute for himself. While he speaks the game is quieter.
class VivoxPlayerDetailItem : public Component {
public:
    /// None hides the row.
    void SetParticipant(const Shared<ChatParticipant>& participant);

    void Click_OffPlayerSpeaker();
    void Click_OnPlayerSpeaker();

private:
    void OnDestroyed() override { LetGo(); }
    void LetGo();
    void ShowMuted(bool isMuted);
    void OnParticipantSpeechDetected();
    void OnParticipantAudioEnergyChanged();

    Ref<Text> playerNameItem;
    Ref<Object> speakerOn, speakerOff;

    std::string DisplayName;
    bool IsMuted = false;
    Shared<ChatParticipant> Participant;
};
