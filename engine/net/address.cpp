/*
 * Cuts an address into its parts once its scheme is known to be one of four and it holds no blanks
 * or control characters, which would break up the lines of a request.
 */
#include "engine/net/address.h"

#include <stdexcept>

#include "engine/data/text.h"

Address::Address(std::string_view text) {
    const auto scheme = text.substr(0, text.find("://"));
    isSecure = scheme == "https" || scheme == "wss";
    const bool isKnown = isSecure || scheme == "http" || scheme == "ws";
    const bool isPlain = std::ranges::all_of(text, [](unsigned char letter) { return letter > ' '; });
    if (!isKnown || !isPlain) throw std::invalid_argument(Join("'", text, "' is no address"));

    const auto rest = text.substr(scheme.size() + 3);
    const auto end = std::min(rest.size(), rest.find_first_of("/?"));
    server = rest.substr(0, end);
    const auto colon = std::min(server.size(), server.find(':'));
    host = server.substr(0, colon);
    port = colon < server.size() ? server.substr(colon + 1) : isSecure ? "443" : "80";
    path = rest.substr(end);
    if (!path.starts_with('/')) path.insert(0, "/");
    if (host.empty()) throw std::invalid_argument(Join("'", text, "' names no server"));
}
