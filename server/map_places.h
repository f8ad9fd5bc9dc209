#pragma once

#include <string>

/// Where the n-th player of a team begins on a map, as it is sent: "x/y/z&yaw". Teams are 1 and 2.
std::string SpawnPlace(const std::string& map, int team, int number);
