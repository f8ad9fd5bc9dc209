/*
 * Shows one of three faces: a notice while the sign-up runs, an offer to link an account, or the
 * tabs with their list. Choosing a tab clears the list, raises tabChanges and asks FriendManager
 * for people; the answer comes back through a callback that drops it when tabChanges has moved on.
 * FillList then takes the list as currentList and gives each person a row of the same index, a
 * pairing that counting, sorting and removal rely on. Reconnects, news and a delayed retry run the
 * same path again, while the search keeps its own page and direction.
 */
#include "game/social/friend_panel.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "engine/device/device.h"
#include "engine/input/clipboard.h"
#include "engine/text/compare_texts.h"
#include "engine/time/delayed_call.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"
#include "game/data/friend_records.h"
#include "game/net/network_manager.h"
#include "game/settings/account_link.h"
#include "game/startup/authentication_service_manager.h"
#include "game/texts/friend_panel.h"
#include "game/texts/toast_manager.h"
#include "game/ui/rows.h"
#include "game/ui/toast_manager.h"

COMPONENT(FriendPanel, tabGroup, indicatorNewFriend, indicatorNewRequest, sideContent, rightContent,
          usernameText, usidText, searchBar, searchInput, searchPlaceholder, searchPlayerTypeDropdown,
          titleBackground, titleBackgroundColors, onlineCount, onlineCountText, friendListRectTransform,
          friendListRectTransformSize, friendListContent, friendItemPrefab, friendListStatus,
          friendListStatusText, refreshButton, warningConnect, warningConnectText, linkAccountButtons,
          linkWithGoogle, linkWithGameCenter, linkWithApple, accountLink, Click_LinkGoogle, Click_LinkApple,
          Click_LinkFacebook, Click_LinkGameCenter, Click_ChangeSearchPlayerType, Click_SearchPlayer,
          Click_RefreshPlayer, Click_SortList, Click_CopyUserId, Click_CopyUsername)

namespace {

/// Below 0: the first comes before the second one. Names of nobody come last.
int CompareNames(const std::string& one, const std::string& other) {
    if (one.empty()) return 1;
    return other.empty() ? -1 : CompareTexts(one, other);
}

}  // namespace

// Both listeners set here are missing from Listeners(), so Close leaves them in place. They can
// therefore run while the panel is hidden, which is why askAgain and OnSignedUpFriendServiceDone
// first check whether it is seen.
void FriendPanel::OnCreated() {
    indicatorNewFriend->SetActive(false);
    indicatorNewRequest->SetActive(false);
    const auto askAgain = [this] {  // the list may have been lost with the connection
        if (!object->IsActive()) return;
        // Hidden side content means that a notice for players without a sign-up is still up,
        // although there is a sign-up by now.
        if (SaveLoadData::Data.IsSignedUpFriendService && !sideContent->IsActive()) return ShowFriendView();
        // A search is repeated only when its answer is still owed; a finished result stays as it
        // is.
        if (currentTab == FriendTabType::Search) return isSearching ? Click_SearchPlayer() : void();
        // ShowEmptyList also leaves currentList null, so an empty tab is asked for again as well
        // as one that had no answer.
        if (!currentList) Click_RefreshPlayer();
    };
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, askAgain});
    GameEventHub::Register(GameEvent::Signed_Up_Friend_Service_Done,
                           {this, &FriendPanel::OnSignedUpFriendServiceDone});
}

// ---- Faces

void FriendPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), dim);
    // A running sign-up is looked at first: until it ends, the saved flag cannot tell whether to
    // offer the link buttons.
    if (FriendManager::Instance->IsSigningUp()) {
        ShowWaiting();
    } else if (SaveLoadData::Data.IsSignedUpFriendService) {
        ShowFriendView();
    } else {
        ShowLinkAccountView();
    }
}

void FriendPanel::Close(bool animated) {
    GamePopup::Close(animated);
    // FillList may have left a delayed refresh behind, which would otherwise go on asking for a
    // closed panel.
    CancelCalls({this, &FriendPanel::Click_RefreshPlayer});
    for (const auto& [event, listener] : Listeners()) GameEventHub::Unregister(event, listener);
}

// If the open tab has news, these calls also load its list again, through ShowNews.
void FriendPanel::OnRevealed(Any) {
    RefreshNewFriendIndicator();
    RefreshNewRequestIndicator();
}

