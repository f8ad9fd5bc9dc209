/*
 * Shows what one quest step pays and dims it once enough steps are claimed. SetState compares the
 * claimed count with the step's own order and then has ShowReward draw the picture and amount, so
 * rewardData must be set before SetState is called.
 */
#include "game/rewards/reward_quest_item.h"

#include "game/common/big_number_formatter.h"
#include "game/common/common_utils.h"
#include "game/data/item_look.h"
#include "game/data/reward_records.h"

COMPONENT(RewardQuestItem, itemIcon, goldSprite, gemSprite, amountText)

void RewardQuestItem::SetState(int claimedMilestones) {
    // With 3 milestones claimed, the steps of order 1 to 3 are dark and that of order 4 stays
    // bright.
    const bool isPaid = claimedMilestones >= rewardData->Order;
    itemIcon->color = isPaid ? Color{0.5f, 0.5f, 0.5f} : Color{1, 1, 1};
    amountText->color = isPaid ? Color{0.8f, 0.8f, 0.8f} : Color{1, 1, 1};
    ShowReward();
}

void RewardQuestItem::ShowReward() {
    const auto& reward = *rewardData;
    switch (SubTypeOf(static_cast<MainItemType>(reward.Item_Type), reward.Sub_Type)) {
        case SubItemType::Gem_Currency:
            itemIcon->sprite = gemSprite;
            amountText->text = CommonUtils::FormatNumber(reward.Unit);
            break;
        case SubItemType::Gold_Currency:
            itemIcon->sprite = goldSprite;
            amountText->text = BigNumberFormatter::Format(reward.Unit, 0);
            break;
        default:
            itemIcon->sprite = Texture::Load(ItemLook(reward.Resource)->ItemIcon);
            // Unit is read by its type: an item that wears out shows "1" whatever Unit holds, one
            // that expires takes Unit as seconds, and the rest show it as a plain count.
            amountText->text = reward.Unit_Type == UnitType::WearsOut ? "1"
                               : reward.Unit_Type == UnitType::Expires
                                   ? CommonUtils::FormatSecondsLeft(reward.Unit, true)
                                   : std::to_string(reward.Unit);
    }
}
