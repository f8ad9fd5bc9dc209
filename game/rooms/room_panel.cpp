/*
 * Shows a waiting room and carries the player's wishes to the server. Show registers the handlers,
 * then Begin draws the room from the session's record and asks for a first team, so that record
 * has to be there beforehand. Pushes and successful replies lead mainly to RefreshMembers, which
 * first places and counts the players, because the player menu and the buttons are then judged by
 * the result. A request raises the loading screen or hides its button until the reply settles it.
 * A reason for leaving waits in afterHide, to be told once the room is hidden.
 */
#include "game/rooms/room_panel.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/data/match_result_records.h"
#include "game/data/reasons.h"
#include "game/data/room_records.h"
#include "game/lobby/main_menu_ui.h"
#include "game/rooms/room_entrance.h"
#include "game/rooms/setting_room_panel.h"
#include "game/settings/setting_panel.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/private_room.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/map_look.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(RoomPanel, mapNameText, modeNameText, modeIcon, mapIcon, roomIdText, hostNameText, passwordText,
          teamAMemberElement, teamBMemberElement, readyButton, startGameButton, playButton, settingButton,
          waitingText, friendList, friendListScrollView, inviteFriendElement, friendListStatusText,
          teamMemberAction, kickOutButton, changeHostButton, addFriendButton, chatText, chatTextColors,
          speakerIcon, micIcon, speakerSprites, micSprites, micColors, Click_StartGame, Click_ReadyToPlay,
          Click_PlayGame, Click_LeaveRoom, Click_KickOut, Click_ChangeHost, Click_AddFriend,
          Click_SettingRoom, Click_Setting, Click_Chat, Click_Mic, Click_Speaker, Click_CloseFriendList,
          CloseMemberMenu)

namespace {

constexpr float replySeconds = 5;
constexpr auto errorTag = "Private Room";

/// That he had here before, else the smaller one. Those who have come just before the player are about to
/// choose in the same way.
int FirstTeam(const RoomRecord& room, int membersOfA, int membersOfB) {
    // Players are matched by name, here and in the loop below. A team of 0 in the room record
    // means that he has none yet.
    const auto isHe = [](const auto& player) { return player->N == NetworkManager::PlayerData->N; };
    const auto self = std::ranges::find_if(room.P, isHe);
    if (self != room.P.end() && (*self)->TI != 0) return (*self)->TI;
    // Plays through the choices of those listed before him: each one without a team is counted
    // into the smaller team, or into A on a tie. With 2 in A, 1 in B and one undecided player
    // ahead, that one goes to B, the teams stand 2 to 2, and the player gets team 1.
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        if (name == NetworkManager::PlayerData->N) break;
        if (player->TI == 0) ++(membersOfB < membersOfA ? membersOfB : membersOfA);
    }
    return membersOfB < membersOfA ? 2 : 1;
}

}  // namespace

void RoomPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    // The handlers are in place before Begin sends its first request, so a push that arrives while
    // the team is being chosen is handled too.
    StartListening();
    GameData::LoadGameplayData({});  // the way into the match waits for it
    friendList->SetActive(false);
    Begin();
}

// Also starts afresh on a room that is already shown, so it closes the menu and takes the record
// anew. RefreshMembers has to come before FirstTeam, which works on the counts that it leaves
// behind.
void RoomPanel::Begin() {
    CloseMemberMenu();
    // The panel keeps its own hold on the record. The session's pointer can be empty while the
    // player is leaving, yet ShowHost and ComeBack still read roomInfo.
    roomInfo = NetworkManager::Instance->RoomInfoRespondData;
    RefreshRoomInfo();
    RefreshMembers(true);  // who comes has no team yet
    // Set before the request goes out, because OnChangeTeamReply reads it to tell this automatic
    // choice from a change that the player asked for.
    isAutoTeamPending = true;
    ChooseTeam(FirstTeam(*roomInfo, memberCountA, memberCountB));
    RoomChatAsync();
}

void RoomPanel::OnRevealed(Any) {
    RefreshRoomInfo();
    RefreshMembers(true);
}

void RoomPanel::OnDestroyed() {
    StopListening();
    // The name is emptied before the channel is left, so that it already says "outside a room"
    // whatever happens next. The chat manager may be gone by now when the whole game shuts down.
    const auto channel = std::exchange(RoomChatChannelName, "");
    if (!channel.empty() && VivoxManager::Instance) VivoxManager::Instance->LeaveChannelAsync(channel);
}

// ---- What the server tells

