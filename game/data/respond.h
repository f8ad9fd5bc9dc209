#pragma once

#include <cstdint>
#include <string>

/// What every reply and push of the server begins with.
struct Respond {
    std::int16_t EC = 0;  // 0 is success, all else the server's error code
    std::string EM;
};
