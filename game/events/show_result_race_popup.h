#pragma once

#include "game/events/player_race_item.h"
#include "game/events/result_popup.h"

/// How the last race has ended, and what the player's place brings.
class ShowResultRacePopup : public ResultPopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

    void Click_Confirm();

private:
    void LoadResult();
    void ShowResultRank();
    void ShowReward(const PrizeRecord& reward);
    void FillResultList();
    void FindRewards(int rank) { currentRewards = ::FindRewards(rewardTiers, rank); }
    void ForgetResults() override;

    Ref<Text> rank;
    Shared<Texture> goldSprite, gemSprite;
    Ref<Image> iconReward;
    Ref<Text> numberReward;
    Ref<Object> reward;
    Ref<Object> rewardSsended;  // tells where the reward is
    Ref<Text> title;
    Ref<Object> content;
    Ref<PlayerRaceItem> playerRaceItem;  // copied for each row

    Shared<RaceResultReply> result;
    std::vector<Ref<PlayerRaceItem>> raceItems;
    RankingConfigReply::PlaceRewards rewardTiers;
    RewardList currentRewards;
};
