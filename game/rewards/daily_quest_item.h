#pragma once

#include "engine/canvas/shape.h"
#include "engine/canvas/slider.h"
#include "engine/time/task.h"
#include "game/net/reply_handlers.h"
#include "game/rewards/reward_quest_item.h"
#include "game/ui/confirm_popup.h"

using QuestRecord = struct Data21;

/// A quest of the day: how far it has come, what it pays, and what can be done with it now.
class DailyQuestItem : public Component {
public:
    void SetData(const Shared<QuestRecord>& quest);
    void HideActionButtons();

    void Click_ReceiveReward();
    void Click_ChangeReward();

private:
    void ShowRewards();
    void RefreshState();
    void SetQuestIcon();
    const Shared<Texture>& GetIcon() const;
    Task<> DownloadQuestIconAsync(Shared<QuestRecord> quest);

    NetworkMessageHandler TakeRewardOf(const Shared<QuestRecord>& quest);
    void OnClaimRewardReply(const Shared<QuestRecord>& quest, int key, int resultCode);
    void OnChangeQuestReply(int key, int resultCode);
    ConfirmPopupData ReadQuestsAnew() const;

    Shared<Texture> iconSumQuest, iconRandomMode, iconDeathmachMode, iconContentionMode, iconOccupyMode;
    Ref<Image> iconQuest;
    Ref<Text> contentQuest;
    Ref<Object> rewardContent;
    Ref<RewardQuestItem> rewardQuestItem;  // copied for each reward
    Ref<Text> currentExp;
    Ref<Slider> expSlider;
    Ref<Shape> expFill;
    std::vector<Paint> expPaints;  // on its way, done
    Ref<Object> claimButton;
    Ref<Object> tickDoneQuest;
    Ref<Object> resetButton;
    Ref<Object> loading;

    Shared<QuestRecord> questData;
    std::vector<Ref<RewardQuestItem>> rewardChips;
};
