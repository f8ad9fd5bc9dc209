/*
 * Shows the board of the race with its countdown and rows. Refresh is the centre: it reads the
 * state from RaceSystem, starts the countdown and fills the rows, at once before the start and
 * after the server's reply while the race runs. The end of a countdown asks for new race info,
 * whose answer leads back to Refresh. Replies can arrive after closing, so the callbacks first
 * check that the popup is still active.
 */
#include "game/events/race_popup.h"

#include "engine/data/format.h"
#include "game/common/big_number_formatter.h"
#include "game/common/common_utils.h"
#include "game/core/countdown.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/ranking_records.h"
#include "game/events/race_system.h"
#include "game/net/network_manager.h"
#include "game/rewards/switching.h"
#include "game/texts/race.h"
#include "game/texts/ranking.h"
#include "game/ui/confirm_popup.h"

COMPONENT(RacePopup, titleRest, titleRunning, titleEnded, title_first, title_second, countdownEndRest,
          countdownEndRunning, timeEnableRace, pointTarget, scrollRect, content, playerRaceItem,
          introduceContent, Click_Introduce, Click_ClosePopup)

static constexpr auto second = TimeSpan::FromMicroseconds(1'000'000);

void RacePopup::OnCreated() {
    // The event can also come while the popup is hidden, so the handler checks for that.
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &RacePopup::OnReconnected});
}

void RacePopup::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), dim);
    introduceContent->SetActive(false);
    RaceSystem::Instance->showIndicator = false;  // also for who has come by its invitation
    Refresh();
}

/// The board may have been asked for in the moment when the connection broke.
void RacePopup::OnReconnected() {
    if (object->IsActive()) Refresh();
}

void RacePopup::Refresh() {
    // The old countdown would go on writing and ask for the race info a second time.
    countdownRoutine.Stop();
    auto& race = *RaceSystem::Instance;
    const auto& info = NetworkManager::Instance->RaceConfigRespondData;
    hasRewardConfig = info && !info->lstConfig.empty();
    rewardTiers = race.rewardTiers;
    // One title at most comes back on: the ended one below, the others in ShowStandings or after
    // its reply.
    SwitchAll({titleRest, titleRunning, titleEnded}, false);
    const auto target = BigNumberFormatter::Format(race.targetPoint, 10000);
    title_first->text = LocalizeSystem::GetText(StringKey::Title_Invite_Race);
    title_second->text = Join(target, " ", LocalizeSystem::GetText(StringKey::Score));
    pointTarget->text = target;

    // Comes before the reads of isRaceClosed, currentPhase and timeRemaining, which the rest of
    // the refresh is built on.
    race.UpdateCountdown();
    timeEnableRace->object->Parent()->SetActive(!race.isRaceClosed);  // with its plate
    titleEnded->SetActive(race.isRaceClosed);
    // A closed race gets neither a countdown nor a request for standings.
    if (race.isRaceClosed) return;
    StartCountdown();
    ShowStandings();
    ShowTimeWindow();
}

// ---- The time that is left

void RacePopup::StartCountdown() {
    const auto& race = *RaceSystem::Instance;
    const bool isRunning = race.currentPhase == RacePhase::SCORE_RUNNING;
    const auto left = race.timeRemaining;
    // With 5 seconds left the countdown runs; with 0.4 it would end at once and ask for the race
    // info too soon, so that rest is waited out and followed by a refresh.
    countdownRoutine = left >= second
                           ? CountdownRoutine(left, isRunning ? countdownEndRunning : countdownEndRest)
                           : RefreshWhenOver(left);
}

Routine RacePopup::CountdownRoutine(TimeSpan countdownTime, Ref<Text> coutDownEnd) {
    // Written once before the first wait, so the text doesn't show an old time until the next
    // change.
    for (Countdown countdown(countdownTime);; co_await countdown.NextChange()) {
        coutDownEnd->text = CommonUtils::FormatTimeLeft(countdown.Left(), false);
        if (countdown.Left() <= second) break;
    }
    OnCountdownEnded();
}

/// The countdown ends a moment early: the next phase has yet to begin.
Routine RacePopup::RefreshWhenOver(TimeSpan rest) {
    co_await Seconds(rest.TotalSeconds());
    co_await NextFrame();
    // Stays the last step: Refresh stops countdownRoutine, which is the routine running here.
    Refresh();
}

