#pragma once

#include "engine/draw/mesh_renderer.h"
#include "engine/time/routine.h"
#include "engine/time/tween.h"
#include "game/data/match_state_records.h"
#include "game/match/auto_check_player_trigger_zone.h"

/// The flag of a zone: the more of the zone a team has taken, the higher it flies.
class FlagController : public Component {
public:
    void OnOccupyZonesChanged(const OccupyFlagsNews& state);

private:
    void OnStarted() override { ListenRoutine(); }
    Routine ListenRoutine();
    void OnMatchState(const MatchStateReply& state) { OnOccupyZonesChanged(state.Flags); }

    Ref<Object> flag;
    Vec3 localStartPosition, localEndPosition;
    Ref<MeshRenderer> flagRenderer;

    Ref<AutoCheckPlayerTriggerZone> zone;
    Tween raiseTween;
};
