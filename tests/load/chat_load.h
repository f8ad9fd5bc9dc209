#pragma once

#include <string>

/// So many players sit in one channel of the world, in which somebody writes each second; each also writes to
/// a friend each second. Tells how long that takes to arrive, also while one of them floods the channel.
/// False when something does not arrive.
bool TestChat(const std::string& address, int players);
