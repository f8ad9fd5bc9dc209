/*
 * Fills the lines of a score table, for the running match as well as for its result. ShowTeams
 * deals the records out to the rows by team and blanks the rows left over; SetData writes a single
 * row. SetData stores the record first, because ShowFace and FindRankIcon read it from there and
 * need one that is not null.
 */
#include "game/match/scoreboard_detail_item.h"

#include "engine/data/lookup.h"
#include "game/data/game_data.h"
#include "game/data/match_result_records.h"
#include "game/data/ranking_records.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/ui/face_picture.h"
#include "game/ui/medal_picture.h"

COMPONENT(ScoreboardDetailItem, background, colors, rankIcon, defaultRankSprite, face, unknownFace, classIcon,
          nicknameText, killText, deathText, assistText, scoreText, mvpText)

void ScoreboardDetailItem::SetData(const Shared<ScoreRecord>& score, const std::string& mvpName,
                                   const std::string& svpName) {
    data = score;
    // Needs three colours: 0 for other players, 1 for the local player, 2 for an empty row. at()
    // throws if one is missing.
    background->paint = colors.at(!score ? 2 : score->IsScoreLocalPlayer ? 1 : 0);
    face->object->Parent()->SetActive(bool(score));
    nicknameText->text = score ? score->N : "";
    const auto number = [&](const Ref<Text>& text, int value) {
        text->text = score ? std::to_string(value) : "";
    };
    // The argument is worked out before the lambda runs, so its own check for null would come too
    // late for score->K.
    number(killText, score ? score->K : 0);
    number(deathText, score ? score->D : 0);
    number(assistText, score ? score->A : 0);
    number(scoreText, score ? score->MP : 0);
    // The best player's mark comes first, so a name that matches both gets only that one. A filled
    // row shows exactly one of the two marks and the rank icon.
    const bool isMvp = score && score->N == mvpName;
    const bool isSvp = score && !isMvp && score->N == svpName;
    mvpText.at(0)->SetActive(isMvp);
    mvpText.at(1)->SetActive(isSvp);
    rankIcon->object->SetActive(score && !isMvp && !isSvp);
    // Everything below reads the record. For an empty row the rank icon and the parent of the face
    // are switched off by now.
    if (!score) return;
    const auto look = GameData::ClassDatas.find(score->CID);
    if (look != GameData::ClassDatas.end()) classIcon->sprite = Texture::Load(look->second->classIconSprite);
    rankIcon->sprite = Texture::Load(FindRankIcon());
    ShowFace();
}

void ScoreboardDetailItem::ShowFace() {
    const auto player = Lookup(NetworkManager::Instance->PlayersInRoom, data->N);
    const auto picture = player ? FacePicture(*player) : nullptr;
    face->sprite = picture ? picture : unknownFace;
}

/// The medal of his last rank, or else that of his stars.
std::string ScoreboardDetailItem::FindRankIcon() const {
    int stars = data->VarnokStarPoint;
    // The local player's last rank comes from the reply about previous ranks, and his stars from
    // his own current data; for others both come from the score record. A rank of 0 or less counts
    // as none.
    if (data->IsScoreLocalPlayer) {
        const auto ranks = NetworkManager::Instance->PreviousRankRespondData;
        if (ranks && !ranks->lstPreviousRank.empty()) return MedalOf(*ranks->lstPreviousRank[0]);
        stars = NetworkManager::PlayerData->VarnokStarPoint;
    } else if (data->HighestLastRank->rank > 0) {
        return MedalOf(*data->HighestLastRank);
    }
    const auto icon = GameData::VarnokMedalIcons.find(GameData::GetMedalIndex(stars));
    return icon == GameData::VarnokMedalIcons.end() ? defaultRankSprite : icon->second;
}

void ScoreboardDetailItem::ShowTeams(const std::vector<Ref<ScoreboardDetailItem>>& rows,
                                     const std::vector<Shared<ScoreRecord>>& scores,
                                     const std::string& mvpName, const std::string& svpName) {
    const auto most = static_cast<int>(rows.size() / 2);
    // The configured team size is held between 0 and half the rows. With 10 rows and an NPPTL of
    // 3, team 1 gets rows 0 to 2 and team 2 rows 3 to 5.
    const auto perTeam = static_cast<std::size_t>(std::clamp(RemoteConfigManager::Config->NPPTL, 0, most));
    for (const int team : {1, 2}) {
        std::size_t row = team == 1 ? 0 : perTeam;
        const std::size_t end = row + perTeam;
        for (const auto& score : scores) {
            // Scores beyond the team's share of rows are skipped, so the caller's sorting decides
            // who is seen.
            if (score->TI == team && row < end) rows[row++]->SetData(score, mvpName, svpName);
        }
        while (row < end) rows[row++]->SetData(nullptr, "", "");
    }
}
