/*
 * Keeps one line of the invite list in step with a friend's record. SetFriend listens to the
 * record, and each presence change fills or hides the line through RefreshPresence. SetVisible
 * reports the result to the room panel, which chooses between the list and a status text. A tap
 * hands the friend to the panel, whose answer comes back through OnInvited. SetFriend only adds
 * listeners, so Forget must run before a line gets another friend.
 */
#include "game/rooms/invite_friend_element.h"

#include "engine/canvas/touch_router.h"
#include "engine/data/format.h"
#include "game/core/localize_system.h"
#include "game/rooms/room_panel.h"
#include "game/texts/change_character_panel.h"
#include "game/ui/medal_picture.h"

COMPONENT(InviteFriendElement, rankIcon, userNameText, nicknameText, nicknameTextColors, levelText,
          inviteButton, loadingButton, Click_Invite)

void InviteFriendElement::SetFriend(const Ref<RoomPanel>& panel, const Shared<FriendRecord>& person) {
    roomPanel = panel;
    friendData = person;
    friendData->OnFriendTypeChanged.Add({this, &InviteFriendElement::HandleFriendTypeChanged});
    friendData->OnPresenceChanged.Add({this, &InviteFriendElement::HandlePresenceChanged});
    userNameText->text = friendData->FN;
    RefreshPresence();
}

void InviteFriendElement::Forget() {
    // A line may be forgotten before it had a friend, or once more when it is destroyed; both do
    // nothing.
    if (!friendData) return;
    friendData->OnFriendTypeChanged.Remove({this, &InviteFriendElement::HandleFriendTypeChanged});
    friendData->OnPresenceChanged.Remove({this, &InviteFriendElement::HandlePresenceChanged});
    friendData = nullptr;
}

// ---- Who he is, and where

bool InviteFriendElement::IsInvitable() const {
    const auto& presence = friendData->CurrentPresence;
    if (!presence || !presence->Activity) return false;
    // Either sign of being online is enough, but the activity must also say that he is in the
    // lobby.
    const bool isOnline = friendData->IsOnline || presence->Availability == Availability::Online;
    return isOnline && presence->Activity->Status == FriendActivity::Status_Lobby;
}

void InviteFriendElement::RefreshPresence() {
    if (!IsInvitable()) return SetVisible(false);
    rankIcon->sprite = MedalPicture(friendData->LS);
    nicknameText->text = friendData->PN;
    const int last = static_cast<int>(nicknameTextColors.size()) - 1;
    // PC counts from 1: with five colours, 1 takes index 0 and 5 takes index 4, while 0 and 9 are
    // clamped to these ends.
    nicknameText->color = nicknameTextColors.at(std::clamp(friendData->PC - 1, 0, last));
    levelText->text =
        Format(LocalizeSystem::GetText(StringKey::Title_level), friendData->CurrentCharacterLevel);
    ShowWaiting(false);
    SetVisible(true);
}

void InviteFriendElement::HandleFriendTypeChanged() {
    const auto type = friendData->DataType;
    if (type != FriendRelationType::Friend && type != FriendRelationType::Favorite) SetVisible(false);
}

/// The others move: a tap that was meant for one of them must not invite his neighbour.
void InviteFriendElement::SetVisible(bool isVisible) {
    // Taps are held only when the line really appears or goes, so a mere refresh of its texts does
    // not block them.
    if (object->IsActive() != isVisible) TouchRouter::HoldTaps(object->Parent());
    object->SetActive(isVisible);
    roomPanel->SetInviteVisible(friendData->UID, isVisible);
}

// ---- The invitation

void InviteFriendElement::ShowWaiting(bool isWaiting) {
    inviteButton->SetActive(!isWaiting);
    loadingButton->SetActive(isWaiting);
}

void InviteFriendElement::Click_Invite() {
    ShowWaiting(true);
    roomPanel->Invite(friendData);
}

void InviteFriendElement::OnInvited(const Shared<FriendRecord>& person, bool isDone) {
    // The panel tells all its lines of the answer; a line that has another friend by now, or none,
    // ignores it.
    if (friendData != person) return;
    if (isDone) return SetVisible(false);
    ShowWaiting(false);
}
