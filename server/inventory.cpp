// What a character owns and wears, and the storage that the characters of an account share.

#include <set>

#include "engine/data/text.h"
#include "game/data/inventory_records.h"
#include "game/data/room_records.h"
#include "game/data/weapon_kinds.h"
#include "rules/equipment.h"
#include "rules/rewards.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/presence.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

// The lowest grade at which an avatar is priced: one of grade 1 sells like grade 3, one of grade 5
// as grade 5.
constexpr int leastGradeOfLooks = 3;

Item& Owned(Character& character, std::int64_t id) {
    auto* item = character.FindItem(id);
    if (!item) throw Refusal(Reason::UnknownItem);
    return *item;
}

bool Is(const Item& item, MainItemType type) { return ItemOf(item.Kind).IT == static_cast<int>(type); }

/// The ids of a request, which must all be there once.
std::vector<std::int64_t> Distinct(std::vector<std::int64_t> ids) {
    // A set drops repeats: 5, 5, 7 leaves two ids for three and is refused before a handler has
    // touched an item.
    if (ids.empty() || std::set(ids.begin(), ids.end()).size() != ids.size())
        throw Refusal(Reason::BadRequest);
    return ids;
}

/// A client forgets by it what it knew before, so this is the moment to join stacks.
InventoryReply TellInventory(Visit& visit) {
    auto& character = visit.PlayedCharacter();
    // This comes before the reply is filled, so that the list shows the stacks as they are after
    // joining.
    if (MayJoinStacks(visit)) JoinStacks(character);
    InventoryReply reply;
    for (const auto& item : character.Items) reply.Items.push_back(ReplyOf(item, character.Skins));
    return reply;
}

/// With what its owner has painted on it.
Shared<ItemRecord> ReplyOfShared(const Account& account, const Item& item) {
    // ShareItems leaves the skins with the character whom SharedFrom names, so they are looked up
    // there. If the account has no such character, the item is told without skins.
    const auto owner = std::ranges::find(account.Characters, item.SharedFrom, &Character::Id);
    return owner == account.Characters.end() ? ReplyOf(item) : ReplyOf(item, owner->Skins);
}

SharedItemsReply TellSharedItems(const Visit& visit) {
    SharedItemsReply reply;
    for (const auto& item : visit.account.SharedItems)
        reply.Items.push_back(ReplyOfShared(visit.account, item));
    return reply;
}

ItemDetailReply TellItem(const Visit& visit, const ItemDetailRequest& request) {
    const auto& character = visit.PlayedCharacter();
    const auto* item = character.FindItem(request.Id);
    if (!item) throw Refusal(Reason::UnknownItem);
    return {.Ide = ReplyOf(*item, character.Skins)};
}

ItemDetailReply TellSharedItem(const Visit& visit, const ItemDetailRequest& request) {
    const auto& items = visit.account.SharedItems;
    const auto item = std::ranges::find(items, request.Id, &Item::Id);
    if (item == items.end()) throw Refusal(Reason::UnknownItem);
    return {.Ide = ReplyOfShared(visit.account, *item)};
}

/// The n-th number is the place of the n-th oldest item of the type.
Respond SaveOrder(Visit& visit, const InventoryOrderRequest& request) {
    std::vector<Item*> items;
    for (auto& item : visit.PlayedCharacter().Items) {
        if (ItemOf(item.Kind).IT == request.IT) items.push_back(&item);
    }
    // The request names no ids, so the order by id alone ties a number to its item. With ids 12,
    // 15 and 20, "3,1,2" puts 12 at place 3, 15 at place 1 and 20 at place 2.
    std::ranges::sort(items, {}, &Item::Id);
    // Empty parts are kept so that "1,,3" still counts as three and is then refused at the part
    // that is no number, instead of shifting the later ones.
    const auto places = Parts(request.S, ',', Empty::Kept);
    if (places.size() != items.size()) throw Refusal(Reason::BadRequest);
    std::set<int> taken;
    for (std::size_t i = 0; i < items.size(); ++i) {
        int place = 0;
        // Places run from 1 to the number of items and none may come twice, so together they fill
        // the range without gaps.
        const bool isPlace = ReadNumber(places[i], place) && place >= 1 && place <= std::ssize(items);
        if (!isPlace || !taken.insert(place).second) throw Refusal(Reason::BadRequest);
        items[i]->Order = place;
    }
    return {};
}

