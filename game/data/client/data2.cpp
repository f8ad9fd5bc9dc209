/*
 * Keeps the gear, skins, skills, level and star road of a character consistent as server records
 * and match results come in. Room players are built by OfRoomPlayer from short texts and get their
 * weapon values later by request, while Initialize prepares a full record and takes its values as
 * present. WE holds what is worn and InventoryItemDatas what is owned, by tab; both may hold
 * separate objects with the same PIID, so changes have to reach both. WST lists the skins in use.
 * The road methods compare star points with the claimed tiers to decide whether the indicator
 * lights up.
 */
#include "game/data/data2.h"

#include <numeric>

#include "engine/data/text.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/save_load_data.h"
#include "game/core/session_data.h"
#include "game/data/game_data.h"
#include "game/data/inventory_records.h"
#include "game/data/match_result_records.h"
#include "game/data/progress.h"
#include "game/data/ranking_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"

namespace {

// Worn weapons count up from 1, so these slots stay apart from theirs as long as fewer than ten
// weapons are worn. Rings go on with 11, 12 and so forth.
constexpr int wingSlot = 10;
constexpr int firstRingSlot = 11;

using Items = std::vector<Shared<ItemRecord>>;
using Skins = std::vector<Shared<WeaponSkinRecord>>;

// Gives the first match or null. The list must hold no null entries, since each one is read on the
// way.
Shared<ItemRecord> FindItem(const Items& items, std::int64_t instanceId) {
    const auto found = std::ranges::find(items, instanceId, [](const auto& item) { return item->PIID; });
    return found == items.end() ? nullptr : *found;
}

// "5|100|77" and the like; none when it holds something else
std::optional<std::vector<std::int64_t>> Numbers(std::string_view text) {
    std::vector<std::int64_t> numbers;
    for (const auto part : Parts(text, '|')) {
        // The list grows by a zero that ReadKey then fills. One unreadable part, as in "5|x|77",
        // discards the whole list.
        if (!ReadKey(part, numbers.emplace_back())) return {};
    }
    return numbers;
}

// An item that the text of a room player names; none when nobody knows it.
Shared<ItemRecord> WornItem(std::string_view text, MainItemType type, int slot) {
    const auto numbers = Numbers(text);
    if (!numbers || numbers->size() < 2) return {};
    const auto id = (*numbers)[0], experience = (*numbers)[1];
    if (!std::in_range<int>(experience) || !GameData::ItemIconDatas.contains(id)) return {};
    const bool isWeapon = type == MainItemType::Weapons;
    // For a weapon "5|100|77" means item 5 with experience 100 and instance 77, and "5|100" gives
    // instance 0. Other kinds get -1 whatever the text holds, so their PIID can't tell two of them
    // apart.
    const std::int64_t instance = !isWeapon ? -1 : numbers->size() > 2 ? numbers->back() : 0;
    return Share<ItemRecord>(
        ItemRecord(static_cast<int>(id), static_cast<int>(experience), instance, type, slot));
}

bool HasRoadReward(const CharacterRecord& hero) {
    const auto road = GameData::VarnokRoadRewardDatas.find(hero.CID);
    // A tier waits when its stars are reached and it has not been received. With tiers at 10, 20
    // and 30, 25 stars and 10 received, the one at 20 waits.
    const auto waits = [&](const auto& tier) {
        return tier->VarnokStar <= hero.VarnokStarPoint &&
               std::ranges::count(hero.VarnokStarRewardReceived, tier->VarnokStar) == 0;
    };
    return road != GameData::VarnokRoadRewardDatas.end() && std::ranges::any_of(road->second, waits);
}

/// Lost stars take along what nobody has fetched, and its dot.
void ShowRoadDot(const CharacterRecord& hero, bool isNewReward) {
    auto& isShown = SaveLoadData::Data.Indicator(hero.Id).IsShowIndicatorVarnokRoad;
    // Without a new reward the dot can go out but not light up: one that is off stays off even
    // while an older reward waits.
    isShown = isNewReward || (isShown && HasRoadReward(hero));
}

}  // namespace

// The order counts: WearItems collects the ids that StartWeaponInformation requests and the
// weapons that the skins are attached to, and UpdateData sets the name that goes into its error
// log.
Shared<CharacterRecord> Data2::OfRoomPlayer(const RoomPlayerRecord& player) {
    auto character = Share<CharacterRecord>();
    character->WearItems(player);
    character->AV->SAI = player.AVI;
    character->UpdateData(player);
    character->StartWeaponInformation();
    character->WST = player.LWS;
    for (const auto& skin : character->WST) {
        if (const auto weapon = FindItem(character->WE, skin->PIID)) weapon->AddWeaponSkin(skin);
    }
    return character;
}