NetworkManager::HandlersByKey RoomPanel::Pushes() {
    // Both StartListening and StopListening use this table, so a push added here is also removed
    // again. The refreshes that take no arguments are bound directly.
    return {{NetworkKey::TeamChanged, {this, &RoomPanel::OnMembersChanged}},
            {NetworkKey::PlayerJoined, {this, &RoomPanel::OnPlayerJoined}},
            {NetworkKey::ReadyChanged, {this, &RoomPanel::OnMembersChanged}},
            {NetworkKey::PlayerLeft, {this, &RoomPanel::OnPlayerLeft}},
            {NetworkKey::RoomSettingsChanged, {this, &RoomPanel::RefreshRoomInfo}},
            {NetworkKey::HostChanged, {this, &RoomPanel::OnHostChanged}},
            {NetworkKey::MatchResult, {this, &RoomPanel::OnMatchResult}}};
}

void RoomPanel::StartListening() {
    // Clears earlier registrations first: showing the panel again would otherwise have each push
    // handled twice.
    StopListening();
    NetworkManager::Instance->AddResponseHandlers(Pushes());
    GameEventHub::Register(GameEvent::Find_New_Match, {this, &RoomPanel::LeaveLostRoom});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &RoomPanel::ComeBack});
}

void RoomPanel::StopListening() {
    if (NetworkManager::Instance) NetworkManager::Instance->RemoveResponseHandlers(Pushes());
    GameEventHub::Unregister(GameEvent::Find_New_Match, {this, &RoomPanel::LeaveLostRoom});
    GameEventHub::Unregister(GameEvent::Reconnect_Done, {this, &RoomPanel::ComeBack});
    // StartListening does not register this one. As it calls StopListening first, the chat has to
    // subscribe after it, or the subscription is lost.
    GameEventHub::Unregister(GameEvent::Have_New_Channel_Message, {this, &RoomPanel::OnChannelMessage});
}

void RoomPanel::OnPlayerLeft(int, int, const std::string& name) {
    if (!NetworkManager::Instance->RoomInfoRespondData) return;  // the player is leaving himself
    // His own name here, with the room record still present, means that he was put out. The reason
    // is stored before closing, since it is told once the room is hidden.
    if (name == NetworkManager::PlayerData->N) {
        afterHide = {this, &RoomPanel::TellKick};
        return Close(true);
    }
    ShowHost();
    RefreshMembers(false);
}

void RoomPanel::OnHostChanged() {
    ShowHost();
    RefreshMembers(true);  // who comes back to his place has no team yet
}

// ---- The room and its players

void RoomPanel::RefreshRoomInfo() {
    const auto& room = *roomInfo;
    // RANDOM stands for a mode that is not settled: the names are then blank, and the two pictures
    // stay as they were.
    const bool isKnown = room.GameMode != GameMode::RANDOM;
    mapNameText->text = isKnown ? MapName(room.GameMode, room.MId) : "";
    modeNameText->text = isKnown ? LocalizeSystem::GetGameModeName(room.GameMode) : "";
    const auto mode = GameData::GameModeDatas.find(room.GameMode);
    if (isKnown && mode != GameData::GameModeDatas.end())
        modeIcon->sprite = Texture::Load(mode->second->icon);
    if (const auto picture = isKnown ? MapPicture(room.GameMode, room.MId) : nullptr)
        mapIcon->sprite = picture;
    roomIdText->text = Format(LocalizeSystem::GetText(StringKey::Info_room_id), room.TId);
    passwordText->text = Format(LocalizeSystem::GetText(StringKey::Info_password), room.Password);
    // Hides the parent and not just the text, so that whatever surrounds the password goes with it
    // in an open room.
    passwordText->object->Parent()->SetActive(!room.Password.empty());
    ShowHost();
}

void RoomPanel::ShowHost() {
    hostNameText->text = Format(LocalizeSystem::GetText(StringKey::Info_host_name), roomInfo->H);
    waitingText->text = Format(LocalizeSystem::GetText(StringKey::Room_host_starts), roomInfo->H);
}

void RoomPanel::RefreshMembers(bool quietUnassigned) {
    // The order matters: the menu check compares the player who now sits in the selected slot, so
    // the slots must be filled first.
    PlaceMembers(quietUnassigned);
    RefreshMemberMenu();
    RefreshButtons();
}

