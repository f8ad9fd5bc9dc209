/*
 * Tells a dead player who killed him and how long he must still wait. Show fills in the hit once;
 * Update then works out the countdown each frame from Gameplay::Current->RespawnTime and hides the
 * popup when IsShowing turns false, unless the respawn event has done so before. While the
 * settings, the custom panel or a connection popup is open, Show passes over the base class and
 * ShowLater asks for the popup again with the same record.
 */
#include "game/match/countdown_respawn_popup.h"

#include "engine/data/format.h"
#include "engine/data/lookup.h"
#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/custom_gameplay_ui_panel.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/texts/countdown_respawn_popup.h"
#include "game/ui/medal_picture.h"
#include "game/ui/ui_manager.h"
#include "game/weapons/item_icon.h"

COMPONENT(CountdownRespawnPopup, killedInformation, dieByFalling, playerShootText, colorsName, Rank, iconRank,
          topRank, weaponIcon, countdownSlider, countdownTitleText)

/// By the settings, or by a lost connection.
static bool IsHeldBack() {
    return AppState::AreSettingsOpen || CustomGameplayUiPanel::IsOpen || GamePopup::isConnectionPopupShowing;
}

bool CountdownRespawnPopup::IsShowing() {
    // Both parts are needed: RespawnTime is 0 while he lives, and a match that is over ends the
    // countdown even if some time is left.
    return Gameplay::Current->State == GameplayState::Playing && Gameplay::Current->RespawnTime > 0;
}

void CountdownRespawnPopup::OnCreated() {
    GameEventHub::Register(GameEvent::Local_Player_Respawn, {this, &CountdownRespawnPopup::OnRespawn});
}

// Also when something lies over it, or it would be seen once more after that.
void CountdownRespawnPopup::OnRespawn() {
    if (IsOpen()) Hide(nullptr);
}

void CountdownRespawnPopup::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    if (IsHeldBack()) {
        object->MoveTo(0);
        // Nobody waits for this task, so the lines below fill in the popup in this case too.
        ShowLater(data);
    } else {
        GamePopup::Show(hidePrevious, data, onClosed, false);
    }
    const auto hit = data.As<PlayerHitNews>();
    const bool isKillerKnown = hit && !hit->N.empty();
    // There are three cases: no record is a fall, a record with a name shows the killer, and a
    // record with an empty name shows neither part.
    killedInformation->SetActive(isKillerKnown);
    dieByFalling->SetActive(!hit);
    if (isKillerKnown) ShowKiller(*hit);
    // Whose death was told late may live again before this popup is there.
    const auto& hero = Gameplay::Current->LocalPlayer;
    if (!hero || hero->LifeState != PlayerLifeState::Alive)
        Tell(&GameplayUi::SetCharacterControlVisible, false);
    countdownSlider->object->SetActive(false);
}

void CountdownRespawnPopup::ShowKiller(const PlayerHitNews& hit) {
    playerShootText->text = hit.N;
    const auto killer = Lookup(NetworkManager::Instance->PlayersInRoom, hit.N);
    // A killer who is not in the room has no record; an empty one takes its place, so that the
    // icon can still be asked for with hit.SI.
    weaponIcon->sprite = WeaponIcon(killer ? *killer : CharacterRecord(), hit.SI);
    weaponIcon->SetEnabled(bool(weaponIcon->sprite));
    if (!killer) return;
    const auto& rank = *killer->HighestLastRank;
    const bool isRanked = rank.rank > 0;
    // The bool is the index, 0 without a rank and 1 with one; at() throws if the list has no
    // second colour for a ranked killer.
    playerShootText->color = colorsName.at(isRanked);
    Rank->SetActive(isRanked);
    if (isRanked) ShowKillerRank(rank);
}

void CountdownRespawnPopup::ShowKillerRank(const AchievementRecord& rank) {
    topRank->text = TitleOf(rank.rankTop);
    iconRank->sprite = Texture::Load(MedalOf(rank));
}

// In the settings another language may be chosen, which takes this popup away.
Task<> CountdownRespawnPopup::ShowLater(Any data) {
    // The method is static and holds the data by value, so it touches no member of a popup that
    // may be gone after the wait.
    co_await Until([] { return !IsHeldBack(); });
    // Asked anew, since he may have respawned or the match may have ended during the wait.
    if (IsShowing()) UiManager::Instance->ShowPopup<CountdownRespawnPopup>({.data = data});
}

void CountdownRespawnPopup::Update() {
    if (!IsShowing()) return Hide(nullptr);
    const float whole = RemoteConfigManager::Config->CRT;
    const auto left = std::max(static_cast<float>(Gameplay::Current->RespawnTime - Time::Now()), 0.f);
    // A wait longer than CRT hides the slider, as its value would be negative: with CRT 5 and 7
    // seconds left, 1 - 7 / 5 is -0.4. With 2 seconds left it stands at 0.6.
    countdownSlider->object->SetActive(left <= whole);
    countdownSlider->SetValue(1 - left / whole);
    // Rounded up and at least 1: 2.1 seconds read as 3, and the last moment reads as 1 instead of
    // 0.
    const auto seconds = std::max(static_cast<int>(std::ceil(left)), 1);
    countdownTitleText->text = Format(LocalizeSystem::GetText(StringKey::Countdown_title), seconds);
}
