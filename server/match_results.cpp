// What matches bring. Only its player has seen a match against bots, so his report must at least be possible.

#include "server/match_results.h"

#include "engine/data/random.h"
#include "engine/data/text.h"
#include "game/data/match_result_records.h"
#include "game/data/reward_records.h"
#include "rules/equipment.h"
#include "rules/game_modes.h"
#include "rules/match_length.h"
#include "rules/match_result.h"
#include "rules/quests.h"
#include "rules/rewards.h"
#include "server/goods.h"
#include "server/quests.h"
#include "server/race.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr double secondsOfAWin = 150;          // of the best
constexpr int earlyEnd = secondsToReport + 5;  // the client's clock may be a little fast

/// "7|12": the kills of the teams.
std::pair<int, int> ScoresIn(std::string_view text, int most) {
    const auto parts = Parts(text, '|');
    std::pair<int, int> scores{-1, -1};
    const bool isRead =
        parts.size() == 2 && ReadNumber(parts[0], scores.first) && ReadNumber(parts[1], scores.second);
    if (!isRead || std::min(scores.first, scores.second) < 0 || std::max(scores.first, scores.second) > most)
        throw Refusal(Reason::BadRequest);
    return scores;
}

/// Only the scores say who has won. Each side can name its own best alone.
GameOverResult OutcomeOf(const OfflineResultRequest& report, std::pair<int, int> scores, int team,
                         const std::string& name) {
    auto result = JudgeMatch({}, scores.first, scores.second);
    if (result.W != static_cast<MatchWinner>(3 - team)) result.MW = report.MW;
    if (result.W != static_cast<MatchWinner>(team)) result.ML = report.ML;
    return OutcomeFor(result, name, team);
}

/// A player cannot have done more than his team, nor ended a match before its time. But he may tell of it
/// days later, when he starts the program again that had ended amid it.
void CheckReport(const Visit& visit, const OfflineScoreRecord& deeds, std::pair<int, int> scores,
                 const Scoring& scoring) {
    const auto& match = visit.account.Match;
    const auto now = visit.server.Now();
    const int team = match.Room->P.at(0)->TI;
    const int own = team == 1 ? scores.first : scores.second;
    const bool arePossible = deeds.K >= 0 && deeds.K <= own && deeds.A >= 0 && deeds.K + deeds.A <= own &&
                             deeds.D >= 0 && deeds.MP >= 0;
    const bool isWon = scoring.IsWon(std::max(scores.first, scores.second));
    // Each of the others dies once, and again whenever he has come back.
    const auto& settings = Settings();
    const int shortestMatch =
        (scoring.end / settings.NPPTL - 1) * static_cast<int>(settings.CRT + settings.DCRT);
    const auto least = TimeSpan::FromSeconds(isWon ? shortestMatch : match.Room->TM - earlyEnd);
    if (!arePossible || now < match.Start + least) throw Refusal(Reason::BadRequest);
}

/// Nobody has seen the match but its player, so as much counts as the best could do in its time.
void LimitDeeds(OfflineScoreRecord& deeds, double seconds) {
    constexpr double secondsOfAKill = 8, pointsOfASecond = 20;
    deeds.K = static_cast<std::int16_t>(std::min<double>(deeds.K, seconds / secondsOfAKill));
    deeds.MP = static_cast<int>(std::min<double>(deeds.MP, seconds * pointsOfASecond));
}

/// What is left over is drawn, so that in the long run small things are paid rightly too.
int PartOf(int whole, double part) {
    if (whole <= 0 || part >= 1) return whole;
    const double exact = whole * part;
    return static_cast<int>(exact + Random::Between(0.f, 1.f));
}

/// By the stacks from which he has taken: he may have got others of their kind since.
void UseUpCarried(Character& character, const std::vector<Shared<RemainingStackRecord>>& touched) {
    for (const auto& left : touched) {
        auto* stack = character.FindItem(left->Player_Item_Id);
        if (stack && IsUsedInMatches(ItemOf(stack->Kind)))
            stack->Units = std::clamp(left->Unit, 0, stack->Units);
    }
    std::erase_if(character.Items, [](const Item& item) { return item.Units <= 0; });
}

