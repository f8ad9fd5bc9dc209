/*
 * Shows one friend in the chat list and keeps the row current while it is bound to a record. Init
 * binds it, and from then on the row hears direct messages and the friend's presence changes until
 * StopListening. A click goes out through onSelect, and SetSelected then colours the row and marks
 * the friend's messages as read.
 */
#include "game/social/chat_friend_element.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "engine/canvas/touch_router.h"
#include "engine/data/text.h"
#include "game/chat/vivox_manager.h"
#include "game/core/game_event_hub.h"
#include "game/social/friend_manager.h"
#include "game/startup/authentication_service_manager.h"
#include "game/ui/time_ago.h"

COMPONENT(ChatFriendElement, background, backgroundColors, portrait, portraitPaints, avatarIcon,
          avatarIconDefaults, userName, userNameColors, characterName, characterColors, offline, offlineText,
          newMessage, Click_ReadMessage)

static constexpr int mostDays = 30;  // that are told

/// Letters without their case; when that decides nothing, lower case comes first.
std::string ChatFriendElement::ChannelNameOf(const std::string& one, const std::string& other) {
    // The lower-case forms decide first: "Bob" and "alice" give "alice_Bob" in either order. "abC"
    // and "ABc" tie there, and their swapped forms "ABc" and "abC" put "abC" first.
    const auto order = [](const std::string& id) {
        auto swapped = id;  // lower case comes after upper case in ASCII
        for (char& letter : swapped) {
            // Bit 32 is the case of an ASCII letter. The cast is needed because std::isalpha is
            // undefined for negative values.
            if (std::isalpha(static_cast<unsigned char>(letter))) letter ^= 32;
        }
        return std::pair(boost::to_lower_copy(id), swapped);
    };
    const bool isOneFirst = order(one) <= order(other);
    return Join(isOneFirst ? one : other, "_", isOneFirst ? other : one);
}

void ChatFriendElement::StopListening() {
    if (!friendData) return;
    GameEventHub::Unregister(GameEvent::Have_New_Directed_Message,
                             {this, &ChatFriendElement::HandleDirectMessage});
    friendData->OnPresenceChanged.Remove({this, &ChatFriendElement::RefreshPresence});
}

void ChatFriendElement::Init(const Shared<FriendRecord>& record, SelectCallback onSelect) {
    // Has to run while friendData is still the former friend, whose record holds the presence
    // listener.
    StopListening();
    friendData = record;
    if (!record) return object->SetActive(false);
    GameEventHub::Register(GameEvent::Have_New_Directed_Message,
                           {this, &ChatFriendElement::HandleDirectMessage});
    record->OnPresenceChanged.Add({this, &ChatFriendElement::RefreshPresence});
    this->onSelect = std::move(onSelect);
    background->color = backgroundColors.at(0);
    avatarIcon->SetEnabled(false);
    // The row may show another friend by the time a picture arrives; comparing the records drops
    // the late one.
    const auto show = [this, asked = record](std::int64_t index, const Shared<Texture>& picture) {
        if (asked == friendData) ShowPicture(index, picture);
    };
    FriendManager::Instance->GetProfilePicture(record->FI, FriendManager::PictureIdOf(*record), {this, show});
    userName->text = record->FN;
    userName->color = userNameColors.at(0);
    RefreshPresence();
    directChannelName = ChannelNameOf(AuthenticationServiceManager::GetPlayerId(), record->FI);
    object->SetActive(true);
    const bool isUnread = std::ranges::count(VivoxManager::Instance->unreadSenderIds, record->FI) > 0;
    // An unread friend moves to the top here, so whoever orders the rows must place this one
    // before calling Init.
    isUnread ? ShowNewMessage() : newMessage->SetActive(false);
}

void ChatFriendElement::ShowPicture(std::int64_t index, const Shared<Texture>& picture) {
    avatarIcon->SetEnabled(true);
    // A negative index means that the picture itself counts. With 4 defaults, index 2 shows the
    // third and index 7 falls back to the first.
    const bool isBuiltIn = index >= 0 && index < std::ssize(avatarIconDefaults);
    avatarIcon->sprite = index < 0 ? picture : avatarIconDefaults.at(isBuiltIn ? index : 0);
}

void ChatFriendElement::RefreshPresence() {
    const bool isOnline = friendData->IsOnline;
    // An unknown class uses entry 0. A friend who is away gets colour 0 as well, but keeps the
    // portrait of the class.
    const bool isClass = friendData->PC >= 0 && friendData->PC < std::ssize(characterColors);
    characterName->text = friendData->PN;
    characterName->color = characterColors.at(isOnline && isClass ? friendData->PC : 0);
    portrait->paint = portraitPaints.at(isClass ? friendData->PC : 0);
    offline->SetActive(!isOnline);
    const auto& presence = friendData->CurrentPresence;
    offlineText->text = presence ? TimeAgo(presence->LastSeen, mostDays) : "1m";
}

void ChatFriendElement::HandleDirectMessage(const Any& payload) {
    const auto entry = payload.As<ChatLogEntry>();
    // The row hears messages from other senders too. An entry that the open conversation has
    // already marked as read leaves no mark.
    const bool isNews = entry && entry->SenderId == friendData->FI && !entry->IsRead;
    if (!isNews) return;
    // A tap meant for one row could otherwise land on its neighbour. A row already at the top
    // shifts nothing.
    if (object->Index() > 0) TouchRouter::HoldTaps(object->Parent());  // the others move down
    ShowNewMessage();
}

void ChatFriendElement::ShowNewMessage() {
    newMessage->SetActive(true);
    object->MoveTo(0);
}

void ChatFriendElement::SetSelected(bool isSelected) {
    if (isSelected) {
        VivoxManager::Instance->MarkRead(friendData->FI);
        newMessage->SetActive(false);
    }
    // The flag is the index, so both lists need two entries.
    background->color = backgroundColors.at(isSelected);
    userName->color = userNameColors.at(isSelected);
}

void ChatFriendElement::Click_ReadMessage() { onSelect(this, true); }
