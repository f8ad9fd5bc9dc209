/*
 * Draws one reward of the road and claims it from the server. Setup stores the row and draws it
 * with neither the received nor the claim mark; SetReceivedState turns one of them on. A press
 * sends the claim, and OnClaimReply shows the gift, notes it in the player's record and changes
 * the marks. All these steps read the stored reward, so Setup has to come first.
 */
#include "game/events/varnok_road_item.h"

#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/core/price_text.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/ranking_records.h"
#include "game/events/varnok_road_panel.h"
#include "game/net/network_manager.h"
#include "game/rewards/full_inventory.h"
#include "game/rewards/gacha_box_panel.h"
#include "game/rewards/gift_amount.h"
#include "game/rewards/outfit_gift.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/rewards/switching.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/ui/ui_manager.h"

COMPONENT(VarnokRoadItem, contentBg, rankIcon, rankIconSpriteDefault, rankIconColors, varnokStarText,
          received, tapToClaim, itemNameText, itemIcon, goldSprite, gemSprite, amountText, avatarTitle,
          avatarIcon, Click_ShowPopupGift)

// ---- What it shows

Ref<VarnokRoadItem> VarnokRoadItem::Setup(const Shared<VarnokRoadRewardData>& row) {
    reward = row;
    contentBg->SetGrade(row->Grade);
    ShowMedal();
    varnokStarText->text = std::to_string(row->VarnokStar);
    SwitchAll({received, tapToClaim}, false);

    const bool isAvatar = row->MainItemType == MainItemType::Avatar;
    SwitchAll({itemNameText->object, itemIcon->object, amountText->object}, !isAvatar);
    avatarTitle->object->SetActive(isAvatar);
    // Hidden first, because ShowAvatar returns early when it finds no data and would leave an old
    // picture in place.
    avatarIcon->Hide();
    isAvatar ? ShowAvatar() : ShowThing();
    object->SetActive(true);
    return this;
}

void VarnokRoadItem::ShowMedal() {
    const auto medal = GameData::VarnokMedalIcons.find(reward->IconIndex);
    // An index of -1 and an index that is not in the table both lead to the default picture.
    const bool hasMedal = reward->IconIndex != -1 && medal != GameData::VarnokMedalIcons.end();
    rankIcon->sprite = hasMedal ? Texture::Load(medal->second) : rankIconSpriteDefault;
    rankIcon->color = hasMedal ? Color() : rankIconColors.at(0);
    // Has to follow the change of sprite, whose size it takes.
    rankIcon->SetNativeSize();
}

void VarnokRoadItem::ShowAvatar() {
    const auto avatar = GameData::AvatarDatas.find(LookForHero(reward->ResourceAssetId));
    if (avatar == GameData::AvatarDatas.end() || !avatar->second) return;
    avatarTitle->SetGrade(avatar->second->Grade);
    avatarIcon->Show(avatar->first);
}

void VarnokRoadItem::ShowThing() {
    std::string name;
    // Ids below 1 are not looked up at all, and -1 from the lookup means no name; the text is
    // empty in both cases.
    const bool hasName =
        reward->ResourceAssetId >= 1 && LocalizeSystem::TryGetItemName(reward->ResourceAssetId, name) != -1;
    itemNameText->text = hasName ? name : "";
    if (reward->SubItemType == SubItemType::Gem_Currency) {
        itemIcon->sprite = gemSprite;
        amountText->text = PriceText::gem + CommonUtils::FormatNumber(reward->Amount);
    } else if (reward->SubItemType == SubItemType::Gold_Currency) {
        itemIcon->sprite = goldSprite;
        amountText->text = PriceText::gold + CommonUtils::FormatNumber(reward->Amount);
    } else {
        itemIcon->sprite = Texture::Load(ItemLook(reward->ResourceAssetId)->ItemIcon);
        amountText->text = GiftAmount(reward->UnitType, reward->Amount);
    }
}

void VarnokRoadItem::SetReceivedState(bool isReceived) {
    // With an index of -1 the default picture passes from colour 0, given in ShowMedal, to colour
    // 1. A medal keeps its colour.
    if (reward->IconIndex == -1) rankIcon->color = rankIconColors.at(1);
    received->SetActive(isReceived);
    tapToClaim->SetActive(!isReceived);
}

// ---- Taking it

void VarnokRoadItem::Click_ShowPopupGift() { Claim(); }

void VarnokRoadItem::Claim() {
    // Stays up until OnClaimReply takes it down, whether the claim succeeds or not.
    GameManager::ShowLoading(true);
    // The reward is named by its star count, the same number that OnClaimReply adds to the
    // received ones.
    NetworkManager::Instance->SendDataToServer(NetworkKey::StarReward,
                                               StarRewardRequest{.T = reward->VarnokStar},
                                               {this, &VarnokRoadItem::OnClaimReply}, 5, 1);
}

void VarnokRoadItem::OnClaimReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) {
        // Returns before anything is revealed or recorded, so the claim mark stays. The handler
        // hands itself on to TakeIfLate and so has to bear being called again for the same claim.
        return NetworkManager::ShowErrorPopup(
            key, resultCode,
            TakeIfLate(key, resultCode, &SessionData::VarnokRoadRewardRespondData,
                       {this, &VarnokRoadItem::OnClaimReply}, ReadAnewIfLost(resultCode)));
    }
    reward->MainItemType == MainItemType::Avatar ? RevealAvatar() : RevealThing();
    // The panel's IsReceived searches this list, so the reward counts as taken at the next refresh
    // without another question to the server.
    NetworkManager::PlayerData->VarnokStarRewardReceived.push_back(reward->VarnokStar);
    received->SetActive(true);
    tapToClaim->SetActive(false);
}

void VarnokRoadItem::RevealAvatar() const {
    // The flag is static, so the node needs no link to its panel; the panel's Hide then asks for
    // the avatar list before it closes.
    VarnokRoadPanel::refreshOnClose = true;
    UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
        {.data = ReceiveGiftData{.itemDatas = {OutfitGift(ItemRecord(*reward))},
                                 .sourceName = "VarnokRoadItem - Avatar"}});
}

void VarnokRoadItem::RevealThing() const {
    const auto& reply = *NetworkManager::Instance->VarnokRoadRewardRespondData;
    // A value other than 0 comes before the kind of reward: the player is told of the full
    // inventory, and neither box nor gift is opened.
    if (reply.F != 0) {
        TellOfFullInventory();
    } else if (reward->SubItemType == SubItemType::Gacha_Box) {
        OpenGachaBox();
    } else {
        UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
            {.data = ReceiveGiftData{.itemDatas = reply.I, .sourceName = "VarnokRoadItem - Item"}});
    }
}

void VarnokRoadItem::OpenGachaBox() const {
    // The box is built from the row of the road, its contents come from the reply, so the manager
    // must still hold the reply to this very claim.
    const GachaBoxEntry box{.hideRemainingCount = true,
                            .boxItem = Share(ItemRecord(*reward)),
                            .itemDatas = NetworkManager::Instance->VarnokRoadRewardRespondData->I};
    UiManager::Instance->ShowPopup<GachaBoxPanel>({.data = GachaBoxPanelData{.entries = {box}}});
}
