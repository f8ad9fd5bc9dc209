#pragma once

#include "server/refusal.h"
#include "server/session.h"

/// What a person does now and then, and a program that guesses all day: everybody has a few tries at once,
/// and then so many an hour.
class Tries {
public:
    Tries(double atOnce, double perHour) : atOnce_(atOnce), perSecond_(perHour / 3600) {}

    /// Refuses who has none left.
    void Check(const std::string& who, DateTime now) {
        const auto turns = left_.find(who);
        if (turns != left_.end() && turns->second.Count(now, perSecond_, atOnce_) < 1)
            throw Refusal(Reason::CannotDoNow);
    }
    void Count(const std::string& who, DateTime now) {
        constexpr std::size_t many = 10'000;
        if (left_.size() >= many) Forget(now);
        left_[who].Take(now, perSecond_, atOnce_);
    }
    /// Whoever tries the server where it runs may come with thousands.
    void TakeFrom(const std::string& host, DateTime now) {
        if (host == "127.0.0.1") return;
        Check(host, now);
        Count(host, now);
    }

private:
    /// Those who have all again.
    void Forget(DateTime now) {
        for (auto each = left_.begin(); each != left_.end();) {
            const bool hasAll = each->second.Count(now, perSecond_, atOnce_) >= atOnce_;
            each = hasAll ? left_.erase(each) : std::next(each);
        }
    }

    const double atOnce_, perSecond_;
    std::unordered_map<std::string, Turns> left_;
};