// Registering and unregistering both walk this one list, so a listener added here is also removed
// on Close.
std::vector<std::pair<GameEvent, GameEventCallback>> FriendPanel::Listeners() {
    return {{GameEvent::Have_New_Friend, {this, &FriendPanel::RefreshNewFriendIndicator}},
            {GameEvent::Have_New_Incoming_Friend_Request, {this, &FriendPanel::RefreshNewRequestIndicator}},
            {GameEvent::Have_Friend_Online, {this, &FriendPanel::WriteCount}},
            {GameEvent::Have_Friend_Offline, {this, &FriendPanel::WriteCount}},
            {GameEvent::Have_Friend_Deleted_Relationship, {this, &FriendPanel::WriteCount}}};
}

void FriendPanel::ShowNotice(TextKey text, bool hasButtons) {
    warningConnect->SetActive(true);
    warningConnectText->text = LocalizeSystem::GetText(text);
    linkAccountButtons->SetActive(hasButtons);
    rightContent->SetActive(false);
    // With a sign-up the tabs stay usable beside the notice, as the Facebook tab needs; without
    // one there is nothing to switch between.
    sideContent->SetActive(SaveLoadData::Data.IsSignedUpFriendService);
}

void FriendPanel::ShowWaiting() {
    ShowNotice(StringKey::Signing_up_friend_service, false);
    tabGroup->SelectDefaultTab();
}

// Ios gets the Game Center and Apple buttons, every other platform the Google one.
void FriendPanel::ShowLinkAccountView() {
    const bool isIphone = Device::Platform() == DevicePlatform::Ios;
    ShowNotice(StringKey::Warning_connect_description, true);
    linkWithGoogle->SetActive(!isIphone);
    linkWithGameCenter->SetActive(isIphone);
    linkWithApple->SetActive(isIphone);
    tabGroup->SelectDefaultTab();
}

void FriendPanel::OnSignedUpFriendServiceDone() {
    if (!IsOpen()) return;  // what is new stays new until it is seen
    SaveLoadData::Data.IsSignedUpFriendService ? ShowFriendView() : ShowLinkAccountView();
}

void FriendPanel::ShowFriendView() {
    // Sets searchPlayerType back to 0, which the dropdown at the end of this method then shows.
    ChooseSearch(0);
    warningConnect->SetActive(false);
    sideContent->SetActive(true);
    rightContent->SetActive(true);
    // The name is free text, so its tags are escaped to be shown as written and not read as
    // markup.
    usernameText->text = Format(LocalizeSystem::GetText(StringKey::Username_show),
                                EscapeTags(AuthenticationServiceManager::PlayerName));
    usidText->text = Format(LocalizeSystem::GetText(StringKey::Usid_show), NetworkManager::Instance->UserId);
    refreshButton->SetActive(false);
    // The listener has to be in place before the default tab is selected, or that selection would
    // not load a list.
    tabGroup->SetListeners({this, &FriendPanel::OnTabChanged});
    tabGroup->SelectDefaultTab();
    RefreshNewFriendIndicator();
    RefreshNewRequestIndicator();
    for (const auto& [event, listener] : Listeners()) {
        // This view can be shown several times between two calls of Close, after a link or a
        // reconnect for instance. Taking each listener off first keeps it from being registered
        // twice.
        GameEventHub::Unregister(event, listener);
        GameEventHub::Register(event, listener);
    }
    // The position of an option is the search type, so the order must match the table in
    // ChooseSearch.
    searchPlayerTypeDropdown->options = {LocalizeSystem::GetText(StringKey::Search_by_username),
                                         LocalizeSystem::GetText(StringKey::Search_by_user_id),
                                         LocalizeSystem::GetText(StringKey::Search_by_character)};
    searchPlayerTypeDropdown->SetValueSilently(searchPlayerType);
}

void FriendPanel::Link(int loginType) { accountLink->Start(loginType, {this, &FriendPanel::OnLinked}); }

// The link itself goes on to the sign-up when there is none yet.
void FriendPanel::OnLinked(int) {
    if (!SaveLoadData::Data.IsSignedUpFriendService) {
        ShowWaiting();
    } else if (currentTab == FriendTabType::Facebook) {
        ShowFacebookTab();
    } else {
        ShowFriendView();
    }
}

// ---- Tabs

