// The lists that screens ask for. Each answer goes to the one who asked.

#include "engine/data/text.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/friend_records.h"
#include "game/net/network_manager.h"
#include "game/social/friend_manager.h"
#include "game/startup/authentication_service_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/friend_panel.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

using enum FriendRelationType;

static constexpr float replySeconds = 5;

// Makes a new list of the shared records, so callers can erase from it or sort it without touching
// the map.
FriendList FriendManager::ListOf(const People& people) {
    const auto list = Share<FriendList::element_type>();
    for (const auto& [id, person] : people) list->push_back(person);
    return list;
}

void FriendManager::GetFriends(ListCallback onList) {
    // Null tells that the service is not ready, which is different from an empty list.
    if (!IsReady()) return onList(nullptr);
    // Who has no profile yet is asked for again the next time.
    const auto answer = [this, onList] {
        const auto list = ListOf(friends);
        // UID 0 marks a friend whose profile has not come yet. He stays in friends and is missing
        // from this answer alone.
        std::erase_if(*list, [](const auto& person) { return person->UID == 0; });
        onList(list);
    };
    if (pendingProfileIds.empty()) return answer();
    // TakeFavorites runs before the answer, so the records already have the types from this reply,
    // and pendingProfileIds is left with those who still lack a profile.
    LoadProfiles(pendingProfileIds, {this, [this, answer] {
                                         TakeFavorites();
                                         answer();
                                     }});
}

void FriendManager::GetFavoriteFriends(ListCallback onList) {
    if (!IsReady()) return onList(nullptr);
    // Favourites come with the profile replies, so with nothing pending the known ones are the
    // answer.
    if (pendingProfileIds.empty()) return onList(ListOf(favorites));
    LoadProfiles(pendingProfileIds, {this, [this, onList] {
                                         TakeFavorites();
                                         onList(ListOf(favorites));
                                     }});
}

void FriendManager::GetFriendRequests(ListCallback onList) {
    if (!IsReady()) return onList(nullptr);
    // Who is no friend does not tell where he is, so all are asked for each time.
    pendingRequestProfileIds.clear();
    for (const auto& [id, person] : requests) pendingRequestProfileIds.push_back(id);
    if (pendingRequestProfileIds.empty()) return onList(SortedRequests());
    LoadProfiles(pendingRequestProfileIds, {this, [this, onList] { onList(SortedRequests()); }});
}

FriendList FriendManager::SortedRequests() const {
    const auto list = ListOf(requests);
    // Sorts by the order of the FriendRelationType values, which separates incoming from outgoing
    // requests. The sort is stable, so the order within each kind stays.
    std::ranges::stable_sort(*list, {}, &FriendRecord::DataType);
    return list;
}

void FriendManager::LoadProfiles(const std::vector<std::string>& ids, Callback<> onLoaded) {
    GameManager::ShowLoading(true);
    // The lambda holds its own copy of ids. GetFriends passes the member pendingProfileIds by
    // reference, and a repeat has to ask for the same players even if that member has changed
    // meanwhile.
    const auto take = [this, ids, onLoaded](int key, int result) {
        GameManager::ShowLoading(false);
        ConfirmPopupData notice;  // nothing else on the screen asks again
        // Confirming repeats the request just when the server did not answer. After another error
        // the popup is all that happens: onLoaded does not run, so the screen's onList is not
        // called.
        if (result == NetworkManager::ServerNotRespondCode)
            notice.onConfirm = {this, [this, ids, onLoaded] { LoadProfiles(ids, onLoaded); }};
        if (result != 0) return NetworkManager::ShowErrorPopup(key, result, notice);
        for (const auto& profile : NetworkManager::Instance->FriendListRespondData->FRS) {
            if (const auto person = Find(profile->FI)) person->UpdateDataFromServer(*profile);
        }
        onLoaded();
    };
    NetworkManager::Instance->SendDataToServer(NetworkKey::FriendList, FriendListRequest{ids}, {this, take},
                                               replySeconds, 1);
}

