// Friends who are in the lobby can be invited into the room.

#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/friend_records.h"
#include "game/data/room_records.h"
#include "game/rooms/room_panel.h"
#include "game/texts/friend_panel.h"
#include "game/texts/private_room.h"
#include "game/texts/toast_manager.h"
#include "game/ui/rows.h"
#include "game/ui/toast_manager.h"

void RoomPanel::OpenInviteList() {
    CloseMemberMenu();
    friendListScrollView->content->anchoredPosition = {};
    // No request is made in this case. The null list, together with the missing sign-up, is what
    // ShowInviteList reads as having no friends.
    if (!SaveLoadData::Data.IsSignedUpFriendService || !FriendManager::Instance)
        return ShowInviteList(nullptr);
    FriendManager::Instance->GetFriends({this, &RoomPanel::ShowInviteList});
}

void RoomPanel::ShowInviteList(const FriendList& friends) {
    friendList->SetActive(true);
    // Null has two meanings, told apart by the sign-up: with it the friends could not be fetched,
    // without it there are none.
    if (!friends && SaveLoadData::Data.IsSignedUpFriendService)
        return ShowInviteStatus(LocalizeSystem::GetText(StringKey::Friends_unavailable));
    if (!friends || friends->empty())
        return ShowInviteStatus(LocalizeSystem::GetText(StringKey::Dont_have_friend));
    ShowInviteStatus("");
    // The ids and listeners of the last list go first. The rows filled below report themselves
    // anew through SetInviteVisible, and old ids would keep the list open with nobody in it.
    visibleFriendIds.clear();
    for (const auto& element : inviteElements) element->Forget();
    // A copy, so that leaving people out here does not shorten the list that was handed in.
    auto free = *friends;
    std::erase_if(free, [](const auto& person) {
        return NetworkManager::Instance->PlayersInRoom.contains(person->PN) || !person->CurrentPresence;
    });
    // Friends outside the lobby get a row too. It hides itself but keeps listening, and appears
    // when they enter the lobby.
    FillRows(inviteElements, inviteFriendElement, friendListScrollView->content->object, free,
             [this](InviteFriendElement& row, const auto& person) { row.SetFriend(this, person); });
    // With no rows, nobody calls SetInviteVisible, so the status must be set here.
    if (free.empty()) ShowInviteStatus(LocalizeSystem::GetText(StringKey::All_friend_is_offline));
}

/// Either a status or the friends.
void RoomPanel::ShowInviteStatus(const std::string& text) {
    friendListStatusText->text = text;
    friendListScrollView->object->SetActive(text.empty());
}

void RoomPanel::SetInviteVisible(std::int64_t id, bool isVisible) {
    // A row reports itself at each refresh. Removing the id first keeps it in the list once: 7
    // reported twice leaves one 7, and when it is hidden the list is empty and the status appears.
    std::erase(visibleFriendIds, id);
    if (isVisible) visibleFriendIds.push_back(id);
    ShowInviteStatus(visibleFriendIds.empty() ? LocalizeSystem::GetText(StringKey::All_friend_is_offline)
                                              : "");
}

void RoomPanel::Click_CloseFriendList() { friendList->SetActive(false); }

// ---- One invitation after the other, since replies do not say whom they are about

void RoomPanel::Invite(const Shared<FriendRecord>& person) {
    invitations.push_back(person);
    // The person being asked about stays at the front until the reply. A size of 1 thus means that
    // nothing was on its way; otherwise OnInviteReply sends the next one.
    if (invitations.size() == 1) SendNextInvitation();
}

void RoomPanel::SendNextInvitation() {
    constexpr float replySeconds = 5;
    NetworkManager::Instance->SendDataToServer(NetworkKey::InviteFriend,
                                               InviteFriendRequest{.UID = invitations.front()->UID},
                                               {this, &RoomPanel::OnInviteReply}, replySeconds, 1);
}

void RoomPanel::OnInviteReply(int, int resultCode) {
    // The reply belongs to the front. The pointer is copied, since the entry is removed before the
    // rows and the toast need the person.
    const auto person = invitations.front();
    invitations.pop_front();
    // A failure is passed on as well, so that the row gets its invite button back.
    for (const auto& element : inviteElements) element->OnInvited(person, resultCode == 0);
    if (resultCode == 0) ToastManager::SayDone(StringKey::Toast_invite_friend_done, EscapeTags(person->FN));
    if (!invitations.empty()) SendNextInvitation();
}