// Deals the players into the slots of their teams in the order of PlayersInRoom and renews the
// four counters. With quietUnassigned, a player without a team is skipped without an error report,
// for moments when that is normal.
void RoomPanel::PlaceMembers(bool quietUnassigned) {
    struct Team {
        const std::vector<Ref<TeamMemberElement>>& slots;
        int &members, &ready;
        std::string name;
    };
    // The entries refer to the panel's own slots and counters, so counting in this table writes
    // straight into memberCountA and the others.
    Team teams[] = {{teamAMemberElement, memberCountA, readyCountA, "A"},
                    {teamBMemberElement, memberCountB, readyCountB, "B"}};
    for (auto& team : teams) team.members = team.ready = 0;
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        if (player->TI != 1 && player->TI != 2) {
            if (!quietUnassigned)
                FirebaseManager::LogError(errorTag, Format("{0} have team id = {1}", name, player->TI));
            continue;
        }
        // Team ids are 1 and 2, the table starts at 0: team 2 is teams[1].
        auto& [slots, members, ready, letter] = teams[player->TI - 1];
        if (members < std::ssize(slots)) {
            slots[members]->SetMember(player->TI, player, this);
        } else {
            FirebaseManager::LogError(
                errorTag, Format("numberMemberTeam{0}: {1} >= team{0}MemberElement.Length", letter, members));
        }
        // Counts a player even when no slot was left for him, so the numbers stay true for the
        // start check. With 5 slots and 6 members the sixth is reported, the count is 6, and the
        // clearing loop below has nothing to do.
        ++members;
        // The host has no ready button, so he counts as ready. Without this the ready count could
        // not reach the member count in his team.
        ready += player->SR || player->IsHost;
    }
    for (int id = 1; id <= 2; ++id) {
        const auto& [slots, members, ready, letter] = teams[id - 1];
        // Empties the slots behind the last member, which may still show somebody who left or
        // moved up. They keep their team id, because a click on an empty slot asks for that team.
        for (int i = members; i < std::ssize(slots); ++i) slots[i]->SetMember(id, nullptr, this);
    }
}

void RoomPanel::RefreshButtons() {
    const auto state = NetworkManager::Instance->CurrentRoomState;
    // Relies on the order of the states: up to Idle the room waits, beyond that up to Playing a
    // match can be entered, and anything later means the room is over.
    if (state > RoomState::Playing) {
        Close(true);
        return ToastManager::Say(StringKey::Room_not_available);
    }
    const auto& player = *NetworkManager::PlayerData;
    const bool isWaiting = state <= RoomState::Idle;
    // While the room waits, the host sees settings and start, a guest sees the ready button, and a
    // guest who is ready sees the waiting text. Afterwards the play button replaces them all.
    settingButton->SetActive(isWaiting && player.IsHost);
    startGameButton->SetActive(isWaiting && player.IsHost);
    readyButton->SetActive(isWaiting && !player.IsHost && !player.SR);
    waitingText->object->SetActive(isWaiting && !player.IsHost && player.SR);
    playButton->SetActive(!isWaiting);
}

// ---- Teams

/// The player waits for the team that has been chosen for him.
void RoomPanel::ChooseTeam(int teamId) {
    GameManager::ShowLoading(true);
    NetworkManager::Instance->ChangeTeam(teamId, {this, &RoomPanel::OnTeamChosen});
}

void RoomPanel::OnTeamChosen(int key, int resultCode) {
    // Lifts the loading screen that ChooseTeam raised. A move by clicking an empty slot raises
    // none and goes straight to OnChangeTeamReply.
    GameManager::ShowLoading(false);
    OnChangeTeamReply(key, resultCode);
}

void RoomPanel::OnChangeTeamReply(int key, int resultCode) {
    if (resultCode == 0) {
        isAutoTeamPending = false;
        RefreshMembers(false);
    } else if (resultCode == Reason::NoRoom) {
        LeaveAndTell({this, [key, resultCode] { NetworkManager::ShowErrorPopup(key, resultCode); }});
    } else if (resultCode == Reason::TeamFull && isAutoTeamPending) {
        // The first choice was full, so another is made from the present counts: 3 in A against 2
        // in B gives team 2, while 2 against 2 or 1 against 0 gives team 1. The flag stays set, so
        // a further full team leads here again.
        ChooseTeam(memberCountA + memberCountB >= 2 && memberCountA > memberCountB ? 2 : 1);
    } else if (resultCode == Reason::TeamFull || resultCode == NetworkManager::ServerNotRespondCode) {
        NetworkManager::ShowErrorPopup(key, resultCode);
    }
}

// ---- The menu of a player

void RoomPanel::CloseMemberMenu() {
    if (selectedMember) selectedMember->SetSelected(false);
    // selectedName is left as it is, because Click_AddFriend still needs it after closing the
    // menu.
    selectedMember = nullptr;
    teamMemberAction->SetActive(false);
}

/// The players move up when somebody leaves: the menu is about a player, not about a place.
void RoomPanel::RefreshMemberMenu() {
    if (!selectedMember) return;
    const auto& member = selectedMember->MemberData();
    if (!member || member->N != selectedName) return CloseMemberMenu();
    selectedMember->SetSelected(true);
}