void FriendManager::TakeFavorites() {
    // Has to run directly in onLoaded, while the reply of LoadProfiles is still in
    // FriendListRespondData; OnSocialFriends reads its own reply from the same place.
    pendingProfileIds.clear();
    const auto before = std::exchange(favorites, {});
    for (const auto id : Parts(NetworkManager::Instance->FriendListRespondData->CR, ',')) {
        const auto found = friends.find(std::string(id));
        if (found == friends.end()) continue;
        favorites[found->first] = found->second;
        found->second->UpdateFriendType(Favorite);
    }
    for (const auto& [id, person] : before) {
        // With A and B as favourites before and "B,C" in the reply, all three being friends, B and
        // C get Favorite and A goes back to Friend. Somebody whose type is no longer Favorite is
        // left as he is.
        if (!favorites.contains(id) && person->DataType == Favorite) person->UpdateFriendType(Friend);
    }
    for (const auto& [id, person] : friends) {
        if (person->UID == 0) pendingProfileIds.push_back(id);
    }
}

bool FriendManager::IsFriendByName(const std::string& characterName) const {
    // Compares PN, the name of the last character, and not the user name FN. Upper and lower case
    // count as different.
    return std::ranges::any_of(friends, [&](const auto& each) { return each.second->PN == characterName; });
}

// ---- Others

void FriendManager::Merge(std::vector<Shared<FriendRecord>>& records) {
    for (auto& record : records) {
        // Keeps one record per player: a known one takes the new values and replaces the received
        // one in the list, so screens that hold it see the change. For an unknown id the lookup
        // makes an empty entry, which the else branch fills.
        auto& known = allPlayers[record->FI];
        if (known) {
            known->UpdateDataFromServer(*record);
            record = known;
        } else {
            known = record;
        }
    }
}

void FriendManager::SearchPlayers(const std::string& text, int type, int page, ListCallback onList) {
    if (!IsReady()) return onList(nullptr);
    GameManager::ShowLoading(true);
    const auto take = [this, onList](int key, int result) {
        GameManager::ShowLoading(false);
        if (result != 0) return NetworkManager::ShowErrorPopup(key, result);
        const auto found = Share(NetworkManager::Instance->FriendSearchRespondData->FRS);
        Merge(*found);
        onList(found);
    };
    const FriendSearchRequest request{
        .S = std::string(Trim(text)), .T = type, .P = static_cast<std::int16_t>(page)};
    NetworkManager::Instance->SendDataToServer(NetworkKey::FriendSearch, request, {this, take}, replySeconds,
                                               1);
}

void FriendManager::GetSocialFriends(ListCallback onList) {
    if (!IsReady()) return onList(nullptr);
    if (SaveLoadData::Data.GetFacebookFriendDone) return OnSocialFriends(true, onList);
    AuthenticationServiceManager::Instance->GetFacebookFriends(
        {this, [this, onList](bool isFetched) { OnSocialFriends(isFetched, onList); }});
}

void FriendManager::OnSocialFriends(bool isFetched, const ListCallback& onList) {
    const auto& ids = SaveLoadData::Data.FacebookFriendIds;
    if (!isFetched) {
        const ConfirmPopupData notice{.content =
                                          LocalizeSystem::GetText(StringKey::Get_facebook_friend_failed)};
        UiManager::Instance->ShowPopup<ConfirmPopup>({.data = notice});
        return onList(nullptr);
    }
    // A list once received is kept until InitAsync clears it. Without ids no request goes out, and
    // the caller gets null unless a list was kept.
    if (socialFriends || ids.empty()) return onList(socialFriends);
    GameManager::ShowLoading(true);
    const auto take = [this, onList](int key, int result) {
        GameManager::ShowLoading(false);
        if (result != 0) return NetworkManager::ShowErrorPopup(key, result);
        socialFriends = Share(NetworkManager::Instance->FriendListRespondData->FRS);
        Merge(*socialFriends);
        onList(socialFriends);
    };
    NetworkManager::Instance->SendDataToServer(NetworkKey::FriendsById, FriendsByIdRequest{ids}, {this, take},
                                               replySeconds, 1);
}
