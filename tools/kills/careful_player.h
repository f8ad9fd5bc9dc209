#pragma once

#include <atomic>
#include <random>

#include "game/data/inventory_records.h"
#include "server/account.h"
#include "tests/client.h"

using RoomRecord = struct Respond29;

/// What somebody owns, by names like "gold" and "units 106".
using Holdings = OrderedMap<std::string, std::int64_t>;

/// Something that a player asks the server for.
struct Deed {
    std::string name;
    int key = 0;
    std::string request;
    Holdings gain;                  // and what it costs
    std::vector<std::string> luck;  // beginnings of the names of which nobody knows the gain before
};

struct Book {
    Holdings has;
    std::vector<Deed> deeds;  // asked for since
    int answered = 0;         // of them
};

/// How the players of all servers fare.
struct Tally {
    std::atomic<long> visits, confirmed, refused, doneUnanswered, notDone, faults;
};

/// Trades, opens crates, fights and writes down what he has asked for and what the server has confirmed. He
/// may be killed at any moment: whoever goes on with his book finds out whether the server keeps its word.
class CarefulPlayer {
public:
    CarefulPlayer(const std::string& address, std::string name, std::string bookFile, unsigned number,
                  Tally& tally);
    /// For ever.
    [[noreturn]] void Play();

private:
    // The account as it is now
    void SignIn();
    void LookAround();
    void LookIntoMails();
    void FindMatch(std::int64_t match);
    void CompareWithBook();
    /// Between what he has and what the book says, once the first deeds are done; empty: there is none.
    std::string DifferenceAfter(int deeds) const;

    // What he asks for next
    std::vector<Deed> Plan();
    Deed Choose();
    Deed Buy();
    Deed Sell();
    Deed Wear();
    Deed Enhance();
    Deed TakeMail();
    Deed TakeDailyGift();
    Deed AddHero();
    Deed RemoveHero();
    Deed ChangeFavourite();
    Deed SearchMatch();
    Deed LeaveMatch();
    Deed ReportMatch();
    void AddGifts(Deed& deed, const std::vector<Gift>& gifts);
    bool HasRoom() const;

    void Ask();
    /// The next message of this kind.
    std::string HearOf(int key);
    void WriteBook() const;
    int Below(int end) { return static_cast<int>(chance_() % end); }

    const std::string name_, bookFile_;
    Client client_;
    std::mt19937 chance_;
    Tally& tally_;
    bool isKnown_ = false;

    Book book_;
    Holdings now_;
    std::vector<Shared<ItemRecord>> items_;  // that he has not used in this plan
    std::size_t newItems_ = 0;               // that the plan brings
    std::vector<Mail> mails_;                // with gifts
    int day_ = 0;                            // of the calendar
    Shared<RoomRecord> match_;               // that he is in
};
