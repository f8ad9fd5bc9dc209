#pragma once

#include "game/events/place_row.h"

/// A racer on the final board of a race.
class PlayerRaceItem : public PlaceRow {
public:
    void SetData(const RacerRecord& entry, int scoreLayout, int rewardLayout, const RewardList& rewards);

private:
    void ShowReward(const PrizeRecord& reward) override;

    Shared<Texture> Place1, Place2, Place3;
};
