#pragma once

#include "server/account.h"

/// Begins what is counted by the day anew, draws quests, and moves the calendar on; false: it is still the
/// same day.
bool BeginDay(Account& account, DateTime now);
