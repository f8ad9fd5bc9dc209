/*
 * Moves the flag of the zone on the same object to the height that fits what a team has taken of
 * it. ListenRoutine hides the flag, lets a frame pass and then listens; both messages end in
 * OnOccupyZonesChanged, which picks the team, the height and the material.
 */
#include "game/match/flag_controller.h"

#include "game/data/remote_config_manager.h"
#include "game/match/team_material.h"
#include "game/net/network_manager.h"

COMPONENT(FlagController, flag, localStartPosition, localEndPosition, flagRenderer)

// The HUD must have told the zone whose it is when the flag hears of the same message.
Routine FlagController::ListenRoutine() {
    zone = object->Get<AutoCheckPlayerTriggerZone>();
    flag->SetActive(false);
    flag->SetLocalPosition(localStartPosition);
    co_await NextFrame();
    NetworkManager::Instance->AddResponseHandlers(
        {{NetworkKey::OccupyFlags, {this, &FlagController::OnOccupyZonesChanged}},
         {NetworkKey::MatchState, {this, &FlagController::OnMatchState}}});
}

void FlagController::OnOccupyZonesChanged(const OccupyFlagsNews& state) {
    // A zoneId of -1 becomes a huge number here and fails the next test, as does an id beyond
    // either list.
    const auto index = static_cast<std::size_t>(zone->zoneId);
    if (index >= state.TO1.size() || index >= state.TO2.size()) return;
    const int taken[] = {state.TO1[index], state.TO2[index]};
    flag->SetActive(taken[0] != 0 || taken[1] != 0);
    if (!flag->IsSwitchedOn()) return;

    // A ZoneState other than 0 decides the team; else it is the one that has taken something, team
    // 1 before team 2.
    const int team = zone->ZoneState != 0 ? zone->ZoneState : taken[0] != 0 ? 1 : 2;
    const float whole = static_cast<float>(std::max(RemoteConfigManager::Config->TNOPZ, 1));
    // The comparison gives index 0 for team 1 and 1 for team 2. With TNOPZ 20 and 5 taken, the
    // flag flies a quarter of the way up.
    const float share = std::clamp(static_cast<float>(taken[team == 2]) / whole, 0.f, 1.f);
    raiseTween.Kill();
    raiseTween = Tween::Move(flag, Mix(localStartPosition, localEndPosition, share), {.seconds = 0.1f});
    flagRenderer->SetMaterial(TeamMaterial(team));
}
