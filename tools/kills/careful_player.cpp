/*
 * Plays one account in a loop and checks, at each sign-in, that it agrees with a book kept on
 * disk. Signing in gathers what the account holds into named numbers in now_; these are then set
 * against the book's start plus the gains of its deeds. A plan draws a batch of deeds whose
 * expected gains steer the choices after them. The batch goes into the book before it is sent, and
 * the book is written again after each answer. A deed with luck ends its batch and leads to a new
 * sign-in, and so does a lost connection, which arrives as an exception.
 */
#include "tools/kills/careful_player.h"

#include <filesystem>
#include <fstream>
#include <set>
#include <thread>

#include "engine/data/text.h"
#include "engine/storage/file.h"
#include "game/common/common_utils.h"
#include "game/data/account_records.h"
#include "game/data/character_records.h"
#include "game/data/friend_records.h"
#include "game/data/match_result_records.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "rules/equipment.h"
#include "rules/rewards.h"
#include "server/goods.h"
#include "server/tables.h"

RECORD(Deed, name, key, request, gain, luck)
RECORD(Book, has, deeds, answered)

namespace {

constexpr int withoutLimit = 9999;
constexpr std::size_t mostItems = 45;  // some less than there is room for
constexpr int mostHeroes = 4;
const std::string matchesOf = "matches of ";
const std::string giftOf = "gift of day ";
// Beginnings of names whose amounts are not compared after a crate or a match report. Others still
// are: "bought 7" and "place of 12" begin with none of these, so the purchase itself stays
// checked.
const std::vector<std::string> fortune{"gold", "gems", "units ", "look ", "pattern ", "mail ", "experience "};

template <class Record>
std::string JsonOf(const Record& record) {
    return ToJson(record, JsonForm::Full);  // with maps
}

// No holding has a name that begins like this, so it excuses no difference. It is there because
// luck that is not empty ends the plan and makes Play sign in again.
const std::vector<std::string> atTheEnd{"nothing"};  // of deeds after which he looks around

std::string NameOf(const char* what, std::int64_t id) { return Join(what, " ", std::to_string(id)); }

std::int64_t ValueOf(const Holdings& holdings, const std::string& name) {
    // A missing name counts as 0, so a mail that has been taken (1 - 1 = 0) equals one that is no
    // longer listed.
    const auto found = holdings.find(name);
    return found == holdings.end() ? 0 : found->second;
}

void Add(Holdings& holdings, const Holdings& gain) {
    for (const auto& [name, amount] : gain) holdings[name] += amount;
}

bool IsLuck(const std::string& name, const std::vector<std::string>& luck) {
    return std::ranges::any_of(luck, [&](const auto& beginning) { return name.starts_with(beginning); });
}

/// "gold is 5 instead of 10"; empty when they are equal, but for luck.
std::string Difference(const Holdings& now, const Holdings& expected, const std::vector<std::string>& luck) {
    std::string text;
    for (const auto* names : {&now, &expected}) {
        for (const auto& entry : *names) {
            const auto is = ValueOf(now, entry.first), should = ValueOf(expected, entry.first);
            // Names in both lists were dealt with in the first pass, so the second adds just those
            // that are missing now: a lost "look 3" gives "look 3 is 0 instead of 1".
            const bool isListed = names == &expected && now.contains(entry.first);
            if (is == should || isListed || IsLuck(entry.first, luck)) continue;
            text += Join(text.empty() ? "" : ", ", entry.first, " is ", std::to_string(is), " instead of ",
                         std::to_string(should));
        }
    }
    return text;
}

std::vector<Gift> GiftsIn(std::string_view text) {
    std::vector<Gift> gifts;
    // For "106,5|107,2" this gives 5 units of 106 and 2 of 107. Further fields of an entry are
    // ignored, and an entry without two readable numbers is left out.
    for (const auto line : Parts(text, '|')) {
        const auto parts = Parts(line, ',');
        Gift gift;
        if (parts.size() > 1 && ReadNumber(parts[0], gift.Kind) && ReadNumber(parts[1], gift.Units))
            gifts.push_back(gift);
    }
    return gifts;
}

}  // namespace

