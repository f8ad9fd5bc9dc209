/*
 * Shows the login calendar and keeps it in step with the server's clock. RefreshCalendar is the
 * centre: it stops the running routines, adopts the latest good reply, rebuilds the days and then
 * either counts down to the start of the event or goes on to OnEventStarted. From there one
 * countdown runs to the end of the event and another, where a further gift can follow, to the next
 * day. The next day and the midnight after the end lead to RequestCalendar, whose good reply comes
 * back to RefreshCalendar. The day counter and the taken days live in NetworkManager, shared with
 * DailyLoginItem.
 */
#include "game/rewards/daily_login_panel.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/countdown.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/reward_records.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/startup/game_manager.h"
#include "game/texts/daily_login.h"
#include "game/ui/rows.h"
#include "game/ui/ui_manager.h"

COMPONENT(DailyLoginPanel, environments, playerAvatar, introduceContent, countdownEventText,
          countdownEventColors, scrollRect, dailyloginItem, countdownNextLoginText, Click_Introduce)

namespace {

constexpr float replySeconds = 5;
const auto oneDay = TimeSpan::FromDays(1);

}  // namespace

void DailyLoginPanel::OnStarted() {
    if (environments) UiManager::PlaceStage(environments);
    const auto showAgain = [this] {  // a gift may have been taken in the moment when the connection broke
        // While the panel is closed nothing is done, since Show refreshes the calendar anyway.
        if (object->IsActive()) RefreshCalendar();
    };
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, showAgain});
}

void DailyLoginPanel::OnEnabled() { playerAvatar->LoadCharacter(NetworkManager::PlayerData, {}); }

void DailyLoginPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    // The last argument of the caller is not used; the base class gets false in its place.
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    // The date is saved only if the base class has really made the panel active, and it is the
    // server's date, not the device's.
    if (object->IsActive())
        SaveLoadData::Data.lastDateShowDailyLogin =
            CommonUtils::FormatDate(NetworkManager::GetServerTime().Date(), "yyyy-MM-dd HH:mm:ss");
    introduceContent->SetActive(false);
    // The days are built before one of them is brought into view. If no calendar has come yet, the
    // second call returns at once.
    RefreshCalendar();
    BringNextGiftIntoView();
}

void DailyLoginPanel::Hide(Any result) {
    GamePopup::Hide(std::move(result));
    TutorialController::isLobbyTutorialAllowed = true;
}

void DailyLoginPanel::OnRevealed(Any result) {
    GamePopup::OnRevealed(std::move(result));
    // Whatever covered the panel may have changed the taken days or lasted past midnight, so
    // states and countdowns are built afresh.
    RefreshCalendar();
    BringNextGiftIntoView();
}

void DailyLoginPanel::Click_Introduce() { introduceContent->SetActive(true); }

// ---- The event

void DailyLoginPanel::RefreshCalendar() {
    // Each refresh starts its own countdowns. Without this the old ones would go on writing to the
    // same texts and call their end handlers a second time.
    StopRoutines(this);
    const auto& latest = NetworkManager::Instance->DailyLoginRespondData;
    // A reply with an error is passed over, so the last good calendar stays in use.
    if (latest && latest->EC == 0) respondData = latest;
    if (!respondData) return RequestCalendar();
    BuildDayItems();  // the player may have signed in on another day since
    if (respondData->StartTime > NetworkManager::GetServerTime()) {
        CountdownEventRoutine(respondData->StartTime, StringKey::Event_start_after,
                              &DailyLoginPanel::OnEventStarted);
    } else {
        OnEventStarted();
    }
}

void DailyLoginPanel::BuildDayItems() {
    // Rows follow the order of the rewards, and BringNextGiftIntoView relies on this when it uses
    // a reward's index for dayItems.
    FillRows(dayItems, dailyloginItem, scrollRect->content->object, respondData->DailyLoginReward,
             [](DailyLoginItem& day, const auto& reward) { day.SetData(reward); });
}

/// In the later days of an event it would lie beyond the edge of the screen.
void DailyLoginPanel::BringNextGiftIntoView() {
    if (!respondData) return;
    const auto& taken = NetworkManager::Instance->DailyLoginReceivedDays;
    const auto& rewards = respondData->DailyLoginReward;
    const auto isTaken = [&](const auto& reward) {
        return std::ranges::find(taken, reward->OrderDay) != taken.end();
    };
    // The first gift not taken may belong to a day still to come. When all are taken the list
    // stays where it is.
    const auto next = std::ranges::find_if_not(rewards, isTaken);
    if (next == rewards.end()) return;
    const auto& day = dayItems[next - rewards.begin()]->object;
    day->Get<RectTransform>()->Refresh();
    const auto list = scrollRect->content->LocalRect();
    const float view = scrollRect->object->Get<RectTransform>()->LocalRect().width;
    const float left = day->LocalPosition().x - list.xMin - view / 2;  // when it is in the middle
    // In a list 1000 wide with a view of 400, a day at 500 gives left = 300 and 300 / 600 = 0.5; a
    // day at 100 gives -100 and is clamped to 0. The divisor is at least 1, for a list no wider
    // than its view.
    scrollRect->SetPosition({std::clamp(left / std::max(list.width - view, 1.0f), 0.0f, 1.0f), 0});
}

