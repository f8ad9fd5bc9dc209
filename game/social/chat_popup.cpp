/*
 * Runs the chat window with its tabs for the world, friends and the room. Opening a conversation
 * ends in LoadMessagesAsync, and from then on currentChannelName decides which late answers still
 * count. One pool of message elements serves the three lists: its first shownMessageCount entries
 * are on the screen, newest first, and the others are spares. The message listeners are set at
 * creation, so a message for a tab that is not shown can light its indicator.
 */
#include "game/social/chat_popup.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "engine/time/delayed_call.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/character_records.h"
#include "game/net/network_manager.h"
#include "game/rooms/room_list_panel.h"
#include "game/rooms/room_panel.h"
#include "game/social/friend_panel.h"
#include "game/texts/chat_popup.h"
#include "game/texts/friend_panel.h"
#include "game/ui/closes_outside.h"
#include "game/ui/rows.h"
#include "game/ui/ui_manager.h"

COMPONENT(ChatPopup, tabGroup, indicatorTabs, statusText, chatMessageElement, loadingMessage, tabWorldContent,
          tabFriendContent, tabRoomContent, worldMessageScrollRect, friendMessageScrollRect,
          roomMessageScrollRect, worldChannelTitle, onlineCountText, userNameText, userNameTextColors,
          friendScrollRect, chatFriendElement, bottomContent, quickChat, quickChatTexts, messageInputField,
          changeWorldChannel, tabGroupLanguage, tabGroupRooms, worldChannelNames, warning, warningText,
          warningButtonText, Click_SendMessage, Click_SelectIconChat, Click_OpenQuickChat,
          Click_ChangeChannelWorld, Click_SelectWorldChannel, Click_WarningButton)

void ChatPopup::OnCreated() {
    GameEventHub::Register(GameEvent::Have_New_Directed_Message, {this, &ChatPopup::OnDirectedMessage});
    GameEventHub::Register(GameEvent::Have_New_Channel_Message, {this, &ChatPopup::OnChannelMessage});
    for (const auto event : {GameEvent::Have_Friend_Online, GameEvent::Have_Friend_Offline})
        GameEventHub::Register(event, {this, &ChatPopup::WriteOnlineCount});
    for (const auto event : {GameEvent::Have_New_Friend, GameEvent::Have_Friend_Deleted_Relationship})
        GameEventHub::Register(event, {this, &ChatPopup::RefreshFriends});
    const auto askAgain = [this] {  // the friends may have been lost with the connection
        // A friends tab that already has its list on the screen is left alone.
        if (IsShown(ChatPopupData::Friends) && !tabFriendContent->IsActive()) ShowFriendTab();
    };
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, askAgain});
    for (const auto& indicator : indicatorTabs) indicator->SetActive(false);
    NetworkManager::Instance->AddMessageListener(NetworkKey::SelectCharacter,
                                                 {this, &ChatPopup::OnCharacterSelected});
}

/// A match may begin while he writes, and take the lobby away.
void ChatPopup::OnDisabled() {
    // Either may already be gone when this runs. LoadMessagesAsync uses the same store when the
    // channel changes.
    if (VivoxManager::Instance && messageInputField)
        VivoxManager::Instance->drafts[currentChannelName] = messageInputField->text;
}

void ChatPopup::OnDestroyed() {
    GameEventHub::Unregister(GameEvent::Have_New_Directed_Message, {this, &ChatPopup::OnDirectedMessage});
    GameEventHub::Unregister(GameEvent::Have_New_Channel_Message, {this, &ChatPopup::OnChannelMessage});
    for (const auto event : {GameEvent::Have_Friend_Online, GameEvent::Have_Friend_Offline})
        GameEventHub::Unregister(event, {this, &ChatPopup::WriteOnlineCount});
    if (NetworkManager::Instance)
        NetworkManager::Instance->RemoveMessageListener(NetworkKey::SelectCharacter,
                                                        {this, &ChatPopup::OnCharacterSelected});
    const auto channel = std::exchange(worldChannelName, "");
    if (VivoxManager::Instance) VivoxManager::Instance->LeaveChannelAsync(channel);
}

