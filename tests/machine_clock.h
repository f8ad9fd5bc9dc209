#pragma once

/// What the clock of this machine shows beyond the true time, as if somebody had set it. Steady clocks go on
/// as they are.
inline long machineClockOffset = 0;  // seconds
