/*
 * Shows who is in the voice chat, whether the player hears them, and the state of his microphone.
 * The chat service reports arrivals and departures, which go into ParticipantsByName, and
 * RefreshPlayerRows then deals that map out to the rows again. The buttons change VivoxManager
 * first and the pictures after it, so mute states live there and not here. The progress of
 * push-to-talk comes back through OnPushToTalkProgress, where a negative share means the end.
 */
#include "game/hud/vivox_controller.h"

COMPONENT(VivoxController, backGround, speaker, closeSpeaker, micro, speakerImages, microImages,
          speakerPlayerControl, allSpeakerOn, eclipseSpeakerOn, allSpeakerOnText, allSpeakerOff,
          eclipseSpeakerOff, allSpeakerOffText, pushTalk, eclipse, vivoxPlayerDetailItem, speakerDetailItem,
          iconDetailItem, speakerDetailItemImages, nameText, colors, voicesUnavailable,
          Click_ShowSpeakerControl, Click_CloseSpeakerControl, Click_OnMySpeaker, Click_OffMySpeaker,
          Click_ShowPushToTalkCoolDown)

void VivoxController::OnCreated() {
    const auto& chat = VivoxManager::Instance;
    if (!chat) return object->SetActive(false);  // a match without a session
    // The same pairs of object and method are given to Remove in OnDestroyed, so a change here
    // needs the same change there.
    chat->Service()->participantAdded.Add({this, &VivoxController::OnParticipantAdded});
    chat->Service()->participantRemoved.Add({this, &VivoxController::OnParticipantRemoved});
    voicesUnavailable->SetActive(!chat->Service()->CanCarryVoices());
    RefreshPlayerRows();
}

void VivoxController::OnStarted() {
    ShowSpeaker();
    ShowAllSpeakers(!VivoxManager::Instance->IsSpeakerMuted);
    // Borrows the end of push-to-talk, -1, to hide the eclipse and show the picture of a closed
    // microphone.
    if (VivoxManager::Instance->IsMicMuted) OnPushToTalkProgress(-1);
}

void VivoxController::OnDestroyed() {
    if (!VivoxManager::Instance) return;
    const auto& service = VivoxManager::Instance->Service();
    service->participantAdded.Remove({this, &VivoxController::OnParticipantAdded});
    service->participantRemoved.Remove({this, &VivoxController::OnParticipantRemoved});
}

// ---- Who is there

void VivoxController::OnParticipantAdded(const Shared<ChatParticipant>& participant) {
    // The player himself gets no row; his arrival closes his microphone, so he is heard only after
    // he presses the button.
    if (participant->IsSelf) return VivoxManager::Instance->SetMicMuted(true);
    // The display name is the key, so of two arrivals with one name the first keeps its entry.
    if (ParticipantsByName.contains(participant->DisplayName)) return;
    ParticipantsByName[participant->DisplayName] = participant;
    RefreshPlayerRows();
}

void VivoxController::OnParticipantRemoved(const Shared<ChatParticipant>& participant) {
    if (participant->IsSelf) return;
    ParticipantsByName.erase(participant->DisplayName);
    RefreshPlayerRows();
}

void VivoxController::RefreshPlayerRows() {
    auto next = ParticipantsByName.begin();
    // Every row is set each time, because one departure can shift those after it. With two
    // participants rows 0 and 1 are filled and rows 2 and 3 get null, which hides them; a fifth
    // participant stays in the map without a row.
    for (int i = 0; i < MaxPlayerRows; ++i) {
        const bool isTaken = next != ParticipantsByName.end();
        vivoxPlayerDetailItem.at(i)->SetParticipant(isTaken ? next->second : nullptr);
        if (isTaken) ++next;
    }
}

// ---- What the player hears

void VivoxController::ShowSpeaker() {
    // The flag serves as index: 0 is the picture for hearing, 1 the one for muted.
    speaker->sprite = speakerImages.at(VivoxManager::Instance->IsSpeakerMuted);
}

void VivoxController::ShowPanel(bool isOpen) {
    speaker->object->SetActive(!isOpen);
    for (const auto& part : {closeSpeaker, backGround, speakerPlayerControl}) part->SetActive(isOpen);
}

void VivoxController::Click_ShowSpeakerControl() { ShowPanel(true); }

void VivoxController::Click_CloseSpeakerControl() {
    ShowSpeaker();
    ShowPanel(false);
}

void VivoxController::Click_OnMySpeaker() {
    VivoxManager::Instance->SetSpeakerMuted(false);
    ShowAllSpeakers(true);
}

void VivoxController::Click_OffMySpeaker() {
    VivoxManager::Instance->SetSpeakerMuted(true);
    ShowAllSpeakers(false);
}

void VivoxController::ShowAllSpeakers(bool isOn) {
    const auto &chosen = colors.at(0), &pale = colors.at(1), &usual = colors.at(2);
    for (const auto& part : {allSpeakerOn, eclipseSpeakerOn, allSpeakerOnText})
        part->color = isOn ? chosen : pale;
    for (const auto& part : {allSpeakerOff, eclipseSpeakerOff, allSpeakerOffText})
        part->color = isOn ? pale : chosen;
    for (int i = 0; i < MaxPlayerRows; ++i) {
        // The index is turned round here: on gives 0, off gives 1, the same order as in
        // speakerImages.
        speakerDetailItem.at(i)->sprite = speakerDetailItemImages.at(!isOn);
        speakerDetailItem[i]->color = isOn ? chosen : pale;
        nameText.at(i)->color = iconDetailItem.at(i)->color = isOn ? usual : pale;
    }
}

// ---- What he says

void VivoxController::Click_ShowPushToTalkCoolDown() {
    // Set before the start, so that a progress call made within it would not be overwritten.
    eclipse->object->SetActive(true);
    micro->sprite = pushTalk;
    VivoxManager::Instance->StartPushToTalk({this, &VivoxController::OnPushToTalkProgress});
}

void VivoxController::OnPushToTalkProgress(float share) {
    if (share >= 0) {
        eclipse->fillAmount = share;
    } else {
        eclipse->object->SetActive(false);
        micro->sprite = microImages.at(1);
    }
}