void ChatPopup::OnCharacterSelected(int, const std::string& json) {
    // The answer alone starts nothing; ShowWorldTab reads the flag when the world tab is next
    // opened.
    if (FromJson<Respond>(json).EC == 0 && NetworkManager::PlayerData) needsWorldRejoin = true;
}

void ChatPopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    popupData = data.As<ChatPopupData>();
    // Must be empty before the tab is selected: OnTabChanged calls RememberFriend, which would
    // replace the friend asked for in popupData with the one from the last visit.
    selectedFriendRow = nullptr;
    GamePopup::Show(false, std::move(data), std::move(onClosed), false);
    // The listeners have to be in place before SelectTab below, which fills the window through
    // OnTabChanged.
    tabGroup->SetListeners({this, &ChatPopup::OnTabChanged});
    tabGroupLanguage->SetListeners({this, &ChatPopup::OnLanguageTabChanged});
    // These messages may have come before the popup existed, when no listener of it could light
    // the indicator.
    if (!VivoxManager::Instance->unreadSenderIds.empty())
        indicatorTabs.at(ChatPopupData::Friends)->SetActive(true);
    if (RoomPanel::RoomChatChannelName.empty()) indicatorTabs.at(ChatPopupData::Room)->SetActive(false);
    tabGroup->SelectTab(popupData ? popupData->tabIndex : ChatPopupData::Friends, true);
}

/// It lacks what was written meanwhile, and the room may be gone.
void ChatPopup::OnRevealed(Any) { tabGroup->SelectTab(tabGroup->CurrentIndex(), true); }

// ---- Tabs

void ChatPopup::OnTabChanged(int index) {
    const Ref<Object> parts[] = {
        tabWorldContent, tabFriendContent,  tabRoomContent, changeWorldChannel->object,
        bottomContent,   quickChat->object, warning};
    for (const auto& part : parts) part->SetActive(false);
    statusText->text.clear();
    // LoadMessagesAsync may have put the text into a list that is now hidden.
    statusText->object->SetParent(warning->Parent());
    // Keeps the friend's id before the row is dropped, so that coming back to the tab selects the
    // same friend.
    RememberFriend();
    selectedFriendRow = nullptr;
    // A retry planned by the former tab would load its messages into the new one.
    CancelCalls({this, &ChatPopup::LoadMessagesAgain});
    CancelCalls({this, &ChatPopup::ShowFriendTab});
    indicatorTabs.at(index)->SetActive(false);
    if (index == ChatPopupData::World) ShowWorldTab();
    if (index == ChatPopupData::Friends) ShowFriendTab();
    if (index == ChatPopupData::Room) ShowRoomTab();
}

// The lists share one loading message, which moves into the list in use. Removing the listener
// before adding it keeps a list opened twice from reporting each scroll twice.
void ChatPopup::UseList(const Ref<ScrollView>& list) {
    currentScrollRect = list;
    list->changed.Remove({this, &ChatPopup::OnMessageListScrolled});
    list->changed.Add({this, &ChatPopup::OnMessageListScrolled});
    loadingMessage->SetParent(list->content->object);
    loadingMessage->SetActive(false);
}

void ChatPopup::Warn(TextKey text, TextKey button) {
    tabFriendContent->SetActive(false);
    bottomContent->SetActive(false);
    warning->SetActive(true);
    warningText->text = LocalizeSystem::GetText(text);
    warningButtonText->text = LocalizeSystem::GetText(button);
}

void ChatPopup::Click_WarningButton() {
    // Handed over as loadPopupDone, so the chat stays until the other popup has loaded.
    const Callback<> close{this, &ChatPopup::CloseImmediately};
    if (tabGroup->CurrentIndex() == ChatPopupData::Friends)
        UiManager::Instance->ShowPopup<FriendPanel>({.loadPopupDone = close});
    if (tabGroup->CurrentIndex() == ChatPopupData::Room)
        UiManager::Instance->ShowPopup<RoomListPanel>({.loadPopupDone = close});
}