void Data2::WearItems(const RoomPlayerRecord& player) {
    for (const auto text : Parts(player.WE, ',')) {
        // The slot follows from the weapons taken so far, so an unknown one leaves no gap: if the
        // second of three is skipped, the others get slots 1 and 2.
        const auto weapon = WornItem(text, MainItemType::Weapons, static_cast<int>(WE.size()) + 1);
        if (!weapon) continue;
        WE.push_back(weapon);
        weaponIds_.push_back(weapon->SIID);
    }
    if (player.SIW > 0 && GameData::ItemIconDatas.contains(player.SIW)) {
        WE.push_back(Share(ItemRecord(player.SIW, 0, -1, MainItemType::Wings, wingSlot)));
        // The wings' values are requested along with those of the weapons. Rings stay out of
        // weaponIds_, so none are requested for them.
        weaponIds_.push_back(player.SIW);
    }
    int slot = firstRingSlot;
    for (const auto text : Parts(player.SIR, ',')) {
        if (const auto ring = WornItem(text, MainItemType::Rings, slot)) {
            WE.push_back(ring);
            ++slot;
        }
    }
}

// A match needs the values of the weapons at once.
void Data2::StartWeaponInformation() {
    // With no ids there is nothing to wait for. Success lets TryGetInfoAllWeapon answer at once
    // instead of requesting an empty list.
    if (weaponIds_.empty()) {
        FirebaseManager::LogError("WeaponsSIID null", N);
        GetDataWeaponStatus = WeaponInfoLoadState::Success;
    } else if (SceneState::CurrentSceneType == SceneType::Gameplay) {
        RequestWeaponInformation(0);
    } else {
        // Outside a match the request waits until somebody calls TryGetInfoAllWeapon.
        GetDataWeaponStatus = WeaponInfoLoadState::NotYet;
    }
}

void Data2::RequestWeaponInformation(float delay) {
    GetDataWeaponStatus = WeaponInfoLoadState::Getting;
    // The weak pointer keeps a pending request from holding the character alive. A reply that
    // comes after its end is dropped.
    const auto done = [character = weak_from_this()](bool success, const Shared<ItemKindsReply>& reply) {
        if (const Shared<CharacterRecord> still = character.lock())
            still->GetDataAllWeaponDone(success, reply);
    };
    AppState::Current->RequestItemInfo(weaponIds_, delay, {AppState::Current, done});
}

// Answers at once when the values are there, otherwise queues the callback. Callers that come
// during a request share its reply, and after a failure the next call tries again. The character
// must be owned by a Shared, or shared_from_this throws.
void Data2::TryGetInfoAllWeapon(Callback<bool, Shared<CharacterRecord>> callback, float delay) {
    const Shared<CharacterRecord> self = shared_from_this();
    if (GetDataWeaponStatus != WeaponInfoLoadState::Getting && weaponIds_.empty()) {
        GetDataWeaponStatus = WeaponInfoLoadState::Success;
    }
    if (GetDataWeaponStatus == WeaponInfoLoadState::Success) return callback(true, self);
    // Queued before the request starts, so that even an immediate reply would reach this callback.
    onWeaponInformation_.Add(std::move(callback));
    if (GetDataWeaponStatus != WeaponInfoLoadState::Getting) RequestWeaponInformation(delay);
}

void Data2::GetDataAllWeaponDone(bool success, const Shared<ItemKindsReply>& reply) {
    GetDataWeaponStatus = success ? WeaponInfoLoadState::Success : WeaponInfoLoadState::Failed;
    if (success) {
        for (const auto& information : reply->LI) {
            for (const auto& item : WE) {
                // Values belong to a kind of item, so every worn item of that kind takes them, not
                // just the first.
                if (item->ResourceAssetId != information->SIID) continue;
                // Clearing the flag makes UpdateSecondaryInformation take over the item's types as
                // well and run Initialize, which replaces the provisional subtype from the room
                // text. G is set here because that method doesn't copy it.
                item->IsGetPrimaryInformation = false;
                item->G = information->G;
                item->UpdateSecondaryInformation(*information);
            }
        }
    }
    // The list is emptied before the calls, so a callback that asks again joins a new list. The
    // status is already set by then, so after a failure such a call starts a fresh request.
    std::exchange(onWeaponInformation_, {})(success, shared_from_this());
}

