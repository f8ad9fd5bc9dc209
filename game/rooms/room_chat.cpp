// A room has a chat of its own. Its screen shows the last line.

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "engine/time/time.h"
#include "game/core/localize_system.h"
#include "game/data/room_records.h"
#include "game/rooms/room_panel.h"
#include "game/social/chat_message_element.h"
#include "game/social/chat_popup.h"
#include "game/startup/game_manager.h"
#include "game/ui/ui_manager.h"

namespace {

/// Until somebody has said something.
std::string Invitation() {
    return Join("<color=#56608F>", LocalizeSystem::GetTextByName("Input_message"), "</color>");
}

}  // namespace

// Joins the room's chat as text, shows the history and then listens for new lines. The work spans
// several waits in which the player may leave, so the channel name is kept twice: the local copy
// says what was asked for, the member what is current.
Task<> RoomPanel::RoomChatAsync() {
    chatText->text = Invitation();
    const auto channel = RoomChatChannelName = Format("Room_Chat_{0}", roomInfo->TId);
    const auto chat = VivoxManager::Instance;
    if (!chat) co_return;
    // Each room starts with the speaker on and the microphone muted. The microphone's flag and
    // icon follow when the service calls ShowMic.
    isSpeakerMuted = false;
    ShowSpeaker();
    chat->SetMicMuted(true, {this, &RoomPanel::ShowMic});
    const auto joining = chat->JoinChannelAsync(channel, ChatCapability::TextOnly,
                                                NetworkManager::GetServerTime() - TimeSpan::FromSeconds(300));
    co_await joining;
    const auto loading = chat->GetMessagesAsync(channel, false, {this, &RoomPanel::OnChatHistory});
    co_await loading;
    if (channel != RoomChatChannelName) co_return;  // the player has left meanwhile
    // Taking the listener out first keeps it registered once, even if this runs again for another
    // room.
    GameEventHub::Unregister(GameEvent::Have_New_Channel_Message, {this, &RoomPanel::OnChannelMessage});
    GameEventHub::Register(GameEvent::Have_New_Channel_Message, {this, &RoomPanel::OnChannelMessage});
}

void RoomPanel::OnChatHistory(const std::string& channel, const ChatLog& messages) {
    // The log may be null as well as empty; in both cases the invitation to write stands in for a
    // line.
    if (messages && !messages->empty()) {
        ShowChatLine(channel, *messages->front());
    } else {
        chatText->text = Invitation();
    }
}

void RoomPanel::OnChannelMessage(const Any& payload) {
    if (const auto entry = payload.As<ChatLogEntry>()) ShowChatLine(entry->ChannelName, *entry);
}

void RoomPanel::ShowChatLine(const std::string& channel, const ChatLogEntry& entry) {
    // Messages of other channels arrive here too. After leaving, the current name is empty, so a
    // late line of the old room is dropped as well.
    if (channel != RoomChatChannelName) return;
    const auto& message = entry.Message;
    // The text is drawn with tags, as the colour here shows, so a name that holds tags of its own
    // would change how the line looks unless it is escaped.
    chatText->text = Join("[", EscapeTags(message.CharacterName), "]<color=#1C2350> ",
                          ChatMessageElement::WithPictures(message.Message), "</color>");
    const int last = static_cast<int>(chatTextColors.size()) - 1;
    // ClassId is used as an index as it stands, so 0 is the first colour; numbers outside the list
    // take its nearest end.
    chatText->color = chatTextColors.at(std::clamp<int>(message.ClassId, 0, last));
}

void RoomPanel::Click_Chat() {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.tabIndex = ChatPopupData::Room}});
}

// ---- Voices

void RoomPanel::ShowSwitch(const Ref<Image>& icon, const std::vector<Shared<Texture>>& sprites,
                           bool isMuted) {
    // The flag is the index: entry 0 is for on and entry 1 for muted, so sprites and micColors
    // need two entries each.
    icon->sprite = sprites.at(isMuted);
    icon->color = micColors.at(isMuted);
}

void RoomPanel::ShowMic(bool, bool isMuted) {
    // The flag is taken from the service's answer, not from the tap, so the icon shows the state
    // that was reported.
    isMicMuted = isMuted;
    ShowSwitch(micIcon, micSprites, isMuted);
}

void RoomPanel::ShowSpeaker() {
    // Unlike the microphone, the speaker is switched by our own flag, and its icon changes at once
    // without an answer.
    VivoxManager::Instance->SetSpeakerMuted(isSpeakerMuted);
    ShowSwitch(speakerIcon, speakerSprites, isSpeakerMuted);
}

void RoomPanel::Click_Mic() { VivoxManager::Instance->SetMicMuted(!isMicMuted, {this, &RoomPanel::ShowMic}); }

void RoomPanel::Click_Speaker() {
    isSpeakerMuted = !isSpeakerMuted;
    ShowSpeaker();
}

// ---- The way out

/// A chat service that does not answer keeps nobody in the room.
Task<> RoomPanel::LeaveChatAndHide(Any result) {
    constexpr double patience = 5;  // seconds
    StopListening();
    const auto session = NetworkManager::Instance;
    // The session may already hold the data of another room, which must not be reset along with
    // this one.
    if (session->RoomInfoRespondData == roomInfo) session->ResetRoomState();
    FriendManager::SetOnline();
    // The name is emptied before the wait, so RoomChatAsync and ShowChatLine already take the room
    // as left, and a second call finds no channel to leave.
    const auto channel = std::exchange(RoomChatChannelName, "");
    if (!channel.empty() && VivoxManager::Instance) {
        GameManager::ShowLoading(true);
        const auto leaving = VivoxManager::Instance->LeaveChannelAsync(channel);
        // The task is polled each frame instead of awaited, since an await would have no limit:
        // begun at second 100, the wait ends at 105 at the latest.
        const double end = Time::RealNow() + patience;
        while (leaving.IsRunning() && Time::RealNow() < end) co_await NextFrame();
        GameManager::ShowLoading(false);
    }
    isLeaving = false;
    // The callback is taken out so that it runs once, and it is called last, when the panel is
    // hidden and the chat popup has been told.
    const auto tell = std::exchange(afterHide, {});
    GamePopup::Hide(result);
    const auto conversation = UiManager::Instance->GetPopup<ChatPopup>();
    if (conversation && conversation->IsOpen()) conversation->OnRevealed({});  // that of the room is over
    tell();
}
