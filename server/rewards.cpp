// Mail, gift codes, the calendar of daily gifts, and the star road.

#include "engine/data/text.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr auto sender = "Sender_name_1";

// Walks the mails from the back, so that the last one added comes first in the reply.
MailListReply ListMails(const Visit& visit) {
    MailListReply reply;
    for (auto mail = visit.account.Mails.rbegin(); mail != visit.account.Mails.rend(); ++mail) {
        // IR is also true for a mail without gifts, since nothing is left in it to receive.
        reply.D.push_back(Share(MailRecord{
            .ID = mail->Id,
            .SD = sender,
            .SJ = mail->Title,
            .ST = mail->Sent.ToString(),
            .IO = mail->IsOpened,
            .IT = !mail->Gifts.empty(),
            .IR = mail->IsReceived || mail->Gifts.empty(),
        }));
    }
    // Remembers how far the player has seen; DeleteMail uses it as its limit. With no mails the
    // former value stays.
    if (!reply.D.empty()) visit.session->newestMail = reply.D[0]->ID;
    return reply;
}

// The reference points into the account's list, so it must not be used after mails are added or
// erased.
Mail& MailOf(Account& account, std::int64_t id) {
    const auto mail = std::ranges::find(account.Mails, id, &Mail::Id);
    if (mail == account.Mails.end()) throw Refusal(Reason::UnknownMail);
    return *mail;
}

// Builds five fields separated by commas: kind, units, unit type, kind again, main type. A gift of
// 3 units of kind 7, whose item has UT 1 and IT 2, becomes "7,3,1,7,2".
std::string TextOf(const Gift& gift) {
    const auto* item = FindItem(gift.Kind);
    // A kind that is neither an item nor an avatar is taken for a skin texture without a further
    // lookup. Both of these count as Counted, having no item record to give a unit type.
    const auto type = item                                        ? static_cast<MainItemType>(item->IT)
                      : GameData::AvatarDatas.contains(gift.Kind) ? MainItemType::Avatar
                                                                  : MainItemType::SkinTexture;
    const auto id = std::to_string(gift.Kind);
    return Join(id, ",", std::to_string(gift.Units), ",",
                std::to_string(item ? item->UT : static_cast<int>(UnitType::Counted)), ",", id, ",",
                std::to_string(static_cast<int>(type)));
}

ReadMailReply ReadMail(Visit& visit, const ReadMailRequest& request) {
    auto& mail = MailOf(visit.account, request.MId);
    mail.IsOpened = true;
    ReadMailReply reply;
    reply.CT = mail.Content;
    // The separator goes before every gift but the first, so a mail without gifts gives an empty
    // text. Reading leaves the gifts unclaimed.
    for (const auto& gift : mail.Gifts) reply.IT += (reply.IT.empty() ? "" : "|") + TextOf(gift);
    return reply;
}

/// One mail, or all that the player has seen. The client asks him first when he would lose gifts.
Respond DeleteMail(Visit& visit, const MailRequest& request) {
    // Called only for its refusal when the mail does not exist; erase_if would pass over that
    // silently.
    if (request.F != 0) MailOf(visit.account, request.MI);
    // With F at 0 the limit is the newest mail last listed: if that was 12, mail 13, which has
    // come since, stays. This relies on later mails having higher numbers.
    std::erase_if(visit.account.Mails, [&](const Mail& mail) {
        return request.F != 0 ? mail.Id == request.MI : mail.Id <= visit.session->newestMail;
    });
    return {};
}

/// Of one mail, or of all those whose gifts have room.
MailAttachmentsReply ReceiveGifts(Visit& visit, const MailRequest& request) {
    std::vector<Gift> gifts;
    bool isFull = false;
    if (request.F != 0 && MailOf(visit.account, request.MI).IsReceived) throw Refusal(Reason::Claimed);
    for (auto& mail : visit.account.Mails) {
        if (mail.IsReceived || (request.F != 0 && mail.Id != request.MI)) continue;
        // Each mail is tried together with all gifts accepted so far, and taken whole or not at
        // all. If there is room for 3 and the mails need 2, 2 and 1 places, the first and third
        // are taken and the second waits.
        auto all = gifts;
        std::ranges::copy(Unpack(mail.Gifts), std::back_inserter(all));
        if (!HasRoomFor(visit.PlayedCharacter(), all)) {
            isFull = true;
            continue;
        }
        mail.IsReceived = mail.IsOpened = true;
        gifts = std::move(all);
    }
    // Refuses only if no gifts could be taken. When some had room, the reply is an ordinary one
    // and the other mails stay unreceived.
    if (isFull && gifts.empty()) throw Refusal(Reason::InventoryFull);
    return RewardReply<MailAttachmentsReply>(visit, Give(visit, gifts));
}

/// Players write codes as they like; the table has them in capitals.
std::string CodeIn(std::string_view text) {
    std::string code(Trim(text));
    // toupper is undefined for negative values, which a plain char can have outside ASCII, hence
    // the cast to unsigned char.
    for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return code;
}

// A code may have several rows, one for each gift. RedeemCode takes an empty result to mean that
// the code is unknown.
std::vector<Gift> GiftsOfCode(std::string_view code) {
    std::vector<Gift> gifts;
    for (const auto& row : GiftCodes()) {
        if (row->Code == code) gifts.push_back({row->Kind, row->Units});
    }
    return gifts;
}

// One marked row is enough to make the whole code usable by a single account.
bool IsForOne(std::string_view code) {
    return std::ranges::any_of(GiftCodes(),
                               [&](const auto& row) { return row->Code == code && row->IsForOne; });
}

