/*
 * Names the fields of the account's records for RECORD, searches the lists inside an account, and
 * builds the profile that other players see. The searches share FindIn and hand out pointers into
 * those lists, so a caller changes the account itself and must check for null first. Profiles are
 * separate copies that don't follow later changes.
 */
#include "server/account.h"

#include "engine/data/record.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"

RECORD(Item, Id, Kind, Units, Slot, Order, Durability, Experience, Expires, IsNew, IsDefault, SharedFrom)
RECORD(OwnedAvatar, Id, Kind, IsWorn, IsDefault, IsNew)
RECORD(Character, Id, Name, Class, Experience, Gold, SkillPoints, Skills, Items, Avatars, SkinTextures, Skins,
       Stars, ClaimedStars, PaidRankings, ItemsShared)
RECORD(Gift, Kind, Units)
RECORD(Mail, Id, Sent, Title, Content, Gifts, IsOpened, IsReceived)
RECORD(Quest, Id, Kind, Place, Progress, Claimed, IsReplacement)
RECORD(Calendar, Event, Start, Day, Claimed)
RECORD(Purchase, Offer, Count, Last, PaidDays)
RECORD(RaceEntry, Start, Character, IsPaid)
RECORD(RunningMatch, Room, Start, Character)
RECORD(PaidMatch, Start, Reward)
RECORD(HeroProfile, Id, Name, Class, Stars, Look)
RECORD(Profile, Id, FriendsId, FriendsName, Picture, FacebookId, LastSignIn, LastSeen, Heroes,
       CurrentCharacter)
RECORD(Account, Id, Gems, Links, PlayerId, FriendsId, FriendsName, Picture, Favourites, LastSignIn,
       LastSignOut, Characters, CurrentCharacter, SharedItems, LastId, Match, LastPaid, MissedGold, Mails,
       Quests, DailyLogin, Purchases, Races, GiftCodes, PenanceEnd, Today, MatchesToday, MatchesLeft,
       MatchesIdled, GoldFromMatches)

namespace {

// Gives the first match, or null. The pointer leads into the list, so don't keep it while things
// are added or removed.
template <class List, class Key, class Projection>
auto* FindIn(List& list, const Key& key, Projection projection) {
    const auto found = std::ranges::find(list, key, projection);
    return found == list.end() ? nullptr : &*found;
}

}  // namespace

Item* Character::FindItem(std::int64_t id) { return FindIn(Items, id, &Item::Id); }
void Character::RemoveItem(std::int64_t id) {
    std::erase_if(Items, [id](const Item& item) { return item.Id == id; });
    // Skins refer to their weapon by PIID. Left behind, they would belong to an item that is gone.
    // An unknown id changes nothing.
    std::erase_if(Skins, [id](const WeaponSkinRecord& skin) { return skin.PIID == id; });
}
const OwnedAvatar* Character::WornAvatar() const { return FindIn(Avatars, true, &OwnedAvatar::IsWorn); }
Character* Account::Find(const std::string& name) { return FindIn(Characters, name, &Character::Name); }

// Copies only what others may know: of the links just FID, and no gems, mails or items. LastSeen
// is worked out at the moment of the call.
Profile Account::SeenByOthers() const {
    Profile profile{.Id = Id,
                    .FriendsId = FriendsId,
                    .FriendsName = FriendsName,
                    .Picture = Picture,
                    .FacebookId = Links.FID,
                    .LastSignIn = LastSignIn,
                    .LastSeen = LastSeen(),
                    .CurrentCharacter = CurrentCharacter};
    for (const auto& hero : Characters) {
        const auto* look = hero.WornAvatar();
        // The values go in by position and must keep the order of HeroProfile's fields. A hero who
        // wears no avatar gets look 0.
        profile.Heroes.push_back({hero.Id, hero.Name, hero.Class, hero.Stars, look ? look->Kind : 0});
    }
    return profile;
}

// Null when CurrentCharacter names none of the heroes. The result points into this profile, so the
// profile has to outlive it.
const HeroProfile* Profile::Current() const { return FindIn(Heroes, CurrentCharacter, &HeroProfile::Name); }
