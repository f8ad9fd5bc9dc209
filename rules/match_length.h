#pragma once

inline constexpr int secondsOfMatch = 300;

/// A match against bots is over so much earlier for its client than for the server, which waits for the
/// report.
inline constexpr int secondsToReport = 10;
