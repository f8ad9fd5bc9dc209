#pragma once

#include "engine/canvas/scroll_view.h"
#include "engine/time/task.h"
#include "game/chat/vivox_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/string_key.h"
#include "game/net/network_manager.h"
#include "game/rooms/invite_friend_element.h"
#include "game/rooms/team_member_element.h"
#include "game/social/friend_manager.h"
#include "game/ui/game_popup.h"

using RoomRecord = struct Respond29;

/// A room where players wait for each other: two teams, the match that its host has chosen, and a chat. The
/// server decides who is in it; the session knows.
class RoomPanel : public GamePopup {
public:
    static inline std::string RoomChatChannelName;  // empty outside a room

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    /// First leaves the chat.
    void Hide(Any result) override;
    /// The room or the language may have been changed.
    void OnRevealed(Any result) override;

    /// The server has told what the room is like, also to who comes back to it.
    void Begin();

    void SelectMember(const Ref<TeamMemberElement>& slot);

    void Click_StartGame();
    void Click_ReadyToPlay();
    void Click_PlayGame();
    void Click_LeaveRoom();
    void Click_KickOut();
    void Click_ChangeHost();
    void Click_AddFriend();
    void Click_SettingRoom();
    void Click_Setting();
    void Click_Chat();
    void Click_Mic();
    void Click_Speaker();

    // ---- Invitations

    void OpenInviteList();
    void Invite(const Shared<FriendRecord>& person);
    void SetInviteVisible(std::int64_t id, bool isVisible);
    void Click_CloseFriendList();

private:
    void OnDestroyed() override;
    void LateUpdate() override;

    // ---- What the server tells
    NetworkManager::HandlersByKey Pushes();
    void StartListening();
    void StopListening();
    void OnPlayerJoined() { RefreshMembers(true); }
    void OnMembersChanged() { RefreshMembers(false); }
    void OnPlayerLeft(int key, int resultCode, const std::string& name);
    void OnHostChanged();
    void OnMatchResult() { LeaveAndTell({this, &RoomPanel::TellRoomIsOver}); }

    // ---- The room and its players
    void RefreshRoomInfo();
    void ShowHost();
    void RefreshMembers(bool quietUnassigned);
    void PlaceMembers(bool quietUnassigned);
    void RefreshButtons();
    void CloseMemberMenu();
    void RefreshMemberMenu();
    void ChooseTeam(int teamId);
    void OnTeamChosen(int key, int resultCode);
    void OnChangeTeamReply(int key, int resultCode);

    // ---- Towards the match
    void StartGame();
    void OnStartReply(int key, int resultCode);
    void OnReadyReply(int key, int resultCode);
    void OnPlayReply(int key, int resultCode);

    // ---- What the host does with others
    template <class Request>
    void AskAboutMember(TextKey question, MessageKey<Request, Respond> key, NetworkMessageHandler onReply);
    void OnKickReply(int key, int resultCode);
    void OnChangeHostReply(int key, int resultCode);

    // ---- The way out
    void LeaveCurrentRoom();
    void ComeBack();
    void LeaveLostRoom();
    void OnLeaveReply();
    Task<> LeaveChatAndHide(Any result);
    /// Hides the room, and then says why.
    void LeaveAndTell(Callback<> tell);
    void TellRoomIsOver();
    void TellKick();

    // ---- The chat
    Task<> RoomChatAsync();
    void ShowMic(bool success, bool isMuted);
    void ShowSpeaker();
    void OnChatHistory(const std::string& channel, const ChatLog& messages);
    void OnChannelMessage(const Any& payload);
    void ShowChatLine(const std::string& channel, const ChatLogEntry& entry);
    void ShowSwitch(const Ref<Image>& icon, const std::vector<Shared<Texture>>& sprites, bool isMuted);

    // ---- Invitations
    void ShowInviteList(const FriendList& friends);
    void ShowInviteStatus(const std::string& text);
    void SendNextInvitation();
    void OnInviteReply(int key, int resultCode);

    Ref<Text> mapNameText, modeNameText;
    Ref<Image> modeIcon, mapIcon;
    Ref<Text> roomIdText, hostNameText, passwordText;
    std::vector<Ref<TeamMemberElement>> teamAMemberElement, teamBMemberElement;
    Ref<Object> readyButton, startGameButton, playButton, settingButton;
    Ref<Text> waitingText;
    Ref<Object> friendList;
    Ref<ScrollView> friendListScrollView;
    Ref<InviteFriendElement> inviteFriendElement;
    Ref<Text> friendListStatusText;
    Ref<Object> teamMemberAction, kickOutButton, changeHostButton, addFriendButton;
    Ref<Text> chatText;
    std::vector<Color> chatTextColors;  // by class
    Ref<Image> speakerIcon, micIcon;
    std::vector<Shared<Texture>> speakerSprites, micSprites;  // live, muted
    std::vector<Color> micColors;                             // the same

    Shared<RoomRecord> roomInfo;
    int memberCountA = 0, memberCountB = 0;
    int readyCountA = 0, readyCountB = 0;
    bool isAutoTeamPending = false;         // until the player has his first team
    Ref<TeamMemberElement> selectedMember;  // whose menu is open
    std::string selectedName;
    bool isSpeakerMuted = false, isMicMuted = true;
    bool isLeaving = false;
    Callback<> afterHide;

    std::vector<Ref<InviteFriendElement>> inviteElements;
    std::vector<std::int64_t> visibleFriendIds;
    std::deque<Shared<FriendRecord>> invitations;  // the first one is on its way
};
