#pragma once

#include <string>

/// Whether a network of this device could lead to "https://host/...". It sends nothing, so the server may
/// still be down.
bool HasRouteTo(const std::string& address);
