// The offline server ends the match and tells the real one how it was.

#include "engine/data/lookup.h"
#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/data/inventory_records.h"
#include "game/data/match_result_records.h"
#include "game/data/reasons.h"
#include "game/data/reward_records.h"
#include "game/data/sign_in_records.h"
#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"
#include "game/net/session_host.h"
#include "game/offline/server_fake.h"
#include "rules/match_result.h"
#include "rules/quests.h"

namespace {

std::string TimeText(DateTime moment) { return CommonUtils::FormatDate(moment, "yyyy-MM-dd HH:mm:ss"); }

}  // namespace

void ServerFake::Raise(GameEvent event, int count) {
    // The event is also put into the payload, because OnQuestProgress gets nothing else to tell it
    // by.
    GameEventHub::Trigger(event, CountedEventArgs{.Event = event, .Count = count});
}

/// Whether the quest can be worked on in this match.
bool ServerFake::CountsHere(const QuestRecord& quest) {
    // A quest with L at 0 never counts. One for RANDOM counts in whatever mode is played.
    return quest.L != 0 &&
           (quest.GameModeBot == AppState::CurrentGameMode || quest.GameModeBot == GameMode::RANDOM);
}

void ServerFake::OnQuestProgress(const Any& payload) {
    const auto progress = payload.As<CountedEventArgs>();
    // A payload of another type, or an event that has no counter in questCounts, is passed over.
    // No counter is ever added here.
    const auto known = progress ? questCounts.find(progress->Event) : questCounts.end();
    if (known != questCounts.end()) known->second += progress->Count;
}

void ServerFake::EndMatch() {
    // A second call does nothing. From here on the flag also makes the handlers of hits, falls and
    // bot movement return early.
    if (std::exchange(isOver, true)) return;
    // Ends what still waits, so that nobody is brought back to life after the result.
    StopRoutines(this);
    CancelCalls(this);
    Raise(GameEvent::Daily_Quest_Finish_Match);
    const auto result = MakeResult();
    for (const auto quest : book.QuestsOfPlaces(result, localPlayerName)) Raise(quest);
    // The winner is compared as a team number. All quest events must be raised before ReportMatch,
    // which moves the counts into the quests and clears them.
    if (localPlayer && localPlayer->TeamId == static_cast<int>(result.W))
        Raise(GameEvent::Daily_Quest_Win_Match);
    OfflineResultRequest report;
    ListEquipment(*report.resultUser);  // the result takes away what has been used up
    // ReportMatch reads the local player's score from MatchResultRespondData, so the result has to
    // go out first.
    Push(NetworkKey::MatchResult, result);
    ReportMatch(result, std::move(report));
}

MatchResultNews ServerFake::MakeResult() const {
    std::vector<Shared<ScoreRecord>> scores;
    for (const auto& [name, score] : Gameplay::Current->Book.scores) scores.push_back(score);
    // With objectives, their ranks for the two teams decide in place of the team scores.
    return objectives ? JudgeMatch(std::move(scores), objectives->Rank(1), objectives->Rank(2))
                      : JudgeMatch(std::move(scores), book.TeamScore(1), book.TeamScore(2));
}

void ServerFake::ListEquipment(OfflineScoreRecord& deeds) {
    // Both texts keep the sign after their last entry. Worn weapons or rings 12 and 15 give
    // "12;15;", and item 7 with a TU of 3 gives "7,3|". Weapons and rings that do not wear out are
    // left out.
    for (const auto& item : NetworkManager::PlayerData->WE) {
        const bool isWorn =
            item->MainItemType == MainItemType::Weapons || item->MainItemType == MainItemType::Rings;
        if (isWorn && item->UT == UnitType::WearsOut)
            deeds.Player_Item_Id_Weapons += std::to_string(item->PIID) + ";";
        if (item->MainItemType == MainItemType::Items)
            deeds.Player_Item_Id_Consume +=
                Join(std::to_string(item->PIID), ",", std::to_string(item->TU), "|");
    }
}

void ServerFake::ReportMatch(const MatchResultNews& result, OfflineResultRequest report) {
    const auto& session = *NetworkManager::Instance;
    const auto score =
        session.MatchResultRespondData ? session.MatchResultRespondData->LocalPlayerScore : nullptr;
    // Without a score of the local player nothing is stored or sent.
    if (!score) return;
    Raise(GameEvent::Daily_Quest_Point_Match, score->MP);
    // The order of these three steps matters. The points are raised first so that they are
    // counted; then the counts move into the quests and become 0; only then does Describe add
    // quest and count together. With the last two swapped, the quests on screen would lag behind
    // the report's own steps, and a later sum would start from counts not yet moved.
    TakeQuestProgress();
    Describe(report, result, *score);
    report.resultUser->ItemLst = AppState::Current->UsedItemUnits;
    report.resultUser->ItemPack = AppState::Current->RepackedItems;
    // Stored before it is sent, because SendReport looks it up by the match and would throw if it
    // were not there.
    unpaidReports[session.MatchId] = Share(report);
    SendReport(session.MatchId);
}

