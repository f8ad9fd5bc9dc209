/*
 * Shows one ranking list at a time, picked by a period and a category. The period buttons and the
 * wheel, once it has stopped, change that choice and request the list; a reply is used only while
 * it still fits the choice. It then fills the rows, the sign of the first player and the pinned
 * row of the player himself, and Update decides from the scroll position which of his two rows is
 * marked or shown. A countdown to the end of the period loads the list anew shortly after it has
 * run out.
 */
#include "game/events/ranking_popup.h"

#include "engine/data/format.h"
#include "engine/log/log.h"
#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/core/countdown.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/data/ranking_records.h"
#include "game/events/class_mark.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/ranking.h"
#include "game/ui/medal_picture.h"
#include "game/ui/ui_manager.h"

COMPONENT(RankingPopup, iconGuadiranClass, iconAssasinClass, iconGunnerClass, iconTopClass, environments,
          playerAvatar, animationController, scrollRect, content, verticalLayoutGroup, playerRankItem,
          localPlayerData, localPlayer, circularScrollingList, boxes, vfxIcon, nameRankType, timeEnableRank,
          countdownEnd, top1, categoryTop1, nameTop1Ranking, buttonRefresh, introduceContent, loading,
          Click_NextRankType, Click_PrevRankType, Click_Refresh, Click_Introduce, OnFocusingBoxChanged,
          OnMovementEnd)

static constexpr auto second = TimeSpan::FromMicroseconds(1'000'000);

void RankingPopup::OnCreated() {
    UiManager::PlaceStage(environments);
    const auto askAgain = [this] {  // the list may have been lost with the connection
        if (!object->IsActive()) return;
        // RequestRanking clears readsOn, so the flag is set after it. FillRanking then leaves the
        // scroll position where the player was reading.
        RequestRanking();
        readsOn = true;
    };
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, askAgain});
}

void RankingPopup::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), dim);
    introduceContent->SetActive(false);
    loading->SetActive(false);
    periodOrder = {RankingPeriod::DAILY, RankingPeriod::WEEKLY, RankingPeriod::MONTHLY};
    // Category, wheel and focused box go back to the first together. OnMovementEnd compares them,
    // and a mismatch would make it request a list.
    currentCategory = RankCategory::WINNER;
    circularScrollingList->Focus(0);
    OnFocusingBoxChanged(0);
    vfxIcon->SetActive(true);
    const auto& config = NetworkManager::Instance->RankingConfigRespondData;
    hasRewardConfig = config && !config->lstConfig.empty();
    ShowPeriod();
}

// ---- The period

void RankingPopup::ShowPeriod() {
    currentPeriod = periodOrder[0];
    ShowPeriodName();
    ShowPeriodTimes();
    StartCountdown();
    RequestRanking();
}

void RankingPopup::ShowPeriodName() {
    // Indexed by the value of the period, so the names must stand in the order of RankingPeriod.
    // The same holds for the starts and ends in ShowPeriodTimes.
    const std::array names = {StringKey::Daily_Ranking, StringKey::Weekly_Ranking,
                              StringKey::Monthly_Ranking};
    nameRankType->text = LocalizeSystem::GetText(names[static_cast<std::size_t>(currentPeriod)]);
}

void RankingPopup::ShowPeriodTimes() {
    const auto& config = NetworkManager::Instance->RankingConfigRespondData;
    timeEnableRank->object->SetActive(bool(config));
    if (!config) return;
    const std::array starts = {config->timeStartDaily, config->timeStartWeekly, config->timeStartMonthly};
    const std::array ends = {config->timeEndDaily, config->timeEndWeekly, config->timeEndMonthly};
    periodStartText = starts[static_cast<std::size_t>(currentPeriod)];
    periodEndText = ends[static_cast<std::size_t>(currentPeriod)];
    timeEnableRank->text =
        Format(LocalizeSystem::GetText(StringKey::Time_Ranking), periodStartText, periodEndText);
}

void RankingPopup::Click_NextRankType() {
    // The front of periodOrder is the period on show: daily, weekly, monthly becomes weekly,
    // monthly, daily. The other button turns it back, so both go round without an end.
    std::ranges::rotate(periodOrder, periodOrder.begin() + 1);
    ShowPeriod();
}

void RankingPopup::Click_PrevRankType() {
    std::ranges::rotate(periodOrder, periodOrder.end() - 1);
    ShowPeriod();
}

// ---- Its end

