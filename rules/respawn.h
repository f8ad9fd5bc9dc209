#pragma once

#include <functional>
#include <vector>

#include "engine/data/math.h"

struct LivingPlayer {
    int team;
    Vec3 position;
};

/// The number of the place where one of the team comes back: any, but for those where a friend stands or an
/// enemy is near or sees him, as long as there are better ones. `sees` gets the heights of two chests.
int ChooseSpawnPlace(const std::vector<Vec3>& places, int team, const std::vector<LivingPlayer>& players,
                     const std::function<bool(Vec3, Vec3)>& sees);
