#include "game/rooms/team_member_element.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/net/network_manager.h"
#include "game/rooms/room_panel.h"
#include "game/ui/medal_picture.h"

COMPONENT(TeamMemberElement, background, backgroundPaints, selected, playerContent, face, rankIcon, classIcon,
          nicknameText, levelText, hostIcon, readyIcon, inviteFriendIcon, changeTeamIcon,
          Click_SelectTeamMember, Click_InviteFriend)

/// All outfits of a hero have his face: avatars/gunner_male_2.prefab looks like
/// pictures/faces/gunner_male.png.
static Shared<Texture> FaceOf(const Data2& player) {
    const auto avatar = GameData::AvatarDatas.find(player.AV ? player.AV->SAI : 0);
    if (avatar == GameData::AvatarDatas.end()) return nullptr;
    const auto parts = Split(avatar->second->AvatarPartReferences.at(0), '/');
    const auto name = parts.back().substr(0, parts.back().find_first_of("0123456789."));
    return Texture::Load(Join("pictures/faces/", name.substr(0, name.find_last_not_of('_') + 1), ".png"));
}

void TeamMemberElement::SetMember(int teamId, const Shared<Data2>& player, const Ref<RoomPanel>& panel) {
    memberData = player;
    this->teamId = teamId;
    roomPanel = panel;
    selected->SetActive(false);
    playerContent->SetActive(bool(player));
    hostIcon->SetActive(player && player->IsHost);
    readyIcon->SetActive(player && !player->IsHost && player->SR);
    inviteFriendIcon->SetActive(!player);
    changeTeamIcon->SetActive(!player && teamId != NetworkManager::PlayerData->TI);
    const std::size_t look = !player ? 2 : player->N == NetworkManager::PlayerData->N ? 1 : 0;
    background->paint = backgroundPaints.at(look);
    if (player) ShowMember();
}

void TeamMemberElement::ShowMember() {
    const auto& player = *memberData;
    rankIcon->sprite = MedalPicture(player.VarnokStarPoint);
    const auto look = GameData::ClassDatas.find(player.CID);
    if (look != GameData::ClassDatas.end()) classIcon->sprite = Texture::Load(look->second->classIconSprite);
    nicknameText->text = player.N;
    levelText->text = Format(LocalizeSystem::GetText(StringKey::Title_level), player.CurrentCharacterLevel);
    face->sprite = FaceOf(player);
}

void TeamMemberElement::Click_SelectTeamMember() {
    SoundManager::PlaySfx(SoundId::click_button);
    roomPanel->SelectMember(this);
}

void TeamMemberElement::Click_InviteFriend() {
    SoundManager::PlaySfx(SoundId::click_button);
    roomPanel->OpenInviteList();
}
