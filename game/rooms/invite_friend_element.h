#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/data/friend_records.h"

class RoomPanel;

/// A friend who may be invited into the room. His line is there as long as he is in the lobby.
class InviteFriendElement : public Component {
public:
    void SetFriend(const Ref<RoomPanel>& panel, const Shared<FriendRecord>& person);
    /// Else a friend would come back into a line that is left over.
    void Forget();
    void Click_Invite();
    void OnInvited(const Shared<FriendRecord>& person, bool isDone);

private:
    void OnDestroyed() override { Forget(); }
    void HandleFriendTypeChanged();
    void HandlePresenceChanged() { RefreshPresence(); }
    void RefreshPresence();
    bool IsInvitable() const;
    void SetVisible(bool isVisible);
    void ShowWaiting(bool isWaiting);

    Ref<Image> rankIcon;
    Ref<Text> userNameText;
    Ref<Text> nicknameText;
    std::vector<Color> nicknameTextColors;  // by class
    Ref<Text> levelText;
    Ref<Object> inviteButton;
    Ref<Object> loadingButton;  // while the invitation is on its way

    Shared<FriendRecord> friendData;
    Ref<RoomPanel> roomPanel;
};
