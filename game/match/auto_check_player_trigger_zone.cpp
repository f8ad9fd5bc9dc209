#include "game/match/auto_check_player_trigger_zone.h"

COMPONENT(AutoCheckPlayerTriggerZone, zoneId, indicatorPoint)

void AutoCheckPlayerTriggerZone::SetZoneState(int, Color, int) {}