void ChatPopup::ShowRoomTab() {
    UseList(roomMessageScrollRect);
    // An empty channel name means that the player is in no room.
    if (RoomPanel::RoomChatChannelName.empty())
        return Warn(StringKey::Warning_no_room, StringKey::Warning_no_room_button);
    tabRoomContent->SetActive(true);
    bottomContent->SetActive(true);
    LoadMessagesAsync(RoomPanel::RoomChatChannelName, false);
}

// ---- The world

void ChatPopup::ShowWorldTab() {
    UseList(worldMessageScrollRect);
    // Asked first, because worldChannelName is set after the join has ended; during a first join
    // it is still empty and the choice of channels would open again.
    if (isJoiningWorld) {
        statusText->text = LocalizeSystem::GetText(StringKey::Joining_world_channel);
    } else if (worldChannelName.empty()) {
        changeWorldChannel->object->Get<ClosesOutside>()->SetEnabled(false);  // nothing lies below it
        changeWorldChannel->object->SetActive(true);
        // Starts with the language of the game, and OnLanguageTabChanged then picks a room for it.
        tabGroupLanguage->SelectTab(static_cast<int>(LocalizeSystem::CurrentLanguage), true);
    } else if (needsWorldRejoin) {
        RejoinWorldChannelAsync();
    } else {
        LoadWorldMessagesAsync();
    }
}

void ChatPopup::OnLanguageTabChanged(int index) {
    // Each language has its own group of rooms, and just the one of the chosen language is shown.
    // SelectWorldChannelAsync reads both choices from these groups.
    for (int i = 0; i < std::ssize(tabGroupRooms); ++i) tabGroupRooms[i]->object->SetActive(i == index);
    tabGroupRooms.at(index)->SelectDefaultTab();
}

void ChatPopup::Click_ChangeChannelWorld() {
    if (changeWorldChannel->object->IsActive()) return;
    changeWorldChannel->object->Get<ClosesOutside>()->SetEnabled(true);
    changeWorldChannel->object->SetActive(true);
    // A language chosen earlier is kept; a negative index means that none has been chosen yet.
    if (tabGroupLanguage->CurrentIndex() < 0) tabGroupLanguage->SelectDefaultTab();
}

void ChatPopup::Click_SelectWorldChannel() { SelectWorldChannelAsync(); }

void ChatPopup::ShowJoining() {
    changeWorldChannel->object->SetActive(false);
    isJoiningWorld = true;
    statusText->object->SetParent(warning->Parent());  // it may stand in the list, which goes
    statusText->text = LocalizeSystem::GetText(StringKey::Joining_world_channel);
    tabWorldContent->SetActive(false);
    bottomContent->SetActive(false);
}

// Leaves the old channel, joins the new one and loads its messages. worldChannelName changes after
// the join, so until then OnChannelMessage still compares with the former name.
Task<> ChatPopup::SelectWorldChannelAsync() {
    const int language = tabGroupLanguage->CurrentIndex();
    const int room = tabGroupRooms.at(language)->CurrentIndex();
    const auto& number = FirebaseManager::Config.ChatRooms.at(room);
    // A channel name "Abc" and the number 3 give "Abc_3", which is also compared with the joined
    // channel, so choosing that one again just closes the choice.
    const auto target = Join(worldChannelNames.at(language), "_", number);
    changeWorldChannel->object->SetActive(false);
    if (target == worldChannelName) co_return;
    ShowJoining();
    if (!worldChannelName.empty()) {
        const auto leaving = VivoxManager::Instance->LeaveChannelAsync(worldChannelName);
        co_await leaving;
    }
    const auto joining = VivoxManager::Instance->JoinChannelAsync(target, ChatCapability::TextOnly);
    co_await joining;
    isJoiningWorld = false;
    worldChannelName = target;
    const auto name = LocalizeSystem::GetTextByName(NameOf(static_cast<LanguageType>(language)));
    worldChannelTitle->text = Join(name, " ", number);
    // The player may have gone to another tab during the waits; the messages are then loaded when
    // he comes back.
    if (IsShown(ChatPopupData::World)) LoadWorldMessagesAsync();
}

