// The characters of an account.

#include "game/common/chat_word_filter.h"
#include "game/data/character_records.h"
#include "rules/equipment.h"
#include "server/game_server.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr std::size_t mostCharacters = 4;  // as many as have a place on the stage of the heroes
constexpr int wornWeapons = 3;
constexpr int startingUnits = 5;  // of what is used up
constexpr std::int64_t startingGold = 1000;
constexpr int startingSkillPoints = 10;

// As only ASCII letters and digits pass, bytes and characters are the same number. SoundsOfficial
// and IsRude run after this check and rely on it when they hand each char to the ctype functions
// as it is.
bool IsName(const std::string& name) {
    const auto isAllowed = [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
               (letter >= '0' && letter <= '9');
    };
    return name.size() >= 4 && name.size() <= 14 && std::ranges::all_of(name, isAllowed);
}

/// Nobody may pass for one of those who run the game.
bool SoundsOfficial(std::string name) {
    constexpr std::string_view words[] = {"admin",    "moderator",  "support",
                                          "official", "gamemaster", "boltyard"};
    // The name is a copy, so it can be lowered in place. The words are sought anywhere in it:
    // xAdmin7 is refused as well.
    std::ranges::transform(name, name.begin(), ::tolower);
    return std::ranges::any_of(words, [&](auto word) { return name.find(word) != name.npos; });
}

/// Whether the chat would hide a part of it. A capital begins a new word.
bool IsRude(const std::string& name) {
    std::string words;
    for (std::size_t i = 0; i < name.size(); ++i) {
        // The filter gets separate words: BigBadWolf becomes "big bad wolf". A capital after
        // another capital or a digit begins none, so ABCd stays "abcd".
        if (i > 0 && std::isupper(name[i]) && std::islower(name[i - 1])) words += ' ';
        words += static_cast<char>(std::tolower(name[i]));
    }
    return ChatWordFilter::Filter(words) != words;
}

/// What a new character begins with.
void Equip(Account& account, Character& character, int look) {
    character.Avatars.push_back({.Id = account.NextId(), .Kind = look, .IsWorn = true, .IsDefault = true});
    const auto isWeapon = [](int kind) { return ItemOf(kind).IT == static_cast<int>(MainItemType::Weapons); };
    const auto give = [&](int kind, int slot, bool isDefault) {
        // The order is taken before the item is added, so the first one gets 1.
        character.Items.push_back({.Id = account.NextId(),
                                   .Kind = kind,
                                   .Units = IsUsedInMatches(ItemOf(kind)) ? startingUnits : 1,
                                   .Slot = slot,
                                   .Order = static_cast<int>(character.Items.size()) + 1,
                                   .IsDefault = isDefault});
    };
    const auto& own = *Tables().classes.at(static_cast<ClassType>(character.Class));
    int slot = 0, weapons = 0;
    for (const int kind : own.StartItems) {
        // Weapons are counted only when the left side fails, so other items do not use up the
        // three places. Four weapons and then an armour get the slots 1, 2, 3, 0 and 4; the order
        // of StartItems therefore decides what is worn.
        const bool isWorn = !isWeapon(kind) || weapons++ < wornWeapons;
        // Of the starting items just the weapons are marked as default and so cannot be sold.
        give(kind, isWorn ? ++slot : 0, isWeapon(kind));
    }
    for (const int kind : own.SpareItems) give(kind, 0, false);
    for (const int skill : GameData::ClassDatas.at(character.Class)->skillIds) {
        const int place = static_cast<int>(character.Skills.size()) + 1;
        character.Skills.push_back({.SID = skill, .LV = 1, .PSID = account.NextId(), .PK = place});
    }
}

/// In a room the others know the player by the character with which he has come.
void CheckFree(const Visit& visit) {
    if (visit.server.rooms.Of(visit.account.Id)) throw Refusal(Reason::InMatch);
}

