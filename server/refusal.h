#pragma once

#include <exception>

#include "game/data/reasons.h"

/// Ends a request, which then has changed nothing.
class Refusal : public std::exception {
public:
    explicit Refusal(Reason reason) : reason(reason) {}
    const char* what() const noexcept override { return "the request was refused"; }

    const Reason reason;
};