void Data2::UpdateScoreLastBattle(const RoomPlayerRecord& player) {
    HighestLastRank = player.HighestLastRank;
    TI = player.TI;
    SR = player.SR;
    if (SessionData::PlayerData.get() != this) HP = player.HP;  // with what he wears; the own sheet adds that
    VarnokStarPoint = player.VarnokStarPoint;
    // A new record replaces the old one, so fields that are not set here return to their defaults
    // and holders of the previous score keep its numbers.
    ScoreLastBattle = Share<ScoreRecord>();
    ScoreLastBattle->K = player.NK;
    ScoreLastBattle->D = player.ND;
    ScoreLastBattle->A = player.NA;
    ScoreLastBattle->MP = player.KP + player.CP + player.OP + player.MP;
}

void Data2::UpdateData(const RoomPlayerRecord& player) {
    N = player.N;
    CID = player.CID;
    IsBot = player.SX == RoomPlayerRecord::bot;
    // The level is worked out again only if the experience text could be read.
    if (ReadNumber(player.EP, E)) CalculateCharacterLevel_BinarySearch();
    UpdateScoreLastBattle(player);
}

void Data2::Initialize() {
    CalculateCharacterLevel_BinarySearch();
    InventoryItemDatas.clear();
    for (const auto& tab : ValuesOf<InventoryTab>()) {
        // Every tab gets an empty list, so later lookups find a list and not null.
        InventoryItemDatas[static_cast<InventoryTab>(tab.value)] = Share<Items>();
    }
    NumberInventorySlotActive = {{InventoryTab::Weapons, WS}, {InventoryTab::Items, IS},
                                 {InventoryTab::Avatar, AS},  {InventoryTab::Wings, WIS},
                                 {InventoryTab::Rings, RIS},  {InventoryTab::Gems, GS},
                                 {InventoryTab::Share, SS}};
    // Stands for star points not yet known, until a reply or a score brings them.
    VarnokStarPoint = -1;

    const auto slot = [](const auto& entry) { return entry->PK; };
    std::ranges::sort(SE, {}, slot);
    Skills.clear();
    TotalSkillPointRemain = SP;
    const auto& costs = RemoteConfigManager::Config->SPUC;
    for (const auto& skill : SE) {
        Skills[skill->SID] = skill;
        // A skill at level n has cost the first n entries. With costs 1, 2 and 3, level 2 has
        // taken 3 points, so 10 points leave 7. The clamp makes negative levels free and keeps
        // levels beyond the table from reading past its end.
        const auto paid = std::clamp<std::size_t>(std::max(skill->LV, 0), 0, costs.size());
        TotalSkillPointRemain -= std::accumulate(costs.begin(), costs.begin() + paid, 0);
    }

    std::ranges::sort(WE, {}, slot);
    for (const auto& item : WE) {
        item->IsGetSecondaryInformation = true;
        item->Initialize();
    }
    // Runs over a copy, since AddWeaponSkin erases from WST and appends to it. It comes after the
    // items' Initialize; the inventory is still empty here, so only worn weapons receive skins.
    for (const auto& skin : Skins(WST)) AddWeaponSkin(skin);
    GetDataWeaponStatus = WeaponInfoLoadState::Success;
}

void Data2::CalculateCharacterLevel_BinarySearch() {
    // Until the tables are loaded the character counts as level 1 with no next level, and
    // CurrentExp holds the whole experience. The real level needs another call afterwards.
    if (GameData::IsInitialized != DataLoadState::Success) {
        IsMaxCharacterLevel = true;
        CurrentExp = E;
        CurrentCharacterLevel = 1;
        return;
    }
    const auto progress = ProgressOn(GameData::ExpCharacterDatas, E);
    // Steps count from 0 and levels from 1, so step 4 is level 5.
    CurrentCharacterLevel = progress.step + 1;
    IsMaxCharacterLevel = progress.isLast;
    CurrentExp = progress.gained;
    TargetExpNextLevel = progress.span;
}

// Gives the skin to both the owned and the worn weapon, as these may be separate objects. Only a
// skin in use goes on into WST, where it takes the place of the first entry for the same weapon.
// Null is ignored.
void Data2::AddWeaponSkin(const Shared<WeaponSkinRecord>& skin) {
    if (!skin) return;
    const auto& weapons = InventoryItemDatas[InventoryTab::Weapons];
    if (const auto owned = weapons ? FindItem(*weapons, skin->PIID) : nullptr) owned->AddWeaponSkin(skin);
    if (const auto worn = FindItem(WE, skin->PIID)) worn->AddWeaponSkin(skin);
    if (!skin->IE) return;
    const auto old = std::ranges::find(WST, skin->PIID, [](const auto& other) { return other->PIID; });
    if (old != WST.end()) WST.erase(old);
    WST.push_back(skin);
}

