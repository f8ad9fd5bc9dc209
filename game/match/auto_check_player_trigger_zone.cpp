/*
 * Tests each frame whether the local player stands in this area and writes the answer to
 * Gameplay::Current->CurrentZoneId, which all areas share. An area that does not fit the goal of
 * the mode switches its object off at the start; the others wait for the start event to learn who
 * the local player is. Colour and ground effect have nothing to do with that test: they follow
 * what SetZoneState is given.
 */
#include "game/match/auto_check_player_trigger_zone.h"

#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/hud_rules.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"
#include "rules/game_modes.h"

COMPONENT(AutoCheckPlayerTriggerZone, zoneId, checkSize, highlightEffect, defaultColor, vfxZones,
          indicatorPoint)

// Maps have places for all modes; only those of this match are there.
void AutoCheckPlayerTriggerZone::OnStarted() {
    const bool isFlag = zoneId >= 0;
    if (GoalOf(AppState::CurrentGameMode) != (isFlag ? Goal::Flags : Goal::Zone))
        return object->SetActive(false);
    // With NZCO 3 the highest id is 2, so a zone with id 4 takes 2 as well; with NZCO 0 the inner
    // max keeps the bound at 0.
    if (isFlag) zoneId = std::min(zoneId, std::max(RemoteConfigManager::Config->NZCO - 1, 0));
    highlightEffect->isHighlighted = highlightEffect->isOnTop = true;
    highlightEffect->Refresh();
    Show(defaultColor);
    GameEventHub::Register(GameEvent::Gameplay_Start_New_Game,
                           {this, &AutoCheckPlayerTriggerZone::OnStartNewGame});
}

void AutoCheckPlayerTriggerZone::OnStartNewGame() { localPlayer = Gameplay::Current->LocalPlayer; }

// A zone does not speak for another one.
void AutoCheckPlayerTriggerZone::Update() {
    if (!localPlayer) return;
    constexpr float rounding = 0.005f;  // feet may rest a hair below the ground
    const Vec3 way = localPlayer->RootTransform()->Position() - object->Position();
    // With a checkSize of 3 and 5, a player 2.9 away and 4 above is inside; at 3.1 away or 5.1
    // above he is not.
    const bool isInside = way.y >= -rounding && way.y <= checkSize.y && Length(Level(way)) <= checkSize.x;
    if (localPlayer->LifeState != PlayerLifeState::Alive) {
        Gameplay::Current->CurrentZoneId = -1;
    } else if (isInside) {
        Gameplay::Current->CurrentZoneId = zoneId;
    } else if (Gameplay::Current->CurrentZoneId == zoneId) {
        Gameplay::Current->CurrentZoneId = -1;
    }
}

void AutoCheckPlayerTriggerZone::SetZoneState(int ownerFlag, Color color, int vfxIndex) {
    // The exchange stores the new index before Show reads it. A call with the same index changes
    // nothing, not even the colour.
    if (std::exchange(ZoneState, vfxIndex) != vfxIndex) Show(ownerFlag == 0 ? defaultColor : color);
}

void AutoCheckPlayerTriggerZone::Show(Color color) {
    highlightEffect->color = color;
    for (int i = 0; i < std::ssize(vfxZones); ++i) vfxZones[i]->SetActive(i == ZoneState);
}
