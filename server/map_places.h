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

/// The middles of the areas that teams fight for: "Contention", or "Occupy_1" and so on.
std::vector<Vec3> ZonesOf(const std::string& scene, const std::string& name);