/// "item,type,units,unit type,0" for each card; the 0 says that the player has them already. Each is given
/// for itself: money needs no room and never waits in the mail.
std::string GiveCards(Visit& visit, bool isWon, double part) {
    std::string text;
    const int count = PartOf(isWon ? 2 : 1, part);
    for (int i = 0; i < count; ++i) {
        const auto card = isWon ? GameData::RollCardRewardWin() : GameData::RollCardRewardLose();
        Give(visit, {{card->Siid, card->Amount}});
        text +=
            Join(text.empty() ? "" : "/", std::to_string(card->Siid), ",", std::to_string(card->MainItemType),
                 ",", std::to_string(card->Amount), ",", std::to_string(card->UnitType), ",0");
    }
    return text;
}

void AddScores(Visit& visit, const Character& character, const OfflineScoreRecord& deeds,
               GameOverResult outcome, double part) {
    auto& scores = visit.server.scores;
    const auto now = visit.server.Now();
    const bool isBest = outcome == GameOverResult::Win_MVP || outcome == GameOverResult::Draw_MVP;
    scores.Add(character.Id, RankCategory::WINNER, PartOf(IsWon(outcome), part), now);
    scores.Add(character.Id, RankCategory::SCORE, deeds.MP, now);
    scores.Add(character.Id, RankCategory::MVP, PartOf(isBest, part), now);
    scores.Add(character.Id, RankCategory::KILL, deeds.K, now);
    AddToRace(visit, character.Id, deeds.MP);
}

/// A short match brings a part, or those who end theirs at once would have more of an hour than others.
/// Friends in a room of their own could agree who wins: their match makes nobody better than others, and
/// there are no cards.
OfflineResultReply Reward(Visit& visit, Character& character, GameMode mode, const OfflineScoreRecord& deeds,
                          GameOverResult outcome, double part) {
    auto& account = visit.account;
    const bool isAmongFriends = IsForFriends(mode);
    const auto goldLeft = Settings().GLRFB - account.GoldFromMatches;
    auto reward = RewardForMatch(Tables(), outcome, deeds.MP, goldLeft, account.MatchesToday);
    const int goldWithoutPoints = RewardForMatch(Tables(), outcome, 0, goldLeft, account.MatchesToday).Gold;
    reward.Gold -= goldWithoutPoints - PartOf(goldWithoutPoints, part);
    reward.Experience = PartOf(reward.Experience, part);
    constexpr int mostSkillPoints = std::numeric_limits<decltype(CharacterRecord::SP)>::max();
    reward.SkillPoints = std::min(PartOf(reward.SkillPoints, part), mostSkillPoints - character.SkillPoints);
    reward.Stars = isAmongFriends ? 0 : PartOf(reward.Stars, part);
    WearDown(character);
    UseUpCarried(character, deeds.ItemLst);
    character.Experience += reward.Experience;
    character.SkillPoints += reward.SkillPoints;
    character.Stars = std::max(character.Stars + reward.Stars, 0);
    character.Gold += reward.Gold;
    visit.why = Join(NameOf(mode), ", ", NameOf(outcome), " with ", std::to_string(deeds.MP),
                     " points: ", std::to_string(reward.Gold), " gold of ", std::to_string(goldLeft),
                     " left of the day");
    account.GoldFromMatches += reward.Gold;
    ++account.MatchesToday;
    CountQuests(account, deeds.DailyQuestsData,
                {.kills = deeds.K, .points = deeds.MP, .isWon = IsWon(outcome), .part = part});

    OfflineResultReply reply;
    if (!isAmongFriends) {
        AddScores(visit, character, deeds, outcome, part);
        reply.RW = GiveCards(visit, IsWon(outcome), part);
        visit.why += "; all else by cards";
    }
    reply.EXP = static_cast<std::int16_t>(reward.Experience);
    reply.G = reward.Gold;
    reply.SP = static_cast<std::int16_t>(reward.SkillPoints);
    reply.LG = static_cast<std::int16_t>(goldLeft - reward.Gold);
    reply.LS = character.Stars;
    return reply;
}

/// The client may have heard of the reward before, or not.
OfflineResultReply WithBalances(const Visit& visit, OfflineResultReply reward) {
    const auto& character = visit.PlayedCharacter();
    reward.Gold = character.Gold;
    reward.Gems = visit.account.Gems;
    reward.Experience = character.Experience;
    reward.SkillPoints = character.SkillPoints;
    return reward;
}

