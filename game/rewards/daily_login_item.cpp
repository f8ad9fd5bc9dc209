/*
 * Shows one day of the login calendar and lets the player collect its gift. SetData keeps the
 * reward and fills in size, picture and amount, while ShowState works out from the day counter and
 * the list of taken days in NetworkManager whether the day is taken, ready or still to come. A tap
 * goes through Click_ReceiveReward to a server request, and a good reply ends in TakeReward, which
 * reveals the gift and notes the day. If the reply misses its time limit, isReplyLate remembers
 * that, so the next tap can use a reply that has come since instead of asking again.
 */
#include "game/rewards/daily_login_item.h"

#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/reasons.h"
#include "game/data/reward_records.h"
#include "game/net/network_manager.h"
#include "game/rewards/full_inventory.h"
#include "game/rewards/gacha_box_panel.h"
#include "game/rewards/gift_amount.h"
#include "game/rewards/outfit_gift.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/rewards/switching.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/texts/daily_login.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

COMPONENT(DailyLoginItem, content, scaleSmallSize, claimHeight, contentBg, received, tapToClaim, countDay,
          itemIcon, goldSprite, gemSprite, amountText, avatarTitle, avatarIcon, Click_ReceiveReward)

namespace {

constexpr float replySeconds = 5;

void Reveal(std::vector<Shared<ItemRecord>> items, const char* source) {
    UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
        {.data = ReceiveGiftData{.itemDatas = std::move(items), .sourceName = source}});
}

}  // namespace

// ---- What it shows

void DailyLoginItem::SetData(const Shared<DailyLoginRewardData>& reward) {
    // Kept first, since ShowState, ShowAvatar and ShowItem read the reward from the member and not
    // from the parameter.
    rewardData = reward;
    contentBg->SetGrade(reward->Grade);
    // Has to come before ShowState, because SetClaimable multiplies the lift by the scale set
    // here.
    SetSize(reward->IsBig ? Vec3{1, 1, 1} : scaleSmallSize);
    ShowState();
    countDay->text = Join(LocalizeSystem::GetText(StringKey::Day), " ", std::to_string(reward->OrderDay));
    const bool isAvatar = reward->MainItemType == MainItemType::Avatar;
    SwitchAll({itemIcon->object, amountText->object}, !isAvatar);
    SwitchAll({avatarTitle->object}, isAvatar);
    // ShowAvatar can return without a picture, so one left from an earlier gift is hidden
    // beforehand.
    avatarIcon->Hide();
    isAvatar ? ShowAvatar() : ShowItem();
    object->SetActive(true);
}

void DailyLoginItem::ShowState() {
    const auto& network = *NetworkManager::Instance;
    const auto& taken = network.DailyLoginReceivedDays;
    // With the counter at 3 and days 1 and 2 taken, those two show as received, day 3 can be
    // claimed and day 4 shows neither mark.
    const bool isReached = network.DailyLoginDay >= rewardData->OrderDay;
    const bool isTaken = std::ranges::find(taken, rewardData->OrderDay) != taken.end();
    received->SetActive(isReached && isTaken);
    SetClaimable(isReached && !isTaken);
}

void DailyLoginItem::SetClaimable(bool on) {
    tapToClaim->SetActive(on);
    // With the default values a small day rises by 56 * 0.75 = 42 and a big one by the full 56.
    content->anchoredPosition.y = on ? claimHeight * content->object->LocalScale().y : 0;
}

void DailyLoginItem::ShowAvatar() {
    const auto found = GameData::AvatarDatas.find(LookForHero(rewardData->ResourceAssetId));
    if (found == GameData::AvatarDatas.end() || !found->second) return;
    avatarTitle->SetGrade(found->second->Grade);
    avatarIcon->Show(found->first);
}

void DailyLoginItem::ShowItem() {
    const int amount = rewardData->Quantity;
    switch (rewardData->SubItemType) {
        case SubItemType::Gem_Currency:
            itemIcon->sprite = gemSprite;
            amountText->text = CommonUtils::FormatNumber(amount);
            break;
        case SubItemType::Gold_Currency:
            itemIcon->sprite = goldSprite;
            amountText->text = CommonUtils::FormatNumber(amount);
            break;
        default:
            itemIcon->sprite = Texture::Load(ItemLook(rewardData->ResourceAssetId)->ItemIcon);
            amountText->text = GiftAmount(rewardData->UnitType, amount);
    }
}

