// What the player writes in the chat.

#include "engine/data/text.h"
#include "game/common/chat_word_filter.h"
#include "game/data/reasons.h"
#include "game/net/ask_server.h"
#include "game/social/chat_popup.h"
#include "game/startup/authentication_service_manager.h"
#include "game/texts/chat_popup.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"

// Nobody waits for the task, so SendTextAsync has to report its own failures.
void ChatPopup::Click_SendMessage() { SendTextAsync(messageInputField->text); }

void ChatPopup::Click_SelectIconChat(int number) { SendTextAsync(quickChatTexts.at(number)->text); }

// Puts a direct message on screen at once and sends it afterwards; a channel message is only sent.
// When sending fails, the text is kept either in the bubble already shown or as a draft.
Task<> ChatPopup::SendTextAsync(std::string text) {
    if (Trim(text).empty()) co_return ToastManager::Say(StringKey::Toast_input_to_send_message);
    if (isSending) co_return ToastManager::Say(StringKey::Toast_send_message_too_fast);
    // Set before the first wait, so a second click meanwhile is turned away by the check above.
    isSending = true;
    quickChat->object->SetActive(false);
    // What is being written stays while a smiley is sent.
    const auto typed = text == messageInputField->text ? std::exchange(messageInputField->text, "") : "";

    const bool directed = tabGroup->CurrentIndex() == ChatPopupData::Friends && selectedFriendRow;
    const auto& player = *NetworkManager::PlayerData;
    const ChatMessage message{
        .UserName = AuthenticationServiceManager::PlayerName,
        .CharacterName = player.N,
        .ClassId = player.CID,
        .DirectMessageChannel = directed ? selectedFriendRow->DirectChannelName() : "",
        .Message = ChatWordFilter::Filter(text),
        .AvatarType = AuthenticationServiceManager::AvatarType,
    };
    // A copy, because the player may open another conversation before the reply comes.
    const auto target = currentChannelName;
    Shared<ChatLogEntry> echo;
    if (directed) {  // it does not come back
        echo = Share(ChatLogEntry{.SenderId = AuthenticationServiceManager::GetPlayerId(),
                                  .SenderName = player.N,
                                  .Message = message,
                                  .FromSelf = true,
                                  .Time = NetworkManager::GetServerTime(),
                                  .IsRead = true});
        VivoxManager::Instance->AddLogEntry(target, echo);
        // The bubble gets the same pointer as the log, and ShowIfNotSent later finds it by that
        // pointer.
        AddNewestMessage(echo, true);
    }
    // Zero means sent; any other value is the reason that TellNotSent receives.
    int failure = 0;
    try {
        const auto sending =
            VivoxManager::Instance->SendMessageAsync(directed, target, ToJson(message, JsonForm::Full));
        const auto id = co_await sending;
        // A send can also fail without throwing: an empty id is treated like a closed socket.
        if (id.empty()) failure = NetworkManager::SocketNotOpenCode;
        if (echo) echo->MessageId = id;
    } catch (const RequestFailure& reason) {
        failure = reason.code;
    } catch (const std::exception&) {
        failure = NetworkManager::ServerNotRespondCode;
    }
    // Both the normal path and the caught failures pass here. It must stay ahead of the return
    // below, or every later send would be refused as too fast.
    isSending = false;
    if (failure == 0) co_return;
    TellNotSent(failure, echo);
    // If the player wrote to channel A and is now in channel B, the text goes to the draft of A
    // and the input field of B is left alone.
    auto& draft =
        target == currentChannelName ? messageInputField->text : VivoxManager::Instance->drafts[target];
    // With an echo the bubble already holds the text. A draft that is not empty is newer writing
    // and is not overwritten; after a smiley, typed is empty and nothing changes.
    if (!echo && draft.empty()) draft = typed;
}

/// The text stays with the player: in its bubble, or where he writes.
void ChatPopup::TellNotSent(int reason, const Shared<ChatLogEntry>& echo) {
    ToastManager::Say(reason == Reason::CannotDoNow ? StringKey::Toast_send_message_too_fast
                                                    : StringKey::Toast_message_not_sent);
    if (!echo) return;
    echo->IsNotSent = true;
    ShowIfNotSent(echo);
}

// Compares pointers rather than texts, so two equal messages stay apart. Inactive elements are
// passed over, and if the conversation is no longer on screen nothing matches; the flag on the
// entry remains.
void ChatPopup::ShowIfNotSent(const Shared<ChatLogEntry>& own) const {
    for (const auto& element : messageElements) {
        if (element->object->IsActive() && element->Entry() == own) element->ShowIfNotSent();
    }
}
