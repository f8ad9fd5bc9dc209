/*
 * Keeps accounts and the money book in step for tests, and checks that they are. ChangeAccount
 * alters an account and books the difference; MoneyFaults adds up the book in the order of its
 * lines, then compares the sums with the stored accounts. An empty text means that both agree.
 */
#pragma once

#include "engine/data/format.h"
#include "engine/data/json.h"
#include "server/account_store.h"
#include "server/money_book.h"

/// By hand; the book says so, too.
inline void ChangeAccount(Database& database, std::int64_t id, const std::function<void(Account&)>& change,
                          DateTime now = DateTime::UtcNow()) {
    AccountStore accounts(database);
    auto account = accounts.Load(id);
    // Taken before the change, because the book needs the old amounts to compare with.
    const auto purses = MoneyBook::PursesOf(account);
    change(account);
    accounts.Save(account);
    MoneyBook(database).Write(account, purses, 0, "a test", now);
}

/// Whether all gold and gems are what the book says, line by line. One line for each fault.
inline std::string MoneyFaults(Database& database) {
    std::string faults;
    std::map<std::int64_t, MoneyBook::Purses> booked;
    auto book = database.Ask("SELECT account, purse, change, balance FROM money ORDER BY id");
    while (book.Next()) {
        auto& purse = booked[book.Number(0)][book.Text(1)];
        purse += book.Number(2);
        if (purse != book.Number(3) || purse < 0)
            faults += Format("account {0} has {1} {2} where the book adds up to {3}\n", book.Number(0),
                             book.Number(3), book.Text(1), purse);
        // Goes on from the written balance, so one wrong line is not reported again at each later
        // one.
        purse = book.Number(3);
    }
    auto rows = database.Ask("SELECT id, record FROM accounts");
    while (rows.Next()) {
        auto& known = booked[rows.Number(0)];
        for (const auto& [purse, balance] : MoneyBook::PursesOf(FromJson<Account>(rows.Text(1)))) {
            // A purse without any line counts as 0, so money that was never booked shows up here.
            if (balance != known[purse])
                faults += Format("account {0} has {1} {2}, and {3} by the book\n", rows.Number(0), balance,
                                 purse, known[purse]);
        }
    }
    return faults;
}
