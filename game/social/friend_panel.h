#pragma once

#include "engine/canvas/dropdown.h"
#include "engine/canvas/input_field.h"
#include "game/core/game_event_hub.h"
#include "game/core/string_key.h"
#include "game/data/sign_in_records.h"
#include "game/social/friend_item.h"
#include "game/social/friend_manager.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

class AccountLink;

/// Friends, requests, and whom one could ask. Without a linked account it offers to link one.
class FriendPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Close(bool animated) override;
    void OnRevealed(Any result) override;

    void Click_LinkGoogle() { Link(NetworkKey::LoginGoogle); }
    void Click_LinkApple() { Link(NetworkKey::LoginApple); }
    void Click_LinkFacebook() { Link(NetworkKey::LoginFacebook); }
    void Click_LinkGameCenter() { Link(NetworkKey::LoginGameCenter); }
    void Click_ChangeSearchPlayerType(int type);
    void Click_SearchPlayer();
    void Click_RefreshPlayer();
    void Click_SortList(int column);
    void Click_CopyUserId();
    void Click_CopyUsername();

private:
    void OnCreated() override;

    // ---- Faces
    void ShowWaiting();
    void ShowLinkAccountView();
    void ShowFriendView();
    void ShowNotice(TextKey text, bool hasButtons);
    void OnSignedUpFriendServiceDone();
    void Link(int loginType);
    void OnLinked(int loginType);

    // ---- Tabs
    void OnTabChanged(int index);
    void ShowSearchTab();
    void ShowFriendsTab();
    void ShowFacebookTab();
    void ShowRequestsTab();
    void PlaceList(bool isSearch, bool hasCount);
    /// The answer to a tab that is gone is dropped.
    FriendManager::ListCallback ForThisTab();

    // ---- The list
    void FillList(const FriendList& list);
    void ShowNoList();
    void ShowEmptyList(TextKey text);
    /// Without those who have left the list since.
    FriendList Listed() const;
    void OnRowGone();
    void WriteCount();
    void ChooseSearch(int type);
    void Search(int page);
    void OnSearchResult(const FriendList& list);
    void TurnPage(int found);

    // ---- What happens meanwhile
    std::vector<std::pair<GameEvent, GameEventCallback>> Listeners();
    void RefreshNewFriendIndicator();
    void RefreshNewRequestIndicator();
    void ShowNews(FriendTabType tab, const Ref<Object>& indicator, bool areThere);

    Ref<TabGroup> tabGroup;
    Ref<Object> indicatorNewFriend, indicatorNewRequest;
    Ref<Object> sideContent;   // tabs and name, which stay while the social network is to be linked
    Ref<Object> rightContent;  // the list and what belongs to it
    Ref<Text> usernameText, usidText;
    Ref<Object> searchBar;
    Ref<InputField> searchInput;
    Ref<Text> searchPlaceholder;
    Ref<Dropdown> searchPlayerTypeDropdown;
    Ref<Graphic> titleBackground;
    std::vector<Color> titleBackgroundColors;  // of the social network the second one
    Ref<Object> onlineCount;
    Ref<Text> onlineCountText;
    Ref<RectTransform> friendListRectTransform;
    Vec2 friendListRectTransformSize{-300, -230};  // its upper edge: in the search, elsewhere
    Ref<RectTransform> friendListContent;
    Ref<FriendItem> friendItemPrefab;
    Ref<Object> friendListStatus;
    Ref<Text> friendListStatusText;
    Ref<Object> refreshButton;
    Ref<Object> warningConnect;
    Ref<Text> warningConnectText;
    Ref<Object> linkAccountButtons, linkWithGoogle, linkWithGameCenter, linkWithApple;
    Ref<AccountLink> accountLink;

    static constexpr int pageSize = 20;
    FriendTabType currentTab = FriendTabType::Search;
    std::vector<Ref<FriendItem>> friendItems;
    FriendList currentList;
    int sortDirection = 1;  // turns round with each sort
    int searchPlayerType = 0;
    std::uint8_t searchPage = 1;
    bool searchPagingBackward = false;
    bool isSearching = false;  // nothing was found yet, nor that there is nothing
    int tabChanges = 0;
};
