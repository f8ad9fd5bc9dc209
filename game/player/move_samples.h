#pragma once

#include "game/data/match_records.h"

/// What a player has done since it was last told to the others, in the texts that they replay.
class MoveSamples {
public:
    /// What is said of one moment; the key says what the rest of the parts mean.
    struct Sample {
        Vec3 position, facing, aimPoint;
        std::optional<Vec3> velocity;  // none at rest
        float matchClock = 0;
        int deaths = 0;
        int team = 0;
        int key = 0;
        std::string_view parts;  // each begins with "&"
    };

    void Add(const Sample& sample);
    bool IsEmpty() const { return isTaken || request.SP.empty(); }
    void Clear();
    /// All of them, and where the player is now. Valid until the next one.
    const MoveSamplesRequest& Take(Vec3 position);

private:
    MoveSamplesRequest request;  // keeps its memory
    bool isTaken = false;
};
