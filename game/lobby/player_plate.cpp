/*
 * Fills the player's plate in the lobby from a character record. Show sets everything at once,
 * including the bonus and the medals of former rankings, which can also be refreshed alone. Update
 * compares the number of today's matches with the one last shown, and rewrites the bonus text only
 * when they differ.
 */
#include "game/lobby/player_plate.h"

#include "engine/data/format.h"
#include "game/core/localize_system.h"
#include "game/core/matches_today.h"
#include "game/data/game_data.h"
#include "game/data/ranking_records.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/texts/change_character_panel.h"
#include "rules/rewards.h"

COMPONENT(PlayerPlate, avatarBg, avatarBgColors, avatarIcon, classIcon, nicknameText, levelText, expText,
          expSlider, rankIcon, achiveImage)

void PlayerPlate::Show(const CharacterRecord& character) {
    nicknameText->text = character.N;
    levelText->text =
        Format(LocalizeSystem::GetText(StringKey::Title_level), character.CurrentCharacterLevel);
    // A full bar stands for the highest level and also for a missing target, which keeps the
    // division from meeting zero. The cast keeps the fraction: 50 of 200 gives 0.25.
    expSlider->SetValue(character.IsMaxCharacterLevel || character.TargetExpNextLevel <= 0
                            ? 1
                            : static_cast<float>(character.CurrentExp) / character.TargetExpNextLevel);
    if (const auto look = GameData::ClassDatas.find(character.CID); look != GameData::ClassDatas.end())
        classIcon->sprite = Texture::Load(look->second->classIconSprite);
    // Class numbers begin at 1 and the colours at 0, so class 3 takes entry 2. A number outside
    // the list leaves the colour as it was.
    if (character.CID >= 1 && character.CID <= avatarBgColors.size())
        avatarBg->color = avatarBgColors[character.CID - 1];
    const auto medal = GameData::VarnokMedalIcons.find(GameData::GetMedalIndex(character.VarnokStarPoint));
    // Without an icon for this medal the image is switched off, so no earlier one remains.
    rankIcon->SetEnabled(medal != GameData::VarnokMedalIcons.end());
    if (rankIcon->IsEnabled()) rankIcon->sprite = Texture::Load(medal->second);
    avatarIcon->Show(character.AV ? character.AV->SAI : 0);
    ShowBonus();
    ShowPreviousRankMedals();
}

/// Players stay in the lobby over midnight.
void PlayerPlate::Update() {
    if (MatchesToday() != matchesToday) ShowBonus();
}

void PlayerPlate::ShowBonus() {
    matchesToday = MatchesToday();
    const auto factor = ExperienceFactorText(matchesToday);
    // A factor of "2" reads "2x EXP"; an empty one clears the text.
    expText->text = factor.empty() ? "" : factor + "x EXP";
}

void PlayerPlate::ShowPreviousRankMedals() {
    if (!RemoteConfigManager::Config->EFR) return;
    const auto& ranks = NetworkManager::Instance->PreviousRankRespondData;
    const std::size_t count = ranks ? ranks->lstPreviousRank.size() : 0;
    for (std::size_t i = 0; i < achiveImage.size(); ++i) {
        // With two former ranks the first two images show and the others are hidden. Ranks beyond
        // the last image are left out.
        achiveImage[i]->object->SetActive(i < count);
        if (i < count) achiveImage[i]->sprite = Texture::Load(ranks->lstPreviousRank[i]->achiveIcon);
    }
}
