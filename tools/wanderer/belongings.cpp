/*
 * Puts what the game shows and what the server keeps for one account into two maps of words and
 * tells each entry in which they differ. The server's records are first turned into the replies
 * that the game would get, so both sides pass through the same helpers and a difference in wording
 * cannot arise. Quests are added at the end, if both sides speak of the same day. An empty text
 * means that they agree.
 */
#include "tools/wanderer/belongings.h"

#include "engine/data/format.h"
#include "engine/data/lookup.h"
#include "game/core/app_state.h"
#include "game/data/item_records.h"
#include "game/data/reward_records.h"
#include "game/net/network_manager.h"
#include "server/replies.h"

namespace {

/// All that somebody owns, in words: "item 17" is "kind 3, units 1, ...".
using Belongings = std::map<std::string, std::string>;
using Items = std::vector<Shared<Data3>>;

/// Both sides tell of heroes and items by the same records.
void AddHero(Belongings& all, const Data2& hero) {
    all["hero"] = hero.N;
    all["gold"] = std::to_string(hero.G);
    all["experience"] = std::to_string(hero.E);
    all["skill points"] = std::to_string(hero.SP);
    for (const auto& skill : hero.SE) all[Format("skill {0}", skill->SID)] = std::to_string(skill->LV);
    for (const auto& pattern : hero.ST) {
        // Nothing is written for zero, so a side with an empty record equals a side without one.
        if (pattern->QU > 0) all[Format("pattern {0}", pattern->SSTID)] = std::to_string(pattern->QU);
    }
    for (const auto& item : hero.WE) {
        if (item->IT == static_cast<int>(MainItemType::Gems)) continue;  // they lie in sockets
        const bool isStack = item->IT == static_cast<int>(MainItemType::Items);
        // The place is the name of the entry, so another item at the same place shows up as one
        // changed value.
        all[Format("worn at {0}", item->PK)] =
            Format(isStack ? "item {0}, units {1}" : "item {0}, durability {1}", item->PIID,
                   isStack ? item->TU : item->DUR);
    }
}

/// Of places only the order counts: gaps close when the bag is opened.
void AddItems(Belongings& all, Items items) {
    // Items 17 and 20 may have SEQ 2 and 5 on one side and 1 and 2 on the other: both give "17 20
    // ". The list is a copy, so the caller's order stays.
    std::ranges::stable_sort(items, {}, &Data3::SEQ);
    for (const auto& item : items) {
        // What is not worn gets place 0, even if its record still names another.
        all[Format("item {0}", item->PIID)] =
            Format("kind {0}, units {1}, durability {2}, worn at {3}, experience {4}", item->SIID, item->UN,
                   item->DUR, item->ISE ? item->PK : 0, item->REXP);
        all[Format("order of type {0}", item->IT)] += Format("{0} ", item->PIID);
        for (const auto& skin : *item->WS)
            all[Format("skin {0}", skin->WSID)] = Format("on item {0}, worn {1}", item->PIID, int(skin->IE));
    }
}

void AddLook(Belongings& all, std::int64_t id, int kind, bool isWorn) {
    all[Format("look {0}", id)] = Format("kind {0}, worn {1}", kind, int(isWorn));
}

Belongings ShownByTheGame() {
    const auto& hero = *NetworkManager::PlayerData;
    Belongings all{{"gems", std::to_string(AppState::GemBalance)}};
    AddHero(all, hero);
    Items items;
    for (const auto& [tab, things] : hero.InventoryItemDatas) {
        // A tab may have no list at all, which counts as an empty one.
        for (const auto& item : things ? *things : Items()) {
            if (tab == InventoryTab::Share) {
                all[Format("shared {0}", item->PIID)] = std::to_string(item->SIID);
            } else if (tab == InventoryTab::Avatar) {
                AddLook(all, item->PIID, item->SIID, item->ISE);
            } else {
                // Gathered from the remaining tabs first, because AddItems() needs them together
                // to find their order.
                items.push_back(item);
            }
        }
    }
    AddItems(all, items);
    return all;
}

Belongings KeptByTheServer(const Account& account) {
    const auto& hero = *account.Current();
    Belongings all{{"gems", std::to_string(account.Gems)}};
    // The reply is made for this call alone and lives until AddHero() returns, which keeps copies
    // of the values.
    AddHero(all, *ReplyOf(hero));
    Items items;
    for (const auto& item : hero.Items) items.push_back(ReplyOf(item, hero.Skins));
    AddItems(all, items);
    for (const auto& item : account.SharedItems)
        all[Format("shared {0}", item.Id)] = std::to_string(item.Kind);
    for (const auto& look : hero.Avatars) AddLook(all, look.Id, look.Kind, look.IsWorn);
    return all;
}

}  // namespace

std::string DifferencesTo(const Account& account) {
    auto shown = ShownByTheGame(), kept = KeptByTheServer(account);
    const auto& quests = NetworkManager::Instance->DailyQuestRespondData;
    if (quests && quests->Day == account.Today) {  // else both know that there are new ones
        for (const auto& quest : quests->ITQ)
            if (quest->L != 0)
                shown[Format("quest {0}", quest->SQID)] =
                    Format("kind {0}, progress {1}", quest->ID, quest->Parameter);
        for (const auto& quest : account.Quests)
            if (quest.Place != 0)
                kept[Format("quest {0}", quest.Id)] =
                    Format("kind {0}, progress {1}", quest.Kind, quest.Progress);
    }
    auto all = shown;
    // insert() leaves names that are already there alone. Their values do not matter here: the
    // loop needs each name once, from either side.
    all.insert(kept.begin(), kept.end());
    std::string text;
    for (const auto& [name, value] : all) {
        // What one side lacks appears as ''. Gold of 120 here and 100 there becomes "gold: the
        // game shows '120', the server keeps '100'".
        const auto here = Lookup(shown, name), there = Lookup(kept, name);
        if (here != there)
            text += Format("{0}: the game shows '{1}', the server keeps '{2}'\n", name, here, there);
    }
    return text;
}
