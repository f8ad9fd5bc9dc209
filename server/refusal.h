#pragma once

#include <exception>

/// Why the server does not do what a client asks; the client has a text for each.
enum class Reason : short {
    Penance = -1,
    NotInMatch = -1,
    BadRequest = 1,
    UnknownAccount = 2,  // the client forgets the account
    WrongPassword = 3,
    NoSession = 5,
    BadName = 6,
    NameTaken = 7,
    TooManyCharacters = 8,
    UnknownCharacter = 9,
    NoWeapon = 10,
    NoMatch = 12,
    RoomFull = 13,
    NoRoom = 14,
    NotHost = 16,
    NotReady = 17,
    TeamFull = 18,
    UnknownItem = 20,
    UnfitItem = 21,
    TooEarly = 22,
    LowLevel = 23,
    WrongClass = 24,
    UsedUp = 25,
    InventoryFull = 27,
    Expired = 28,
    InUse = 29,
    UnknownCode = 30,
    CannotDoNow = 33,
    CodeUsedByOther = 34,
    CodeUsed = 35,
    HighestLevel = 36,
    NoSkillPoints = 37,
    UnknownMail = 38,
    UnknownPlayer = 40,
    SoldOut = 41,
    CannotPay = 42,
    FullyEnhanced = 45,
    NoMaterial = 46,
    SocketClosed = 47,
    CannotCombine = 48,
    InMatch = 50,
    LinkedElsewhere = 52,
    Claimed = 53,
    NotFinished = 54,
    PatternUsedUp = 55,
    UnknownSkin = 56,
    NoFittingPattern = 58,
    SkinInUse = 59,
    UnverifiedProvider = 63,
    WrongRoomPassword = 64,
    JoinedAlready = 65,
};

/// Ends a request, which then has changed nothing.
class Refusal : public std::exception {
public:
    explicit Refusal(Reason reason) : reason(reason) {}
    const char* what() const noexcept override { return "the request was refused"; }

    const Reason reason;
};