// Joins the same channel again, so the name and title stay as they are.
Task<> ChatPopup::RejoinWorldChannelAsync() {
    ShowJoining();
    const auto joining = VivoxManager::Instance->JoinChannelAsync(worldChannelName, ChatCapability::TextOnly);
    co_await joining;
    isJoiningWorld = false;
    if (IsShown(ChatPopupData::World)) LoadWorldMessagesAsync();
}

Task<> ChatPopup::LoadWorldMessagesAsync() {
    tabWorldContent->SetActive(true);
    bottomContent->SetActive(true);
    changeWorldChannel->object->SetActive(false);
    return LoadMessagesAsync(worldChannelName, false);
}

// ---- Friends

void ChatPopup::ShowFriendTab() {
    UseList(friendMessageScrollRect);
    if (!SaveLoadData::Data.IsSignedUpFriendService)
        return Warn(StringKey::Warning_no_friend, StringKey::Warning_no_friend_button);
    // The answer goes to OnFriendsLoaded, which checks whether the tab is still shown.
    FriendManager::Instance->GetFriends({this, &ChatPopup::OnFriendsLoaded});
}

void ChatPopup::RememberFriend() {
    if (selectedFriendRow) popupData = Share(ChatPopupData{.friendId = selectedFriendRow->FriendData()->FI});
}

void ChatPopup::RefreshFriends() {
    if (!IsShown(ChatPopupData::Friends)) return;
    // Without a selected friend there may be a warning in place of the list, so the tab is opened
    // from the start. Otherwise the list is renewed around the friend, and what is on the screen
    // stays until it arrives.
    if (!selectedFriendRow) return OnRevealed({});
    RememberFriend();
    FriendManager::Instance->GetFriends({this, &ChatPopup::OnFriendsLoaded});
}

/// What they have written marks nothing any more.
static void ForgetFormerFriends(const FriendList::element_type& friends) {
    const auto& chat = VivoxManager::Instance;
    // Walks a copy, because MarkRead may change the list of unread senders.
    for (const auto& id : std::vector(chat->unreadSenderIds)) {
        if (std::ranges::count(friends, id, [](const auto& person) { return person->FI; }) == 0)
            chat->MarkRead(id);
    }
}

void ChatPopup::OnFriendsLoaded(const FriendList& list) {
    if (!IsShown(ChatPopupData::Friends)) return;
    // No list while the manager is not ready is a passing state, so the tab asks again after a
    // delay. No list from a ready manager is treated below like having no friends.
    if (!list && !FriendManager::Instance->IsReady()) {
        statusText->text = LocalizeSystem::GetText(StringKey::Friends_unavailable);
        return CallAfter(1, {this, &ChatPopup::ShowFriendTab});
    }
    statusText->text.clear();
    // Makes SelectFriendRowAsync treat the row as new. The rows are about to be bound again, and
    // the same row may then stand for another friend.
    selectedFriendRow = nullptr;
    if (list) ForgetFormerFriends(*list);
    const auto wanted = popupData ? popupData->friendId : "";
    const auto isWanted = [&](const auto& person) { return person->FI == wanted; };
    // The wanted friend is no longer in the list. The selection will fall to another one, so
    // typing ends here and the id is forgotten.
    if (!wanted.empty() && (!list || std::ranges::none_of(*list, isWanted))) {
        popupData->friendId.clear();
        messageInputField->EndTyping();
    }
    if (!list || list->empty())
        return Warn(StringKey::Warning_no_friend, StringKey::Warning_no_friend_button);
    // Tells a first opening from a renewed list, which leaves the list where the player has
    // scrolled it.
    const bool isOpening = !tabFriendContent->IsActive();
    tabFriendContent->SetActive(true);
    bottomContent->SetActive(true);
    // Friends who are online come first, and the order within both groups stays: A away, B online,
    // C away, D online become B, D, A, C.
    std::ranges::stable_sort(*list, std::greater(), [](const auto& person) { return person->IsOnline; });
    FillRows(friendRows, chatFriendElement, friendScrollRect->content->object, *list,
             [this](ChatFriendElement& row, const auto& person) {
                 // Goes before Init, which moves a friend with unread messages to the top; the
                 // other way round he would land at the end.
                 row.object->MoveLast();
                 row.Init(person, {this, &ChatPopup::SelectFriendRowAsync});
             });
    // Rows left over from a longer list hide and stop listening.
    for (auto i = list->size(); i < friendRows.size(); ++i) friendRows[i]->Init(nullptr, {});
    const auto found = std::ranges::find_if(*list, isWanted);
    // friendRows keeps the order of the list, even where a row has moved to the top of the screen,
    // so the index found there fits. Without a match the first friend of the list is taken.
    const auto& selected = friendRows[found == list->end() ? 0 : found - list->begin()];
    WriteOnlineCount();
    SelectFriendRowAsync(selected);
    if (!isOpening) return;
    BringIntoView(*selected->object);
}

