/*
 * Turns the lobby's dots on and off from state kept elsewhere: saved flags, replies held by the
 * session, the mailbox's count and the race system. Events registered in OnCreated call the
 * fitting refresh, and while the component is enabled the mail is asked for again and again. The
 * mail's reply also serves as a clock: once the server's midnight has passed, it sets off the
 * requests for the new day.
 */
#include "game/lobby/lobby_dots.h"

#include "engine/time/delayed_call.h"
#include "game/core/game_event_hub.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/shop_records.h"
#include "game/events/race_system.h"
#include "game/net/network_manager.h"
#include "game/rewards/mailbox_popup.h"
#include "rules/quests.h"

COMPONENT(LobbyDots, indicatorVarnokRoad, indicatorCharacter, indicatorGameMode, indicatorInventory,
          indicatorMailbox, indicatorMessage, indicatorFriend, indicatorShop, indicatorDailyLogin,
          indicatorQuest, indicatorNewDayQuest, indicatorRace)

namespace {

constexpr float replySeconds = 5;
constexpr float mailPauseSeconds = 60;  // before the first look at the mail, if nothing is known to be new

// The flags are kept for each player id. PlayerData must be there, as it is not tested here.
IndicatorData& Known() { return SaveLoadData::Data.Indicator(NetworkManager::PlayerData->Id); }

bool IsClaimable(const QuestRecord& quest) {
    // With two milestones reached, S = 1 leaves one to claim, while S = 2 leaves none.
    return ReachedMilestones(quest.L, quest.Parameter, quest.Condition) > quest.S;
}

}  // namespace

void LobbyDots::OnCreated() {
    GameEventHub::Register(GameEvent::Have_New_Friend, {this, &LobbyDots::RefreshFriends});
    GameEventHub::Register(GameEvent::Have_New_Incoming_Friend_Request, {this, &LobbyDots::RefreshFriends});
    GameEventHub::Register(GameEvent::Have_Directed_Message_Not_Read, {this, &LobbyDots::RefreshMessages});
    GameEventHub::Register(GameEvent::Number_Item_Free_Changed, {this, &LobbyDots::Refresh});
    GameEventHub::Register(GameEvent::Claim_Quest, {this, &LobbyDots::RefreshQuests});
    // Another character has quests of his own, so their day counts as not yet seen.
    GameEventHub::Register(GameEvent::Change_Character_Done, {this, [] { questsSeen = {}; }});
    // The server deletes all mails only up to the newest that it has told in this session.
    const auto askAgain = [this] {
        NetworkManager::Instance->IsMailRefreshNeeded = true;
        // While the lobby is hidden the flag is enough: OnEnabled reads it and asks without a
        // pause.
        if (object->IsActive()) CheckMail();
    };
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, askAgain});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &LobbyDots::RefreshQuests});
    NetworkManager::Instance->AddMessageListener(NetworkKey::RaceConfig, {this, &LobbyDots::RefreshRace});
    indicatorMailbox->SetActive(false);
    RefreshFriends();
    RefreshMessages();
}

void LobbyDots::OnEnabled() {
    const auto& player = NetworkManager::PlayerData;
    const std::int64_t id = player ? player->Id : 0;
    // The exchange stores the new id and compares the old one in a single step. An id of 0 means
    // that no player is known, which counts as new each time.
    const bool isNew = std::exchange(characterId, id) != id || id == 0;
    const bool isUrgent = isNew || NetworkManager::Instance->IsMailRefreshNeeded;
    // Whoever comes back to the lobby with the same character waits 60 seconds for the first
    // request, unless a refresh is needed; TRGMD sets the pace after that.
    CallEvery(RemoteConfigManager::Config->TRGMD, isUrgent ? 0 : mailPauseSeconds,
              {this, &LobbyDots::CheckMail});
}

// Ends the series that OnEnabled has started, so that a hidden lobby does not go on asking.
void LobbyDots::OnDisabled() { CancelCalls({this, &LobbyDots::CheckMail}); }

