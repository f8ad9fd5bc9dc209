// What players paint on their weapons. Each painting uses up one unit of its pattern.

#include "rules/weapon_skins.h"

#include "engine/data/json.h"
#include "engine/data/text.h"
#include "game/data/inventory_records.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/tables.h"

namespace {

/// "0.5/0/1" holds three numbers.
void CheckNumbers(std::string_view text, std::size_t count) {
    // Empty parts are kept so that "1//2" counts as three and fails where two are asked for.
    // Dropping them would let the gap through to other players.
    const auto parts = Parts(text, '/', Empty::Kept);
    // The number read is thrown away; only whether it can be read matters.
    const auto isNumber = [number = 0.f](std::string_view part) mutable { return ReadNumber(part, number); };
    constexpr std::size_t longest = 80;
    if (text.size() > longest || parts.size() != count || !std::ranges::all_of(parts, isNumber))
        throw Refusal(Reason::BadRequest);
}

/// Other players get it as it is.
template <class Request>
void CheckLook(const Request& look) {
    constexpr std::size_t longest = 300;  // with all that may stand around the numbers
    // Three colors of 80 letters each, with six quotes, two commas and two brackets, come to 250.
    // The length is checked before the text is parsed.
    if (look.CO.size() > longest) throw Refusal(Reason::BadRequest);
    const auto colors = FromJson<std::vector<std::string>>(look.CO);
    if (colors.size() != 3) throw Refusal(Reason::BadRequest);
    for (const auto& color : colors) CheckNumbers(color, 4);
    CheckNumbers(look.TI, 2);
    CheckNumbers(look.OF, 2);
    CheckNumbers(look.RO, 1);
}

// The result refers into Skins, so it holds only until a skin is added or removed.
WeaponSkinRecord& SkinOf(Character& character, std::int64_t id) {
    const auto skin = std::ranges::find(character.Skins, id, &WeaponSkinRecord::WSID);
    if (skin == character.Skins.end()) throw Refusal(Reason::UnknownSkin);
    return *skin;
}

void PayForPainting(Character& character, std::int64_t pattern) {
    const auto owned = std::ranges::find(character.SkinTextures, pattern, &SkinTextureRecord::SSTID);
    // An entry stays in the list when its last unit is used, so finding it is not enough: QU may
    // be 0.
    if (owned == character.SkinTextures.end() || owned->QU < 1) throw Refusal(Reason::PatternUsedUp);
    PayGold(character, SkinPrice(GameData::WeaponSkinDatas.at(pattern)->grade));
    --owned->QU;
}

WeaponSkinReply CreateSkin(Visit& visit, const CreateWeaponSkinRequest& request) {
    auto& character = visit.PlayedCharacter();
    CheckLook(request);
    const auto* weapon = character.FindItem(request.PIID);
    if (!weapon) throw Refusal(Reason::UnknownItem);
    const int grade = ItemOf(weapon->Kind).G;
    const bool isWeapon = ItemOf(weapon->Kind).IT == static_cast<int>(MainItemType::Weapons);
    // The grade of the weapon sets two limits: how many skins it can have, worn or not, and below,
    // the highest grade of a pattern that fits it.
    if (!isWeapon ||
        std::ranges::count(character.Skins, weapon->Id, &WeaponSkinRecord::PIID) >= SkinSlotsOf(grade))
        throw Refusal(Reason::UnfitItem);
    const auto pattern = GameData::WeaponSkinDatas.find(request.SSTID);
    if (pattern == GameData::WeaponSkinDatas.end() || pattern->second->grade > grade)
        throw Refusal(Reason::NoFittingPattern);
    PayForPainting(character, request.SSTID);
    // PIID ties the skin to its weapon; the count of slots above and WearSkin both go by it.
    character.Skins.push_back({.WSID = visit.account.NextId(),
                               .CO = request.CO,
                               .TI = request.TI,
                               .OF = request.OF,
                               .RO = request.RO,
                               .SSTID = request.SSTID,
                               .GR = pattern->second->grade,
                               .CC = true,
                               .PIID = weapon->Id,
                               .PID = character.Id});
    return {.G = character.Gold, .WSID = character.Skins.back().WSID};
}

WeaponSkinReply EditSkin(Visit& visit, const EditWeaponSkinRequest& request) {
    auto& character = visit.PlayedCharacter();
    CheckLook(request);
    auto& skin = SkinOf(character, request.WSID);
    // The pattern is the one that the skin was made with, not one from the request. Painting again
    // costs gold and another unit of it, as the first time.
    PayForPainting(character, skin.SSTID);
    skin.CO = request.CO;
    skin.TI = request.TI;
    skin.OF = request.OF;
    skin.RO = request.RO;
    return {.G = character.Gold, .WSID = skin.WSID};
}

/// Takes it off when the weapon wears it, else puts it on in place of another one.
Respond WearSkin(Visit& visit, const WearWeaponSkinRequest& request) {
    auto& character = visit.PlayedCharacter();
    const auto& chosen = SkinOf(character, request.WSID);
    // Read before the loop, since chosen refers to one of the skins that the loop changes.
    const bool isWorn = chosen.IE;
    for (auto& skin : character.Skins) {
        // With A worn, choosing B turns A off and B on; choosing B again leaves the weapon with
        // none. Skins of other weapons keep their state.
        if (skin.PIID == chosen.PIID) skin.IE = !isWorn && skin.WSID == request.WSID;
    }
    return {};
}

/// Clients ask again when they have heard no reply, so some may be gone.
Respond RemoveSkins(Visit& visit, const TakeOffWeaponSkinsRequest& request) {
    auto& skins = visit.PlayedCharacter().Skins;
    const auto isMeant = [&](const WeaponSkinRecord& skin) {
        return std::ranges::count(request.Items, skin.WSID) > 0;
    };
    // All are checked before the first is removed, so a request with a worn skin removes nothing.
    // Ids that match no skin are passed over, and WearSkin has to take a worn one off first.
    if (std::ranges::any_of(skins, [&](const WeaponSkinRecord& skin) { return skin.IE && isMeant(skin); }))
        throw Refusal(Reason::SkinInUse);
    std::erase_if(skins, isMeant);
    return {};
}

}  // namespace

void AddWeaponSkinRequests(RequestTable& requests) {
    requests.Add(NetworkKey::CreateWeaponSkin, CreateSkin);
    requests.Add(NetworkKey::EditWeaponSkin, EditSkin);
    requests.Add(NetworkKey::WearWeaponSkin, WearSkin);
    requests.Add(NetworkKey::TakeOffWeaponSkins, RemoveSkins);
}
