/*
 * Deals out the daily quests of an account, counts their progress and pays for them. DrawQuests
 * fills Account::Quests with a bonus quest at place 0 and five others, CountQuests raises their
 * progress after a match, and ClaimQuest and MailQuestGifts pay through TakeGifts. TakeGifts moves
 * Quest::Claimed forward, which keeps a milestone from being paid twice. DrawQuests throws the old
 * list away, so MailQuestGifts has to run before it if unclaimed gifts are to be kept.
 */
#include "server/quests.h"

#include "engine/data/random.h"
#include "engine/data/text.h"
#include "rules/quests.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/tables.h"

namespace {

constexpr int questsOfADay = 5;

// Throws when the table lacks the kind; MailQuestGifts removes such quests before it asks.
const QuestKind& KindOf(const Quest& quest) { return *Tables().quests.at(quest.Kind); }

// The bonus quest at place 0 is left out, so that it cannot count towards itself.
bool IsDone(const Quest& quest) { return quest.Place != 0 && quest.Progress >= KindOf(quest).Target; }

// The bonus quest keeps no progress of its own: when three other quests are done, its progress is
// 3.
int ProgressOf(const Account& account, const Quest& quest) {
    return quest.Place != 0 ? quest.Progress
                            : static_cast<int>(std::ranges::count_if(account.Quests, IsDone));
}

int ReachedBy(const Account& account, const Quest& quest) {
    return ReachedMilestones(quest.Place, ProgressOf(account, quest), KindOf(quest).Target);
}

/// What a milestone pays, from 1 to 3. Gems, and what is done at one go, are paid at the end.
Gift GiftOf(const QuestKind& kind, int milestone) {
    const bool isGold = kind.Gold > 0;
    const int total = isGold ? kind.Gold : kind.Gems;
    // 102 gold with a target of 10 pays 25, 25 and 52, so what the division drops is paid at the
    // end. With a target of 1, or with gems, the first milestones pay 0. A kind that has both gold
    // and gems pays gold.
    const int before = isGold && kind.Target > 1 ? total / 4 : 0;
    return {isGold ? goldKind : gemKind, milestone == milestones ? total - before * 2 : before};
}

Shared<QuestRecord> ReplyOf(const Account& account, const Quest& quest) {
    const auto& kind = KindOf(quest);
    const auto id = std::to_string(kind.ID);
    // P and C carry the kind before the number, as CountIn reads it: 4 of 15 for kind 6 is "6=4"
    // and "6=15".
    const auto reply = Share(QuestRecord{
        .SQID = quest.Id,
        .SQDID = kind.ID,
        .S = quest.Claimed,
        .M = std::string(NameOf(kind.M)),
        .L = quest.Place,
        .P = Join(id, "=", std::to_string(ProgressOf(account, quest))),
        .C = Join(id, "=", std::to_string(kind.Target)),
    });
    for (int milestone = 1; milestone <= milestones; ++milestone) {
        const auto gift = GiftOf(kind, milestone);
        // A milestone that pays nothing is not sent, so a quest for gems shows one reward, at the
        // last milestone.
        if (gift.Units == 0) continue;
        reply->IT.push_back(Share(QuestRewardRecord{
            .Item_Id = gift.Kind,
            .Item_Type = static_cast<int>(MainItemType::Currency),
            .Sub_Type = gift.Kind == goldKind ? 1 : 2,
            .Unit_Type = static_cast<int>(UnitType::Counted),
            .Unit = gift.Units,
            .Order = milestone,
            .Resource = gift.Kind,
        }));
    }
    return reply;
}

/// With the hero who is played, or was last.
bool CanBeDone(const Account& account, const QuestKind& kind) {
    // Without a hero, only kinds for all classes can be done.
    const auto* hero = account.Current();
    return kind.For == ClassType::All || (hero && hero->Class == static_cast<int>(kind.For));
}

/// A kind that the account does not have today and can do.
int DrawKind(const Account& account) {
    std::vector<int> kinds;
    for (const auto& [id, kind] : Tables().quests) {
        const bool isNew = std::ranges::find(account.Quests, id, &Quest::Kind) == account.Quests.end();
        // Kind 0 is never drawn, and neither is a kind that any quest in the list has, finished or
        // not.
        if (id != 0 && isNew && CanBeDone(account, *kind)) kinds.push_back(id);
    }
    if (kinds.empty()) throw Refusal(Reason::CannotDoNow);
    // The upper bound has to be exclusive: with three kinds the index may be 0, 1 or 2.
    return kinds[Random::Between(0, static_cast<int>(kinds.size()))];
}

/// The client knows the quests that replace others by their place after the bonus quest.
std::vector<Shared<QuestRecord>> Listed(const Account& account) {
    // Three passes give the order. If the quest at place 2 was replaced, the list reads 1, 3, 4,
    // 5, bonus, 2.
    std::vector<Shared<QuestRecord>> list;
    const auto add = [&](const auto& isListed) {
        for (const auto& quest : account.Quests) {
            if (isListed(quest)) list.push_back(ReplyOf(account, quest));
        }
    };
    add([](const Quest& quest) { return quest.Place != 0 && !quest.IsReplacement; });
    add([](const Quest& quest) { return quest.Place == 0; });
    add([](const Quest& quest) { return quest.IsReplacement; });
    return list;
}

DailyQuestsReply ListQuests(const Visit& visit) {
    DailyQuestsReply reply;
    reply.ITQ = Listed(visit.account);
    return reply;
}

// The reference points into account.Quests and is lost when that list grows or shrinks.
Quest& QuestOf(Account& account, std::int64_t id) {
    const auto quest = std::ranges::find(account.Quests, id, &Quest::Id);
    if (quest == account.Quests.end()) throw Refusal(Reason::BadRequest);
    return *quest;
}

/// Of all milestones that were reached.
std::vector<Gift> TakeGifts(const Account& account, Quest& quest) {
    std::vector<Gift> gifts;
    // With 1 claimed and 3 reached, the loop gives the gifts of milestones 2 and 3 and leaves
    // Claimed at 3.
    const int reached = ReachedBy(account, quest);
    while (quest.Claimed < reached) gifts.push_back(GiftOf(KindOf(quest), ++quest.Claimed));
    return gifts;
}

QuestRewardReply ClaimQuest(Visit& visit, const QuestRequest& request) {
    auto& quest = QuestOf(visit.account, request.SQID);
    if (quest.Claimed == milestones) throw Refusal(Reason::Claimed);
    const auto gifts = TakeGifts(visit.account, quest);
    // Refusing this late changes nothing, because Claimed has not moved when there are no gifts.
    if (gifts.empty()) throw Refusal(Reason::NotFinished);
    return RewardReply<QuestRewardReply>(visit, Give(visit, gifts));
}

NewQuestReply ReplaceQuest(Visit& visit, const QuestRequest& request) {
    auto& account = visit.account;
    auto& quest = QuestOf(account, request.SQID);
    // A quest can be replaced once, and not after a milestone, whose gift would be lost with it.
    if (quest.Place == 0 || quest.IsReplacement || ReachedBy(account, quest) > 0)
        throw Refusal(Reason::CannotDoNow);
    // The old quest is still in the list while DrawKind runs, so the new kind differs from it. If
    // DrawKind refuses, the old quest stays.
    quest = {.Id = account.NextId(), .Kind = DrawKind(account), .Place = quest.Place, .IsReplacement = true};
    NewQuestReply reply;
    reply.ITQ = Listed(account);
    return reply;
}

/// "6=15" is 15 of kind 6.
int CountIn(std::string_view progress, int kind) {
    // Text that cannot be read, or that names another kind, counts as 0 and so brings no gain.
    const auto parts = Parts(progress, '=');
    int id = 0, count = 0;
    const bool isRead = parts.size() == 2 && ReadNumber(parts[0], id) && ReadNumber(parts[1], count);
    return isRead && id == kind ? count : 0;
}

int MostGain(const Quest& quest, const MatchDeeds& deeds) {
    switch (DeedOf(quest.Kind)) {
        case GameEvent::Daily_Quest_Finish_Match:
            return 1;
        case GameEvent::Daily_Quest_Win_Match:
            return deeds.isWon;
        case GameEvent::Daily_Quest_Point_Match:
            return deeds.points;
        case GameEvent::Daily_Quest_Kill:
            return deeds.kills;
        default:
            // Other deeds are limited by time played: half a match allows 8 of a target of 15,
            // rounded up. A part above 1 counts as 1.
            return static_cast<int>(std::ceil(KindOf(quest).Target * std::min(deeds.part, 1.0)));
    }
}

}  // namespace