/// Its neighbours make room for what is seen of it.
void DailyLoginItem::SetSize(Vec3 scale) {
    content->object->SetLocalScale(scale);
    // Scaling the content leaves its own size as it was, so the outer rectangle gets the visible
    // size: content 200 wide at 0.75 takes up 150.
    object->Get<RectTransform>()->size = {content->size.x * scale.x, content->size.y * scale.y};
}

// ---- The player takes it

void DailyLoginItem::Click_ReceiveReward() {
    const auto& calendar = NetworkManager::Instance->DailyLoginRespondData;
    // IsEnd is set by DailyLoginPanel::OnEventEnded. While no calendar is known the request still
    // goes out, and the server's answer decides.
    if (!calendar || !calendar->IsEnd) return RequestReceiveReward();
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.data = ConfirmPopupData{.content = LocalizeSystem::GetText(StringKey::Event_closed)}});
}

void DailyLoginItem::RequestReceiveReward() {
    const auto& late = NetworkManager::Instance->DailyLoginRewardRespondData;
    // The exchange stands first so that the flag is cleared whatever the other tests give: a late
    // reply is looked for once, and after that the tap sends a new request.
    const bool hasComeSince = std::exchange(isReplyLate, false) && late && late->EC == 0;
    if (hasComeSince) return TakeReward();
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(
        NetworkKey::DailyLoginReward, DailyLoginRewardRequest{.T = rewardData->OrderDay},
        {this, &DailyLoginItem::OnReceiveRewardReply}, replySeconds, 1);
}

void DailyLoginItem::OnReceiveRewardReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    // Claimed still counts as an error, so the popup below follows; the day is marked as taken
    // before it opens.
    if (resultCode == Reason::Claimed) NoteReceived();  // the reply had been lost
    // Set anew on each reply, so a different error after a timeout clears it again.
    isReplyLate = resultCode == NetworkManager::ServerNotRespondCode;
    if (resultCode != 0) {
        return NetworkManager::ShowErrorPopup(
            key, resultCode,
            TakeIfLate(key, resultCode, &SessionData::DailyLoginRewardRespondData,
                       {this, &DailyLoginItem::OnReceiveRewardReply}, {}));
    }
    TakeReward();
}

void DailyLoginItem::TakeReward() {
    // Moved out of the session, so that RequestReceiveReward cannot find this reply again and take
    // it for a late one.
    const auto reply = std::exchange(NetworkManager::Instance->DailyLoginRewardRespondData, nullptr);
    if (rewardData->MainItemType == MainItemType::Avatar) {
        // An avatar is shown from the calendar's own record; the items in the reply are not used
        // for it.
        Reveal({OutfitGift(ItemRecord(*rewardData))}, "DailyLoginItem - Avatar");
    } else if (reply->F != 0) {
        // The notice takes the place of the gift panel, but the day is still noted as taken below.
        TellOfFullInventory();
    } else if (rewardData->SubItemType == SubItemType::Gacha_Box) {
        ShowGachaBoxReward(reply->I);
    } else {
        Reveal(reply->I, "DailyLoginItem - Item");
    }
    NoteReceived();
}

void DailyLoginItem::NoteReceived() {
    // Added before ShowState, which searches this list to decide between received and claimable.
    NetworkManager::Instance->DailyLoginReceivedDays.push_back(rewardData->OrderDay);
    ShowState();
}

void DailyLoginItem::ShowGachaBoxReward(const std::vector<Shared<ItemRecord>>& contents) {
    const GachaBoxPanelData boxes{{{.hideRemainingCount = true,
                                    .boxItem = std::make_shared<ItemRecord>(*rewardData),
                                    .itemDatas = contents}}};
    UiManager::Instance->ShowPopup<GachaBoxPanel>({.data = boxes});
}