/// No farther than it takes: those who wrote stand at the top.
void ChatPopup::BringIntoView(const Object& row) {
    const auto place = row.Get<RectTransform>();
    place->Refresh();
    // Positions grow upwards, so the sign is turned to get the distance from the top. A row at
    // -950 with a yMin of -50 ends at 1000; in a view 600 high the list scrolls by 400, while a
    // row ending at 300 leaves it at 0.
    const float lowerEdge = -(row.LocalPosition().y + place->LocalRect().yMin);
    const float view = friendScrollRect->object->Get<RectTransform>()->LocalRect().height;
    friendScrollRect->content->anchoredPosition.y = std::max(lowerEdge - view, 0.0f);
}

void ChatPopup::WriteOnlineCount() {
    int online = 0, all = 0;
    for (const auto& row : friendRows) {
        const auto& person = row->FriendData();
        // Spare rows have no record and are not counted, so five friends of whom two are online
        // show as (2/5).
        all += bool(person);
        online += person && person->IsOnline;
    }
    onlineCountText->text =
        Format("{0} ({1}/{2})", LocalizeSystem::GetText(StringKey::Online_title), online, all);
}

Task<> ChatPopup::SelectFriendRowAsync(Ref<ChatFriendElement> row) {
    // A click on the friend already chosen marks his messages as read, without loading the
    // conversation again.
    if (row == selectedFriendRow) co_return row->SetSelected(true);
    if (selectedFriendRow) selectedFriendRow->SetSelected(false);
    selectedFriendRow = row;
    row->SetSelected(true);
    auto& person = *row->FriendData();
    // Removed before it is added, so a friend chosen twice reports once. ShowSelectedFriend reads
    // the current selection, whoever's presence has changed.
    person.OnPresenceChanged.Remove({this, &ChatPopup::ShowSelectedFriend});
    person.OnPresenceChanged.Add({this, &ChatPopup::ShowSelectedFriend});
    ShowSelectedFriend();
    const auto loading = LoadMessagesAsync(person.FI, true);
    co_await loading;
}

void ChatPopup::ShowSelectedFriend() {
    if (!selectedFriendRow || !selectedFriendRow->FriendData()) return;
    const auto& person = *selectedFriendRow->FriendData();
    // A class without a colour leaves the line empty. Otherwise the user name is white and the
    // part in brackets takes the colour of the class; both names are escaped, because they stand
    // among tags.
    const bool isClass = person.PC >= 0 && person.PC < std::ssize(userNameTextColors);
    userNameText->text = isClass ? Join("<color=white>", EscapeTags(person.FN), "</color> <size=85%>(",
                                        EscapeTags(person.PN), ")</size>")
                                 : "";
    if (isClass) userNameText->color = userNameTextColors[person.PC];
}

// ---- Messages

void ChatPopup::ShowLoadingMessage() {
    // Newest messages come first in the list, so its last place is at the oldest end, where more
    // will appear.
    loadingMessage->MoveLast();
    loadingMessage->SetActive(true);
}

