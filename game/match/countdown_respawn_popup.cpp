#include "game/match/countdown_respawn_popup.h"

#include "engine/data/format.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/remote_config_manager.h"
#include "game/events/rank_category_box.h"
#include "game/hud/custom_gameplay_ui_panel.h"
#include "game/match/gameplay_controller.h"
#include "game/match/tell.h"
#include "game/settings/setting_panel.h"
#include "game/weapons/item_icon.h"

COMPONENT(CountdownRespawnPopup, killedInformation, dieByFalling, playerShootText, colorsName, Rank, iconRank,
          topRank, weaponIcon, countdownSlider, countdownTitleText)

static bool AreSettingsOpen() { return SettingPanel::isShowing || CustomGameplayUiPanel::IsOpen; }

void CountdownRespawnPopup::OnEnabled() {
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &CountdownRespawnPopup::OnGameplayOver});
    // Who returns to the match after a lost connection may be alive before the countdown ends.
    GameEventHub::Register(GameEvent::Local_Player_Respawn, {this, &CountdownRespawnPopup::OnRespawnDone});
}

void CountdownRespawnPopup::OnDisabled() {
    GameEventHub::Unregister(GameEvent::Gameplay_Over, {this, &CountdownRespawnPopup::OnGameplayOver});
    GameEventHub::Unregister(GameEvent::Local_Player_Respawn, {this, &CountdownRespawnPopup::OnRespawnDone});
}

void CountdownRespawnPopup::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    if (AreSettingsOpen()) {
        object->MoveTo(0);
        ShowWhenSettingsClosed();
    } else {
        GamePopup::Show(hidePrevious, data, onClosed, false);
    }
    const auto hit = data.As<Respond37>();
    killedInformation->SetActive(bool(hit));
    dieByFalling->SetActive(!hit);
    if (hit) ShowKiller(*hit);
    Tell(&GameplayUi::SetCharacterControlVisible, false);
    countdownCancellation.Cancel();
    RunRespawnCountdown(countdownCancellation);
}

void CountdownRespawnPopup::ShowKiller(const Respond37& hit) {
    playerShootText->text = hit.N;
    weaponIcon->SetEnabled(hit.SI > 0);
    if (hit.SI > 0) weaponIcon->sprite = Texture::Load(ItemLook(hit.SI)->ItemIcon);
    const auto& room = NetworkManager::Instance->PlayersInRoom;
    if (const auto killer = room.find(hit.N); killer != room.end()) {
        if (hit.SI > 0) weaponIcon->sprite = WeaponIcon(*killer->second, hit.SI);
        const auto& rank = *killer->second->HighestLastRank;
        const bool isRanked = rank.rank > 0;
        playerShootText->color = colorsName.at(isRanked);
        Rank->SetActive(isRanked);
        if (isRanked) ShowKillerRank(rank);
    }
}

void CountdownRespawnPopup::ShowKillerRank(const Data23& rank) {
    constexpr int lowest = 4;
    topRank->text = TitleOf(rank.rankTop);
    iconRank->sprite = Texture::Load(GameData::RankAchiveIcons[rank.rankType][std::min(rank.rank, lowest)]);
}

Task<> CountdownRespawnPopup::ShowWhenSettingsClosed() {
    co_await Until([] { return !AreSettingsOpen(); });
    if (IsShowing) GamePopup::Show(true, nullptr, {}, false);
}

Task<> CountdownRespawnPopup::RunRespawnCountdown(CancelSource&) {
    IsShowing = true;
    countdownSlider->SetValue(0);
    countdownSlider->object->SetActive(false);
    const auto config = RemoteConfigManager::Config;
    co_await Seconds(config->DCRT);
    countdownSlider->object->SetActive(true);
    countdownTitleText->text =
        Format(LocalizeSystem::GetText(StringKey::Countdown_title), static_cast<int>(config->CRT));
    const double start = Time::Now();
    for (double passed = 0; passed <= config->CRT; passed = Time::Now() - start) {
        countdownSlider->SetValue(static_cast<float>(passed / config->CRT));
        co_await NextFrame();
    }
    GameplayController::Instance->RequestRespawn({this, &CountdownRespawnPopup::OnRespawnDone});
}

void CountdownRespawnPopup::OnRespawnDone() {
    if (!std::exchange(IsShowing, false)) return;
    countdownCancellation.Cancel();
    Hide(nullptr);
}

void CountdownRespawnPopup::OnGameplayOver() {
    IsShowing = false;
    killedInformation->SetActive(false);
    dieByFalling->SetActive(false);
    countdownSlider->object->SetActive(false);
    countdownCancellation.Cancel();
}