void LobbyDots::Refresh() {
    const auto& known = Known();
    indicatorVarnokRoad->SetActive(known.IsShowIndicatorVarnokRoad);
    indicatorCharacter->SetActive(known.IsShowIndicatorCharacter);
    indicatorGameMode->SetActive(known.IsShowIndicatorGamemode);
    indicatorInventory->SetActive(known.IsShowIndicatorInventory);
    const auto& network = *NetworkManager::Instance;
    // Without a reply from the shop the dot stays dark.
    indicatorShop->SetActive(network.ShopRespondData && network.ShopRespondData->NumberItemFreeInShop > 0);
    // With three gifts received on day 4 the dot is on; with four it is off.
    indicatorDailyLogin->SetActive(std::ssize(network.DailyLoginReceivedDays) < network.DailyLoginDay);
}

void LobbyDots::Clear(bool IndicatorData::*dot) {
    // The caller names the flag by a member pointer; it is cleared for the current player only.
    Known().*dot = false;
    Refresh();
}

void LobbyDots::RefreshFriends() {
    const auto& saved = SaveLoadData::Data;
    indicatorFriend->SetActive(saved.IsShowIndicatorNewFriend || saved.IsShowIndicatorNewFriendRequest);
}

void LobbyDots::RefreshMessages() { indicatorMessage->SetActive(SaveLoadData::Data.HaveChatMessageNotRead); }

void LobbyDots::RefreshQuests() {
    // Both go dark first, so each early return leaves them consistent and at most one of the two
    // is lit.
    indicatorQuest->SetActive(false);
    indicatorNewDayQuest->SetActive(false);
    const auto& quests = NetworkManager::Instance->DailyQuestRespondData;
    if (!quests || quests->ITQ.empty()) return;
    const auto isUntouched = [](const auto& quest) { return quest->Parameter == 0; };
    // The new day's dot needs quests that are all untouched. A single one with progress leads on
    // to the test for something to claim.
    if (quests->Day != questsSeen && std::ranges::all_of(quests->ITQ, isUntouched))
        return indicatorNewDayQuest->SetActive(true);
    indicatorQuest->SetActive(
        std::ranges::any_of(quests->ITQ, [](const auto& quest) { return IsClaimable(*quest); }));
}

void LobbyDots::RefreshRace() {
    indicatorRace->SetActive(RemoteConfigManager::Config->EFRACE && RaceSystem::Instance->showIndicator &&
                             NetworkManager::PlayerData->CurrentCharacterLevel >= RaceSystem::openingLevel);
}

// ---- The mail

void LobbyDots::CheckMail() {
    NetworkManager::Instance->SendDataToServer(NetworkKey::MailList, nullptr, {this, &LobbyDots::OnMail},
                                               replySeconds, 1);
}

void LobbyDots::OnMail(int, int resultCode) {
    // Also after a failed request, which then shows the count known so far.
    RefreshMail();
    const auto delay = TimeSpan::FromSeconds(1);  // the server's own clock may be a moment behind
    const auto midnight = NetworkManager::Instance->NextDayStartTime;
    // With midnight at 00:00:00, a reply at 00:00:00.5 is still too early and the next one asks.
    // Until NextDayStartTime moves on, each successful reply asks again.
    if (resultCode == 0 && NetworkManager::GetServerTime() >= midnight + delay) AskForNewDay();
}

/// Who stays in the lobby over the server's midnight has new quests and a new gift.
void LobbyDots::AskForNewDay() {
    auto& session = *NetworkManager::Instance;
    session.SendDataToServer(NetworkKey::DailyQuests, nullptr, {this, &LobbyDots::RefreshQuests},
                             replySeconds, 1);
    session.SendDataToServer(NetworkKey::DailyLogin, nullptr, {this, &LobbyDots::Refresh}, replySeconds, 1);
    // The empty callback means that nobody here waits for the race.
    if (RaceSystem::Instance->HasRaceEnded()) RaceSystem::Instance->RequestRaceInfo({});
}

void LobbyDots::RefreshMail() {
    indicatorMailbox->SetActive(MailboxPopup::UnreadMailCount > 0);
    // Known() reads PlayerData, hence the test.
    if (NetworkManager::PlayerData) indicatorInventory->SetActive(Known().IsShowIndicatorInventory);
}
