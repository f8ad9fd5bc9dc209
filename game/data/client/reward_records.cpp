/*
 * Turns the texts in login reward and quest replies into usable values, and keeps the session's
 * quests up to date. Respond83 lets each quest work out its own progress, then counts the finished
 * ones for the bonus quest, which has L 0. Respond85 finds the quest in a reply that the session
 * does not know and puts it in place of the one with the same L. That depends on SQIDS matching
 * the quests in the session's list.
 */
#include "game/data/reward_records.h"

#include "engine/data/text.h"
#include "game/core/firebase_manager.h"
#include "game/core/session_data.h"
#include "game/data/game_tables.h"

namespace {

constexpr int questsForBonus = 4;

// What a failure leaves undone is logged; what was done before it stays.
template <class Step>
void Try(const std::string& name, const Step& step) {
    try {
        step();
    } catch (const std::exception& error) {
        FirebaseManager::LogError(name, error.what());
    }
}

DateTime DateOf(std::string_view text) {
    const auto date = DateTime::Parse(text);
    if (!date) throw std::runtime_error(Join("'", text, "' is no date"));
    return *date;
}

// The number on one side of "id=value", 0 when there is none.
int NumberIn(const std::string& text, std::size_t side) {
    int number = 0;
    // For "12=3" side 0 gives 12 and side 1 gives 3; for "12" side 1 is missing and gives 0.
    const auto sides = Parts(text, '=');
    if (side < sides.size()) ReadKey(sides[side], number);
    return number;
}

}  // namespace

void Respond81::UpdateData() {
    Try("Respond81 UpdateData", [this] {
        std::erase(Info, '"');
        if (!Info.empty()) {
            const auto parts = Parts(Info, '|');
            // Throwing leaves the whole step, so the rewards below are then not read either and
            // the earlier ones stay.
            if (parts.size() < 5) throw std::runtime_error("five parts are needed");
            if (!ReadKey(parts[4], EventId)) throw std::runtime_error("the event has no number");
            IsActive = parts[3] == "1";
            StartTime = DateOf(parts[0]);
            // The last day counts in full: an end on the 10th without a time becomes 23:59:59 on
            // the 10th.
            EndTime = DateOf(parts[1]) + TimeSpan::FromDays(1) - TimeSpan::FromSeconds(1);
        }
        // Cleared so that a second call does not list the rewards twice.
        DailyLoginReward.clear();
        for (const auto& line : Items) DailyLoginReward.push_back(Share(DailyLoginRewardData(line)));
    });
}

void Data21::UpdateData() {
    if (L == 0) {
        Condition = questsForBonus;
        const auto& known = SessionData::Current->DailyQuestRespondData;
        // Four quests are enough, so an NQD of 6 gives 4.
        Parameter = known ? std::min(known->NQD, Condition) : 0;
    } else {
        ID = NumberIn(C, 0);
        Condition = NumberIn(C, 1);
        // Capped because Respond83 takes equal numbers for a finished quest: "12=7" against a
        // condition of "12=5" counts as 5.
        Parameter = std::min(NumberIn(P, 1), Condition);
    }
    // A mode without a known name leaves GameModeBot unchanged.
    if (const auto mode = ValueNamed<GameMode>(M)) GameModeBot = *mode;
}

void Data21::UpdateDataNewQuest(const QuestRecord& quest) {
    SQID = quest.SQID;
    SQDID = quest.SQDID;
    N = quest.N;
    D = quest.D;
    S = quest.S;
    M = quest.M;
    L = quest.L;
    P = quest.P;
    C = quest.C;
    IT = quest.IT;
    IsNewQuest = quest.IsNewQuest;
    // Condition, Parameter and ID come from the fields just copied and would otherwise still
    // belong to the old quest.
    UpdateData();
}

void Respond83::UpdateData() {
    Day = SessionData::GetServerTime().Date();
    // A reply without quests leaves the known SQIDS and the count alone.
    if (ITQ.empty()) return;
    SQIDS.clear();
    NQD = 0;
    for (const auto& quest : ITQ) {
        SQIDS.push_back(quest->SQID);
        quest->UpdateData();
        if (quest->L != 0 && quest->Condition == quest->Parameter) ++NQD;
    }
    // The bonus quest took its progress from the session's reply, which need not be this one, so
    // it is set again from the count just made.
    const auto bonus = std::ranges::find(ITQ, 0, [](const auto& quest) { return quest->L; });
    if (bonus != ITQ.end()) {
        (*bonus)->Parameter = std::min(NQD, questsForBonus);
        // Whatever arrived behind the bonus quest is marked as new. This has to come before the
        // sorting, which loses the order of arrival.
        for (auto later = bonus + 1; later != ITQ.end(); ++later) (*later)->IsNewQuest = true;
    }
    SortListQuest();
}

void Respond83::SortListQuest() {
    std::ranges::stable_sort(ITQ, {}, [](const auto& quest) { return quest->L; });
}

void Respond85::UpdateNewQuest() {
    const auto known = SessionData::Current->DailyQuestRespondData;
    // Stays -1 when no new quest is found; otherwise the copy below overwrites it.
    NewQuest->L = -1;
    if (!known) return;
    const auto found = std::ranges::find_if(
        ITQ, [&](const auto& quest) { return std::ranges::count(known->SQIDS, quest->SQID) == 0; });
    if (found == ITQ.end()) return;
    // Noted as known at once, so handling the same reply again does not find this quest a second
    // time.
    known->SQIDS.push_back((*found)->SQID);
    (*found)->IsNewQuest = true;
    NewQuest->UpdateDataNewQuest(**found);
    // The search runs before NewQuest is added, or it could find NewQuest itself.
    const auto replaced =
        std::ranges::find(known->ITQ, NewQuest->L, [](const auto& quest) { return quest->L; });
    if (replaced != known->ITQ.end()) {
        // The old SQID is read before the erase below makes the iterator invalid.
        std::erase(known->SQIDS, (*replaced)->SQID);
        known->ITQ.erase(replaced);
    }
    known->ITQ.push_back(NewQuest);
    known->SortListQuest();
}
