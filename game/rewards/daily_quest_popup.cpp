/*
 * Lists the quests of the day and counts down to the midnight at which they change. Opening the
 * daily tab fills the rows from the list held by the session, and RefreshCountdown then checks
 * whether that list is of today. If it is, a countdown runs and asks for new quests at its end; if
 * not, they are requested at once. A good reply leads back to ShowDailyTab, so both ways meet in
 * the same loop. The remaining tabs have no quests and answer with a notice.
 */
#include "game/rewards/daily_quest_popup.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/countdown.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/data/reward_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/texts/quest.h"
#include "game/ui/rows.h"

COMPONENT(DailyQuestPopup, tabGroup, tabDailyContent, introduceContent, introduce, timeRemainText, loading,
          dailyQuestItem, Click_TabQuestOther, Click_Introduce, Click_ClosePopup)

namespace {

constexpr float replySeconds = 5;
constexpr Color failed{1, 0, 0};

}  // namespace

void DailyQuestPopup::OnCreated() {
    // Remembered before a failed request can turn the text red, so that the next good reply can
    // restore it.
    timeColor = timeRemainText->color;
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &DailyQuestPopup::OnReconnected});
}

void DailyQuestPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    // The data is copied and not moved, since the wanted tab is read from it right after.
    GamePopup::Show(false, data, std::move(onClosed), dim);
    const auto wanted = data.As<DailyQuestPopupData>();
    introduceContent->SetActive(false);
    // Set before the tab is selected, because it is OnTabChanged that fills the page.
    tabGroup->SetListeners({this, &DailyQuestPopup::OnTabChanged});
    tabGroup->SelectTab(wanted ? wanted->tabIndex : TabDaily, true);
}

/// The quests have come anew with the character, perhaps while a reward covers them.
void DailyQuestPopup::OnReconnected() {
    // Passing 0 treats the list in the session as a good reply, so a request follows only if that
    // list is of another day.
    if (IsOpen()) OnGetQuestListReply(NetworkKey::DailyQuests, 0);
}

void DailyQuestPopup::OnTabChanged(int index) {
    if (index == TabDaily) return ShowDailyTab();
    if (index >= TabWeekly && index <= TabClan) LobbyPanel::SayComingSoon();
}

void DailyQuestPopup::Click_TabQuestOther() { LobbyPanel::SayComingSoon(); }

void DailyQuestPopup::Click_Introduce() {
    if (introduceContent->IsActive()) return;
    const int tab = tabGroup->CurrentIndex();
    if (tab == TabDaily) introduce->text = LocalizeSystem::GetText(StringKey::Introduce_daily);
    if (tab == TabWeekly) introduce->text = LocalizeSystem::GetText(StringKey::Introduce_weekly);
    introduceContent->SetActive(true);
}

void DailyQuestPopup::Click_ClosePopup() {
    GameEventHub::Trigger(GameEvent::Claim_Quest);
    Click_DefaultClosePopup();
}

// ---- The quests

void DailyQuestPopup::ShowDailyTab() {
    tabDailyContent->SetActive(true);
    // A list of yesterday is shown as well until RefreshCountdown has it replaced.
    FillQuestRows();
    RefreshCountdown();
}

void DailyQuestPopup::FillQuestRows() {
    const auto& known = NetworkManager::Instance->DailyQuestRespondData;
    const auto quests = known ? known->ITQ : std::vector<Shared<QuestRecord>>();
    FillRows(questRows, dailyQuestItem, tabDailyContent, quests, [](DailyQuestItem& row, const auto& quest) {
        row.object->SetActive(true);
        row.SetData(quest);
    });
}

// ---- The day

void DailyQuestPopup::RefreshCountdown() {
    const auto& known = NetworkManager::Instance->DailyQuestRespondData;
    // Cancelled in either case: a countdown still running beside a new one would write to the same
    // text and request the quests twice.
    countdownCancellation.Cancel();
    // Both days follow the server's clock, so a wrong date on the device does not matter.
    const bool isOfToday = known && known->Day == NetworkManager::GetServerTime().Date();
    isOfToday ? void(CountdownAsync(countdownCancellation)) : RequestQuests();
}

Task<> DailyQuestPopup::CountdownAsync(CancelSource&) {
    for (auto day = Countdown::ToMidnight(); day.Left() > TimeSpan(); co_await day.NextSecond())
        ShowTimeRemaining(day.Left());
    loading->SetActive(true);
    co_await Seconds(1);  // the server's own clock may be a moment behind
    RequestQuests();
}

void DailyQuestPopup::ShowTimeRemaining(TimeSpan remaining) {
    timeRemainText->text = Format(LocalizeSystem::GetText(StringKey::Time_remain),
                                  Trim(CommonUtils::FormatTimeLeft(remaining, false)));
}

void DailyQuestPopup::RequestQuests() {
    // Besides the countdown, a row gets here through ReadQuestsAnew when its own request has
    // failed.
    loading->SetActive(true);
    const auto session = NetworkManager::Instance;
    session->GetUtcTime({this, [] {}},
                        replySeconds);  // or a clock that is ahead takes old quests for new ones
    session->SendDataToServer(NetworkKey::DailyQuests, nullptr, {this, &DailyQuestPopup::OnGetQuestListReply},
                              replySeconds, 1);
}

void DailyQuestPopup::OnGetQuestListReply(int, int resultCode) {
    loading->SetActive(false);
    timeRemainText->color = resultCode == 0 ? timeColor : failed;
    if (resultCode == 0) return ShowDailyTab();
    // The time left is written once, in red, and does not run on. The old rows stay readable but
    // lose their buttons.
    ShowTimeRemaining(Countdown::ToMidnight().Left());
    for (const auto& row : questRows) row->HideActionButtons();
}