GiftCodeReply RedeemCode(Visit& visit, const GiftCodeRequest& request) {
    auto& server = visit.server;
    const auto account = visit.account.Id;
    const auto player = std::to_string(account);
    // Both limits, by account and by host, are consulted before the code is looked up. Only
    // unknown codes are counted against them, not codes that were used already.
    server.wrongCodes.Check(player, server.Now());
    server.wrongCodesFrom.Check(visit.session->host, server.Now());
    const auto code = CodeIn(request.C);
    const auto gifts = GiftsOfCode(code);
    if (gifts.empty()) {
        server.wrongCodes.Count(player, server.Now());
        server.wrongCodesFrom.Count(visit.session->host, server.Now());
        throw Refusal(Reason::UnknownCode);
    }
    auto& used = visit.account.GiftCodes;
    // His own use is checked first, so a player who repeats a code hears CodeUsed. TakeCode is
    // called only for codes meant for one account.
    if (std::ranges::find(used, code) != used.end()) throw Refusal(Reason::CodeUsed);
    if (IsForOne(code) && !server.accounts.TakeCode(code, account)) throw Refusal(Reason::CodeUsedByOther);
    used.push_back(code);
    auto goods = Give(visit, gifts);
    // Must be read before goods is moved into the reply.
    const bool isInMail = goods.isInMail;
    auto reply = RewardReply<GiftCodeReply>(visit, std::move(goods));
    if (isInMail) reply.EC = static_cast<std::int16_t>(Reason::GoodsInMail);
    return reply;
}

DailyLoginReply TellCalendar(const Visit& visit) {
    constexpr int weeks = 4;
    const auto& calendar = visit.account.DailyLogin;
    const auto date = [](DateTime day) { return day.ToString("yyyy-MM-dd"); };
    DailyLoginReply reply;
    // The end date is inclusive, hence the minus one: four weeks from 1 March end on 28 March, 27
    // days later.
    reply.Info = Join(date(calendar.Start), "|", date(calendar.Start + TimeSpan::FromDays(weeks * 7 - 1)),
                      "|0|1|", std::to_string(calendar.Event));
    reply.EventId = calendar.Event;
    reply.IsActive = true;
    reply.Items = Tables().dailyLogin;
    reply.TD = date(visit.account.Today);
    reply.DN = calendar.Day;
    reply.DR = calendar.Claimed;
    return reply;
}

DailyLoginRewardReply ClaimDay(Visit& visit, const DailyLoginRewardRequest& request) {
    auto& calendar = visit.account.DailyLogin;
    const auto& days = Tables().dailyLogin;
    // Days count from 1. This check also guards the index T - 1 below.
    if (request.T < 1 || request.T > std::ssize(days)) throw Refusal(Reason::BadRequest);
    // Days that were passed over remain open: on day 5, day 3 can still be claimed but day 6
    // cannot.
    if (request.T > calendar.Day) throw Refusal(Reason::NotFinished);
    if (std::ranges::find(calendar.Claimed, request.T) != calendar.Claimed.end())
        throw Refusal(Reason::Claimed);
    calendar.Claimed.push_back(request.T);
    const DailyLoginRewardData reward(days[request.T - 1]);
    return RewardReply<DailyLoginRewardReply>(visit, Give(visit, {{reward.Siid, reward.Quantity}}));
}

StarPointsReply TellStars(const Visit& visit) {
    const auto& character = visit.PlayedCharacter();
    StarPointsReply reply;
    reply.P = character.Stars;
    for (const int stars : character.ClaimedStars)
        reply.R += (reply.R.empty() ? "" : ",") + std::to_string(stars);
    return reply;
}

StarRewardReply ClaimStars(Visit& visit, const StarRewardRequest& request) {
    auto& character = visit.PlayedCharacter();
    const auto& road = GameData::VarnokRoadRewardDatas.at(character.Class);
    // The request names the number of stars of a tier, not its position, and must match one
    // exactly.
    const auto tier = std::ranges::find(road, request.T, [](const auto& each) { return each->VarnokStar; });
    if (tier == road.end()) throw Refusal(Reason::BadRequest);
    // Stars are compared but not spent, so with 30 stars the tiers at 10, 20 and 30 can each be
    // claimed once.
    if (character.Stars < request.T) throw Refusal(Reason::NotFinished);
    auto& claimed = character.ClaimedStars;
    if (std::ranges::find(claimed, request.T) != claimed.end()) throw Refusal(Reason::Claimed);
    claimed.push_back(request.T);
    return RewardReply<StarRewardReply>(visit, Give(visit, {{(*tier)->Siid, (*tier)->Amount}}));
}

}  // namespace

// None of these names a source, so all use From::Account. ListMails, TellCalendar and TellStars
// take a const visit and are therefore entered as changing nothing.
void AddRewardRequests(RequestTable& requests) {
    requests.Add(NetworkKey::MailList, ListMails);
    requests.Add(NetworkKey::ReadMail, ReadMail);
    requests.Add(NetworkKey::DeleteMail, DeleteMail);
    requests.Add(NetworkKey::MailAttachments, ReceiveGifts);
    requests.Add(NetworkKey::GiftCode, RedeemCode);
    requests.Add(NetworkKey::DailyLogin, TellCalendar);
    requests.Add(NetworkKey::DailyLoginReward, ClaimDay);
    requests.Add(NetworkKey::StarPoints, TellStars);
    requests.Add(NetworkKey::StarReward, ClaimStars);
}
