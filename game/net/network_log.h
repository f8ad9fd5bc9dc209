#pragma once

#include <string>
#include <string_view>
#include <vector>

/// A message of the session, as the log of a match keeps it.
struct NetworkLog {
    std::string DT;   // the server's time
    bool S = false;   // received from the server
    bool SF = false;  // given to the server's substitute
    int K = 0;        // message key
    std::string M;    // JSON
};

/// The JSON with asterisks for passwords and session texts, as anything that is written or sent away must be.
std::string MaskSecrets(std::string_view json);
