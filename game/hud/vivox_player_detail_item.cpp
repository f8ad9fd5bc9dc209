/*
 * Ties one row to one chat participant and follows his speech. SetParticipant moves the
 * subscriptions from the former participant to the new one, and LetGo undoes them when he changes
 * or the row is destroyed. Speech events lower and restore the game sound through Duck, except
 * while the player himself talks.
 */
#include "game/hud/vivox_player_detail_item.h"

#include "game/core/sound_manager.h"

COMPONENT(VivoxPlayerDetailItem, playerNameItem, speakerOn, speakerOff, Click_OffPlayerSpeaker,
          Click_OnPlayerSpeaker)

namespace {

/// One flag for all rows, so that several voices lower the game once.
void Duck(bool lowers) {
    const auto& chat = VivoxManager::Instance;
    // The flag is exchanged before SoundManager is looked at, so it changes even without one. A
    // call that repeats the present state stops here.
    if (!chat || std::exchange(chat->isGameSoundDucked, lowers) == lowers || !SoundManager::Instance) return;
    lowers ? SoundManager::Instance->DuckVolumes() : SoundManager::Instance->ApplyVolumeSettings();
}

bool IsPlayerTalking() { return VivoxManager::Instance->pushToTalkRemaining >= 0; }

}  // namespace

void VivoxPlayerDetailItem::SetParticipant(const Shared<ChatParticipant>& participant) {
    if (participant != Participant) LetGo();
    object->SetActive(bool(participant));
    if (!participant) return;
    // The same participant may be set again when the rows are refreshed; he is not subscribed
    // twice, only his name and mute state are renewed.
    if (participant != Participant) {
        Participant = participant;
        participant->speechDetected.Add({this, &VivoxPlayerDetailItem::OnParticipantSpeechDetected});
        participant->audioEnergyChanged.Add({this, &VivoxPlayerDetailItem::OnParticipantAudioEnergyChanged});
    }
    playerNameItem->text = DisplayName = participant->DisplayName;
    ShowMuted(participant->IsMuted);
}

void VivoxPlayerDetailItem::LetGo() {
    const auto former = std::exchange(Participant, nullptr);
    if (!former) return;
    former->speechDetected.Remove({this, &VivoxPlayerDetailItem::OnParticipantSpeechDetected});
    former->audioEnergyChanged.Remove({this, &VivoxPlayerDetailItem::OnParticipantAudioEnergyChanged});
    // No event of his reaches this row any more, so a sound lowered for his unfinished speech must
    // be restored here.
    if (former->SpeechDetected) Duck(false);
}

void VivoxPlayerDetailItem::ShowMuted(bool isMuted) {
    IsMuted = isMuted;
    speakerOn->SetActive(!isMuted);
    speakerOff->SetActive(isMuted);
}

void VivoxPlayerDetailItem::Click_OffPlayerSpeaker() {
    if (IsMuted) return;
    // The service is asked only if its own state differs; the row is brought up to date either
    // way.
    if (!Participant->IsMuted) VivoxManager::Instance->Service()->MuteParticipant(Participant, true);
    ShowMuted(true);
}

void VivoxPlayerDetailItem::Click_OnPlayerSpeaker() {
    if (!IsMuted) return;
    if (Participant->IsMuted) VivoxManager::Instance->Service()->MuteParticipant(Participant, false);
    ShowMuted(false);
}

void VivoxPlayerDetailItem::OnParticipantSpeechDetected() {
    if (!IsPlayerTalking() && Participant->SpeechDetected) Duck(true);
}

void VivoxPlayerDetailItem::OnParticipantAudioEnergyChanged() {
    if (!IsPlayerTalking() && !Participant->SpeechDetected) Duck(false);
}