void FriendPanel::OnTabChanged(int index) {
    const auto tab = static_cast<FriendTabType>(index);
    // Only a real change of tab scrolls back to the top. A refresh comes through here with the
    // same index and keeps the place.
    if (tab != std::exchange(currentTab, tab)) friendListContent->anchoredPosition = {};
    // Counts refreshes too, so an older answer for the same tab cannot overwrite a newer one.
    ++tabChanges;
    // The tab is about to be asked for anyway; a retry still waiting would ask a second time.
    CancelCalls({this, &FriendPanel::Click_RefreshPlayer});
    // Without a sign-up the notice has to stay, so the tab is noted but nothing is shown or asked.
    if (!SaveLoadData::Data.IsSignedUpFriendService) return;
    // Takes back what ShowNotice did, in case the tab before was Facebook without a linked
    // account.
    warningConnect->SetActive(false);
    rightContent->SetActive(true);
    switch (currentTab) {
        case FriendTabType::Search:
            return ShowSearchTab();
        case FriendTabType::Friend:
            return ShowFriendsTab();
        case FriendTabType::Favorite:
            PlaceList(false, true);
            return FriendManager::Instance->GetFavoriteFriends(ForThisTab());
        case FriendTabType::Facebook:
            return ShowFacebookTab();
        case FriendTabType::Request:
            return ShowRequestsTab();
    }
}

void FriendPanel::PlaceList(bool isSearch, bool hasCount) {
    ShowNoList();  // until the answer is there, if it comes
    // ShowNoList has just written a count of 0 of 0; the bare title replaces it until the real
    // numbers are known.
    onlineCountText->text = LocalizeSystem::GetText(StringKey::Online_title);
    searchBar->SetActive(isSearch);
    onlineCount->SetActive(hasCount);
    // The comparison serves as the index: 1 for the Facebook tab, 0 for the others.
    titleBackground->color = titleBackgroundColors.at(currentTab == FriendTabType::Facebook);
    auto& place = *friendListRectTransform;
    const float upperEdge = isSearch ? friendListRectTransformSize.x : friendListRectTransformSize.y;
    // Stretches the list from its anchored position up to the edge. With the default edges and an
    // anchored y of -1000, the search gets -300 + 1000 = 700, and the other tabs, which have no
    // search bar, get 770.
    place.size.y = upperEdge - place.anchoredPosition.y;
}

// The callback remembers the value of tabChanges at the time of asking. If it was 5 and the player
// has since moved on to 6, the answer is dropped.
FriendManager::ListCallback FriendPanel::ForThisTab() {
    return {this, [this, asked = tabChanges](const FriendList& list) {
                if (asked == tabChanges) FillList(list);
            }};
}

void FriendPanel::ShowSearchTab() {
    PlaceList(true, false);
    searchInput->text.clear();
    // An empty list, not a null one: FillList then shows the hint to type something, and not that
    // friends are unavailable.
    FillList(Share<FriendList::element_type>());
}

void FriendPanel::ShowFriendsTab() {
    PlaceList(false, true);
    // The flag is cleared before the event goes out. The event leads back to ShowNews, which would
    // load this tab again, and so on without end, if the flag were still set.
    if (std::exchange(SaveLoadData::Data.IsShowIndicatorNewFriend, false))
        GameEventHub::Trigger(GameEvent::Have_New_Friend);
    FriendManager::Instance->GetFriends(ForThisTab());
}

void FriendPanel::ShowRequestsTab() {
    PlaceList(false, false);
    // Cleared before the event for the same reason as in ShowFriendsTab.
    if (std::exchange(SaveLoadData::Data.IsShowIndicatorNewFriendRequest, false)) {
        indicatorNewRequest->SetActive(false);
        GameEventHub::Trigger(GameEvent::Have_New_Incoming_Friend_Request);
    }
    FriendManager::Instance->GetFriendRequests(ForThisTab());
}

void FriendPanel::ShowFacebookTab() {
    PlaceList(false, true);
    if (!FirebaseManager::Config.OpenFacebookFriend)
        return ShowEmptyList(StringKey::Facebook_friend_is_develop);
    if (SaveLoadData::Data.LastFacebookId.empty()) {
        // ShowNotice switches on the whole group of buttons, and the loop then hides those that do
        // not link to Facebook.
        ShowNotice(StringKey::Warning_connect_description_2, true);
        for (const auto& button : {linkWithGoogle, linkWithGameCenter, linkWithApple})
            button->SetActive(false);
        return;
    }
    // OnLinked calls this method directly, without the steps of OnTabChanged that put the notice
    // away.
    warningConnect->SetActive(false);
    rightContent->SetActive(true);
    FriendManager::Instance->GetSocialFriends(ForThisTab());
}

