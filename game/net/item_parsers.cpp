#include "game/core/save_load_data.h"
#include "game/data/character_records.h"
#include "game/data/inventory_records.h"
#include "game/net/message_parsing.h"

namespace {

using Items = std::vector<Shared<ItemRecord>>;

Items& ItemsOf(InventoryTab tab) {
    auto& items = NetworkManager::PlayerData->InventoryItemDatas[tab];
    if (!items) items = Share<Items>();
    return *items;
}

/// Lights the tabs that hold more than when the player's progress was noted.
void ShowNewItems(const std::vector<InventoryTab>& tabs) {
    const auto noted = std::exchange(SaveLoadData::Data.LastNumberItemInTab, "");
    if (noted.empty()) return;
    const auto counts = FromJson<OrderedMap<std::string, int>>(noted);
    auto& indicator = SaveLoadData::Data.Indicator(NetworkManager::PlayerData->Id);
    auto& lit = indicator.IsShowIndicatorInventoryTab;
    for (const auto tab : tabs) {
        const auto count = counts.find(std::string(NameOf(tab)));
        if (count == counts.end() || std::ranges::find(lit, tab) != lit.end()) continue;
        if (count->second >= std::ssize(ItemsOf(tab))) continue;
        indicator.IsShowIndicatorInventory = true;
        lit.push_back(tab);
    }
}

/// The server does not hear what the player has looked at since he signed in.
void KeepSeen(const Items& before, const Items& now) {
    for (const auto& item : now) {
        const auto same = std::ranges::find(before, item->PIID, &ItemRecord::PIID);
        if (same != before.end()) item->ISN = (*same)->ISN;
    }
}

void TakeInventory(InventoryReply& reply) {
    const auto& player = NetworkManager::PlayerData;
    if (!player) return;
    player->IsNeedCheckInventoryDataFromServer = false;
    if (reply.Items.empty()) return;
    for (const auto tab : {InventoryTab::Weapons, InventoryTab::Rings, InventoryTab::Wings,
                           InventoryTab::Gems, InventoryTab::Items}) {
        KeepSeen(std::exchange(ItemsOf(tab), {}), reply.Items);
    }
    std::ranges::stable_sort(reply.Items, {}, [](const auto& item) { return item->SEQ; });
    for (const auto& item : reply.Items) {
        item->Initialize();
        ItemsOf(item->InventoryTab).push_back(item);
    }
    player->UpdateWornItems();
    ShowNewItems({InventoryTab::None, InventoryTab::Weapons, InventoryTab::Rings, InventoryTab::Wings,
                  InventoryTab::Gems, InventoryTab::Items, InventoryTab::Avatar, InventoryTab::Share});
}

void TakeAvatars(AvatarListReply& reply) {
    if (!NetworkManager::PlayerData) return;
    std::ranges::stable_sort(reply.lstAvatar, {}, [](const auto& avatar) { return avatar->SE; });
    Items owned;
    for (const auto& avatar : reply.lstAvatar) owned.push_back(std::make_shared<ItemRecord>(avatar));
    KeepSeen(ItemsOf(InventoryTab::Avatar), owned);
    ItemsOf(InventoryTab::Avatar) = owned;
    ShowNewItems({InventoryTab::Avatar});
}

template <class Reply>
void TakeGold(Reply& reply) {
    NetworkManager::PlayerData->AddGold(reply.G - NetworkManager::PlayerData->G);
}

void TakeBack(TakeBackItemsReply& reply) {
    for (const auto& item : reply.Items) {
        item->ISN = true;
        item->ISS = false;
        NetworkManager::PlayerData->AddNewItemToInventory(item, true);
        for (const auto& skin : *item->WS) NetworkManager::PlayerData->AddWeaponSkin(skin);
    }
}

}  // namespace

void NetworkManager::TakeItemDetail(const ItemDetailReply& reply) {
    const auto siid = std::exchange(requestedItemSiid, -1);
    if (reply.EC != 0 || siid <= 0 || !reply.Ide) return;
    auto& cached = itemDetailCache[siid];
    if (!cached || cached->PIID != reply.Ide->PIID) cached = reply.Ide;
    for (const auto& skin : *reply.Ide->WS) PlayerData->AddWeaponSkin(skin);
}

void NetworkManager::TakeSharedItems(const SharedItemsReply& reply) {
    SharedItems = Share(reply.Items);
    const auto& characters = SaveLoadData::Data.CharacterData;
    int place = 0;
    for (const auto& item : *SharedItems) {
        item->Initialize();
        item->SEQ = ++place;
        const auto owner =
            std::ranges::find_if(characters, [&](const auto& each) { return each->Id == item->PI; });
        if (owner != characters.end()) item->NicknameCharacterShare = (*owner)->N;
    }
    for (const auto& character : characters) character->InventoryItemDatas[InventoryTab::Share] = SharedItems;
}

void NetworkManager::RegisterItemParsers() {
    Parse(NetworkKey::Inventory, TakeInventory);
    Parse(NetworkKey::AvatarList, TakeAvatars);
    Parse(NetworkKey::SharedItems, [this](SharedItemsReply& reply) { TakeSharedItems(reply); });
    Parse(NetworkKey::TakeBackItems, TakeBack);
    Parse(NetworkKey::DeleteItems, TakeGold<DeleteItemsReply>);
    Parse(NetworkKey::DeleteSharedItems, TakeGold<DeleteItemsReply>);
    Parse(NetworkKey::ShareItems, TakeGold<ShareItemsReply>);

    for (const auto key : {NetworkKey::ItemDetail, NetworkKey::SharedItemDetail}) {
        Lend(
            key, &NetworkManager::ItemDetailRespondData,
            [this](ItemDetailReply& reply) { TakeItemDetail(reply); }, When::Always);
    }
    Lend(NetworkKey::EnhanceNeeds, &NetworkManager::ItemDetailRespondData);
    Lend(NetworkKey::Equipment, &NetworkManager::EquipmentRespondData);
    Keep(NetworkKey::EnhanceWeapon, &NetworkManager::EnhanceRespondData);
    Keep(NetworkKey::EnhanceRing, &NetworkManager::EnhanceRespondData);
    Keep(NetworkKey::CombineGems, &NetworkManager::EnhanceRespondData);
}
