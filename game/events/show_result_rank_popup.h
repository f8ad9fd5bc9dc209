#pragma once

#include "game/events/player_rank_item.h"
#include "game/events/result_popup.h"

/// How the rankings of the last periods have ended for the player, one after the other.
class ShowResultRankPopup : public ResultPopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

    void Click_Confirm();

private:
    void ShowPage();
    void LoadResultPage();
    void ShowResultHeader();
    void ShowResultRank();
    void ShowReward(const PrizeRecord& reward);
    void FillResultList();
    void FindRewards(int rank);
    void ForgetResults() override;

    std::vector<Ref<Object>> entering;  // anew with each result
    Ref<Image> iconRankTop;
    Shared<Texture> winnerIcon, scoreIcon, mvpIcon, killIcon;
    Ref<Text> title;
    Ref<Text> categoryName;
    Ref<Image> achiveImage;
    Ref<Text> rank;
    Ref<Object> reward;
    Ref<Image> iconReward;
    Ref<Text> numberReward;
    Shared<Texture> goldSprite, gemSprite;
    Ref<Object> rewardSsended;  // tells where the reward is
    Ref<Object> content;
    Ref<PlayerRankItem> playerRankItem;  // copied for each row

    int resultPage = 1;  // the result on show
    static constexpr int maxResultPages = 3;

    Shared<RankingResultReply> results;
    Shared<RankingResultRecord> shown;
    std::vector<Shared<RankingPlaceRecord>> currentPlayers;
    RankingPeriod currentPeriod = {};
    RankCategory currentCategory = {};
    bool hasRewardConfig = false;
    RewardList currentRewards;
    std::vector<Ref<PlayerRankItem>> rankItems;
};
