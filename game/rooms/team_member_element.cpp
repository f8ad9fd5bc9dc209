/*
 * Fills one place of a team with a player, or shows it as free. SetMember stores the record, team
 * and panel, then sets each icon and the background from them, and calls ShowMember only if there
 * is a player. The two clicks are passed on to the RoomPanel stored there, so SetMember must run
 * before either of them.
 */
#include "game/rooms/team_member_element.h"

#include "engine/data/format.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/net/network_manager.h"
#include "game/rooms/room_panel.h"
#include "game/texts/change_character_panel.h"
#include "game/ui/face_picture.h"
#include "game/ui/medal_picture.h"

COMPONENT(TeamMemberElement, background, backgroundPaints, selected, playerContent, face, rankIcon, classIcon,
          nicknameText, levelText, hostIcon, readyIcon, inviteFriendIcon, changeTeamIcon,
          Click_SelectTeamMember, Click_InviteFriend)

void TeamMemberElement::SetMember(int teamId, const Shared<CharacterRecord>& player,
                                  const Ref<RoomPanel>& panel) {
    memberData = player;
    this->teamId = teamId;
    roomPanel = panel;
    // A place that is filled anew loses its selection, whoever stood there before.
    selected->SetActive(false);
    playerContent->SetActive(bool(player));
    hostIcon->SetActive(player && player->IsHost);
    // The host gets no ready mark, even if his SR is set.
    readyIcon->SetActive(player && !player->IsHost && player->SR);
    inviteFriendIcon->SetActive(!player);
    // Only a free place of the other team offers the change; one in the player's own team offers
    // the invitation alone.
    changeTeamIcon->SetActive(!player && teamId != NetworkManager::PlayerData->TI);
    // The free place is tested first, because the name can be read only from a record. It gives 2,
    // the player himself 1 and anybody else 0, so backgroundPaints needs three entries or at()
    // throws.
    const std::size_t look = !player ? 2 : player->N == NetworkManager::PlayerData->N ? 1 : 0;
    background->paint = backgroundPaints.at(look);
    if (player) ShowMember();
}

void TeamMemberElement::ShowMember() {
    const auto& player = *memberData;
    rankIcon->sprite = MedalPicture(player.VarnokStarPoint);
    const auto look = GameData::ClassDatas.find(player.CID);
    // A class that is not found in the table leaves the icon as it was.
    if (look != GameData::ClassDatas.end()) classIcon->sprite = Texture::Load(look->second->classIconSprite);
    nicknameText->text = player.N;
    levelText->text = Format(LocalizeSystem::GetText(StringKey::Title_level), player.CurrentCharacterLevel);
    face->sprite = FacePicture(player);
}

void TeamMemberElement::Click_SelectTeamMember() { roomPanel->SelectMember(this); }

void TeamMemberElement::Click_InviteFriend() { roomPanel->OpenInviteList(); }
