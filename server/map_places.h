#pragma once

#include <string>

/// Where the n-th player of a team begins, as it is sent: "x/y/z&yaw". The map is its scene below content/,
/// whose model lies beside it. Teams are 1 and 2.
std::string SpawnPlace(const std::string& scene, int team, int number);