CreateCharacterReply Create(Visit& visit, const CreateCharacterRequest& request) {
    auto& account = visit.account;
    // The order matters: FirstLookOf is asked only for a class that exists and a sex of 0 or 1,
    // and Equip later looks up the same class with at().
    const bool isPossible = Tables().classes.contains(static_cast<ClassType>(request.CID)) &&
                            (request.SX == 0 || request.SX == 1) &&
                            request.AID == FirstLookOf(request.CID, request.SX);
    if (!isPossible) throw Refusal(Reason::BadRequest);
    if (!IsName(request.N)) throw Refusal(Reason::BadName);
    // Gives the same answer as a name in use, so the player is not told that a word was the
    // reason.
    if (SoundsOfficial(request.N) || IsRude(request.N)) throw Refusal(Reason::NameTaken);
    if (account.Characters.size() >= mostCharacters) throw Refusal(Reason::TooManyCharacters);

    CheckFree(visit);
    // AddCharacter writes to the database at once and throws when the name is taken. It therefore
    // stands behind the other checks and before the first change to the account.
    Character character{.Id = visit.server.accounts.AddCharacter(account.Id, request.N),
                        .Name = request.N,
                        .Class = request.CID,
                        .Gold = startingGold,
                        .SkillPoints = startingSkillPoints};
    Equip(account, character, static_cast<int>(request.AID));
    account.CurrentCharacter = request.N;
    account.Characters.push_back(std::move(character));
    return {.P = ReplyOf(account.Characters.back())};
}

SelectCharacterReply Select(Visit& visit, const SelectCharacterRequest& request) {
    const auto* character = visit.account.Find(request.N);
    if (!character) throw Refusal(Reason::UnknownCharacter);
    // Choosing the current character again is allowed even in a room; only a change has to wait.
    if (request.N != visit.account.CurrentCharacter) CheckFree(visit);
    visit.account.CurrentCharacter = request.N;
    SelectCharacterReply reply{.EF = visit.account.MatchesToday};
    for (const auto& texture : character->SkinTextures) reply.ST.push_back(Share(texture));
    return reply;
}

/// Who has played leaves only after a while.
bool MayLeave(const Visit& visit, const Character& character) {
    constexpr double tolerance = 30;  // the client counts from the tap, in seconds
    // Up to this much experience a character may go at once. Otherwise the wish must have been
    // saved with its settings, or LeavingSince gives nothing, and the wait must be over: a CDC of
    // 3600 asks for 3570 seconds.
    if (character.Experience <= Settings().ECDI) return true;
    const auto start = visit.server.accounts.LeavingSince(character.Id);
    return start && (visit.server.Now() - *start).TotalSeconds() >= Settings().CDC - tolerance;
}

Respond Delete(Visit& visit, const DeleteCharacterRequest& request) {
    auto& account = visit.account;
    const auto* character = account.Find(request.N);
    if (!character) throw Refusal(Reason::UnknownCharacter);
    CheckFree(visit);
    if (!MayLeave(visit, *character)) throw Refusal(Reason::CannotDoNow);
    Matchmaker::Stop(*visit.session);
    // Copied because the pointer leads into account.Characters, from which the character is erased
    // below.
    const auto id = character->Id;
    visit.server.accounts.RemoveCharacter(account.Id, id);
    std::erase_if(account.SharedItems, [&](const auto& item) { return item.SharedFrom == id; });
    std::erase_if(account.Races, [&](const auto& entry) { return entry.Character == request.N; });
    std::erase_if(account.Characters, [&](const auto& other) { return other.Id == id; });
    // Current finds nobody if the deleted character was the chosen one. The first of the rest
    // takes its place, or an empty name when none is left; another choice stays.
    if (!account.Current())
        account.CurrentCharacter = account.Characters.empty() ? "" : account.Characters[0].Name;
    return {};
}

AvatarListReply ListAvatars(const Visit& visit) {
    AvatarListReply reply;
    for (const auto& avatar : visit.PlayedCharacter().Avatars) reply.lstAvatar.push_back(ReplyOf(avatar));
    return reply;
}

Respond WearAvatar(Visit& visit, const WearAvatarRequest& request) {
    auto& avatars = visit.PlayedCharacter().Avatars;
    // Checked before the loop, which would otherwise take off every look for an unknown id. With a
    // known one, exactly that look ends up worn.
    if (std::ranges::find(avatars, request.AID, &OwnedAvatar::Id) == avatars.end())
        throw Refusal(Reason::UnknownItem);
    for (auto& avatar : avatars) avatar.IsWorn = avatar.Id == request.AID;
    return {};
}

}  // namespace

void AddCharacterRequests(RequestTable& requests) {
    requests.Add(NetworkKey::CreateCharacter, Create);
    requests.Add(NetworkKey::SelectCharacter, Select);
    requests.Add(NetworkKey::DeleteCharacter, Delete);
    requests.Add(NetworkKey::AvatarList, ListAvatars);
    requests.Add(NetworkKey::WearAvatar, WearAvatar);
}