/// Whether the report can be about the match that began then, as its player was told.
bool IsAbout(const OfflineResultRequest& report, const std::string& start) {
    const auto named = DateTime::Parse(report.Start_time), told = DateTime::Parse(start);
    return !named || !told || std::abs((*named - *told).TotalSeconds()) < 1;
}

OfflineResultReply PayMatch(Visit& visit, const OfflineResultRequest& report) {
    auto& account = visit.account;
    const auto room = account.Match.Room;
    if (!room || !IsAbout(report, room->T)) {
        const auto& paid = account.LastPaid;
        if (!paid.Reward || !IsAbout(report, paid.Start)) throw Refusal(Reason::NoRoom);
        auto reward = *paid.Reward;
        reward.EC = static_cast<std::int16_t>(Reason::Claimed);
        return WithBalances(visit, reward);
    }
    auto* character = account.Find(account.Match.Character);
    if (!character || !report.resultUser || report.resultUser->N != character->Name)
        throw Refusal(Reason::BadRequest);
    auto deeds = *report.resultUser;
    const auto scoring = ScoringOf(room->GameMode, Settings());
    const auto scores = ScoresIn(report.Kills, scoring.end);
    CheckReport(visit, deeds, scores, scoring);
    const auto seconds =
        std::min<double>((visit.server.Now() - account.Match.Start).TotalSeconds(), room->TM);
    LimitDeeds(deeds, seconds);
    const auto outcome = OutcomeOf(report, scores, room->P.at(0)->TI, character->Name);
    auto reward = Reward(visit, *character, room->GameMode, deeds, outcome, seconds / secondsOfAWin);
    account.LastPaid = {room->T, Share(reward)};
    account.Match = {};
    return WithBalances(visit, reward);
}

/// How far the quests of the account have come with what was done in a match.
std::vector<Shared<DailyQuestInfo>> ProgressOf(const Account& account, std::map<GameEvent, int>& deeds) {
    std::vector<Shared<DailyQuestInfo>> all;
    for (const auto& quest : account.Quests) {
        const auto count = std::to_string(quest.Progress + deeds[DeedOf(quest.Kind)]);
        all.push_back(
            Share(DailyQuestInfo{.SQID = quest.Id, .P = Join(std::to_string(quest.Kind), "=", count)}));
    }
    return all;
}

/// The cards of a match are given with its result.
ResultRewardReply ClaimCards(const Visit&, const ResultRewardRequest&) { throw Refusal(Reason::Claimed); }

}  // namespace

void WearDown(Character& character) {
    constexpr int wearOfAMatch = 2;
    for (auto& item : character.Items) {
        if (item.Slot != 0 && ItemOf(item.Kind).UT == UnitType::WearsOut)
            item.Durability = std::max(item.Durability - wearOfAMatch, 0);
    }
}

void PayFighter(GameServer& server, GameMode mode, Fighter& fighter, const MatchResultNews& result,
                double seconds, bool isThere) {
    server.Change(fighter.account, [&](Visit& visit) {
        auto* character = visit.account.Find(fighter.Name());
        if (!character) return;
        auto& score = *fighter.score;
        const auto outcome = OutcomeFor(result, score.N, score.TI);
        fighter.deeds[GameEvent::Daily_Quest_Finish_Match] = 1;
        fighter.deeds[GameEvent::Daily_Quest_Win_Match] = IsWon(outcome);
        fighter.deeds[GameEvent::Daily_Quest_Point_Match] = score.MP;
        OfflineScoreRecord deeds;
        deeds.K = score.K;
        deeds.D = score.D;
        deeds.A = score.A;
        deeds.MP = score.MP;
        deeds.DailyQuestsData = ProgressOf(visit.account, fighter.deeds);
        score.TakeReward(Reward(visit, *character, mode, deeds, outcome, seconds / secondsOfAWin));
        if (!isThere) visit.account.MissedGold = score.G;
    });
}

void AddMatchResultRequests(RequestTable& requests) {
    requests.Add(NetworkKey::OfflineResult, PayMatch);
    requests.Add(NetworkKey::ResultReward, ClaimCards);
}