/// The last second of the day, of the Sunday or of the month. It may be today.
static DateTime EndOf(RankingPeriod period, DateTime now) {
    auto day = now.Date();
    // The outer remainder keeps a Sunday, day 0, where it is: (7 - 0) % 7 is 0, while a Wednesday,
    // day 3, moves on by 4.
    if (period == RankingPeriod::WEEKLY) day += TimeSpan::FromDays((7 - day.DayOfWeek()) % 7);
    if (period == RankingPeriod::MONTHLY) {
        // Takes the first of the next month and goes back one day, which gets the length of the
        // month right in leap years too. For December, 12 / 12 adds a year and 12 % 12 + 1 gives
        // January.
        const int month = day.Month();
        day = DateTime(day.Year() + month / 12, month % 12 + 1, 1) - TimeSpan::FromDays(1);
    }
    return day + TimeSpan::FromDays(1) - second;
}

void RankingPopup::StartCountdown() {
    // A reveal or a change of period can come while a countdown runs, and two of them would write
    // to the same text.
    countdownRoutine.Stop();
    const auto now = NetworkManager::GetServerTime();
    countdownRoutine = CountdownRoutine(EndOf(currentPeriod, now) - now);
}

Routine RankingPopup::CountdownRoutine(TimeSpan span) {
    for (Countdown countdown(span);; co_await countdown.NextChange()) {
        countdownEnd->text = CommonUtils::FormatTimeLeft(countdown.Left(), false);
        // The text is written before this test, so even a span of a second or less is shown once
        // before the end is handled.
        if (countdown.Left() <= second) break;
    }
    OnCountdownEnded();
}

void RankingPopup::OnCountdownEnded() {
    loading->SetActive(true);
    // EndOf aims at 23:59:59 and the countdown stops a second before it, at about 23:59:58. Four
    // seconds later it is about 00:00:02, and EndOf then yields the end of the new period.
    CallAfter(4, {this, &RankingPopup::ReloadAfterPeriodEnd});  // the next period has begun by then
}

void RankingPopup::ReloadAfterPeriodEnd() {
    loading->SetActive(false);
    // A popup out of sight requests nothing. Show and OnRevealed start the countdown again.
    if (!object->IsActive()) return;
    StartCountdown();
    RequestRanking();
}

// ---- The category

void RankingPopup::OnFocusingBoxChanged(int box) {
    focusedContent = box + 1;
    for (int i = 0; i < std::ssize(boxes); ++i) boxes[i]->SetFocused(i == box);
}

void RankingPopup::OnMovementEnd() {
    LogInfo(Join("Movement Ends ", std::to_string(focusedContent)));
    vfxIcon->SetActive(true);
    // The index of a box serves as the value of its category, so the boxes must stand in the order
    // of RankCategory. Reading it when the wheel stops spares requests for the categories it
    // merely passes.
    const auto category = static_cast<RankCategory>(focusedContent - 1);
    if (category == currentCategory) return;
    currentCategory = category;
    RequestRanking(false);
}

// ---- The list

void RankingPopup::RequestRanking(bool showsLoading) {
    readsOn = false;
    if (showsLoading) GameManager::ShowLoading(true);
    const RankingListRequest request{.rankTop = currentCategory, .rankType = currentPeriod};
    // The request is captured by value, so the reply can be checked against what was asked for,
    // whatever the player has chosen since.
    const auto onReply = [this, request](int key, int resultCode) {
        OnRankingReply(request, key, resultCode);
    };
    NetworkManager::Instance->SendDataToServer(NetworkKey::RankingList, request, {this, onReply}, 5, 1);
}

void RankingPopup::OnRankingReply(const RankingListRequest& request, int key, int resultCode) {
    GameManager::ShowLoading(false);
    // If he goes from daily to weekly before the daily list arrives, that reply is dropped here,
    // its error included.
    const bool isStillWanted = request.rankTop == currentCategory && request.rankType == currentPeriod;
    if (!IsOpen() || !isStillWanted) return;  // another list is on its way
    if (resultCode != 0) return NetworkManager::ShowErrorPopup(key, resultCode);
    // Not awaited: the rows are filled while the hero may still be dressing, and his idle
    // animation starts after that.
    ShowTopAvatar();
    FillRanking();
}

Task<> RankingPopup::ShowTopAvatar() {
    const auto dressing =
        playerAvatar->ApplyAvatar(NetworkManager::Instance->RankingListRespondData->sysAvatarId);
    co_await dressing;
    animationController->PlayLobbyIdle();
}

void RankingPopup::FindRewards(int rank) {
    // The leading :: picks the free function; without it the name would find this method.
    currentRewards = hasRewardConfig ? ::FindRewards(currentPeriod, currentCategory, rank) : RewardList();
}