void CheckWearing(const Visit& visit, const Item& item, int place) {
    const auto& character = visit.PlayedCharacter();
    const auto& kind = ItemOf(item.Kind);
    const auto user = KindOf(kind.SubItemType).user;
    // A kind for all classes passes here; any other needs the character's own class.
    if (user != ClassType::All && static_cast<int>(user) != character.Class)
        throw Refusal(Reason::WrongClass);
    if (LevelOf(character) < kind.LV) throw Refusal(Reason::LowLevel);
    // A date that cannot be parsed gives no end, and such an item does not expire. At the very
    // moment of the end it already counts as expired.
    const auto end = DateTime::Parse(item.Expires);
    if (end && *end <= visit.server.Now()) throw Refusal(Reason::Expired);
    // Durability matters only for kinds that wear out; others may have 0 and still be worn.
    const bool isWornOut = kind.UT == UnitType::WearsOut && item.Durability < 1;
    if (!FitsPlace(kind, place) || isWornOut) throw Refusal(Reason::UnfitItem);
}

EquipmentReply Equip(Visit& visit, const EquipmentRequest& request) {
    auto& character = visit.PlayedCharacter();
    const auto room = RoomOf(visit.server, visit.account);
    if (room && room->S != RoomState::Idle) throw Refusal(Reason::InMatch);  // which wears out what he wears
    // The request lists the whole equipment, so everything comes off first and what is not listed
    // stays off. The check for a slot already filled, further down, relies on this too.
    for (auto& item : character.Items) {
        if (!Is(item, MainItemType::Gems)) item.Slot = 0;  // gems lie in sockets
    }
    std::set<int> places;
    int weapons = 0, inHands = 0;
    for (const auto& [id, place] : request.Items) {
        const auto& item = Owned(character, id);
        CheckWearing(visit, item, place);
        // The slots were cleared above, so a filled one means that this id, or another stack of
        // its kind, came earlier in the same request.
        const bool isThereTwice = item.Slot != 0;
        if (isThereTwice || !places.insert(place).second) throw Refusal(Reason::UnfitItem);
        // Two separate counts: one goes by the place, the other by the type of the item, so a
        // weapon at a hand place raises both.
        if (place <= lastHandPlace) ++inHands;
        if (Is(item, MainItemType::Weapons)) ++weapons;
        for (auto& other : character.Items) {  // all stacks of a kind are worn together
            const bool isStack = Is(item, MainItemType::Items) && other.Kind == item.Kind;
            if (other.Id == id || isStack) other.Slot = place;
        }
    }
    // Compared after the loop, when all listed items are counted; the order in which they are
    // listed makes no difference.
    if (weapons > mostWeapons || inHands > mostInHands) throw Refusal(Reason::UnfitItem);
    return {.WE = Worn(character)};
}

DeleteItemsReply Sell(Visit& visit, const DeleteItemsRequest& request) {
    auto& character = visit.PlayedCharacter();
    for (const auto id : Distinct(request.Items)) {
        const auto& item = Owned(character, id);
        if (item.Slot != 0) throw Refusal(Reason::InUse);
        // The price is worked out from the record that clients get, which has to be made while the
        // item is still there.
        const auto reply = ReplyOf(item);
        if (!IsSellable(*reply)) throw Refusal(Reason::UnfitItem);
        character.Gold += SellPrice(*reply);
        character.RemoveItem(id);
    }
    return {.G = character.Gold};
}

DeleteItemsReply SellAvatars(Visit& visit, const DeleteItemsRequest& request) {
    auto& character = visit.PlayedCharacter();
    for (const auto id : Distinct(request.Items)) {
        const auto avatar = std::ranges::find(character.Avatars, id, &OwnedAvatar::Id);
        if (avatar == character.Avatars.end()) throw Refusal(Reason::UnknownItem);
        if (avatar->IsWorn || avatar->IsDefault) throw Refusal(Reason::InUse);
        // SellPrice takes an item's record, so a blank one that carries only the grade stands for
        // the avatar.
        ItemRecord look;
        look.G = std::max(ReplyOf(*avatar)->GR, leastGradeOfLooks);  // as the client counts it
        character.Gold += SellPrice(look);
        character.Avatars.erase(avatar);
    }
    return {.G = character.Gold};
}

Respond Repair(Visit& visit, const RepairItemsRequest& request) {
    auto& character = visit.PlayedCharacter();
    for (const auto id : Distinct(request.Items)) {
        auto& item = Owned(character, id);
        const auto reply = ReplyOf(item);
        if (reply->UT != UnitType::WearsOut) throw Refusal(Reason::UnfitItem);
        reply->CalculateItemEnhanceLevel();
        // Each item is paid for on its own from what the earlier ones have left, and its
        // durability is restored only after PayGold has not refused.
        PayGold(character, RepairPrice(*reply));
        item.Durability = 100;
    }
    return {};
}