void Data2::RemoveWeaponSkin(std::int64_t itemId, std::int64_t skinId) {
    // With -1 the weapon's entry leaves WST, provided there is exactly one, and the weapon's own
    // list stays as it is. Any other id does the reverse: it is taken from the owned weapon's
    // list, and WST stays.
    if (skinId == -1) {
        const auto isOfItem = [itemId](const auto& skin) { return skin->PIID == itemId; };
        if (std::ranges::count_if(WST, isOfItem) == 1) std::erase_if(WST, isOfItem);
        return;
    }
    const auto& weapons = InventoryItemDatas[InventoryTab::Weapons];
    const auto weapon = weapons ? FindItem(*weapons, itemId) : nullptr;
    if (!weapon || !weapon->WS) return;
    const auto skin = std::ranges::find(*weapon->WS, skinId, [](const auto& other) { return other->WSID; });
    if (skin != weapon->WS->end()) weapon->WS->erase(skin);
}

// Makes the worn weapons follow WST: the skin listed there is marked as in use and the others of
// that weapon are not.
void Data2::UpdateWeaponSkinList() {
    for (const auto& skin : WST) {
        const auto item = FindItem(WE, skin->PIID);
        if (!item) continue;
        if (!item->WS) item->WS = Share<Skins>();
        skin->IE = true;
        for (const auto& other : *item->WS) {
            // Compares ids and not objects, so another record of the same skin keeps its mark.
            if (other->WSID != skin->WSID) other->IE = false;
        }
        item->AddWeaponSkin(skin);
        // Passing the item to itself brings in no new values, but notifies its listeners and has
        // its data worked out again with the skin just added.
        item->UpdateSecondaryInformation(*item);
        item->ChangeWeaponSkinCallBack(skin);
    }
}

void Data2::UpdateStats(const ScoreRecord& score) {
    AddGold(score.G);
    E += score.EXP;
    SP = static_cast<std::int16_t>(SP + score.SP);
    // Only the gain is added, as the points already spent on skills don't change here. Initialize
    // does the full count.
    TotalSkillPointRemain += score.SP;
    CalculateCharacterLevel_BinarySearch();
    VarnokStarPoint = score.LS;
    const int tier = GameData::GetVarnokRoadIndex(CID, score.LS);
    // Must be decided before the index is overwritten. Going from tier 2 to an unclaimed tier 3 is
    // a new reward; after a fall back to 2, reaching 3 again counts once more if it is still
    // unclaimed.
    const bool isReward = IndexVarnokStarPassed < tier && !IsRoadTierClaimed(tier);
    IndexVarnokStarPassed = tier;  // who loses stars goes back
    ShowRoadDot(*this, isReward);
}

bool Data2::IsRoadTierClaimed(int tier) const {
    const auto road = GameData::VarnokRoadRewardDatas.find(CID);
    // An index outside the road, or a class without one, counts as not claimed.
    if (road == GameData::VarnokRoadRewardDatas.end() || tier < 0 || tier >= std::ssize(road->second))
        return false;
    return std::ranges::count(VarnokStarRewardReceived, road->second[tier]->VarnokStar) > 0;
}

void Data2::AddGold(std::int64_t amount) {
    if (amount == 0) return;
    G += amount;
    const bool isSpent = amount < 0;
    FirebaseManager::LogEvent(isSpent ? "spend_gold" : "earn_gold",
                              (isSpent ? "Spend_Gold_class_" : "Earn_Gold_class_") + std::to_string(CID),
                              isSpent ? -amount : amount);
}

void Data2::UpdateVarnoksStarPoint() {
    const auto reply = SessionData::Current->StarPointRespondData;
    VarnokStarPoint = reply->P;
    IndexVarnokStarPassed = GameData::GetVarnokRoadIndex(CID, reply->P);
    // The reply brings the whole list, so the old one goes first. It has to be refilled before
    // IsRoadTierClaimed is asked below.
    VarnokStarRewardReceived.clear();
    for (const auto text : Parts(reply->R, ',')) {
        if (int stars = 0; ReadKey(text, stars)) VarnokStarRewardReceived.push_back(stars);
    }
    // The comparison uses the index in the save data and not the character's own, so a tier is
    // announced once: with 2 saved and 3 reached the dot lights and 3 is saved, and the same reply
    // again brings nothing new.
    auto& shownIndex = SaveLoadData::Data.LastIndexVarnokStarPassed;
    const bool isReward = shownIndex < IndexVarnokStarPassed && !IsRoadTierClaimed(IndexVarnokStarPassed);
    if (isReward) shownIndex = IndexVarnokStarPassed;
    ShowRoadDot(*this, isReward);
}

