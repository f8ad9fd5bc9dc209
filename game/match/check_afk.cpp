/*
 * Adds up the time without input while a match is being played and reports the local player to the
 * server once the configured limit is reached. The start event arms the counter; the end event, a
 * reconnect or the report itself disarms it. After a report, counting goes on when the warning
 * popup is closed or something else calls Start.
 */
#include "game/match/check_afk.h"

#include "engine/input/touches.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/joystick_rotation.h"
#include "game/match/gameplay.h"
#include "game/match/match_timer.h"
#include "game/match/warning_afk_popup.h"
#include "game/net/network_manager.h"
#include "game/net/session_host.h"
#include "game/player/desktop_controls.h"
#include "game/ui/ui_manager.h"

COMPONENT(CheckAfk)

void CheckAfk::OnCreated() {
    Instance = this;
    GameEventHub::Register(GameEvent::Gameplay_Start_New_Game, {this, &CheckAfk::Start});
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &CheckAfk::Stop});
}

void CheckAfk::OnDisabled() {
    GameEventHub::Unregister(GameEvent::Gameplay_Start_New_Game, {this, &CheckAfk::Start});
    GameEventHub::Unregister(GameEvent::Gameplay_Over, {this, &CheckAfk::Stop});
}

void CheckAfk::Start() {
    idleSeconds = 0;
    isChecking = true;
}

/// In the settings, say, whose sliders turn nobody.
static bool UsesScreenOverMatch() { return GamePopup::GetTop() && Touches::Count() > 0; }

void CheckAfk::LateUpdate() {
    if (!isChecking || Gameplay::Current->State != GameplayState::Playing) return;
    if (Gameplay::Current->IsMoving || Gameplay::Current->PressedCount > 0 || DesktopControls::isLooking ||
        UsesScreenOverMatch() || SessionHost::Instance->IsReconnecting() || MatchTimer::IsNearlyWon()) {
        // One sign of life throws away the whole sum: with MTNTM at 30, a step after 29 idle
        // seconds gives him the full 30 again.
        idleSeconds = 0;
    } else {
        idleSeconds += Time::Delta();
        if (idleSeconds >= RemoteConfigManager::Config->MTNTM) ReportIdle();
    }
}

void CheckAfk::ReportIdle() {
    // Comes first because idleSeconds stays above the limit until Start clears it; else the next
    // frame would report him again.
    Stop();
    NetworkManager::Instance->SendDataToServer(NetworkKey::PlayerIdle, nullptr, {}, 5, 1);
    // Without the popup there is no closeCallback, so checking rests until the next match or the
    // end of a reconnect.
    if (SessionHost::Instance->IsLossShown() || !RemoteConfigManager::Config->IKA) return;
    UiManager::Instance->ShowPopup<WarningAfkPopup>({.closeCallback = {this, &CheckAfk::Start}});
}