void RoomPanel::SelectMember(const Ref<TeamMemberElement>& slot) {
    // Remembered because closing the menu clears selectedMember. A second click on the same slot
    // thus just closes the menu.
    const auto before = selectedMember;
    CloseMemberMenu();
    if (before == slot) return;
    const auto& player = *NetworkManager::PlayerData;
    const auto& member = slot->MemberData();
    if (!member) {
        // An empty slot of the other team is a wish to change sides; one in his own team changes
        // nothing.
        if (slot->TeamId() != player.TI)
            NetworkManager::Instance->ChangeTeam(slot->TeamId(), {this, &RoomPanel::OnChangeTeamReply});
        return;
    }
    if (member->N == player.N) return;
    const bool isFriend = FriendManager::Instance && FriendManager::Instance->IsFriendByName(member->N);
    // A guest could do nothing but add a friend, so for somebody who is one already there is no
    // menu to open.
    if (isFriend && !player.IsHost)
        return ToastManager::Say(StringKey::Toast_not_have_action_with_player, EscapeTags(member->N));
    kickOutButton->SetActive(player.IsHost);
    changeHostButton->SetActive(player.IsHost);
    addFriendButton->SetActive(!isFriend);
    selectedMember = slot;
    selectedName = member->N;
    slot->SetSelected(true);
    teamMemberAction->SetActive(true);
}

// The screen may change its shape meanwhile.
void RoomPanel::LateUpdate() {
    if (selectedMember) teamMemberAction->SetPosition(selectedMember->GetSelectedPosition());
}

/// The host does something with the player of the menu, who may have left before the answer.
template <class Request>
void RoomPanel::AskAboutMember(TextKey question, MessageKey<Request, Respond> key,
                               NetworkMessageHandler onReply) {
    // The name is copied into the request when the question is asked. If the menu closes or moves
    // to another player before the answer, the request still concerns the one named in the
    // question.
    const auto send = [key, onReply, request = Request{.N = selectedName}] {
        GameManager::ShowLoading(true);
        NetworkManager::Instance->SendDataToServer(key, request, onReply, replySeconds, 1);
    };
    const ConfirmPopupData data{
        .content = Format(LocalizeSystem::GetText(question), EscapeTags(selectedName)),
        .onConfirm = {this, send},
        .showCancelButton = true,
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = data});
}

void RoomPanel::Click_KickOut() {
    AskAboutMember(StringKey::Confirm_kick_out_player, NetworkKey::KickPlayer,
                   {this, &RoomPanel::OnKickReply});
}

void RoomPanel::Click_ChangeHost() {
    AskAboutMember(StringKey::Confirm_change_host, NetworkKey::ChangeHost,
                   {this, &RoomPanel::OnChangeHostReply});
}

void RoomPanel::OnKickReply(int key, int resultCode) {
    // Shares the clean-up of the other host action: loading screen, menu and error message. The
    // members are redrawn whether or not the kick succeeded.
    OnChangeHostReply(key, resultCode);
    RefreshMembers(false);
}

void RoomPanel::OnChangeHostReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    CloseMemberMenu();
    if (resultCode != 0) NetworkManager::ShowErrorPopup(key, resultCode);
}

void RoomPanel::Click_AddFriend() {
    addFriendButton->SetActive(false);
    // The kick button is shown to hosts alone, so here it tells whether the menu still has
    // something to offer.
    if (!kickOutButton->IsActive()) CloseMemberMenu();  // only a host can do more
    FriendManager::Instance->AddFriendByName(selectedName);
}

// ---- Towards the match, which MainMenuUi begins

void RoomPanel::Click_StartGame() {
    // Compares team by team, with the host counted as ready. A host and an unready guest in team A
    // give 2 members against 1 ready, and the start is refused.
    if (memberCountA != readyCountA || memberCountB != readyCountB)
        return ToastManager::Say(StringKey::Toast_have_player_not_ready);
    if (NetworkManager::Instance->PlayersInRoom.size() < 2)
        return ToastManager::Say(StringKey::Toast_not_enough_player);
    // Two ready players in the same team, 2 against 0, get past the checks above but have no
    // opponents, so the host is asked first.
    if (memberCountA > 0 && memberCountB > 0) return StartGame();
    const ConfirmPopupData question{
        .content = LocalizeSystem::GetText(StringKey::Start_without_enemies),
        .onConfirm = {this, &RoomPanel::StartGame},
        .showCancelButton = true,
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = question});
}

