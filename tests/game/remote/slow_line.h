#pragma once

#include <deque>

#include "engine/data/random.h"

/// A connection as phones have it: what is sent comes later, not always by the same time, but in order. Some
/// is lost on the way and must be sent again.
template <class Message>
class SlowLine {
public:
    /// Seconds, and the share of what is sent twice.
    SlowLine(float delay, float jitter, float lateShare)
        : delay_(delay), jitter_(jitter), lateShare_(lateShare) {}

    void Send(double now, Message message) {
        double arrival = now + delay_ + Random::Between(-jitter_, jitter_);
        if (Random::Between(0.f, 1.f) < lateShare_) arrival += 0.15;
        if (!messages_.empty()) arrival = std::max(arrival, messages_.back().first);
        messages_.emplace_back(arrival, std::move(message));
    }

    std::vector<Message> Receive(double now) {
        std::vector<Message> arrived;
        for (; !messages_.empty() && messages_.front().first <= now; messages_.pop_front())
            arrived.push_back(std::move(messages_.front().second));
        return arrived;
    }

private:
    const float delay_, jitter_, lateShare_;
    std::deque<std::pair<double, Message>> messages_;
};
