#pragma once

#include <exception>

/// Why the server does not do what a client asks; the client has a text for each.
enum class Reason : short {
    BadRequest = 1,
    UnknownAccount = 2,  // the client forgets the account
    WrongPassword = 3,
    NoSession = 5,
    BadName = 6,
    NameTaken = 7,
    TooManyCharacters = 8,
    UnknownCharacter = 9,
    UnknownItem = 20,
    CannotDoNow = 33,
    LinkedElsewhere = 52,
    UnverifiedProvider = 63,
};

/// Ends a request, which then has changed nothing.
class Refusal : public std::exception {
public:
    explicit Refusal(Reason reason) : reason(reason) {}
    const char* what() const noexcept override { return "the request was refused"; }

    const Reason reason;
};
