// Skills, enhanced items and gems.

#include <set>

#include "engine/data/format.h"
#include "engine/data/random.h"
#include "game/data/character_records.h"
#include "game/data/inventory_records.h"
#include "game/data/progress.h"
#include "game/data/supplies.h"
#include "rules/rewards.h"
#include "rules/skill_prices.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

// For one material
constexpr int supplyUnits = 1, optionUnits = 1;

constexpr int combinedGems = 3, failedCombinations = 20;  // of a hundred

// Looks only among the items of this character and refuses another type. The result refers into
// those items, so use it before they are added to or removed.
Item& Owned(Character& character, std::int64_t id, MainItemType type) {
    auto* item = character.FindItem(id);
    if (!item) throw Refusal(Reason::UnknownItem);
    if (ItemOf(item->Kind).IT != static_cast<int>(type)) throw Refusal(Reason::UnfitItem);
    return *item;
}

/// The client asks for a level; a lower one gives points back.
Respond SetSkillLevel(Visit& visit, const SkillRecord& request) {
    auto& character = visit.PlayedCharacter();
    const auto skill = std::ranges::find(character.Skills, request.SID, &SkillRecord::SID);
    if (skill == character.Skills.end()) throw Refusal(Reason::UnknownItem);
    if (request.LV < 1 || request.LV == skill->LV) throw Refusal(Reason::BadRequest);
    if (request.LV > std::ssize(Settings().SPUC)) throw Refusal(Reason::HighestLevel);

    const int mostAhead = Settings().LDBSMAM;  // levels before the other skills
    if (request.LV > skill->LV) {
        const int lowest = std::ranges::min(character.Skills, {}, &SkillRecord::LV).LV;
        // The skill itself counts among the lowest with its old level. With levels 3, 3, 5 and
        // mostAhead 2, a 3 may go to 5, but not to 6.
        if (request.LV > lowest + mostAhead) throw Refusal(Reason::CannotDoNow);
        const auto price = PriceOfRaising(Settings(), skill->LV, request.LV);
        int points = price.points;
        // SkillPoints is compared with what all skills cost from level 0, this one at its old
        // level included, plus the raise. Nothing is deducted from it, so lowering a skill frees
        // its points by itself.
        for (const auto& other : character.Skills) points += PriceOfRaising(Settings(), 0, other.LV).points;
        if (points > character.SkillPoints) throw Refusal(Reason::NoSkillPoints);
        PayGold(character, price.gold);
    } else {
        // Its own level counts as 0, so that the skill is not measured against itself. With
        // another skill at 5 and mostAhead 2, this one may go down to 3, but not to 2.
        const auto highest = std::ranges::max_element(character.Skills, {}, [&](const SkillRecord& other) {
            return other.SID == request.SID ? 0 : other.LV;
        });
        if (highest->SID != request.SID && request.LV < highest->LV - mostAhead)
            throw Refusal(Reason::CannotDoNow);
        PayGold(character, PriceOfLowering(Settings(), skill->LV, request.LV, LevelOf(character)).gold);
    }
    skill->LV = request.LV;
    return {};
}

ItemDetailReply TellNeeds(const Visit& visit, const ItemDetailRequest& request) {
    const auto* item = visit.PlayedCharacter().FindItem(request.Id);
    if (!item) throw Refusal(Reason::UnknownItem);
    // Enhance uses up the same constants, so a change to them reaches both what clients are told
    // and what is taken.
    return {.Ide = ReplyOf(*item),
            .Refit = Share(EnhanceNeedsRecord{
                .CON = supplyUnits, .STN = supplyUnits, .LUN = optionUnits, .TLN = optionUnits})};
}

template <MainItemType Type>
EnhanceReply Enhance(Visit& visit, const EnhanceRequest& request) {
    auto& character = visit.PlayedCharacter();
    if (LevelOf(character) < Settings().LOFEWR) throw Refusal(Reason::LowLevel);
    auto& item = Owned(character, request.Id, Type);
    // A copy, so that it outlasts RemoveItem below; item is a reference, because its experience
    // has to be stored.
    const auto material = Owned(character, request.MId, Type);
    const int grade = ItemOf(item.Kind).G, materialGrade = ItemOf(material.Kind).G;
    // As the material has at least grade 2 and at most that of the item, the item has at least
    // grade 2 as well. So the index grade - 2 below starts at 0.
    if (item.Id == material.Id || materialGrade < 2 || materialGrade > grade)
        throw Refusal(Reason::UnfitItem);
    if (material.Slot != 0) throw Refusal(Reason::InUse);
    const auto& ladder = GameData::ExpUpgradeItemDatas.at(grade - 2)->TotalExpPerLevel;
    if (ProgressOn(ladder, item.Experience).isLast) throw Refusal(Reason::FullyEnhanced);

    PayGold(character, Settings().EIC.at(materialGrade));
    const auto [least, most] =
        EnhanceGain(Settings().EBGI.at(materialGrade), material.Experience, request.FL != 0, request.FT != 0);
    // Between leaves out its upper end, so most + 1 lets most itself come up.
    item.Experience += Random::Between(least, most + 1);
    EnhanceReply reply;
    reply.RE = item.Experience;
    reply.PLU = BonusesOf(item);

    // The reply is filled before this, because item refers into the list that RemoveItem shortens.
    character.RemoveItem(material.Id);
    UseUp(character, Type == MainItemType::Weapons ? weaponSupplyKind : ringSupplyKind, supplyUnits);
    if (request.FL != 0) UseUp(character, stabilizerKind, optionUnits);
    if (request.FT != 0) UseUp(character, transfuserKind, optionUnits);
    return reply;
}