void ChatPopup::ScrollToNewest() {
    // Stopped first, or a scroll still under way could carry the list off again.
    currentScrollRect->StopMovement();
    currentScrollRect->content->anchoredPosition = {};
}

void ChatPopup::ClearMessages() {
    // The elements stay in the pool as spares; TakeElement hands them out again from the first.
    shownMessageCount = 0;
    for (const auto& element : messageElements) element->object->SetActive(false);
}

void ChatPopup::LoadMessagesAgain() {
    if (object->IsActive())
        LoadMessagesAsync(currentChannelName, tabGroup->CurrentIndex() == ChatPopupData::Friends);
}

// The channel is passed by value: LoadMessagesAgain hands in currentChannelName itself, and the
// comparison after the wait needs the name as it was at the call.
Task<> ChatPopup::LoadMessagesAsync(std::string channel, bool directed) {
    // This load takes the place of a planned retry.
    CancelCalls({this, &ChatPopup::LoadMessagesAgain});
    if (channel != currentChannelName) {
        auto& drafts = VivoxManager::Instance->drafts;
        // The field gets the draft of the new channel, and what stood in it is stored under the
        // old one. Loading the same channel again skips this, so text being typed stays.
        drafts[currentChannelName] = std::exchange(messageInputField->text, drafts[channel]);
    }
    currentChannelName = channel;
    isHistoryComplete = VivoxManager::Instance->IsHistoryFullyLoaded(channel);
    statusText->text.clear();
    ClearMessages();
    ShowLoadingMessage();
    const auto loading =
        VivoxManager::Instance->GetMessagesAsync(channel, directed, {this, &ChatPopup::OnLogLoaded});
    // Keeps OnMessageListScrolled from asking for older messages while the first ones are on their
    // way.
    historyTask = loading;
    co_await loading;
    // Another conversation was opened during the wait, and its own call takes care of the screen.
    if (channel != currentChannelName) co_return;
    isHistoryComplete = VivoxManager::Instance->IsHistoryFullyLoaded(channel);
    // Nothing to show although more should exist means that loading has failed, so it says so and
    // tries again later. With a complete history the conversation is simply empty.
    if (shownMessageCount == 0 && !isHistoryComplete) {
        loadingMessage->SetActive(false);
        statusText->object->SetParent(currentScrollRect->object);
        statusText->text = LocalizeSystem::GetText(StringKey::Chat_unavailable);
        CallAfter(5, {this, &ChatPopup::LoadMessagesAgain});
    }
    ScrollToNewest();
}

// Place may be at most the size of the pool, in which case one more element is made. The pool is
// shared by the lists, so an element may have to move to the current one.
Ref<ChatMessageElement> ChatPopup::TakeElement(int place) {
    const auto& list = currentScrollRect->content->object;
    if (place == std::ssize(messageElements)) messageElements.push_back(Clone(chatMessageElement, list));
    const auto element = messageElements[place];
    if (element->object->Parent() != list) element->object->SetParent(list);
    return element;
}

/// All messages, with those that came meanwhile and are on the screen.
void ChatPopup::OnLogLoaded(const std::string& channel, const ChatLog& log) {
    if (channel != currentChannelName) return;
    // The log contains what came meanwhile, so showing both would double it. Without a log those
    // messages stay.
    if (log) ClearMessages();
    OnMessagesLoaded(channel, log);
}

/// Older messages. Of several that one player has written in a row only the oldest shows who he is.
void ChatPopup::OnMessagesLoaded(const std::string& channel, const ChatLog& messages) {
    if (channel != currentChannelName) return;
    isHistoryComplete = VivoxManager::Instance->IsHistoryFullyLoaded(channel);
    loadingMessage->SetActive(false);
    if (!messages) return;
    for (const auto& entry : *messages) {
        const auto element = TakeElement(shownMessageCount);
        element->SetEntry(entry);
        // The place in the list equals the index in the pool, which leaves the loading message
        // behind the messages.
        element->object->MoveTo(shownMessageCount);
        if (shownMessageCount > 0) {
            // For the senders A, A, B from the newest on, the second A hides the avatar of the
            // first, and B changes nothing.
            const auto& newer = messageElements[shownMessageCount - 1];
            if (newer->Entry()->SenderId == entry->SenderId) newer->SetAvatarVisible(false);
        }
        ++shownMessageCount;
    }
}