void MailQuestGifts(Visit& visit) {
    auto& account = visit.account;
    // The table may have changed since.
    std::erase_if(account.Quests, [](const Quest& quest) { return !Tables().quests.contains(quest.Kind); });
    int gold = 0, gems = 0;
    for (auto& quest : account.Quests) {
        for (const auto& gift : TakeGifts(account, quest))
            (gift.Kind == goldKind ? gold : gems) += gift.Units;
    }
    if (gold + gems > 0) SendMail(visit, "Mail_title_9", "Mail_content_21", Money(gold, gems));
}

// Each quest joins the list before the next is drawn, so the five kinds differ. The table needs
// five kinds that this hero can do, or DrawKind refuses.
void DrawQuests(Account& account) {
    account.Quests = {{.Id = account.NextId()}};
    for (int place = 1; place <= questsOfADay; ++place)
        account.Quests.push_back({.Id = account.NextId(), .Kind = DrawKind(account), .Place = place});
}

void CountQuests(Account& account, const std::vector<Shared<DailyQuestInfo>>& counted,
                 const MatchDeeds& deeds) {
    for (const auto& info : counted) {
        const auto quest = std::ranges::find(account.Quests, info->SQID, &Quest::Id);
        if (quest == account.Quests.end() || quest->Place == 0) continue;
        // The client sends a total, not a gain. With 4 stored, 15 reported and 6 kills in the
        // match, a quest for kills gains 6 and stands at 10. A lower total takes nothing away.
        // MostGain must not be negative, since clamp needs ordered bounds.
        const int gain =
            std::clamp(CountIn(info->P, quest->Kind) - quest->Progress, 0, MostGain(*quest, deeds));
        quest->Progress = std::min(quest->Progress + gain, KindOf(*quest).Target);
    }
}

void AddQuestRequests(RequestTable& requests) {
    requests.Add(NetworkKey::DailyQuests, ListQuests);
    requests.Add(NetworkKey::QuestReward, ClaimQuest);
    requests.Add(NetworkKey::NewQuest, ReplaceQuest);
}
