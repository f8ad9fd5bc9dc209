#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "game/data/data2.h"

class RoomPanel;

/// A place in a team of a room: somebody, or an invitation to ask a friend.
class TeamMemberElement : public Component {
public:
    void SetMember(int teamId, const Shared<CharacterRecord>& player, const Ref<RoomPanel>& panel);
    void SetSelected(bool isSelected) { selected->SetActive(isSelected); }
    /// Where the menu of the player opens.
    Vec3 GetSelectedPosition() const { return selected->Position(); }

    const Shared<CharacterRecord>& MemberData() const { return memberData; }  // none: the place is free
    int TeamId() const { return teamId; }

    void Click_SelectTeamMember();
    void Click_InviteFriend();

private:
    void ShowMember();

    Ref<Shape> background;
    std::vector<Paint> backgroundPaints;  // another player, the player himself, nobody
    Ref<Object> selected;
    Ref<Object> playerContent;
    Ref<Image> face, rankIcon, classIcon;
    Ref<Text> nicknameText, levelText;
    Ref<Object> hostIcon, readyIcon;
    Ref<Object> inviteFriendIcon, changeTeamIcon;  // in a free place

    Shared<CharacterRecord> memberData;
    int teamId = 0;
    Ref<RoomPanel> roomPanel;
};
