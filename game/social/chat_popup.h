/*
 * Drives a chat popup whose world, friend and room tabs share one input field, one set of message
 * elements and one current channel name. A send reads the open tab and the selected friend row to
 * choose between a direct message and a channel message, then waits for VivoxManager. The player
 * can move to another conversation during that wait, so a result is matched to the channel name or
 * log entry it began with, not to what is on screen when it arrives.
 */
#pragma once

#include "engine/canvas/input_field.h"
#include "engine/canvas/scroll_view.h"
#include "game/chat/vivox_manager.h"
#include "game/core/string_key.h"
#include "game/social/chat_friend_element.h"
#include "game/social/chat_message_element.h"
#include "game/social/friend_manager.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

/// Where the chat opens.
struct ChatPopupData {
    // The values are compared with the index of the tab group, so their order must follow the
    // order of the tabs: World is 0, Friends 1, Room 2.
    enum Tab { World, Friends, Room };

    int tabIndex = Friends;
    std::string friendId;  // may be empty
};

/// Talks with all players, with a friend, or with those in the same room.
class ChatPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any) override;

    void Click_SendMessage();
    // The number is a zero-based index into quickChatTexts; one outside the list throws.
    void Click_SelectIconChat(int number);
    void Click_OpenQuickChat();
    void Click_ChangeChannelWorld();
    void Click_SelectWorldChannel();
    void Click_WarningButton();

private:
    void OnCreated() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    // ---- Tabs
    void OnTabChanged(int index);
    void UseList(const Ref<ScrollView>& list);
    void ShowWorldTab();
    void ShowFriendTab();
    void ShowRoomTab();
    void Warn(TextKey text, TextKey button);
    bool IsShown(int tab) const { return object->IsActive() && tabGroup->CurrentIndex() == tab; }

    // ---- The world
    void OnLanguageTabChanged(int index);
    Task<> SelectWorldChannelAsync();
    Task<> RejoinWorldChannelAsync();
    void ShowJoining();
    Task<> LoadWorldMessagesAsync();
    void OnCharacterSelected(int key, const std::string& json);

    // ---- Friends
    void RememberFriend();
    /// The list has changed; whoever is writing goes on.
    void RefreshFriends();
    void OnFriendsLoaded(const FriendList& list);
    void BringIntoView(const Object& row);
    void WriteOnlineCount();
    Task<> SelectFriendRowAsync(Ref<ChatFriendElement> row);
    void ShowSelectedFriend();

    // ---- Messages. The newest one is the first one.
    Task<> LoadMessagesAsync(std::string channel, bool directed);
    void LoadMessagesAgain();
    void OnLogLoaded(const std::string& channel, const ChatLog& log);
    void OnMessagesLoaded(const std::string& channel, const ChatLog& messages);
    void OnMessageListScrolled(Vec2 position);
    void ClearMessages();
    Ref<ChatMessageElement> TakeElement(int place);
    void AddNewestMessage(const Shared<ChatLogEntry>& entry, bool scrolls);
    void ShowLoadingMessage();
    void ScrollToNewest();
    void OnDirectedMessage(const Any& payload);
    void OnChannelMessage(const Any& payload);

    // ---- Sending
    Task<> SendTextAsync(std::string text);
    // The echo is null for channel messages, which get only the toast.
    void TellNotSent(int reason, const Shared<ChatLogEntry>& echo);
    void ShowIfNotSent(const Shared<ChatLogEntry>& own) const;

    Ref<TabGroup> tabGroup;
    std::vector<Ref<Object>> indicatorTabs;
    Ref<Text> statusText;
    Ref<ChatMessageElement> chatMessageElement;
    Ref<Object> loadingMessage;
    Ref<Object> tabWorldContent, tabFriendContent, tabRoomContent;
    Ref<ScrollView> worldMessageScrollRect, friendMessageScrollRect, roomMessageScrollRect;
    Ref<Text> worldChannelTitle;
    Ref<Text> onlineCountText;
    Ref<Text> userNameText;
    std::vector<Color> userNameTextColors;  // by class
    Ref<ScrollView> friendScrollRect;
    Ref<ChatFriendElement> chatFriendElement;
    Ref<Object> bottomContent;
    Ref<RectTransform> quickChat;
    std::vector<Ref<Text>> quickChatTexts;
    Ref<InputField> messageInputField;
    Ref<RectTransform> changeWorldChannel;
    Ref<TabGroup> tabGroupLanguage;
    std::vector<Ref<TabGroup>> tabGroupRooms;    // one for each language
    std::vector<std::string> worldChannelNames;  // the same
    Ref<Object> warning;
    Ref<Text> warningText, warningButtonText;

    Shared<ChatPopupData> popupData;
    Ref<ScrollView> currentScrollRect;
    std::vector<Ref<ChatFriendElement>> friendRows;
    // May be null. A send counts as direct only when the friends tab is open and this row is set.
    Ref<ChatFriendElement> selectedFriendRow;
    std::optional<Task<>> historyTask;
    bool isHistoryComplete = false;
    // Also the key under which a sent message is logged and an unsent draft is kept. Copy it
    // before waiting, since it may name another conversation afterwards.
    std::string currentChannelName;  // or the id of the friend
    std::string worldChannelName;
    bool isJoiningWorld = false;
    bool needsWorldRejoin = false;
    // True from just before a send until its outcome is known, so one message at most is under
    // way.
    bool isSending = false;
    std::vector<Ref<ChatMessageElement>> messageElements;
    int shownMessageCount = 0;
};
