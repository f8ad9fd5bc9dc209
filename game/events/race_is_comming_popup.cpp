/*
 * Invites to a race and shows its fee, its target and a running countdown. Show and OnRevealed
 * both lead to Refresh, which reads everything from RaceSystem and starts the countdown anew; when
 * that runs out, the popup closes itself. The confirm button hands over to RaceSystem, where the
 * choice about reminders is kept as well.
 */
#include "game/events/race_is_comming_popup.h"

#include "engine/data/format.h"
#include "game/common/big_number_formatter.h"
#include "game/common/common_utils.h"
#include "game/core/countdown.h"
#include "game/core/localize_system.h"
#include "game/core/price_text.h"
#include "game/events/race_system.h"
#include "game/texts/race.h"

COMPONENT(RaceIsCommingPopup, buttonRegister, buttonBegun, timeStart, timeBegun, title_first, title_second,
          title, countdownEndComing, countdownEndGun, inform, startIn, entryFee, confirmJoin, confirmProcess,
          introduceContent, toggle, Click_Confirm, Click_Introduce, OnToggleChanged)

static constexpr auto second = TimeSpan::FromMicroseconds(1'000'000);

/// Over the lobby, whose hero and money stay in view.
void RaceIsCommingPopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(false, std::move(data), std::move(onClosed), false);
    introduceContent->SetActive(false);
    toggle->SetOnSilently(RaceSystem::Instance->isReminderOff);
    Refresh();
}

/// Its countdown has stood still.
void RaceIsCommingPopup::OnRevealed(Any) {
    auto& race = *RaceSystem::Instance;
    // Must come before the question whether the race is closed, which may have changed while the
    // popup was covered.
    race.UpdateCountdown();
    race.isRaceClosed ? Close(true) : Refresh();
}

// Can be called again at any time: each part that depends on the phase or on having joined is set
// both ways.
void RaceIsCommingPopup::Refresh() {
    // With less than a second left no new routine is started below, and the old one would go on to
    // close the popup.
    countdownRoutine.Stop();
    const auto& race = *RaceSystem::Instance;
    const bool isRunning = race.currentPhase == RacePhase::SCORE_RUNNING;
    const auto text = [](TextKey key) { return LocalizeSystem::GetText(key); };
    buttonRegister->SetActive(!race.isJoined);
    buttonBegun->SetActive(race.isJoined);
    timeBegun->SetActive(isRunning);
    timeStart->SetActive(!isRunning);
    startIn->SetActive(true);
    entryFee->object->SetActive(!race.isJoined);  // else it seems to be the price of the standings
    entryFee->text = Format(text(StringKey::Entry_Fee), PriceText::gold, race.feeJoinRace);
    countdownEndComing->color = countdownEndGun->color = Color();
    title_first->text = text(StringKey::Title_Invite_Race);
    title_second->text =
        Join(BigNumberFormatter::Format(race.targetPoint, 10000), " ", text(StringKey::Score));
    inform->text = text(StringKey::Content_Score);
    title->text = text(isRunning ? StringKey::Invite_To_Score : StringKey::Invite_Rest_To_Score);
    (race.isJoined ? confirmProcess : confirmJoin)->text =
        text(race.isJoined ? StringKey::Process_Race : StringKey::Join_Race);
    if (race.timeRemaining >= second) countdownRoutine = RaceCountdownRoutine(race.timeRemaining);
}

// The text is written before the check, so the last value is still seen. Begun with exactly one
// second, it writes once and ends without waiting. Both texts are kept alike, whichever of them is
// in view.
Routine RaceIsCommingPopup::RaceCountdownRoutine(TimeSpan countdownTime) {
    for (Countdown countdown(countdownTime);; co_await countdown.NextChange()) {
        countdownEndComing->text = countdownEndGun->text =
            CommonUtils::FormatTimeLeft(countdown.Left(), false);
        if (countdown.Left() <= second) break;
    }
    OnCountdownEnded();
}

// The same button serves those who have joined and those who have not; JoinRace is called for
// both, but not when CloseByButton returns false.
void RaceIsCommingPopup::Click_Confirm() {
    if (CloseByButton(false)) RaceSystem::Instance->JoinRace();
}

void RaceIsCommingPopup::Click_Introduce() { introduceContent->SetActive(true); }

// Kept in RaceSystem rather than here, so the next Show can set the toggle from it.
void RaceIsCommingPopup::OnToggleChanged(bool isOn) { RaceSystem::Instance->isReminderOff = isOn; }
