#pragma once

#include <string>
#include <vector>

#include "engine/data/math.h"

// The places of a map, which is its scene below content/; its model lies beside it.

/// Where the n-th player of a team begins, as it is sent: "x/y/z&yaw". Teams are 1 and 2.
std::string SpawnPlace(const std::string& scene, int team, int number);

/// The places where a team begins, in the order of these numbers.
std::vector<Vec3> SpawnPlacesOf(const std::string& scene, int team);

/// Whether no wall stands between two points.
bool IsInSight(const std::string& scene, Vec3 from, Vec3 to);

/// Those whose name begins like this: "Contention" and "Occupy_" are the middles of what teams fight for.
std::vector<Vec3> PointsOf(const std::string& scene, const std::string& prefix);
