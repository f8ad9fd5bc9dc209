/*
 * Puts goods and money into a player's account and takes them out again. Give opens boxes first
 * and then decides for the whole lot: either all of it goes to the played character and his
 * account, or all of it goes into one mail. Paying and using up throw a Refusal if there is too
 * little. They work on the account of a visit, which is dropped when that happens, so they need
 * not undo what they have begun.
 */
#include "server/goods.h"

#include "game/data/ranking_records.h"
#include "rules/bag.h"
#include "rules/outfits.h"
#include "rules/rewards.h"
#include "server/game_server.h"
#include "server/presence.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr std::size_t mostMails = 100;

// Tells what takes up places in the bag. Money, weapon skins and kinds that are not in the item
// table do not.
bool IsInInventory(const Gift& gift) {
    return gift.Kind != goldKind && gift.Kind != gemKind && FindItem(gift.Kind) &&
           !GameData::WeaponSkinDatas.contains(gift.Kind);
}

int CountOf(const Character& character, int type) {
    return static_cast<int>(std::ranges::count_if(
        character.Items, [&](const Item& item) { return ItemOf(item.Kind).IT == type; }));
}

void GiveItem(Visit& visit, Character& character, const Gift& gift, Goods& goods) {
    const auto& kind = ItemOf(gift.Kind);
    const bool isStack = kind.UT == UnitType::Counted;
    // Thirty units of a counted kind become one entry of 30; three of any other kind become three
    // entries of 1.
    for (int i = 0; i < (isStack ? 1 : gift.Units); ++i) {
        // Searched anew in each round, because push_back may move the items and leave an earlier
        // iterator dangling.
        const auto same = std::ranges::find(character.Items, gift.Kind, &Item::Kind);
        // A new stack is not added to an existing one of its kind, but takes over its slot;
        // JoinStacks merges them later. The order number puts it at the end of its tab: with 4
        // items there it gets 5.
        character.Items.push_back({.Id = visit.account.NextId(),
                                   .Kind = gift.Kind,
                                   .Units = isStack ? gift.Units : 1,
                                   .Slot = isStack && same != character.Items.end() ? same->Slot : 0,
                                   .Order = CountOf(character, kind.IT) + 1,
                                   .IsNew = true});
        goods.items.push_back(ReplyOf(character.Items.back()));
    }
}

void GiveLook(Visit& visit, Character& character, int outfit, Goods& goods) {
    const auto* worn = character.WornAvatar();
    const int look = worn ? FittingLook(outfit, worn->Kind) : outfit;
    // A look he already has is not given twice, and the reply then does not mention it.
    if (std::ranges::find(character.Avatars, look, &OwnedAvatar::Kind) != character.Avatars.end()) return;
    character.Avatars.push_back({.Id = visit.account.NextId(), .Kind = look, .IsNew = true});
    goods.avatars.push_back(ReplyOf(character.Avatars.back()));
}

void GivePattern(Character& character, const Gift& gift, Goods& goods) {
    auto& textures = character.SkinTextures;
    auto known = std::ranges::find(textures, gift.Kind, &SkinTextureRecord::SSTID);
    if (known == textures.end()) {
        const int grade = GameData::WeaponSkinDatas.at(gift.Kind)->grade;
        // Inserting makes the old iterator invalid, so the one that insert returns has to be used
        // from here on.
        known = textures.insert(known, {.SSTID = gift.Kind, .GR = grade, .PID = character.Id});
    }
    known->QU += gift.Units;
    // A copy made after the addition, so the reply states the new total and not just what was
    // added.
    goods.textures.push_back(Share(*known));
}

}  // namespace

// Amounts of zero or less are left out, so the result may be empty.
std::vector<Gift> Money(int gold, int gems) {
    std::vector<Gift> gifts;
    if (gold > 0) gifts.push_back({goldKind, gold});
    if (gems > 0) gifts.push_back({gemKind, gems});
    return gifts;
}

std::vector<Shared<PrizeRecord>> PrizeLines(const std::vector<Gift>& money) {
    std::vector<Shared<PrizeRecord>> lines;
    for (const auto& gift : money) {
        const auto& item = ItemOf(gift.Kind);
        lines.push_back(Share(PrizeRecord{.itemId = gift.Kind,
                                          .itemType = item.IT,
                                          .subType = item.IST,
                                          .unitType = item.UT,
                                          .unit = gift.Units,
                                          .resource = gift.Kind}));
    }
    return lines;
}

bool IsCrate(int kind) { return ItemOf(kind).SubItemType == SubItemType::Gacha_Box; }

// Goes one level deep: a box that comes out of a box stays closed.
std::vector<Gift> Unpack(const std::vector<Gift>& gifts) {
    std::vector<Gift> contents;
    for (const auto& gift : gifts) {
        const auto box = Tables().boxes.find(gift.Kind);
        if (box == Tables().boxes.end()) {
            contents.push_back(gift);
        } else if (!IsCrate(gift.Kind)) {
            // The contents are fixed, so they are multiplied: 2 boxes with 5 units of something
            // give 10.
            for (const auto& content : box->second)
                contents.push_back({content->SID, content->UN * gift.Units});
        } else {
            // Every crate is drawn for on its own, so two of a kind may hold different things.
            for (int i = 0; i < gift.Units; ++i) {
                const auto content = OpenBox(Tables(), gift.Kind);
                contents.push_back({content->SID, content->UN});
            }
        }
    }
    return contents;
}

