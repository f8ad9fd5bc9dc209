#pragma once

/// How many matches the player has finished on this day of the server. The more, the less experience the next
/// one brings.
int MatchesToday();
void SetMatchesToday(int matches);