/// The same gem in another grade.
int InGrade(const ItemRecord& gem, int grade) {
    for (const auto& [id, other] : Tables().items) {
        if (other->IT == gem.IT && other->IST == gem.IST && other->G == grade) return id;
    }
    throw Refusal(Reason::CannotCombine);
}

/// They do not fit together: all come back, one of them a grade lower when there is such a grade.
EnhanceReply GiveBack(const std::vector<Item*>& gems) {
    // Changed in place, so the gem keeps its id. Combine returns this as a reply and not as a
    // refusal, so the gold stays spent and the lower grade lasts.
    auto& chipped = *gems[static_cast<std::size_t>(Random::Between(0, combinedGems))];
    const auto& kind = ItemOf(chipped.Kind);
    if (kind.G > 1) chipped.Kind = InGrade(kind, kind.G - 1);
    EnhanceReply reply;
    for (const auto* gem : gems) reply.IT.push_back(Format("{0}|{0},{1}", gem->Kind, ItemOf(gem->Kind).G));
    return reply;
}

EnhanceReply Combine(Visit& visit, const CombineGemsRequest& request) {
    auto& character = visit.PlayedCharacter();
    if (LevelOf(character) < Settings().LOFCG) throw Refusal(Reason::LowLevel);
    // Both sizes are needed: ids 7, 7, 8 make a set of two, while 7, 7, 8, 9 make a set of three
    // from a list of four.
    if (std::set(request.GID.begin(), request.GID.end()).size() != combinedGems ||
        request.GID.size() != combinedGems)
        throw Refusal(Reason::CannotCombine);
    std::vector<Item*> gems;
    for (const auto id : request.GID) gems.push_back(&Owned(character, id, MainItemType::Gems));
    const int grade = ItemOf(gems[0]->Kind).G;
    for (const auto* gem : gems) {
        if (gem->Slot != 0) throw Refusal(Reason::InUse);
        if (ItemOf(gem->Kind).G != grade) throw Refusal(Reason::CannotCombine);
    }
    // GCC is indexed by the grade to be made: with six entries, grade 4 pays GCC[5] and grade 5
    // cannot be combined.
    if (grade + 1 >= std::ssize(Settings().GCC)) throw Refusal(Reason::CannotCombine);
    PayGold(character, Settings().GCC[grade + 1]);
    // Rolls 0 to 19 fail, 20 to 99 succeed.
    if (Random::Between(0, 100) < failedCombinations) return GiveBack(gems);

    // The gems share a grade but may differ in IST, so one picked at random decides what is made.
    // It is read before the gems are removed.
    const auto& model = *gems[static_cast<std::size_t>(Random::Between(0, combinedGems))];
    const int made = InGrade(ItemOf(model.Kind), grade + 1);
    for (const auto id : request.GID) character.RemoveItem(id);
    EnhanceReply reply;
    reply.GE = Give(visit, {{.Kind = made}}).items.at(0);
    return reply;
}

Respond SetGem(Visit& visit, const GemSocketRequest& request) {
    auto& character = visit.PlayedCharacter();
    auto& gem = Owned(character, request.Id, MainItemType::Gems);
    const int grade = ItemOf(gem.Kind).G;
    if (request.PK == 0) {
        if (gem.Slot == 0) throw Refusal(Reason::BadRequest);
        PayGems(visit.account, Settings().RGEC.at(grade));
        gem.Slot = 0;
        return {};
    }
    const auto& levels = Settings().LUSGS;
    // Sockets count from 1: socket 1 opens at levels[0]. PK 0 has returned above, so PK - 1 stays
    // a valid index.
    if (request.PK > levels.size() || LevelOf(character) < levels[request.PK - 1])
        throw Refusal(Reason::SocketClosed);
    const auto isThere = [&](const Item& item) {
        return item.Slot == request.PK && ItemOf(item.Kind).IT == static_cast<int>(MainItemType::Gems);
    };
    // A gem has to be taken out before it can go to another socket. The type is compared too,
    // since items other than gems also use Slot.
    if (gem.Slot != 0 || std::ranges::any_of(character.Items, isThere)) throw Refusal(Reason::InUse);
    PayGold(character, Settings().GEC.at(grade));
    gem.Slot = request.PK;
    return {};
}

}  // namespace

void AddUpgradeRequests(RequestTable& requests) {
    requests.Add(NetworkKey::SkillLevel, SetSkillLevel);
    requests.Add(NetworkKey::EnhanceNeeds, TellNeeds);
    requests.Add(NetworkKey::EnhanceWeapon, Enhance<MainItemType::Weapons>);
    requests.Add(NetworkKey::EnhanceRing, Enhance<MainItemType::Rings>);
    requests.Add(NetworkKey::CombineGems, Combine);
    requests.Add(NetworkKey::GemSocket, SetGem);
}