PlayerRankItem& RankingPopup::Row(std::size_t place) {
    // Rows are made when first needed and then reused. A place may be at most one past the last
    // row, so rows must be asked for in order.
    if (place == rankItems.size()) rankItems.push_back(Clone(playerRankItem, content));
    return *rankItems[place];
}

void RankingPopup::FillRanking() {
    const auto& reply = *NetworkManager::Instance->RankingListRespondData;
    rankingList = reply.lstData;
    localRankData = reply.localPlyer;
    ShowFirst();
    verticalLayoutGroup->padding.w = 0;
    if (!readsOn) scrollRect->content->anchoredPosition.y = 0;

    // The first player's score and rewards set the layout that all rows share, the pinned one
    // included.
    if (!rankingList.empty()) FindRewards(rankingList[0]->rank);
    const int scoreLayout = rankingList.empty() ? 0 : ScoreLayout(rankingList[0]->score);
    const int rewardLayout = RewardLayout(currentRewards);
    std::size_t i = 0;
    for (; i < rankingList.size(); ++i) {
        FindRewards(rankingList[i]->rank);
        Row(i).SetData(*rankingList[i], scoreLayout, rewardLayout, currentPeriod, currentCategory,
                       currentRewards);
    }
    // A short list is filled up with empty rows: 3 players leave 4 of them. Rows left over from a
    // longer list are hidden below and kept for later.
    for (; i < visibleRowCount; ++i) {
        Row(i).SetEmpty();
        Row(i).object->SetActive(true);
    }
    for (; i < rankItems.size(); ++i) rankItems[i]->object->SetActive(false);
    ShowPinnedRow(scoreLayout, rewardLayout);
}

void RankingPopup::ShowFirst() {
    playerAvatar->object->SetActive(!rankingList.empty());
    const bool hasWon = !rankingList.empty() && rankingList[0]->score > 0;
    top1->SetActive(hasWon);
    if (!hasWon) return;
    categoryTop1->text = TitleOf(currentCategory);
    nameTop1Ranking->text = rankingList[0]->characterName;
    ShowClass(*iconTopClass, rankingList[0]->characterID,
              {iconGuadiranClass, iconGunnerClass, iconAssasinClass});
}

/// It stands in for a row that is out of sight.
void RankingPopup::ShowPinnedRow(int scoreLayout, int rewardLayout) {
    const int count = static_cast<int>(rankingList.size()), rank = localRankData->rank;
    // With fewer than 7 players no row needs scrolling to, so none is pinned.
    const bool isNeeded = count >= visibleRowCount && (rank < 1 || rank >= visibleRowCount);
    localPlayer->SetActive(isNeeded);
    if (!isNeeded) return;
    const auto& config = NetworkManager::Instance->RankingConfigRespondData;
    // For a player outside a list that is as long as the configuration allows, one row's height of
    // padding is added. FillRanking resets it each time.
    if (rank == 0 && !localRankData->isLocalPlayerAdded && config && count == config->MaxRank(currentPeriod))
        verticalLayoutGroup->padding.w = rowHeight;
    FindRewards(rank);
    localPlayerData->SetData(*localRankData, scoreLayout, rewardLayout, currentPeriod, currentCategory,
                             currentRewards);
}

void RankingPopup::Update() {
    if (circularScrollingList->IsMoving()) vfxIcon->SetActive(false);
    const int rank = localRankData->rank;
    // Before the first reply localRankData is a blank record, not null, so it can be read here in
    // any frame. The last test guards the access to rankItems.
    if (rank < 1 || std::ssize(rankingList) < visibleRowCount || rank > std::ssize(rankItems)) return;
    const auto& own = rankItems[rank - 1];
    const float way = scrollRect->content->anchoredPosition.y;
    // Row 10 comes into view after 97 * 3 = 291. For row 3 the value is 97 * -4 = -388, so it
    // counts as seen unless the list is pulled down that far.
    const auto whole = static_cast<float>(rowHeight * (rank - visibleRowCount));  // until it is seen
    const bool isSeen = rank >= visibleRowCount ? way >= whole : way > whole;
    localPlayer->SetActive(!isSeen);
    isSeen ? own->ShowOwnHighlight() : own->HideOwnHighlight();
}

// ---- Buttons

void RankingPopup::Click_Refresh() {
    // Hidden for a fixed time, whether or not the reply has come, so that quick taps do not send
    // one request after another.
    buttonRefresh->SetActive(false);
    RequestRanking();
    CallAfter(5, {this, &RankingPopup::EnableRefresh});
}

void RankingPopup::Click_Introduce() { introduceContent->SetActive(true); }