// Counts as GiveItem adds: a stack needs one new place even if there is one of its kind already,
// anything else one place per unit. With 4 items in a tab, three single things and one stack make
// 8, which may just equal slotsOfATab.
bool HasRoomFor(const Character& character, const std::vector<Gift>& gifts) {
    OrderedMap<int, int> added;  // by main type
    for (const auto& gift : gifts) {
        if (IsInInventory(gift))
            added[ItemOf(gift.Kind).IT] += ItemOf(gift.Kind).UT == UnitType::Counted ? 1 : gift.Units;
    }
    return std::ranges::all_of(added, [&](const auto& entry) {
        return CountOf(character, entry.first) + entry.second <= slotsOfATab;
    });
}

Goods Give(Visit& visit, const std::vector<Gift>& packed) {
    // Opened before the room is checked, since it is the contents that need it. If they go by
    // mail, the mail holds what was drawn and not the crate.
    const auto gifts = Unpack(packed);
    auto& character = visit.PlayedCharacter();
    // Decided before anything is given. One full tab is enough to send the whole lot by mail, gold
    // and gems included.
    Goods goods{.isInMail = !HasRoomFor(character, gifts)};
    std::vector<Gift> left;
    for (const auto& gift : gifts) {
        if (goods.isInMail) {
            left.push_back(gift);
        } else if (gift.Kind == goldKind) {
            character.Gold += gift.Units;
        } else if (gift.Kind == gemKind) {
            visit.account.Gems += gift.Units;
        } else if (IsInInventory(gift)) {
            GiveItem(visit, character, gift, goods);
        } else if (GameData::AvatarDatas.contains(gift.Kind)) {
            GiveLook(visit, character, gift.Kind, goods);
        } else {
            GivePattern(character, gift, goods);
        }
    }
    if (!left.empty()) SendMail(visit, "Mail_title_9", "Mail_content_9", std::move(left));
    return goods;
}

void SendMail(Visit& visit, std::string title, std::string content, std::vector<Gift> gifts) {
    auto& mails = visit.account.Mails;
    if (mails.size() >= mostMails) {
        const auto isDone = [](const Mail& mail) { return mail.Gifts.empty() || mail.IsReceived; };
        // New mails are added at the end, so the first match is the oldest one with nothing left
        // to collect. If there is none, no mail goes and the list grows beyond mostMails, so that
        // no gift is lost.
        const auto oldest = std::ranges::find_if(mails, isDone);
        if (oldest != mails.end()) mails.erase(oldest);
    }
    mails.push_back({.Id = visit.account.NextId(),
                     .Sent = visit.server.Now(),
                     .Title = std::move(title),
                     .Content = std::move(content),
                     .Gifts = std::move(gifts)});
}

void PayGold(Character& character, std::int64_t price) {
    // A negative price would add gold instead of taking it. Having exactly the price is enough.
    if (price < 0 || character.Gold < price) throw Refusal(Reason::CannotPay);
    character.Gold -= price;
}

void PayGems(Account& account, std::int64_t price) {
    if (price < 0 || account.Gems < price) throw Refusal(Reason::CannotPay);
    account.Gems -= price;
}

void CloseGaps(Character& character) {
    OrderedMap<int, std::vector<BagPlace>> tabs;  // by main type
    // Holds pointers to the order numbers, through which the call below renumbers each tab. The
    // list of items must not grow or shrink until that is done.
    for (auto& item : character.Items) tabs[ItemOf(item.Kind).IT].push_back({item.Id, &item.Order});
    for (const auto& [type, things] : tabs) CloseGaps(things);
}

// Merges counted stacks of the same kind into the first of them, which keeps its id and slot: 10
// and 5 become one of 15. The ids of the others cease to exist. Their places are empty afterwards,
// hence the call of CloseGaps.
void JoinStacks(Character& character) {
    std::vector<Item> joined;
    for (auto& item : character.Items) {
        const auto same = std::ranges::find(joined, item.Kind, &Item::Kind);
        const bool isStack = ItemOf(item.Kind).UT == UnitType::Counted;
        if (isStack && same != joined.end()) {
            same->Units += item.Units;
        } else {
            joined.push_back(std::move(item));
        }
    }
    character.Items = std::move(joined);
    CloseGaps(character);
}

// Not while he is in a room or his account still notes one for a match, since joining does away
// with item ids.
bool MayJoinStacks(const Visit& visit) {
    return !RoomOf(visit.server, visit.account) && !visit.account.Match.Room;
}

void UseUp(Character& character, int kind, int units) {
    std::vector<Item*> stacks;
    for (auto& item : character.Items) {
        if (item.Kind == kind) stacks.push_back(&item);
    }
    std::ranges::sort(stacks, {}, &Item::Id);  // as clients count it
    // Empties one stack before it turns to the next: 6 units from stacks of 4 and 10 take 4 and 2,
    // and leave 8 in the second.
    for (auto* stack : stacks) {
        const int used = std::min(stack->Units, units);
        stack->Units -= used;
        units -= used;
    }
    // Known only after the stacks have been reduced, so a caller must not catch this and go on
    // with the same character.
    if (units > 0) throw Refusal(Reason::NoMaterial);
    // Has to come last, because erasing moves the items to which the pointers in stacks lead.
    std::erase_if(character.Items, [](const Item& item) { return item.Units <= 0; });
}
