#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

using QuestRewardRecord = struct Data20;

/// What a step of a quest pays.
class RewardQuestItem : public Component {
public:
    /// Dark once its step was claimed.
    void SetState(int claimedMilestones);

    Shared<QuestRewardRecord> rewardData;

private:
    void ShowReward();

    Ref<Image> itemIcon;
    Shared<Texture> goldSprite;
    Shared<Texture> gemSprite;
    Ref<Text> amountText;
};
