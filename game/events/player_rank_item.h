#pragma once

#include "game/events/place_row.h"

/// A player in a ranking.
class PlayerRankItem : public PlaceRow {
public:
    void SetData(const RankingPlaceRecord& entry, int scoreLayout, int rewardLayout, RankingPeriod period,
                 RankCategory category, const RewardList& rewards);
    /// A place that nobody has taken.
    void SetEmpty();
    void ShowOwnHighlight() { Bg2->SetActive(true); }
    void HideOwnHighlight() { Bg2->SetActive(false); }

private:
    void ShowReward(const PrizeRecord& reward) override;

    std::vector<Shared<Texture>> categoryIcons;  // beside the score, by RankCategory
    Ref<Object> content;
    Ref<Object> nullData;
};