CarefulPlayer::CarefulPlayer(const std::string& address, std::string name, std::string bookFile,
                             unsigned number, Tally& tally)
    : name_(std::move(name)),
      bookFile_(std::move(bookFile)),
      client_(address, name_),
      chance_(number),
      tally_(tally) {
    // A book left by a killed predecessor is taken over, so the first sign-in is already compared
    // with it. With no text, book_.has stays empty and the comparison is skipped.
    if (const auto text = ReadFile(bookFile_); !text.empty()) FromJson(text, book_);
}

void CarefulPlayer::Play() {
    for (;;) {
        try {
            SignIn();
            CompareWithBook();
            do {
                // now_ is copied before Plan changes it, and answered begins at 0. The book must
                // be on disk before Ask sends anything: a deed done by the server but not written
                // down would look like a fault.
                book_ = {now_, Plan()};
                WriteBook();
                Ask();
            } while (book_.deeds.back().luck.empty());
        } catch (const std::exception&) {  // the server is gone
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
    }
}

// ---- The account as it is now

void CarefulPlayer::SignIn() {
    const auto login = isKnown_ ? client_.SignInAgain() : client_.SignIn();
    if (login.EC != 0) throw std::runtime_error("the server refuses the player");
    isKnown_ = true;
    now_ = {{"gems", login.GM}};
    for (const auto& hero : login.P) {
        now_["hero " + hero->N] = 1;
        if (hero->N != name_) continue;
        now_["gold"] = hero->G;
        now_["experience of the hero"] = hero->E;
        for (const auto& texture : hero->ST) now_[NameOf("pattern", texture->SSTID)] = texture->QU;
    }
    day_ = login.DN;
    for (const auto day : Parts(login.DR, ',')) now_[giftOf + std::string(day)] = 1;
    newItems_ = 0;
    LookAround();
    LookIntoMails();
    match_ = {};
    if (login.TId != 0) FindMatch(login.TId);
}

void CarefulPlayer::LookAround() {
    // The day becomes part of the name, so the count of a new day gets an entry of its own instead
    // of looking like a loss.
    const auto today = client_.Ask<ServerTimeReply>(NetworkKey::ServerTime).T.substr(0, 10);
    now_[matchesOf + today] =
        client_.Ask<SelectCharacterReply>(NetworkKey::SelectCharacter, SelectCharacterRequest{.N = name_}).EF;
    items_ = client_.Ask<InventoryReply>(NetworkKey::Inventory).Items;
    for (const auto& item : items_) {
        now_[NameOf("units", item->SIID)] += item->UN;
        if (item->IT != static_cast<int>(MainItemType::Weapons)) continue;
        now_[NameOf("place of", item->PIID)] = item->PK;
        now_[NameOf("experience of", item->PIID)] = item->REXP;
    }
    for (const auto& look : client_.Ask<AvatarListReply>(NetworkKey::AvatarList).lstAvatar)
        now_[NameOf("look", look->SAI)] = 1;
    for (const auto& offer : client_.Ask<ShopListReply>(NetworkKey::ShopList).Items) {
        if (offer->AC == withoutLimit) now_[NameOf("bought", offer->ID)] = offer->QT;
    }
    const auto favourites = client_.Ask<FriendListReply>(NetworkKey::FriendList, FriendListRequest()).CR;
    for (const auto name : Parts(favourites, ',')) now_["favourite " + std::string(name)] = 1;
}

void CarefulPlayer::LookIntoMails() {
    mails_.clear();
    for (const auto& mail : client_.Ask<MailListReply>(NetworkKey::MailList).D) {
        // Mails with IR set get no entry, which equals the 0 that the book expects after TakeMail.
        if (mail->IR) continue;
        now_[NameOf("mail", mail->ID)] = 1;
        const auto content =
            client_.Ask<ReadMailReply>(NetworkKey::ReadMail, ReadMailRequest{.MId = mail->ID});
        mails_.push_back({.Id = mail->ID, .Gifts = GiftsIn(content.IT)});
    }
}

void CarefulPlayer::FindMatch(std::int64_t match) {
    if (client_.Ask(NetworkKey::EnterRoom, EnterRoomRequest{.TId = match}).EC == 0)
        match_ = Share(FromJson<RoomRecord>(HearOf(NetworkKey::Room)));
}

/// Everything that was confirmed has happened once; of the rest, the first ones may have.
void CarefulPlayer::CompareWithBook() {
    ++tally_.visits;
    const int asked = static_cast<int>(book_.deeds.size());
    if (book_.has.empty()) return;
    // Deeds are taken to be done in the order in which they were sent, so each possible state is a
    // beginning of the list. With 5 asked and 2 answered it tries 2, 3, 4 and 5; if 3 fits, one
    // deed was done unanswered and two were not done.
    for (int done = book_.answered; done <= asked; ++done) {
        if (!DifferenceAfter(done).empty()) continue;
        tally_.doneUnanswered += done - book_.answered;
        tally_.notDone += asked - done;
        return;
    }
    ++tally_.faults;
    std::string deeds;
    for (int i = 0; i < asked; ++i)
        deeds += Join(i == book_.answered ? " | not confirmed: " : " ", book_.deeds[i].name, ",");
    std::printf("!! %s: %s after%s\n", name_.c_str(), DifferenceAfter(book_.answered).c_str(), deeds.c_str());
    std::fflush(stdout);
}

std::string CarefulPlayer::DifferenceAfter(int deeds) const {
    auto expected = book_.has;
    std::vector<std::string> luck;
    for (int i = 0; i < deeds; ++i) {
        // Deeds that were refused have had their gain cleared by Ask, so they may stand among the
        // answered ones and add nothing.
        Add(expected, book_.deeds[i].gain);
        luck.insert(luck.end(), book_.deeds[i].luck.begin(), book_.deeds[i].luck.end());
    }
    for (const auto& entry : expected) {  // a new day counts anew
        if (entry.first.starts_with(matchesOf) && !now_.contains(entry.first)) luck.push_back(matchesOf);
        if (day_ == 1 && entry.first.starts_with(giftOf)) luck.push_back(giftOf);  // of the last calendar
    }
    return Difference(now_, expected, luck);
}

// ---- What he asks for next

std::vector<Deed> CarefulPlayer::Plan() {
    std::vector<Deed> deeds;
    // Each planned gain is added to now_ so that the next choice sees the money already spent;
    // then now_ is put back, as Ask adds the gains again when they are confirmed. items_, mails_,
    // newItems_ and match_ are not put back, which keeps a sold item or a taken mail from being
    // planned twice.
    const auto before = now_;
    const int most = 1 + Below(10);
    while (std::ssize(deeds) < most) {
        auto deed = Choose();
        if (deed.name.empty()) continue;
        Add(now_, deed.gain);
        deeds.push_back(std::move(deed));
        if (!deeds.back().luck.empty()) break;  // what he has then he must first see
    }
    now_ = before;
    return deeds;
}

Deed CarefulPlayer::Choose() {
    if (!HasRoom()) {
        if (auto deed = Sell(); !deed.name.empty()) return deed;
    }
    if (match_ && Below(4) == 0) return Below(5) != 0 ? ReportMatch() : LeaveMatch();
    switch (Below(14)) {
        case 0:
            return SearchMatch();
        case 1:
        case 2:
            return Sell();
        case 3:
            return Wear();
        case 4:
            return Enhance();
        case 5:
        case 6:
            return TakeMail();
        case 7:
            return TakeDailyGift();
        case 8:
            return AddHero();
        case 9:
            return RemoveHero();
        case 10:
            return ChangeFavourite();
        default:
            return Buy();
    }
}

Deed CarefulPlayer::Buy() {
    std::vector<const OfferRecord*> offers;
    for (const auto& offer : Tables().shop) {
        if (offer->AC == withoutLimit) offers.push_back(offer.get());
    }
    const auto& offer = *offers[Below(static_cast<int>(offers.size()))];
    const std::string currency = offer.CU == OfferRecord::paidInGems ? "gems" : "gold";
    std::int64_t price = 0;
    ReadNumber(offer.PR, price);
    const bool isMoney = offer.SID == goldKind || offer.SID == gemKind;
    if (ValueOf(now_, currency) < price || (!isMoney && !HasRoom())) return {};

    const auto counter = NameOf("bought", offer.ID);
    // Plan has already added the counter of an earlier purchase in the same plan, so of two equal
    // ones just the first can be doubled: 100 units bring 200, then 100.
    const bool isFirst = ValueOf(now_, counter) == 0;
    const bool isDouble = isFirst && offer.DI && offer.SS == static_cast<int>(ShopTab::Gem_Top_Up);
    Deed deed{.name = NameOf("buys", offer.ID),
              .key = NetworkKey::Purchase,
              .request = JsonOf(PurchaseRequest{.I = offer.ID}),
              .gain = {{currency, -price}, {counter, 1}}};
    AddGifts(deed, {{offer.SID, isDouble ? 2 * offer.UN : offer.UN}});
    return deed;
}

void CarefulPlayer::AddGifts(Deed& deed, const std::vector<Gift>& gifts) {
    for (const auto& gift : gifts) {
        // What comes out of a crate, or of a kind that FindItem does not know, cannot be foreseen.
        // newItems_ needs no count then, since he signs in again before the next plan.
        if (!FindItem(gift.Kind) || IsCrate(gift.Kind)) {
            deed.luck = fortune;
            return;
        }
    }
    for (const auto& gift : Unpack(gifts)) {
        const bool isMoney = gift.Kind == goldKind || gift.Kind == gemKind;
        if (!isMoney) ++newItems_;
        const auto name = gift.Kind == goldKind ? "gold" : isMoney ? "gems" : NameOf("units", gift.Kind);
        // Added, not assigned, because the price may already stand under the same name: gems
        // bought with gems must give the balance, such as -5 + 60 = 55.
        deed.gain[name] += gift.Units;
    }
}

// items_ has lost what was planned for sale and newItems_ has gained what is to come, so this
// looks at the inventory as it will be after the deeds planned since the last sign-in.
bool CarefulPlayer::HasRoom() const { return items_.size() + newItems_ < mostItems; }

Deed CarefulPlayer::Sell() {
    for (auto item = items_.begin(); item != items_.end(); ++item) {
        const auto& data = **item;
        const bool isWeapon = data.IT == static_cast<int>(MainItemType::Weapons);
        if (data.PK != 0 || data.ISD || (isWeapon && data.G <= 1)) continue;
        Deed deed{.name = NameOf("sells", data.SIID),
                  .key = NetworkKey::DeleteItems,
                  .request = JsonOf(DeleteItemsRequest{{data.PIID}}),
                  .gain = {{"gold", SellPrice(data)}, {NameOf("units", data.SIID), -data.UN}}};
        if (isWeapon) deed.gain[NameOf("experience of", data.PIID)] = -data.REXP;
        // Erased last, since data refers to the record that this element holds. From then on no
        // later choice can sell the item again.
        items_.erase(item);
        return deed;
    }
    return {};
}

/// Lays the third weapon down, or takes it up again.
Deed CarefulPlayer::Wear() {
    EquipmentRequest request;
    std::set<int> kinds, places;
    std::vector<Shared<ItemRecord>> weapons;
    Shared<ItemRecord> spare;
    for (const auto& item : items_) {
        const bool isWeapon = item->IT == static_cast<int>(MainItemType::Weapons);
        if (isWeapon && item->DUR < 1) return {};
        if (item->PK == 0 && isWeapon && item->ISD) spare = item;
        if (item->PK == 0 || item->IT == static_cast<int>(MainItemType::Gems)) continue;
        places.insert(item->PK);
        if (isWeapon) {
            weapons.push_back(item);
        } else if (kinds.insert(item->SIID).second) {
            request.Items[item->PIID] = item->PK;
        }
    }
    // With all places for weapons taken, the last one found is laid down: it leaves the list and
    // so is missing from the request. Otherwise a spare one joins the list.
    if (weapons.size() == mostWeapons) {
        spare = weapons.back();
        weapons.pop_back();
    }
    if (!spare) return {};
    int place = 0;
    if (spare->PK == 0) {
        // The lowest free place: with 1, 2 and 4 taken it is 3.
        for (place = 1; places.contains(place);) ++place;
        weapons.push_back(spare);
    }
    Deed deed{.name = NameOf("changes weapon", spare->PIID),
              .key = NetworkKey::Equipment,
              .gain = {{NameOf("place of", spare->PIID), place - spare->PK}}};
    // Changed after the gain is reckoned, which is the difference to the old place: from 3 to 0 it
    // is -3. The record is shared with items_, so later choices see the new place, and the request
    // below takes it from there.
    spare->PK = place;
    for (const auto& weapon : weapons) request.Items[weapon->PIID] = weapon->PK;
    deed.request = JsonOf(request);
    return deed;
}

Deed CarefulPlayer::Enhance() {
    constexpr int bolt = 109;
    std::vector<Shared<ItemRecord>> weapons;
    for (const auto& item : items_) {
        if (item->IT == static_cast<int>(MainItemType::Weapons) && item->G > 1 && item->PK == 0)
            weapons.push_back(item);
    }
    std::ranges::sort(weapons, {}, [](const auto& weapon) { return weapon->G; });
    if (weapons.size() < 2 || ValueOf(now_, NameOf("units", bolt)) < 1) return {};
    // After sorting, the weapon with the lowest G is used up for the one with the highest, and the
    // price goes by the material. The material may stay in items_, because the luck of this deed
    // ends the plan.
    const auto &material = *weapons.front(), &weapon = *weapons.back();
    const auto price = Settings().EIC.at(material.G);
    if (ValueOf(now_, "gold") < price) return {};
    return {.name = NameOf("enhances", weapon.PIID),
            .key = NetworkKey::EnhanceWeapon,
            .request = JsonOf(EnhanceRequest{.Id = weapon.PIID, .MId = material.PIID}),
            .gain = {{"gold", -price}, {NameOf("units", material.SIID), -1}, {NameOf("units", bolt), -1}},
            .luck = {"experience "}};
}

Deed CarefulPlayer::TakeMail() {
    if (mails_.empty() || !HasRoom()) return {};
    const auto mail = mails_.back();
    mails_.pop_back();
    Deed deed{.name = NameOf("takes the gifts of mail", mail.Id),
              .key = NetworkKey::MailAttachments,
              .request = JsonOf(MailRequest{.MI = mail.Id, .F = 1}),
              .gain = {{NameOf("mail", mail.Id), -1}}};
    AddGifts(deed, mail.Gifts);
    return deed;
}

Deed CarefulPlayer::TakeDailyGift() {
    if (!HasRoom()) return {};
    // Plan marks each gift in now_, so a second call in the same plan finds the next day. The
    // table counts from 0: the gift of day 1 stands at 0.
    for (int day = 1; day <= day_; ++day) {
        const auto name = giftOf + std::to_string(day);
        if (ValueOf(now_, name) != 0) continue;
        Deed deed{.name = "takes the " + name,
                  .key = NetworkKey::DailyLoginReward,
                  .request = JsonOf(DailyLoginRewardRequest{.T = day}),
                  .gain = {{name, 1}}};
        const DailyLoginRewardData reward(Tables().dailyLogin.at(day - 1));
        AddGifts(deed, {{reward.Siid, reward.Quantity}});
        return deed;
    }
    return {};
}

Deed CarefulPlayer::AddHero() {
    const auto heroes = std::ranges::count_if(
        now_, [](const auto& entry) { return entry.first.starts_with("hero ") && entry.second; });
    if (heroes >= mostHeroes) return {};
    // The name is H and ten digits, 1000000000 to 1999999999. RemoveHero looks for this H, which
    // spares the player's own hero as long as his name does not begin with it.
    const auto name = "H" + std::to_string(1'000'000'000 + chance_() % 1'000'000'000);
    return {.name = "makes " + name,
            .key = NetworkKey::CreateCharacter,
            .request = JsonOf(CreateCharacterRequest{.CID = 1, .N = name, .AID = FirstLookOf(1, 0)}),
            .gain = {{"hero " + name, 1}},
            .luck = atTheEnd};  // from now on he is played
}

Deed CarefulPlayer::RemoveHero() {
    for (const auto& [entry, count] : now_) {
        if (!entry.starts_with("hero H") || count == 0) continue;
        const auto name = entry.substr(5);
        return {.name = "removes " + name,
                .key = NetworkKey::DeleteCharacter,
                .request = JsonOf(DeleteCharacterRequest{.N = name}),
                .gain = {{entry, -1}},
                .luck = atTheEnd};
    }
    return {};
}

Deed CarefulPlayer::ChangeFavourite() {
    const auto name = "friend" + std::to_string(Below(20));
    const auto entry = "favourite " + name;
    // As 0 or 1 it gives both numbers: 0 asks for 1 and gains +1, 1 asks for 0 and gains -1.
    const int isFavourite = ValueOf(now_, entry) != 0;
    return {.name = "changes " + entry,
            .key = NetworkKey::AnswerFriend,
            .request = JsonOf(AnswerFriendRequest{name, static_cast<std::uint8_t>(1 - isFavourite)}),
            .gain = {{entry, 1 - 2 * isFavourite}}};
}

Deed CarefulPlayer::SearchMatch() {
    const bool isAlone = name_.ends_with('0');  // who meets others is paid without asking
    if (match_ || !isAlone) return {};
    return {.name = "searches a match",
            .key = NetworkKey::AutoMatch,
            .request = JsonOf(AutoMatchRequest{"TEAM_DEATH"}),
            .luck = atTheEnd};  // it takes a while
}

Deed CarefulPlayer::LeaveMatch() {
    match_ = {};
    return {.name = "leaves a match",
            .key = NetworkKey::LeaveRoom,
            .request = JsonOf(LeaveRoomRequest{.L = LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed}),
            .luck = atTheEnd};
}

/// Refused when it comes too early or too late.
Deed CarefulPlayer::ReportMatch() {
    OfflineResultRequest report;
    report.resultUser->N = name_;
    report.resultUser->K = 5;
    report.resultUser->MP = 400;
    report.Kills = match_->P.at(0)->TI == 1 ? "30|10" : "10|30";
    match_ = {};
    const auto matches =
        std::ranges::find_if(now_, [](const auto& entry) { return entry.first.starts_with(matchesOf); });
    return {.name = "reports a match",
            .key = NetworkKey::OfflineResult,
            .request = JsonOf(report),
            .gain = {{matches->first, 1}},
            .luck = fortune};
}

// ---- Asking

/// All at once, so that the server is always at work.
void CarefulPlayer::Ask() {
    for (const auto& deed : book_.deeds) client_.Send(deed.key, deed.request);
    for (auto& deed : book_.deeds) {
        const auto result = FromJson<Respond>(HearOf(deed.key)).EC;
        ++(result == 0 ? tally_.confirmed : tally_.refused);
        if (result != 0) deed.gain.clear();
        Add(now_, deed.gain);
        ++book_.answered;
        // Written after every answer: if he is killed just before, the deed still stands among the
        // unanswered ones, and CompareWithBook allows for both outcomes.
        WriteBook();
    }
    // A search has luck, so he signs in next; waiting for the room here lets the match come about
    // first.
    if (book_.deeds.back().key == NetworkKey::AutoMatch) HearOf(NetworkKey::Room);
}

std::string CarefulPlayer::HearOf(int key) {
    for (;;) {
        const auto message = client_.Receive();
        if (message.key == key) return message.text;
        if (message.key < 0) throw std::runtime_error("the server has closed the connection");
    }
}

void CarefulPlayer::WriteBook() const {
    // The stream is a temporary and is closed before the rename. Renaming replaces the old book in
    // one step, so a kill during writing leaves the old one whole instead of half a new one.
    std::ofstream(bookFile_ + ".new") << JsonOf(book_);
    std::filesystem::rename(bookFile_ + ".new", bookFile_);
}