void RacePopup::OnCountdownEnded() {
    // Read before the request, so it is still the phase whose time has just run out. After the
    // running phase the ended title appears; before the start no title does until the answer
    // comes.
    const bool isOver = RaceSystem::Instance->currentPhase == RacePhase::SCORE_RUNNING;  // else it begins
    titleRest->SetActive(!isOver);
    titleRunning->SetActive(false);
    titleEnded->SetActive(isOver);
    RaceSystem::Instance->RequestRaceInfo({this, &RacePopup::OnRaceInfoRefreshed});
}

void RacePopup::OnRaceInfoRefreshed() {
    if (!object->IsActive()) return;
    // Only new race info takes the list back to the top; a refresh after a reconnect leaves it
    // where the player had scrolled.
    scrollRect->content->anchoredPosition.y = 0;
    Refresh();
}

void RacePopup::ShowTimeWindow() {
    const auto& race = *RaceSystem::Instance;
    timeEnableRace->text =
        Format(LocalizeSystem::GetText(StringKey::Time_Ranking), race.timeStart, race.timeEnd);
}

// ---- The board

void RacePopup::ShowStandings() {
    auto& race = *RaceSystem::Instance;
    // Until the reply comes, the rows stay as they are and no title is shown.
    if (race.currentPhase == RacePhase::SCORE_RUNNING)
        return race.RequestStandings({this, &RacePopup::OnStandingsReply});
    titleRest->SetActive(true);
    // Before the start there are no standings to ask for. A player who has joined stands alone in
    // place 1, and FillRows adds empty lanes below him.
    shownStandings.clear();
    if (race.isJoined) {  // else this is the race after his own
        const auto& player = *NetworkManager::PlayerData;
        // A player without avatar data gets the avatar id 0.
        shownStandings.push_back(Share(RacerRecord{.rank = 1,
                                                   .characterID = player.CID,
                                                   .characterName = player.N,
                                                   .sysAvatarId = player.AV ? player.AV->SAI : 0}));
    }
    FillRows();
}

void RacePopup::OnStandingsReply(int key, int resultCode) {
    if (!object->IsActive()) return;
    if (resultCode == 0) return ShowRunningStandings();
    ConfirmPopupData notice;
    // Only a silent server offers another try: confirming runs Refresh, which sends the request
    // again. Other errors are just shown.
    if (resultCode == NetworkManager::ServerNotRespondCode) notice.onConfirm = {this, &RacePopup::Refresh};
    NetworkManager::ShowErrorPopup(key, resultCode, notice);
}

// Only to be called after a successful reply, since the reply data is used without a check for
// null.
void RacePopup::ShowRunningStandings() {
    titleRunning->SetActive(true);
    shownStandings = RaceSystem::Instance->standings;
    // TakeRaceNotice tells the next change of rank from this value. Without it the notice would
    // start from a place older than the one the player has just seen here.
    SaveLoadData::Data.lastRankRace = NetworkManager::Instance->RaceStandingsRespondData->rank;
    FillRows();
}

// Goes through the rows once, in three stretches. With 4 racers, a minRowCount of 10 and 12 rows
// from an earlier fill, rows 0 to 3 get the racers, 4 to 9 become empty lanes for places 5 to 10,
// and 10 and 11 are hidden.
void RacePopup::FillRows() {
    std::size_t i = 0;
    for (; i < shownStandings.size(); ++i) {
        // Goes by the rank in the record, not by the position in the list.
        FindRewards(shownStandings[i]->rank);
        ShowRow(i).SetData(shownStandings[i], currentRewards);
    }
    for (; i < minRowCount; ++i) {
        const int rank = static_cast<int>(i) + 1;
        FindRewards(rank);
        ShowRow(i).SetEmpty(rank, currentRewards);
    }
    // Rows are hidden rather than destroyed, so a later fill can use them again.
    for (; i < raceItems.size(); ++i) raceItems[i]->object->SetActive(false);
}

/// Before it is filled: only on a row that is seen can a boat set off.
RaceItem& RacePopup::ShowRow(std::size_t place) {
    // Adds one row at most, which is enough because FillRows asks for the places in order from 0.
    // A jump past the end would index outside the list.
    if (place == raceItems.size()) raceItems.push_back(Clone(playerRaceItem, content));
    raceItems[place]->object->SetActive(true);
    return *raceItems[place];
}

void RacePopup::FindRewards(int rank) {
    // The leading colons reach the free function, which the method of the same name hides.
    if (hasRewardConfig) currentRewards = ::FindRewards(rewardTiers, rank);
}

void RacePopup::Click_Introduce() { introduceContent->SetActive(true); }