ShareItemsReply ShareItems(Visit& visit, const ShareItemsRequest& request) {
    auto& account = visit.account;
    auto& character = visit.PlayedCharacter();
    if (LevelOf(character) < Settings().LOFSI) throw Refusal(Reason::LowLevel);
    for (const auto id : Distinct(request.Items)) {
        auto& item = Owned(character, id);
        if (item.Slot != 0 || item.IsDefault) throw Refusal(Reason::InUse);
        if (!IsShareable(ItemOf(item.Kind))) throw Refusal(Reason::UnfitItem);
        // Counted up before comparing: with a limit of 3 the third item passes and the fourth is
        // refused. The count belongs to the character, not to the request.
        if (++character.ItemsShared > Settings().NSPD) throw Refusal(Reason::CannotDoNow);
        // The storage has one limit for items of all types together, unlike the bag, where
        // TakeBack counts each type by itself.
        if (account.SharedItems.size() >= slotsOfATab) throw Refusal(Reason::InventoryFull);
        // The fee depends on the grade. It is taken after the other checks, so an item that they
        // refuse costs nothing.
        PayGold(character, Settings().SIC.at(ItemOf(item.Kind).G));
        // Set before the copy is made, because ReplyOfShared and MoveSkins find the owner of the
        // skins by it in the storage.
        item.SharedFrom = character.Id;
        account.SharedItems.push_back(item);
        // Only the item leaves the character. Its skins stay in the character's list until
        // somebody else takes the item back.
        std::erase_if(character.Items, [id](const Item& other) { return other.Id == id; });
    }
    return {.G = character.Gold};
}

/// The skins that a character has made for an item go with it.
void MoveSkins(Account& account, const Item& item, Character& to) {
    const auto from = std::ranges::find(account.Characters, item.SharedFrom, &Character::Id);
    // Whoever takes back his own item has the skins already. Returning here also keeps the loop
    // below from adding to the very list that it walks through.
    if (from == account.Characters.end() || from->Id == to.Id) return;
    const auto isOfItem = [&](const WeaponSkinRecord& skin) { return skin.PIID == item.Id; };
    // Works on copies: PID is changed to the new character, while PIID still names the item, whose
    // id stays the same in the storage. The originals are erased afterwards.
    for (auto skin : from->Skins) {
        skin.PID = to.Id;
        if (isOfItem(skin)) to.Skins.push_back(skin);
    }
    std::erase_if(from->Skins, isOfItem);
}

TakeBackItemsReply TakeBack(Visit& visit, const TakeBackItemsRequest& request) {
    auto& items = visit.account.SharedItems;
    auto& character = visit.PlayedCharacter();
    if (LevelOf(character) < Settings().LOFRI) throw Refusal(Reason::LowLevel);
    TakeBackItemsReply reply;
    for (const auto id : Distinct(request.Items)) {
        const auto shared = std::ranges::find(items, id, &Item::Id);
        if (shared == items.end()) throw Refusal(Reason::UnknownItem);
        const auto type = ItemOf(shared->Kind).IT;
        // Room is counted for each type, and anew for each id, so items taken back earlier in this
        // request count as well.
        const auto ofType = std::ranges::count_if(
            character.Items, [&](const Item& item) { return ItemOf(item.Kind).IT == type; });
        if (ofType >= slotsOfATab) throw Refusal(Reason::InventoryFull);
        // Has to run before SharedFrom is cleared, which names the character to take the skins
        // from, and before the reply, which reads them from the new owner.
        MoveSkins(visit.account, *shared, character);
        shared->SharedFrom = 0;
        // It goes behind the others of its type: with 4 there already it gets place 5.
        shared->Order = static_cast<int>(ofType) + 1;
        character.Items.push_back(*shared);
        reply.Items.push_back(ReplyOf(*shared, character.Skins));
        // Erased last, since the lines above still read the item through this iterator.
        items.erase(shared);
    }
    return reply;
}

}  // namespace

void AddInventoryRequests(RequestTable& requests) {
    requests.Add(NetworkKey::Inventory, TellInventory);
    requests.Add(NetworkKey::SharedItems, TellSharedItems);
    requests.Add(NetworkKey::ItemDetail, TellItem);
    requests.Add(NetworkKey::SharedItemDetail, TellSharedItem);
    requests.Add(NetworkKey::InventoryOrder, SaveOrder);
    requests.Add(NetworkKey::Equipment, Equip);
    requests.Add(NetworkKey::DeleteItems, Sell);
    // In spite of its key this request sells avatars; it does not touch the shared storage.
    requests.Add(NetworkKey::DeleteSharedItems, SellAvatars);
    requests.Add(NetworkKey::RepairItems, Repair);
    requests.Add(NetworkKey::ShareItems, ShareItems);
    requests.Add(NetworkKey::TakeBackItems, TakeBack);
}
