/*
 * Shows two passing notices in the lobby, one for a friend who comes online and one for a change
 * of rank. The event hub hands a payload to one of the Show methods, which fills its widgets,
 * brings the notice in and sets a timer for the matching Hide method. Both notices start hidden,
 * and the hub is listened to only between OnEnabled and OnDisabled.
 */
#include "game/lobby/lobby_notices.h"

#include "engine/time/delayed_call.h"
#include "game/core/save_load_data.h"
#include "game/data/friend_records.h"
#include "game/events/race_notice.h"
#include "game/ui/medal_picture.h"

COMPONENT(LobbyNotices, notifyFriendOnline, friendRankIcon, friendNameText, friendNameTextColors, raceInform,
          changeRaceText)

namespace {

constexpr float friendNoticeSeconds = 2;
constexpr float raceNoticeSeconds = 3;

}  // namespace

// One table serves both registering and unregistering, so the two cannot drift apart.
std::vector<std::pair<GameEvent, GameEventCallback>> LobbyNotices::Listeners() {
    return {{GameEvent::Have_Friend_Online, {this, &LobbyNotices::ShowFriendOnline}},
            {GameEvent::Rank_Change, {this, &LobbyNotices::ShowRaceInform}}};
}

void LobbyNotices::OnEnabled() {
    for (const auto& [event, listener] : Listeners()) GameEventHub::Register(event, listener);
    HideFriendOnline();
    HideRaceInform();
}

void LobbyNotices::OnDisabled() {
    for (const auto& [event, listener] : Listeners()) GameEventHub::Unregister(event, listener);
}

void LobbyNotices::ShowFriendOnline(const Any& payload) {
    const auto someone = payload.As<FriendRecord>();
    if (!someone || !SaveLoadData::Data.IsSignedUpFriendService) return;
    friendRankIcon->sprite = MedalPicture(someone->LS);
    friendNameText->text = someone->PN;
    // PC 1 takes colour 0. With three colours, PC 5 is held to index 2 and PC 0 to index 0; an
    // empty list leaves the colour as it is.
    if (const int last = static_cast<int>(friendNameTextColors.size()) - 1; last >= 0)
        friendNameText->color = friendNameTextColors[std::clamp(someone->PC - 1, 0, last)];
    notifyFriendOnline->SetActive(false);  // so that it comes in again
    notifyFriendOnline->SetActive(true);
    // Otherwise the timer of an earlier friend would cut this notice short.
    CancelCalls({this, &LobbyNotices::HideFriendOnline});
    CallAfter(friendNoticeSeconds, {this, &LobbyNotices::HideFriendOnline});
}

void LobbyNotices::ShowRaceInform(const Any& payload) {
    const auto notice = payload.As<RankChangeNotice>();
    const auto text = notice ? TakeRaceNotice(*notice) : "";
    if (text.empty()) return;
    changeRaceText->text = text;
    raceInform->SetActive(false);
    raceInform->SetActive(true);
    CancelCalls({this, &LobbyNotices::HideRaceInform});
    CallAfter(raceNoticeSeconds, {this, &LobbyNotices::HideRaceInform});
}
