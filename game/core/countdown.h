#pragma once

#include "engine/data/date_time.h"
#include "engine/time/waits.h"

/// The time left until a moment of the server's clock, for routines and tasks that show it step by step.
/// Every step reads that clock, so the text is right at once when the phone wakes up.
///     for (Countdown countdown(end); countdown.Left() > TimeSpan(); co_await countdown.NextSecond())
///         timeText->text = countdown.Left().ToString("hh:mm:ss");
class Countdown {
public:
    explicit Countdown(DateTime end);
    explicit Countdown(TimeSpan left);
    /// To the end of the server's day.
    static Countdown ToMidnight();

    TimeSpan Left() const { return left; }

    class Step final : public Wait {
    public:
        Step(Countdown& countdown, TimeSpan next) : countdown(countdown), next(next) {}
        bool IsOver() override;

    private:
        Countdown& countdown;
        TimeSpan next;
    };
    Step NextSecond();
    /// To the next whole hour while days are left, to the next whole minute while hours are left, then by
    /// seconds: as often as CommonUtils::FormatTimeLeft says something new.
    Step NextChange();

private:
    DateTime end;
    TimeSpan left;
};
