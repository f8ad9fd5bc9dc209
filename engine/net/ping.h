#pragma once

#include <atomic>
#include <memory>
#include <string>

/// Asks a host for a sign of life. Programs may seldom send echo requests, so it knocks at a port; a refusal
/// is an answer too.
class Ping {
public:
    explicit Ping(const std::string& host);

    /// How long the answer took; -1 while there is none.
    int Milliseconds() const { return *milliseconds_; }

private:
    const std::shared_ptr<std::atomic<int>> milliseconds_ = std::make_shared<std::atomic<int>>(-1);
};