// ---- The list

void FriendPanel::ShowNoList() {
    // Must come before WriteCount, which would otherwise count the rows of the old list.
    currentList = nullptr;
    refreshButton->SetActive(false);
    friendListContent->object->SetActive(false);
    friendListStatus->SetActive(false);
    WriteCount();
}

void FriendPanel::ShowEmptyList(TextKey text) {
    ShowNoList();
    friendListStatus->SetActive(true);
    friendListStatusText->text = LocalizeSystem::GetText(text);
}

// Row i belongs to entry i of currentList, and a row that is switched off has left. The result is
// a new list, because erasing from currentList would shift the entries against their rows.
FriendList FriendPanel::Listed() const {
    const auto listed = Share<FriendList::element_type>();
    for (std::size_t i = 0; currentList && i < currentList->size(); ++i) {
        if (friendItems[i]->object->IsSwitchedOn()) listed->push_back((*currentList)[i]);
    }
    return listed;
}

// Counts the rows still shown: of five people of whom one was removed and two are online, it
// writes 2/4. Online states are read afresh from the shared records each time.
void FriendPanel::WriteCount() {
    const auto listed = Listed();
    const auto online = std::ranges::count(*listed, true, [](const auto& each) { return each->IsOnline; });
    onlineCountText->text =
        Format("{0} ({1}/{2})", LocalizeSystem::GetText(StringKey::Online_title), online, listed->size());
}

void FriendPanel::FillList(const FriendList& list) {
    // Indexed by the value of FriendTabType, so the order must follow that enum and a new tab
    // needs its own text here.
    constexpr TextKey emptyTexts[] = {StringKey::Input_for_search_friend, StringKey::You_dont_have_friend,
                                      StringKey::You_dont_have_favorite_friend,
                                      StringKey::You_dont_have_facebook_friend,
                                      StringKey::Dont_have_friend_request};
    // A null list while the service is not ready may still be had later, so the tab is asked for
    // again after a pause, over and over until there is an answer. The search does not repeat
    // itself. A null list from a ready service is treated like an empty one.
    if (!list && !FriendManager::Instance->IsReady()) {
        constexpr float pause = 1;  // seconds
        if (currentTab != FriendTabType::Search) CallAfter(pause, {this, &FriendPanel::Click_RefreshPlayer});
        return ShowEmptyList(StringKey::Friends_unavailable);
    }
    if (!list || list->empty()) return ShowEmptyList(emptyTexts[static_cast<int>(currentTab)]);
    currentList = list;
    // A full page suggests that there may be more to fetch; with fewer than pageSize people the
    // button stays hidden.
    refreshButton->SetActive(list->size() >= pageSize);
    friendListContent->object->SetActive(true);
    friendListStatus->SetActive(false);
    FillRows(friendItems, friendItemPrefab, friendListContent->object, *list,
             [this](FriendItem& row, const auto& person) {
                 row.Init(currentTab, person, {this, &FriendPanel::OnRowGone});
             });
    WriteCount();
}

void FriendPanel::OnRowGone() {
    if (!currentList) return;
    const auto rest = Listed();
    // When the last row has gone, FillList puts up the text for an empty tab; otherwise the rows
    // stay and the numbers alone change.
    rest->empty() ? FillList(rest) : WriteCount();
}

void FriendPanel::Click_SortList(int column) {
    const auto compare = [&](const FriendRecord& one, const FriendRecord& other) {
        if (column == 0) return CompareNames(one.FN, other.FN);
        if (column == 1) return CompareNames(one.PN, other.PN);
        // Gives -1, 0 or 1. With direction 1 the offline players come first, with -1 the online
        // ones.
        return one.IsOnline - other.IsOnline;
    };
    if (!currentList) return;
    friendListContent->anchoredPosition = {};
    // Sorting works on the people still shown, so rows that were removed do not come back with the
    // refill.
    const auto listed = Listed();
    if (column >= 0 && column <= 2) {
        // All columns share one direction, so a click on another column turns it round too. An
        // unknown column leaves it alone.
        const int direction = std::exchange(sortDirection, -sortDirection);
        // Stable, so players who compare equal keep the order of the sort before.
        std::ranges::stable_sort(*listed, [&](const auto& one, const auto& other) {
            return direction * compare(*one, *other) < 0;
        });
    }
    // Makes the sorted list the new currentList, which keeps entries and rows at the same index.
    FillList(listed);
}

