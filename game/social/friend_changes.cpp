// What the player does about others: requests, friendships, favourites.

#include "engine/data/text.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/social_records.h"
#include "game/net/network_manager.h"
#include "game/social/friend_manager.h"
#include "game/texts/friend_panel.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"

using enum FriendRelationType;

namespace {

/// Waits for the service. A failure is reported with its reason behind the text.
Task<bool> Succeeds(Task<> change, std::string tag, std::string failure) {
    try {
        // An exception from the service surfaces at this wait, which is why it stands inside the
        // try.
        co_await change;
        co_return true;
    } catch (const std::exception& error) {
        FirebaseManager::LogError(tag, Join(failure, " - error: ", error.what()));
        co_return false;
    }
}

}  // namespace

// Shared by sending and accepting, since both end in a relationship. A failure is logged and
// becomes an empty optional, so callers test the result instead of catching; the id serves only
// the log text.
Task<std::optional<Relationship>> FriendManager::AddFriendById(Task<Relationship> adding, std::string id) {
    try {
        co_return co_await adding;
    } catch (const std::exception& error) {
        FirebaseManager::LogError("AddFriendAsync",
                                  Join("Failed to Add friend: ", id, " - Message: ", error.what(), "."));
        co_return std::nullopt;
    }
}

// The type in the reply decides what happened: Friend means both are friends at once, anything
// else means the request now waits for the other player. An empty relationship means the service
// call failed, and nothing is stored.
Task<> FriendManager::SendFriendRequest(std::string id, Callback<bool> onDone, bool showToasts) {
    const auto adding = AddFriendById(service->AddFriend(id), id);
    const auto relationship = co_await adding;
    if (!relationship) {
        if (showToasts) ToastManager::Say(StringKey::Toast_friend_request_cannot_send);
        co_return onDone(false);
    }
    try {
        if (relationship->Type == Friend) {  // the other one had asked
            onDone(true);
            TakeNewFriend(*relationship);
            // Shown even when showToasts is false, unlike the other toasts here.
            co_return ToastManager::SayDone(StringKey::Toast_friend_request_accept);
        }
        TakeOwnRequest(*relationship);
        if (showToasts) ToastManager::SayDone(StringKey::Toast_friend_request_sent);
        onDone(true);
    } catch (const std::exception& error) {
        FirebaseManager::LogError("SendAddFriendRequest",
                                  Join("Send Add Friend Request Failed: ", error.what()));
        onDone(false);
    }
}

// The callback carries no result: the player learns the outcome from the toasts, and onDone only
// marks the end. The suffix tells two failures apart: (-1) when the service call failed, (-2) when
// handling its reply threw.
Task<> FriendManager::AcceptFriendRequest(std::string id, Callback<> onDone) {
    const auto cannotAccept = [](const char* reason) {
        ToastManager::Show(LocalizeSystem::GetText(StringKey::Toast_friend_request_cannot_accept) + reason);
    };
    const auto adding = AddFriendById(service->AcceptRequest(id), id);
    const auto relationship = co_await adding;
    try {
        if (!relationship) {
            cannotAccept("(-1)");
        } else if (relationship->Type != Friend) {
            // The service answered, but no friendship came of it, so the request is dropped here
            // as well.
            ToastManager::Say(StringKey::Toast_friend_request_gone);
            ForgetRequest(*relationship);
        } else {
            ForgetSeenRequest(id);
            ToastManager::SayDone(StringKey::Toast_friend_request_accept);
            SaveLoadData::Data.IsShowIndicatorNewFriend = true;
            TakeNewFriend(*relationship);
        }
    } catch (const std::exception& error) {
        cannotAccept("(-2)");
        FirebaseManager::LogError("AcceptFriendRequest",
                                  Join("Accept Friend Request Failed: ", error.what()));
    }
    // Runs after every outcome and outside the try, so an exception thrown by the callback is not
    // reported as a failed accept.
    onDone();
}

// The local lists change only once the service has confirmed; after a failure the request stays
// and onDone gets false.
Task<> FriendManager::DeclineFriendRequest(std::string id, Callback<bool> onDone) {
    const auto deleting = Succeeds(service->DeleteIncomingRequest(id), "DeclineFriendRequest",
                                   "Decline Friend Request from: " + id);
    const bool isDone = co_await deleting;
    if (isDone) {
        requests.erase(id);
        SetType(id, None);
        ForgetSeenRequest(id);  // he may ask again
    }
    onDone(isDone);
}

// Works like declining, but leaves the record of seen requests alone, as this request was the
// player's own.
Task<> FriendManager::CancelFriendRequest(std::string id, Callback<bool> onDone) {
    const auto deleting =
        Succeeds(service->DeleteOutgoingRequest(id), "CancelFriendRequest", "Cancel Friend Request: " + id);
    const bool isDone = co_await deleting;
    if (isDone) {
        requests.erase(id);
        SetType(id, None);
    }
    onDone(isDone);
}

