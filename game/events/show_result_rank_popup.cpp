/*
 * Leads the player through up to three ranking results, a page for each, and claims them after the
 * last. Show takes the reply and opens page 1; ShowPage copies the record of that page into the
 * current fields, from which the header, the player's own place and the list are then drawn.
 * Click_Confirm either turns the page or ends with the claim. Each lookup of prizes overwrites
 * currentRewards, so it is used up before the next one.
 */
#include "game/events/show_result_rank_popup.h"

#include "engine/canvas/touch_router.h"
#include "engine/data/format.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/data/ranking_records.h"
#include "game/net/network_manager.h"
#include "game/rewards/switching.h"
#include "game/texts/ranking.h"
#include "game/ui/medal_picture.h"
#include "game/ui/rows.h"

COMPONENT(ShowResultRankPopup, entering, iconRankTop, winnerIcon, scoreIcon, mvpIcon, killIcon, title,
          categoryName, achiveImage, rank, reward, iconReward, numberReward, goldSprite, gemSprite,
          rewardSsended, content, playerRankItem, Click_Confirm)

void ShowResultRankPopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(false, std::move(data), std::move(onClosed), false);
    results = NetworkManager::Instance->RankingResultRespondData;
    // A missing reply and an empty one both end here, before a page reads lstData.
    if (!results || results->lstData.empty()) return Close(false);
    resultPage = 1;
    const auto& config = NetworkManager::Instance->RankingConfigRespondData;
    hasRewardConfig = config && !config->lstConfig.empty();
    ShowPage();
}

void ShowResultRankPopup::ShowPage() {
    TouchRouter::HoldTaps(object);  // a double tap turns one page
    LoadResultPage();
    ShowResultHeader();
    ShowResultRank();
    FillResultList();
}

void ShowResultRankPopup::LoadResultPage() {
    // Pages count from 1 and the list from 0, so page 1 reads lstData[0]. Click_Confirm keeps
    // resultPage within the size of the list.
    shown = results->lstData[resultPage - 1];
    currentPlayers = shown->lstPlayer;
    currentPeriod = shown->rankType;
    currentCategory = shown->rankTop;
}

void ShowResultRankPopup::ShowResultHeader() {
    // Both tables are indexed by the value of the enum, so their order has to follow it. A value
    // beyond the table keeps the picture or title that is there; a negative one turns huge in the
    // cast and fails the same test.
    const std::array icons = {winnerIcon, scoreIcon, mvpIcon, killIcon};
    const std::array titles = {StringKey::Daily_Ranking_Finish, StringKey::Weekly_Ranking_Finish,
                               StringKey::Monthly_Ranking_Finish};
    const auto category = static_cast<std::size_t>(currentCategory);
    const auto period = static_cast<std::size_t>(currentPeriod);
    if (category < icons.size()) iconRankTop->sprite = icons[category];
    categoryName->text = TitleOf(currentCategory);
    if (period < titles.size()) title->text = LocalizeSystem::GetText(titles[period]);
}

void ShowResultRankPopup::ShowResultRank() {
    const int place = shown->rank;
    SwitchAll({reward, rewardSsended}, hasRewardConfig);
    FindRewards(place);
    if (!currentRewards.empty()) ShowReward(*currentRewards[0]);

    // The first three places have a key of their own and all later ones share 4: place 2 looks up
    // 2, place 57 looks up 4.
    const int key = place <= 3 ? place : 4;
    const auto medals = GameData::RankAchiveIcons.find(currentPeriod);
    if (medals != GameData::RankAchiveIcons.end() && medals->second.contains(key))
        achiveImage->sprite = Texture::Load(medals->second.at(key));

    const std::array listed = {20, 30, 50};  // by period
    const auto period = static_cast<std::size_t>(currentPeriod);
    if (place >= 1 && place <= 3) {
        rank->text = Format("Top {0}", place);
    } else if (period < listed.size()) {
        // After the third place the text gives the figure of the period instead of the exact
        // place: place 17 in the period with value 1 reads "Top 30".
        rank->text = Format("Top {0}", listed[period]);
    }
}

void ShowResultRankPopup::ShowReward(const PrizeRecord& reward) {
    iconReward->sprite = PictureOf(reward, goldSprite, gemSprite);
    numberReward->text = AmountOf(reward, "{0}");
}

void ShowResultRankPopup::FindRewards(int rank) {
    // Without a config each lookup gives an empty list.
    currentRewards = hasRewardConfig ? ::FindRewards(currentPeriod, currentCategory, rank) : RewardList();
}

void ShowResultRankPopup::FillResultList() {
    if (!currentPlayers.empty()) FindRewards(currentPlayers[0]->rank);
    const int scoreLayout = currentPlayers.empty() ? 0 : ScoreLayout(currentPlayers[0]->score);
    const int rewardLayout = RewardLayout(currentRewards);
    FillRows(
        rankItems, playerRankItem, content, currentPlayers, [&](PlayerRankItem& row, const auto& player) {
            FindRewards(player->rank);
            row.SetData(*player, scoreLayout, rewardLayout, currentPeriod, currentCategory, currentRewards);
        });
    ScrollToOwn(currentPlayers);
}

void ShowResultRankPopup::ForgetResults() {
    results->lstData.clear();
    NetworkManager::Instance->RankingResultRespondData->lstData.clear();
}

void ShowResultRankPopup::Click_Confirm() {
    // Both limits count: with five results the third page already claims, with two the second
    // does.
    if (resultPage < maxResultPages && resultPage < std::ssize(results->lstData)) {
        ++resultPage;
        // The popup stays open between pages, so its parts are switched off and on again to go
        // through their activation anew.
        for (const auto& part : entering) {
            part->SetActive(false);
            part->SetActive(true);
        }
        return ShowPage();
    }
    Claim(NetworkKey::RankingResultSeen);
}