// ---- The search

void FriendPanel::Click_ChangeSearchPlayerType(int type) {
    SoundManager::PlaySfx(SoundId::click_button);
    ChooseSearch(type);
}

void FriendPanel::ChooseSearch(int type) {
    constexpr std::pair<TextKey, InputType> looks[] = {
        {StringKey::Search_input_name, InputType::Standard},
        {StringKey::Search_input_usid, InputType::WholeNumber},
        {StringKey::Search_input_character_name, InputType::Standard}};
    searchPlayerType = type;
    // An unknown type is still remembered for the search, but the field keeps its present look.
    if (type < 0 || type >= std::ssize(looks)) return;
    // Who has looked for a name among accounts need not type it again to look among heroes.
    if (looks[type].second != searchInput->type) searchInput->text.clear();
    searchPlaceholder->text = LocalizeSystem::GetText(looks[type].first);
    searchInput->type = looks[type].second;
}

void FriendPanel::Search(int page) {
    isSearching = true;
    FriendManager::Instance->SearchPlayers(searchInput->text, searchPlayerType, page,
                                           {this, [this, asked = tabChanges](const FriendList& list) {
                                                if (asked == tabChanges) OnSearchResult(list);
                                            }});
}

// An empty field asks nothing. Otherwise the page and direction left by the search before are
// forgotten.
void FriendPanel::Click_SearchPlayer() {
    if (searchInput->text.empty()) return;
    searchPage = 1;
    searchPagingBackward = false;
    Search(0);
}

/// More of the search, or the same list anew.
void FriendPanel::Click_RefreshPlayer() {
    // OnTabChanged is called with the present tab, so the list is asked for anew while the scroll
    // position stays.
    currentTab == FriendTabType::Search ? Search(searchPage) : OnTabChanged(static_cast<int>(currentTab));
}

void FriendPanel::OnSearchResult(const FriendList& list) {
    isSearching = false;
    const int found = list ? static_cast<int>(list->size()) : 0;
    // A failed search has a null list and counts as nothing found here, yet the toast below is
    // kept for a real answer without players.
    TurnPage(found);
    friendListContent->anchoredPosition = {};
    FillList(list);
    if (list && found == 0) ToastManager::Say(StringKey::Toast_no_friend_found);
}

/// Forward while the pages are full, then back to the first one.
void FriendPanel::TurnPage(int found) {
    if (searchPagingBackward) {
        searchPagingBackward = searchPage > 0;
        searchPage = searchPage > 0 ? searchPage - 1 : 1;
    } else if (found >= pageSize) {
        ++searchPage;
    } else if (searchPage > 0) {
        searchPagingBackward = true;
        --searchPage;
    }
}

// ---- What happens meanwhile

void FriendPanel::RefreshNewFriendIndicator() {
    ShowNews(FriendTabType::Friend, indicatorNewFriend, SaveLoadData::Data.IsShowIndicatorNewFriend);
}

void FriendPanel::RefreshNewRequestIndicator() {
    ShowNews(FriendTabType::Request, indicatorNewRequest, SaveLoadData::Data.IsShowIndicatorNewFriendRequest);
}

/// The list that is seen has them at once; the others call for the player.
void FriendPanel::ShowNews(FriendTabType tab, const Ref<Object>& indicator, bool areThere) {
    indicator->SetActive(areThere);
    // Loading the tab clears the flag and sends the event again, which returns here with areThere
    // false and puts the indicator out. On another tab the indicator stays lit until the player
    // goes there.
    if (areThere && currentTab == tab && object->IsActive()) OnTabChanged(static_cast<int>(tab));
}

void FriendPanel::Click_CopyUserId() {
    Clipboard::Set(std::to_string(NetworkManager::Instance->UserId));
    ToastManager::SayDone(StringKey::Toast_copy_usid_done);
}

void FriendPanel::Click_CopyUsername() {
    // The plain name, without the escaping that the shown text needs.
    Clipboard::Set(AuthenticationServiceManager::PlayerName);
    ToastManager::SayDone(StringKey::Toast_copy_username_done);
}
