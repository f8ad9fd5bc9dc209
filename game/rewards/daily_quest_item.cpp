/*
 * Shows one quest of the day with its text, icon, progress and rewards, and offers at most one
 * action for it: claim, exchange or a tick when it is done. SetData is the way in for a newly
 * filled row, an exchanged quest and a claimed one; it stores the quest, and the drawing methods
 * read it from questData. Replies and downloads can arrive after the row has been given another
 * quest, so claims and icon downloads carry their own quest along and compare it with questData
 * before they touch the row. After a failed request the error popup can have the whole list read
 * anew.
 */
#include "game/rewards/daily_quest_item.h"

#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/picture_cache.h"
#include "game/data/reward_records.h"
#include "game/net/network_manager.h"
#include "game/rewards/daily_quest_popup.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/texts/quest.h"
#include "game/texts/quest_name.h"
#include "game/texts/toast_manager.h"
#include "game/ui/rows.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"
#include "rules/quests.h"

COMPONENT(DailyQuestItem, iconSumQuest, iconRandomMode, iconDeathmachMode, iconContentionMode, iconOccupyMode,
          iconQuest, contentQuest, rewardContent, rewardQuestItem, currentExp, expSlider, expFill, expPaints,
          claimButton, tickDoneQuest, resetButton, loading, Click_ReceiveReward, Click_ChangeReward)

namespace {

constexpr float replySeconds = 5;

int ReachedBy(const QuestRecord& quest) {
    // The result is compared with S, the number of milestones already paid: a higher result means
    // that there is something to claim.
    return ReachedMilestones(quest.L, quest.Parameter, quest.Condition);
}

TextKey TextOf(Goal goal) {
    switch (goal) {
        case Goal::Zone:
            return StringKey::Contention_Mode;
        case Goal::Flags:
            return StringKey::Occupy_Mode;
        case Goal::Kills:
            return StringKey::Death_Mode;
        // Goal::None ends up here too, so a mode without a goal of its own is called random.
        default:
            return StringKey::Random_Mode;
    }
}

/// What it is about: some quests say so themselves, those of whole matches by their mode.
Goal TopicOf(const QuestRecord& quest) {
    // M may name no known mode. A quest of whole matches then has Goal::None, and GetIcon gives it
    // the random icon.
    const auto mode = ValueNamed<GameMode>(quest.M);
    switch (DeedOf(quest.ID)) {
        case GameEvent::Daily_Quest_Finish_Match:
        case GameEvent::Daily_Quest_Win_Match:
        case GameEvent::Daily_Quest_Point_Match:
            return mode ? GoalOf(*mode) : Goal::None;
        case GameEvent::Daily_Quest_Drag_Flag:
            return Goal::Flags;
        case GameEvent::Daily_Quest_King_Of_The_Hill:
            return Goal::Zone;
        case GameEvent::Daily_Quest_Kill:
            return Goal::Kills;
        default:
            return Goal::None;
    }
}

}  // namespace

void DailyQuestItem::SetData(const Shared<QuestRecord>& quest) {
    questData = quest;
    // The quest texts must stand in StringKey in the order of their IDs without gaps: ID 12 takes
    // the key twelve places after Quest_0.
    const int text = static_cast<int>(StringKey::Quest_0) + quest->ID;
    contentQuest->text = LocalizeSystem::GetText(static_cast<TextKey>(text));
    const auto mode = ValueNamed<GameMode>(quest->M);
    if (quest->L != 0 && mode) contentQuest->text += " " + LocalizeSystem::GetText(TextOf(GoalOf(*mode)));
    ShowRewards();
    SetQuestIcon();
    RefreshState();
}

void DailyQuestItem::ShowRewards() {
    const auto& rewards = questData->IT;
    FillRows(rewardChips, rewardQuestItem, rewardContent, rewards, [this](auto& chip, const auto& reward) {
        chip.object->SetActive(true);
        chip.rewardData = reward;
        // The chips get the number of paid milestones, so they have to be filled again when S
        // changes; OnClaimRewardReply does so through SetData.
        chip.SetState(questData->S);
    });
}

void DailyQuestItem::HideActionButtons() {
    for (const auto& action : {claimButton, tickDoneQuest, resetButton}) action->SetActive(false);
}

void DailyQuestItem::RefreshState() {
    const auto& quest = *questData;
    const int reached = ReachedBy(quest);
    // 3 of 12 gives 0.25. The maximum keeps a condition of 0 from dividing by zero.
    expSlider->SetValueSilently(static_cast<float>(quest.Parameter) / std::max(quest.Condition, 1));
    // The comparison serves as the index: 0 is the paint for a quest on its way, 1 the one for a
    // quest with all its milestones reached.
    expFill->paint = expPaints[reached == milestones];
    currentExp->text = Join(std::to_string(quest.Parameter), "/", std::to_string(quest.Condition));
    // All three are hidden first, and each path below shows at most one, so no button is left over
    // from the previous state.
    HideActionButtons();
    if (quest.S == milestones) return tickDoneQuest->SetActive(true);
    // A quest with nothing reached can be exchanged unless it is marked as new. There is nothing
    // to claim at 0, so the return skips no reward.
    if (quest.L != 0 && reached == 0) return resetButton->SetActive(!quest.IsNewQuest);
    // With two milestones reached and one paid the button shows; the claim sets S to 2 and it goes
    // away.
    claimButton->SetActive(reached > quest.S);
}

