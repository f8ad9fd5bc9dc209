#pragma once

#include "game/events/place_row.h"

/// A racer on the final board of a race.
class PlayerRaceItem : public PlaceRow {
public:
    void SetData(const RacerRecord& entry, int scoreLayout, int rewardLayout, const RewardList& rewards);

private:
    Shared<Texture> Place1, Place2, Place3;
};
