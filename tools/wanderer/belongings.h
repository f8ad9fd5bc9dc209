#pragma once

#include "server/account.h"

/// What the player of this program is shown of his own, and his server keeps otherwise; a line for each
/// thing.
std::string DifferencesTo(const Account& account);
