#include "game/data/shop_records.h"

#include "game/core/game_event_hub.h"
#include "game/core/session_data.h"

namespace {

// Of the list that the lobby shows.
void CountFreeItems(int change) {
    if (const auto shop = SessionData::Current->ShopRespondData) shop->NumberItemFreeInShop += change;
}

// Also when the text is no date: such an entry has never been bought.
bool IsDayOver(const std::string& since) {
    return DateTime::Parse(since).value_or(DateTime()) + TimeSpan::FromDays(1) <=
           SessionData::GetServerTime();
}

bool HasEnded(const std::string& end) {
    const auto time = DateTime::Parse(end);
    return time && *time <= SessionData::GetServerTime();
}

}  // namespace

bool Data7::Initialize() {
    if (HasEnded(ET)) return false;
    ShopTab = static_cast<::ShopTab>(SS);
    Type = static_cast<ShopItemLayout>(DT);
    // Recommended offers are known by their places, so those that were bought stay among them.
    const bool isGone = QT >= AC && ShopTab != ::ShopTab::Recommended;
    if (Type == ShopItemLayout::Banner && (LI.empty() || isGone)) return false;
    if (ShopTab == ::ShopTab::Daily_Offer && !LB.empty()) {
        const auto last = DateTime::Parse(LB).value_or(DateTime());
        const bool isNewDay = SessionData::GetServerTime().Date() > last.Date();
        if (FR ? IsDayOver(LB) : isNewDay) QT = 0;
    }
    if (FR && QT < AC) CountFreeItems(AC - QT);
    lastQT = QT;
    if (!ReadKey(RES, ResourceAssetId) || (ResourceAssetId == 0 && SID != 0)) ResourceAssetId = SID;
    Information = Share<ItemRecord>(ItemRecord(*this));
    return true;
}

void Data7::BuyItemSuccess() {
    ++QT;
    LB = SessionData::GetServerTime().ToString();
    if (!FR) return;
    CountFreeItems(-1);
    GameEventHub::Trigger(GameEvent::Number_Item_Free_Changed);
}

void Data7::ResetFreeItem() {
    if (!FR || ShopTab != ::ShopTab::Daily_Offer || HasEnded(ET) || !IsDayOver(LB)) return;
    QT = lastQT = 0;
    CountFreeItems(AC);
    GameEventHub::Trigger(GameEvent::Number_Item_Free_Changed);
}