void RoomPanel::StartGame() {
    GameManager::ShowLoading(true);
    // Keeps the host from starting twice or changing the room while the request is under way.
    // OnStartReply brings the buttons back through RefreshButtons if it fails.
    settingButton->SetActive(false);
    startGameButton->SetActive(false);
    NetworkManager::Instance->SendDataToServer(NetworkKey::StartMatch, StartMatchRequest{.MI = roomInfo->MId},
                                               {this, &RoomPanel::OnStartReply}, replySeconds, 1);
}

void RoomPanel::OnStartReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode == 0) return;
    RefreshButtons();
    NetworkManager::ShowErrorPopup(key, resultCode);
}

void RoomPanel::Click_ReadyToPlay() {
    NetworkManager::Instance->SendDataToServer(NetworkKey::Ready, nullptr, {this, &RoomPanel::OnReadyReply},
                                               replySeconds, 1);
}

void RoomPanel::OnReadyReply(int key, int resultCode) {
    const auto tell = [key, resultCode] { NetworkManager::ShowErrorPopup(key, resultCode); };
    if (resultCode == 0) return RefreshMembers(false);
    // If the room no longer exists, the screen goes first and the error follows; any other error
    // is shown over the room.
    resultCode == Reason::NoRoom ? LeaveAndTell({this, tell}) : tell();
}

/// Into the match that has begun without the player.
void RoomPanel::Click_PlayGame() {
    playButton->SetActive(false);
    NetworkManager::Instance->SendDataToServer(NetworkKey::Ready, nullptr, {this, &RoomPanel::OnPlayReply},
                                               replySeconds, 1);
}

void RoomPanel::OnPlayReply(int key, int resultCode) {
    if (resultCode == 0) return MainMenuUi::ReportSkillLevels();
    // Without an answer the button stays hidden until RefreshButtons next runs; after a refusal it
    // returns at once. The message itself comes from OnReadyReply.
    const bool mayTryAgain = resultCode != NetworkManager::ServerNotRespondCode;
    playButton->SetActive(mayTryAgain);
    OnReadyReply(key, resultCode);
}

// ---- The way out

void RoomPanel::Click_LeaveRoom() { LeaveCurrentRoom(); }

void RoomPanel::LeaveCurrentRoom() {
    GameManager::ShowLoading(true);
    NetworkManager::Instance->LeaveRoom(LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed,
                                        {this, &RoomPanel::OnLeaveReply});
}

/// The server has let go of him with his connection. What he has open over the room stays.
void RoomPanel::ComeBack() {
    // The id and password come from the panel's own record of the room, so the player need not
    // type them again. A refusal is treated as a lost room.
    RoomEntrance::Instance->Enter(NetworkKey::JoinRoom,
                                  JoinRoomRequest{.RID = roomInfo->TId, .PS = roomInfo->Password},
                                  {.onRefused = {this, &RoomPanel::LeaveLostRoom}});
}

/// It is gone or has begun without him, or its match cannot begin.
void RoomPanel::LeaveLostRoom() {
    const auto settings = UiManager::Instance->GetPopup<SettingRoomPanel>();
    // The settings lie over the room and would otherwise outlast it.
    if (settings && settings->IsOpen()) settings->CloseImmediately();
    afterHide = {this, &RoomPanel::TellRoomIsOver};
    LeaveCurrentRoom();
}

void RoomPanel::OnLeaveReply() {
    GameManager::ShowLoading(false);
    // The session forgets the room before the screen closes, so what appears next does not find
    // the old state.
    NetworkManager::Instance->ResetRoomState();
    Close(true);
}

void RoomPanel::LeaveAndTell(Callback<> tell) {
    if (!afterHide) afterHide = std::move(tell);  // else he was kicked while he asked for something
    Hide(nullptr);
}

void RoomPanel::TellRoomIsOver() { ToastManager::Say(StringKey::Room_not_available); }

void RoomPanel::TellKick() {
    const ConfirmPopupData notice{.content =
                                      LocalizeSystem::GetText(StringKey::Confirm_have_been_kick_out_room)};
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = notice});
}

void RoomPanel::Hide(Any result) {
    // Several events can ask to hide the room while the chat is still being left. The first call
    // sets the flag and starts the leaving; later ones do nothing.
    if (!std::exchange(isLeaving, true)) LeaveChatAndHide(std::move(result));
}

// ---- Other screens

void RoomPanel::Click_SettingRoom() {
    UiManager::Instance->ShowPopup<SettingRoomPanel>({.data = SettingRoomPanel::OpenModeEdit});
}

void RoomPanel::Click_Setting() { UiManager::Instance->ShowPopup<SettingPanel>(); }
