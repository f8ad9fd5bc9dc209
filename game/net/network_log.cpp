#include "game/net/network_log.h"

#include <algorithm>

#include "engine/data/record.h"

RECORD(NetworkLog, DT, S, SF, K, M)

namespace {

/// Where a JSON text that begins here ends: behind its last quote.
std::size_t EndOfText(std::string_view json, std::size_t at) {
    for (++at; at < json.size() && json[at] != '"'; ++at) {
        if (json[at] == '\\') ++at;
    }
    return std::min(at + 1, json.size());
}

}  // namespace

std::string MaskSecrets(std::string_view json) {
    std::string masked;
    masked.reserve(json.size());
    bool isSecret = false;
    for (std::size_t at = 0; at < json.size();) {
        if (json[at] != '"') {
            if (json[at] == ',') isSecret = false;
            masked += json[at++];
            continue;
        }
        const auto text = json.substr(at, EndOfText(json, at) - at);
        at += text.size();
        masked += isSecret ? "\"***\"" : text;
        const auto next = json.find_first_not_of(" \t\r\n", at);
        const bool isKey = next != json.npos && json[next] == ':';
        static constexpr std::string_view secrets[] = {R"("Pw")",       R"("Ss")",  R"("CK")", R"("PS")",
                                                       R"("Password")", R"("DID")", R"("PID")"};
        isSecret = isKey && std::ranges::find(secrets, text) != std::end(secrets);
    }
    return masked;
}
