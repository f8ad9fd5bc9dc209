#pragma once

#include <set>

/// No way leads anywhere, as on a phone in flight mode. What is connected stays connected.
inline bool isNetworkDown = false;

/// Breaks what is connected, but for the connections of somebody else in this program.
void CutConnections(const std::set<int>& others = {});
std::set<int> Connections();

/// This port of the machine is reached through that one.
inline int detourFrom = 0, detourTo = 0;