void ServerFake::Describe(OfflineResultRequest& report, const MatchResultNews& result,
                          const ScoreRecord& score) const {
    const auto& session = *NetworkManager::Instance;
    const auto& player = *NetworkManager::PlayerData;
    auto& deeds = *report.resultUser;
    deeds.PI = player.Id;
    deeds.MaxCombo = book.MaxCombo(localPlayerName);
    deeds.TeamID = player.TI;
    deeds.UserID = session.UserId;
    // The time of this call. KeepScores describes a match that still runs, so a kept report ends
    // at its last save.
    deeds.End_time = TimeText(NetworkManager::GetServerTime());
    deeds.IsTut = true;
    deeds.N = localPlayerName;
    deeds.K = score.K;
    deeds.D = score.D;
    deeds.A = score.A;
    deeds.MP = score.MP;
    deeds.DUR = 2;
    deeds.DailyQuestsData = QuestProgress();
    report.winner = static_cast<int>(result.W);
    report.MW = result.MW;
    report.ML = result.ML;
    report.GameId = NameOf(AppState::CurrentGameMode);
    report.MapId = AppState::MapIndex;
    report.Kills = report.Result = book.TeamScores("|");
    report.Start_time = TimeText(session.MatchStartTime);
    report.End_time = deeds.End_time;
}

void ServerFake::SendReport(std::int64_t match) {
    // The match is captured by value, since the session may have another one by the time the
    // answer comes.
    const auto hear = [this, match](int, int result, const std::string& text) {
        OnReportAnswered(match, result, text);
    };
    NetworkManager::Instance->SendDataToServer(NetworkKey::OfflineResult, *unpaidReports.at(match),
                                               {this, hear}, 5, 3);
}

/// Also a refusal is an answer: the server's own count of the quests is what pays.
void ServerFake::OnReportAnswered(std::int64_t match, int result, const std::string& text) {
    // A report can be sent more than once, for instance again after a login. Only the first final
    // answer counts, and later ones find nothing here.
    if (!unpaidReports.contains(match)) return;
    // No answer came, so the same report goes out again at once.
    if (result == NetworkManager::ServerNotRespondCode) return SendReport(match);
    if (result == Reason::CannotDoNow) {  // the server has failed, and has not judged it
        constexpr float pause = 10;
        return CallAfter(pause, {this, [this, match] {
                                     // Asked again after the pause: an answer to another sending
                                     // may have removed the report meanwhile, and SendReport needs
                                     // it.
                                     if (unpaidReports.contains(match)) SendReport(match);
                                 }});
    }
    // The report stays in unpaidReports, where OnLogin finds it.
    if (result < 0) return;  // the next sign-in sends it
    unpaidReports.erase(match);
    ForgetKeptScores();
    // Only for the match taken from the file. After a match played to its end in this run, the
    // player has seen the result.
    if (result == 0 && match == keptMatch) TellOfReward(FromJson<OfflineResultReply>(text).G);
    if (result == 0 || result == Reason::Claimed)
        SessionHost::Instance->TakeLateReward(FromJson<OfflineResultReply>(text));
    // Of a match that does not count, nothing was used up.
    if (result != 0 && NetworkManager::PlayerData)
        NetworkManager::PlayerData->IsNeedCheckInventoryDataFromServer = true;
    NetworkManager::Instance->SendDataToServer(NetworkKey::DailyQuests, nullptr, {}, 5, 1);
}

/// The connection was lost before the server had answered.
void ServerFake::OnLogin(int, const std::string& json) {
    auto& session = *NetworkManager::Instance;
    const auto login = FromJson<LoginReply>(json);
    if (login.EC != 0) return;
    if (login.MG > 0) TellOfReward(login.MG);
    // Before the loop, so that a report from the file is sent along with the others.
    TakeKeptReport();
    // Goes through a copy, so that an answer which removes a report cannot break the loop.
    for (const auto& [match, report] : std::map(unpaidReports)) {
        // Reports of another account wait until that account signs in.
        if (report->resultUser->UserID != session.UserId) continue;
        if (match == session.MatchId) session.MatchId = 0;  // the server does not know yet that it is over
        SendReport(match);
    }
}

void ServerFake::TakeQuestProgress() {
    const auto quests = NetworkManager::Instance->DailyQuestRespondData;
    if (!quests) return;
    for (const auto& quest : quests->ITQ) {
        if (quest->L == 0) continue;
        // A quest with ID 4 that stood at 3 and gains 2 now holds 5, and its P becomes "4=5".
        if (CountsHere(*quest)) quest->Parameter += questCounts[DeedOf(quest->ID)];
        quest->P = Join(std::to_string(quest->ID), "=", std::to_string(quest->Parameter));
    }
    // Set to 0 and not removed, because OnQuestProgress counts only events that are already in the
    // map.
    for (auto& [event, count] : questCounts) count = 0;
}

std::vector<Shared<DailyQuestInfo>> ServerFake::QuestProgress() const {
    std::vector<Shared<DailyQuestInfo>> all;
    const auto quests = NetworkManager::Instance->DailyQuestRespondData;
    if (!quests) return all;
    for (const auto& quest : quests->ITQ) {
        // The same sum as in TakeQuestProgress, but neither quest nor count is changed, so
        // KeepScores can ask for it again and again during a match.
        const int count =
            quest->Parameter + (CountsHere(*quest) ? Lookup(questCounts, DeedOf(quest->ID)) : 0);
        all.push_back(Share(DailyQuestInfo{
            .SQID = quest->SQID,
            .SQDID = quest->SQDID,
            .P = quest->L == 0 ? quest->P : Join(std::to_string(quest->ID), "=", std::to_string(count))}));
    }
    return all;
}