void DailyLoginPanel::OnEventStarted() {
    auto& network = *NetworkManager::Instance;
    const int days = static_cast<int>(respondData->DailyLoginReward.size());
    // A player whose counter is still 0 starts at day 1 as soon as the event runs. The rows were
    // built while it was 0, so the first one has to be made claimable here.
    if (network.DailyLoginDay == 0 && days > 0) {
        network.DailyLoginDay = 1;
        dayItems[0]->ShowTapToClaim();
    }
    const auto left = respondData->EndTime - NetworkManager::GetServerTime();
    // An event that is already over goes straight to its end, and no countdown to a next gift is
    // started.
    if (left <= TimeSpan()) return OnEventEnded();
    CountdownEventRoutine(respondData->EndTime, StringKey::Event_end_after, &DailyLoginPanel::OnEventEnded);
    countdownNextLoginText->text = "";
    // After the last gift the next day begins a new calendar.
    const bool isAllTaken = std::ssize(network.DailyLoginReceivedDays) >= days;
    // With 7 gifts the countdown runs on days 1 to 6; on day 7 it runs only once 7 are taken. With
    // less than a day left in the event, no next gift is announced.
    if ((network.DailyLoginDay < days || isAllTaken) && left >= oneDay) CountdownNextDayRoutine();
}

void DailyLoginPanel::OnEventEnded() {
    // Read by DailyLoginItem::Click_ReceiveReward, which then shows the closed notice instead of
    // sending a request.
    respondData->IsEnd = true;
    countdownEventText->text = LocalizeSystem::GetText(StringKey::Event_closed);
    countdownEventText->color = countdownEventColors[1];
    countdownNextLoginText->text = "";
    for (const auto& day : dayItems) day->HideTapToClaim();
    ReloadAfterMidnightRoutine();
}

Routine DailyLoginPanel::CountdownEventRoutine(DateTime end, TextKey text, void (DailyLoginPanel::*atEnd)()) {
    countdownEventText->color = countdownEventColors[0];
    // If the end has already passed, the loop is skipped and atEnd follows directly. StopRoutines
    // in RefreshCalendar breaks the routine off before that call.
    for (Countdown countdown(end); countdown.Left() > TimeSpan(); co_await countdown.NextChange()) {
        const auto left = CommonUtils::FormatTimeLeft(countdown.Left(), false);
        countdownEventText->text = Format(LocalizeSystem::GetText(text), Trim(left));
    }
    (this->*atEnd)();
}

// ---- The days

Routine DailyLoginPanel::CountdownNextDayRoutine() {
    const auto text = LocalizeSystem::GetText(StringKey::Next_reward);
    // Woken every second because the text shows seconds, while the countdown of the event waits
    // for NextChange.
    for (Countdown countdown(NetworkManager::Instance->NextDayStartTime); countdown.Left() > TimeSpan();
         co_await countdown.NextSecond())
        countdownNextLoginText->text = Format(text, countdown.Left().ToString("hh:mm:ss"));
    countdownNextLoginText->text = LocalizeSystem::GetText(StringKey::End_countdown_to_next_day);
    co_await Seconds(1);  // the server's own clock may be a moment behind
    RequestCalendar();
}

Routine DailyLoginPanel::ReloadAfterMidnightRoutine() {
    // One hour before midnight this waits 3600 + 10 = 3610 seconds.
    co_await Seconds(Countdown::ToMidnight().Left().TotalSeconds() + 10);
    RequestCalendar();
}

void DailyLoginPanel::RequestCalendar() {
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::DailyLogin, nullptr,
                                               {this, &DailyLoginPanel::OnCalendarReply}, replySeconds, 1);
}

void DailyLoginPanel::OnCalendarReply(int, int resultCode) {
    GameManager::ShowLoading(false);
    // A failure brings no popup here, and what is on show stays. After a success RefreshCalendar
    // reads the reply from the session, not from the arguments.
    if (resultCode != 0) return;
    RefreshCalendar();
}