/// Who reads older messages is not moved on by it.
void ChatPopup::AddNewestMessage(const Shared<ChatLogEntry>& entry, bool scrolls) {
    constexpr float nearTheNewest = 60;
    const auto& list = currentScrollRect->content;
    // The newest message is at 0 and older ones lie at negative values; within 60 of it the list
    // follows new messages.
    const bool readsOlder = list->anchoredPosition.y < -nearTheNewest;
    const float length = list->LocalRect().height;
    statusText->text.clear();
    // Takes the first spare, so no message on the screen loses its element, and moves it to the
    // front of the pool. The reference is held here, because erase removes the one in the pool.
    const auto element = TakeElement(shownMessageCount);
    messageElements.erase(messageElements.begin() + shownMessageCount);
    messageElements.insert(messageElements.begin(), element);
    element->SetEntry(entry);
    element->object->MoveTo(0);
    // The former newest message is now at index 1. If it has the same sender, it goes on showing
    // the avatar and the new one does not.
    if (shownMessageCount > 0 && messageElements[1]->Entry()->SenderId == entry->SenderId)
        element->SetAvatarVisible(false);
    ++shownMessageCount;
    // Makes up for the growth: when the list goes from 2000 to 2080, a place of -300 becomes -380
    // and the same messages stay in view.
    if (readsOlder) list->anchoredPosition.y -= list->LocalRect().height - length;
    while (shownMessageCount > VivoxManager::MostMessages) {
        messageElements[--shownMessageCount]->object->SetActive(false);
        // The oldest message has left the screen, so scrolling to the end must be able to ask for
        // it again.
        isHistoryComplete = false;
    }
    if (scrolls) ScrollToNewest();
}

void ChatPopup::OnMessageListScrolled(Vec2 position) {
    constexpr float nearTheOldest = 0.95f;
    // A position of 0.95 or more is near the oldest message. One request runs at a time, since
    // scrolling reports many positions there.
    if (isHistoryComplete || position.y < nearTheOldest || (historyTask && historyTask->IsRunning())) return;
    ShowLoadingMessage();
    historyTask = VivoxManager::Instance->LoadMessageHistoryAsync(
        tabGroup->CurrentIndex() == ChatPopupData::Friends, currentChannelName,
        {this, &ChatPopup::OnMessagesLoaded});
}

void ChatPopup::OnDirectedMessage(const Any& payload) {
    const auto entry = payload.As<ChatLogEntry>();
    if (!entry) return;
    if (entry->FromSelf) return ShowIfNotSent(entry);
    if (!IsShown(ChatPopupData::Friends)) return indicatorTabs.at(ChatPopupData::Friends)->SetActive(true);
    // The row of another friend marks itself through its own listener.
    if (!selectedFriendRow || selectedFriendRow->FriendData()->FI != entry->SenderId) return;
    // Set because the message is seen at once; a row that finds an entry read puts no mark on
    // itself.
    entry->IsRead = true;
    AddNewestMessage(entry, false);
}

void ChatPopup::OnChannelMessage(const Any& payload) {
    const auto entry = payload.As<ChatLogEntry>();
    // An empty name would equal worldChannelName or the room's name while the player is in
    // neither.
    if (!entry || entry->ChannelName.empty()) return;
    const bool isWorld = entry->ChannelName == worldChannelName;
    if (!isWorld && entry->ChannelName != RoomPanel::RoomChatChannelName) return;
    const int tab = isWorld ? ChatPopupData::World : ChatPopupData::Room;
    // The player's own message scrolls to the newest; one from others leaves him where he reads.
    IsShown(tab) ? AddNewestMessage(entry, entry->FromSelf) : indicatorTabs.at(tab)->SetActive(true);
}

void ChatPopup::Click_OpenQuickChat() { quickChat->object->SetActive(!quickChat->object->IsActive()); }
