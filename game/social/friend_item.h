#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "game/data/friend_records.h"

/// The lists of the friends panel, in the order of its tabs.
ENUM(FriendTabType, Search, Friend, Favorite, Facebook, Request)

/// A player in a list of the friends panel, and what can be done about him there.
class FriendItem : public Component {
public:
    /// A player who no longer belongs into the list hides by himself; the callback hears of it.
    FriendItem& Init(FriendTabType tab, const Shared<FriendRecord>& record, Callback<> whenGone = {});

    void Click_SendFriendRequest();
    void Click_AcceptFriendRequest();
    void Click_DeclineFriendRequest();
    void Click_CancelFriendRequest();
    void Click_ShowAllTabFriendButtons();
    void Click_ViewFriend();
    void Click_ChatFriend();
    void Click_RemoveFriend();
    void Click_AddFavoriteFriend();
    void Click_RemoveFavoriteFriend();

private:
    void Update() override;
    void OnDestroyed() override { StopListening(); }
    void StopListening();

    void ShowProfile();
    void ShowPicture(std::int64_t index, const Shared<Texture>& picture);
    void ShowRankAndCharacter();
    void ShowLastCharacter();
    void RefreshPresence();
    void ShowActivity(const FriendActivity& activity);
    void ShowStatus(bool isOnline, int icon, const std::string& text);
    void RefreshButtons();
    void ShowAllFriendButtons(bool areShown);
    void Leave();
    void ShowRequestButtons(bool isIncoming);
    void ShowFriendButtons(bool isFavorite);
    Color ColorOfClass(std::string_view classId) const;
    void Remove();

    /// Shows that something goes on. The callback does the rest if the row still shows the same player then.
    Callback<bool> WhenDone(std::function<void(bool)> rest = {});

    Ref<Graphic> background;
    std::vector<Color> backgroundColors;  // offline, online
    Ref<Object> highlight;                // the player himself
    Ref<Object> loading;
    Ref<Shape> portrait;
    std::vector<Paint> portraitPaints;  // by the class played last
    Ref<Image> avatarIcon;
    std::vector<Shared<Texture>> avatarIconDefaults;  // by account type
    Ref<Text> usernameText;
    std::vector<Ref<Graphic>> characterIcons;
    std::vector<Color> characterIconColors;  // by class; the first one for an empty slot
    std::vector<Color> textOnOffColors;      // offline, online
    Ref<Image> rankIcon;
    Ref<Text> lastCharacterNameText;
    Ref<Image> statusIcon;
    std::vector<Shared<Texture>> statusIconSprites;  // offline, online, playing
    Ref<Text> statusText;
    Ref<Object> tabSearchButtons, addFriendButton, friendIcon;
    Ref<Object> tabFriendButtons, favoriteStar, defaultTabFriendButtons, allTabFriendButtons,
        addFavoritesFriendButton, removeFavoritesFriendButton;
    Ref<Object> tabRequestButtons, incomingRequestButtons, outgoingRequestButtons;

    Shared<FriendRecord> data;
    Callback<> onGone;
    FriendTabType tabType = FriendTabType::Search;
    bool isButtonClicked = false;  // one that keeps the other buttons open
};