// ---- Its icon

const Shared<Texture>& DailyQuestItem::GetIcon() const {
    // Tested before the topic, so a quest with L of 0 gets this icon whatever its ID or mode.
    if (questData->L == 0) return iconSumQuest;
    switch (TopicOf(*questData)) {
        case Goal::Flags:
            return iconOccupyMode;
        case Goal::Zone:
            return iconContentionMode;
        case Goal::Kills:
            return iconDeathmachMode;
        default:
            return iconRandomMode;
    }
}

void DailyQuestItem::SetQuestIcon() {
    const int id = questData->ID;
    loading->SetActive(false);
    // IDs up to 6 and from 26 to 32 use the icons held by the row; others, such as 7, 25 or 33,
    // are downloaded.
    const bool isOfWholeMatches = id < 7 || (id >= 26 && id <= 32);
    if (isOfWholeMatches) {
        iconQuest->object->SetActive(true);
        iconQuest->sprite = GetIcon();
    } else {
        DownloadQuestIconAsync(questData);
    }
}

Task<> DailyQuestItem::DownloadQuestIconAsync(Shared<QuestRecord> quest) {
    // The old icon is hidden during the download, so it is not seen beside the new quest's text.
    // If no picture comes, it stays hidden.
    iconQuest->object->SetActive(false);
    const auto fetching = PictureCache::Get(
        Join(FirebaseManager::Config.ServerAsset, "/IconQuest/", std::to_string(quest->ID), "/icon.png"));
    const auto icon = co_await fetching;
    // Records are compared by identity, so even the same quest read anew counts as another one;
    // its own SetData has started a download for it.
    if (!icon || questData != quest) co_return;  // the row shows another one by now
    iconQuest->sprite = icon;
    iconQuest->object->SetActive(true);
}

// ---- Its reward

void DailyQuestItem::Click_ReceiveReward() {
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::QuestReward, QuestRequest{.SQID = questData->SQID},
                                               TakeRewardOf(questData), replySeconds, 1);
}

NetworkMessageHandler DailyQuestItem::TakeRewardOf(const Shared<QuestRecord>& quest) {
    // The quest is captured by value, which keeps the record alive until the reply and ties the
    // claim to it even if the row moves on.
    return {this, [this, quest](int key, int result) { OnClaimRewardReply(quest, key, result); }};
}

void DailyQuestItem::OnClaimRewardReply(const Shared<QuestRecord>& quest, int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) {
        return NetworkManager::ShowErrorPopup(
            key, resultCode,
            TakeIfLate(key, resultCode, &SessionData::QuestRewardRespondData, TakeRewardOf(quest),
                       ReadQuestsAnew()));
    }
    // Every milestone reached is now counted as paid. The record is updated in any case, but the
    // row is drawn again only if it still shows this quest.
    quest->S = ReachedBy(*quest);
    if (questData == quest) SetData(quest);
    UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
        {.data = ReceiveGiftData{.itemDatas = NetworkManager::Instance->QuestRewardRespondData->I,
                                 .sourceName = "DailyQuest"}});
}

/// It was perhaps done all the same, now or before, and the reply came late or not at all: the server's list
/// counts.
ConfirmPopupData DailyQuestItem::ReadQuestsAnew() const {
    // Bound to the popup above the row, because the list is requested there for all rows together.
    return {.onConfirm = {object->GetAbove<DailyQuestPopup>(), &DailyQuestPopup::RequestQuests}};
}

// ---- Another quest

void DailyQuestItem::Click_ChangeReward() {
    GameManager::ShowLoading(true);
    loading->SetActive(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::NewQuest, QuestRequest{.SQID = questData->SQID},
                                               {this, &DailyQuestItem::OnChangeQuestReply}, replySeconds, 1);
}

void DailyQuestItem::OnChangeQuestReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    loading->SetActive(false);
    if (resultCode != 0) return NetworkManager::ShowErrorPopup(key, resultCode, ReadQuestsAnew());
    const auto& quest = NetworkManager::Instance->NewQuestRespondData->NewQuest;
    // A negative L means that no other quest was given: the row keeps its present one, loses the
    // exchange button and a toast says why.
    if (quest->L >= 0) return SetData(quest);
    resetButton->SetActive(false);
    ToastManager::Say(StringKey::Toast_change_quest_error);
}
