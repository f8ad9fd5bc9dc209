#pragma once

#include "server/account.h"

/// Begins what is counted by the day anew, draws quests, moves the calendar on and drops old mails; false: it
/// is still the same day.
bool BeginDay(Account& account, DateTime now);
