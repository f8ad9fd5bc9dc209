#pragma once

/// A request and its reply have the same key, which knows their records. What the server tells by itself has
/// only the second one.
template <class Request, class Reply>
struct MessageKey {
    int number;
    constexpr operator int() const { return number; }
};

/// What a message is about. The keys stand below their records, in the headers of these.
namespace NetworkKey {
inline constexpr int None = 0;
}