Task<> FriendManager::RemoveFriend(std::string id, Callback<bool> onDone) {
    const auto deleting = Succeeds(service->DeleteFriend(id), "RemoveFriend", "Remove Friend: " + id);
    const bool isDone = co_await deleting;
    // Nothing local has been touched yet, so a failed removal leaves the friend as he was.
    if (!isDone) co_return onDone(false);
    friends.erase(id);
    std::erase(SaveLoadData::Data.OldFriend, id);
    // Must come before the favourite flag is cleared: OnFavoriteReply turns a former favourite
    // back into a Friend unless his type is already None.
    SetType(id, None);
    // The server keeps favourites apart from friendships, so the flag needs its own request. Its
    // reply is not awaited, and the id stays in favorites until that reply succeeds.
    if (favorites.contains(id)) SendFavoriteFlag(id, 0, {});
    onDone(true);
    GameEventHub::Trigger(GameEvent::Have_Friend_Deleted_Relationship, Find(id));
}

/// Friends need a linked account: the one who asks, and the one who is asked.
void FriendManager::AddFriendByName(const std::string& characterName) {
    if (!SaveLoadData::Data.IsSignedUpFriendService)
        return ToastManager::Say(StringKey::Warning_connect_description);
    // Holds the name by value because it may run long after this method has returned.
    const auto tell = [characterName](bool isSent) {
        isSent
            ? ToastManager::SayDone(StringKey::Toast_friend_request_sent_to_player, EscapeTags(characterName))
            : ToastManager::Say(StringKey::Toast_friend_request_cannot_send);
    };
    if (!IsReady()) return tell(false);
    // Returns whether the name was found, not whether a request went out. An existing friend
    // therefore also gives true, which stops the search on the server.
    const auto ask = [this, characterName, tell](const auto& people) {
        // The whole name has to match, and the first match is taken.
        const auto found =
            std::ranges::find(people, characterName, [](const auto& each) { return each->PN; });
        if (found == people.end()) return false;
        // The request is sent with its own toasts off, because tell reports the result with the
        // player's name.
        if (friends.contains((*found)->FI))
            ToastManager::Say(StringKey::Toast_not_have_action_with_player, EscapeTags(characterName));
        else
            SendFriendRequest((*found)->FI, {this, tell}, false);
        return true;
    };
    // Players already known here are tried first, which spares a search on the server.
    if (ask(*ListOf(allPlayers))) return;
    SearchPlayers(characterName, FriendSearchRequest::ByCharacterName, 0,
                  {this, [ask, characterName](const FriendList& list) {
                       if (!ask(*list))
                           ToastManager::Say(StringKey::Player_without_account, EscapeTags(characterName));
                   }});
}

// ---- Favourites

void FriendManager::AddFavoriteFriend(const std::string& id, Callback<bool> onDone) {
    // Only a friend can become a favourite; otherwise the callback gets false and nothing is sent.
    if (!IsReady() || !friends.contains(id)) return onDone(false);
    SendFavoriteFlag(id, 1, std::move(onDone));
}

void FriendManager::RemoveFavoriteFriend(const std::string& id, Callback<bool> onDone) {
    if (!IsReady() || !favorites.contains(id)) return onDone(false);
    SendFavoriteFlag(id, 0, std::move(onDone));
}

// A flag of 1 adds the favourite and 0 removes it. Nothing changes locally until the reply, so the
// id, flag and callback are copied into the handler.
void FriendManager::SendFavoriteFlag(const std::string& id, std::uint8_t flag, Callback<bool> onDone) {
    const auto take = [this, id, flag, onDone](int key, int result) {
        OnFavoriteReply(key, result, id, flag, onDone);
    };
    NetworkManager::Instance->SendDataToServer(NetworkKey::AnswerFriend,
                                               AnswerFriendRequest{.CR = id, .F = flag}, {this, take}, 5, 1);
}

void FriendManager::OnFavoriteReply(int key, int result, const std::string& id, std::uint8_t flag,
                                    const Callback<bool>& onDone) {
    if (result != 0) {
        // A missing answer opens no error popup here; the caller still gets false.
        if (result != NetworkManager::ServerNotRespondCode) NetworkManager::ShowErrorPopup(key, result);
        return onDone(false);
    }
    // If the person is not known here, nothing is updated, yet the callback gets true because the
    // server accepted the change.
    if (const auto person = Find(id)) {
        if (flag == 1) {
            favorites[id] = person;
            person->UpdateFriendType(Favorite);
        } else {
            favorites.erase(id);
            // A favourite who is still a friend goes from Favorite back to Friend. One just
            // removed by RemoveFriend already has None and keeps it, so a late reply cannot make
            // him look like a friend again.
            if (person->DataType != None) person->UpdateFriendType(Friend);
        }
    }
    onDone(true);
}