void Data2::AddNewItemsToInventory(const Items& items, bool initialise) {
    // Works on a copy, because the caller may pass one of the character's own lists, which would
    // change during the loop.
    for (const auto& item : Items(items)) AddNewItemToInventory(item, initialise);
}

void Data2::AddNewItemToInventory(const Shared<ItemRecord>& item, bool initialise) {
    // Initialize sets the InventoryTab used below. Without it, the caller must have set the tab
    // already.
    if (initialise) item->Initialize();
    auto& tab = InventoryItemDatas[item->InventoryTab];
    if (!tab) tab = Share<Items>();
    tab->push_back(item);
    auto& indicators = SaveLoadData::Data.Indicator(Id);
    indicators.IsShowIndicatorInventory = true;
    auto& tabs = indicators.IsShowIndicatorInventoryTab;
    if (std::ranges::count(tabs, item->InventoryTab) == 0) tabs.push_back(item->InventoryTab);
    if (item->ISE) UpdateWornItems();
}

// Refreshes the worn items from the owned ones: consumables are matched by kind, since stacks come
// and go, and everything else by instance.
void Data2::UpdateWornItems() {
    for (auto& worn : WE) {
        const auto& owned = InventoryItemDatas[worn->InventoryTab];
        if (!owned) continue;
        if (worn->MainItemType == MainItemType::Items) {
            if (std::ranges::count(*owned, worn->SIID, &ItemRecord::SIID) == 0) {
                // Only marked here and erased after the loop, since erasing now would upset the
                // iteration.
                worn = nullptr;  // it is used up
                continue;
            }
            Items stacks;
            std::ranges::copy_if(*owned, std::back_inserter(stacks),
                                 [&](const auto& each) { return each->SIID == worn->SIID && each->ISE; });
            if (stacks.empty()) continue;
            std::ranges::sort(stacks, {}, &ItemRecord::PIID);
            stacks[0]->PK = worn->PK;
            // Reset first, as the sum of an earlier pass may still be there. Equipped stacks of 3
            // and 5 give 8, held by the one with the lowest PIID.
            stacks[0]->TU = 0;
            for (const auto& stack : stacks) stacks[0]->TU += stack->UN;
            // The worn entry is a copy, so later changes to it leave the stack in the inventory
            // alone.
            worn = stacks[0]->MakeCopy();
        } else if (const auto kept = FindItem(*owned, worn->PIID)) {
            // Only what wears off or grows is copied; the two calls below then work out the
            // remaining time and level from it.
            worn->DUR = kept->DUR;
            worn->ED = kept->ED;
            worn->REXP = kept->REXP;
            worn->UpdateExpiredDayRemain();
            worn->CalculateItemEnhanceLevel();
        }
    }
    std::erase(WE, nullptr);
}

// Takes QU as the new total and returns the gain: 3 owned and 5 in the record leaves 5 and returns
// 2. Null gains nothing.
int Data2::AddNewSkinText(const Shared<SkinTextureRecord>& skinTexture) {
    if (!skinTexture) return 0;
    const auto owned =
        std::ranges::find(ST, skinTexture->SSTID, [](const auto& other) { return other->SSTID; });
    if (owned == ST.end()) {
        ST.push_back(skinTexture);
        return skinTexture->QU;
    }
    return skinTexture->QU - std::exchange((*owned)->QU, skinTexture->QU);
}

// Here QU is an amount to add, unlike in AddNewSkinText: 3 owned and 5 added makes 8. A texture
// that is new joins the list as the passed record itself, so later additions change that record
// too.
void Data2::AddNewsSkinText(const std::vector<Shared<SkinTextureRecord>>& skinTextures) {
    for (const auto& added : skinTextures) {
        const auto owned =
            std::ranges::find(ST, added->SSTID, [](const auto& other) { return other->SSTID; });
        if (owned == ST.end()) {
            ST.push_back(added);
        } else {
            (*owned)->QU += added->QU;
        }
    }
}
