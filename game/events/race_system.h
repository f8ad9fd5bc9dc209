#pragma once

#include <string>

#include "engine/data/enumeration.h"
#include "engine/object/callback.h"
#include "game/core/game_event.h"

ENUM(RacePhase, REST_TO_SCORE, SCORE_RUNNING)

/// The payload of Rank_Change: what has changed in the race, and by how much.
struct RankChangeNotice {
    GameEvent noticeType = GameEvent::Rank_Change_Up;
    int value = 0;      // the new place, or a difference in points
    int aboveRank = 0;  // the place to reach next
};

/// The race for the most points. None is held yet.
class RaceSystem {
public:
    static void RequestRaceInfo(const Callback<>& done) { done(); }
    static void RequestStandings(const Callback<>&) {}
    static bool HasRaceEnded() { return false; }

    static inline bool needRefresh = false;
    static inline bool showIndicator = false;  // something is new
    static inline bool isJoined = false;
    static inline std::string joinedName;  // of the character in the race
    static inline RacePhase currentPhase = RacePhase::REST_TO_SCORE;
    static inline int targetPoint = 0;
};
