/*
 * Records changes of gems and gold by comparing two states of an account. The caller takes
 * PursesOf before a change and hands it to Write afterwards, which adds a row for each purse whose
 * balance differs and now and then deletes old rows.
 */
#include "server/money_book.h"

#include "engine/data/lookup.h"
#include "engine/data/text.h"

namespace {

constexpr double daysKept = 90;
constexpr int linesBetweenCleanings = 10'000;

// With the year first and fixed widths, the order of the texts is the order in time, which the
// DELETE below relies on.
std::string TextOf(DateTime moment) { return moment.ToString("yyyy-MM-dd HH:mm:ss"); }

}  // namespace

MoneyBook::Purses MoneyBook::PursesOf(const Account& account) {
    Purses purses{{"gems", account.Gems}};
    for (const auto& character : account.Characters) purses["gold of " + character.Name] = character.Gold;
    return purses;
}

MoneyBook::MoneyBook(Database& database) : database_(database) {
    database_.Run(
        "CREATE TABLE IF NOT EXISTS money (id INTEGER PRIMARY KEY, time TEXT NOT NULL, account INTEGER NOT "
        "NULL,"
        " purse TEXT NOT NULL, change INTEGER NOT NULL, balance INTEGER NOT NULL, request INTEGER NOT NULL,"
        " why TEXT NOT NULL)");
    database_.Run("CREATE INDEX IF NOT EXISTS money_of_account ON money (account, id)");
    database_.Run("CREATE INDEX IF NOT EXISTS money_by_time ON money (time)");
}

void MoneyBook::Write(const Account& account, const Purses& before, int request, const std::string& why,
                      DateTime now) {
    auto purses = PursesOf(account);
    // A purse that is gone is added with 0: a deleted hero with 300 gold gives a change of -300.
    for (const auto& [name, balance] : before) purses.try_emplace(name, 0);  // the hero is gone
    for (const auto& [name, balance] : purses) {
        const auto change = balance - Lookup(before, name);
        if (change == 0) continue;
        // The count starts at 0, so the first line after a start cleans up, then every 10,000th.
        if (lines_++ % linesBetweenCleanings == 0)
            database_.Run("DELETE FROM money WHERE time < ?1", {TextOf(now - TimeSpan::FromDays(daysKept))});
        database_.Run(
            "INSERT INTO money (time, account, purse, change, balance, request, why)"
            " VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7)",
            {TextOf(now), account.Id, name, change, balance, request, why});
    }
}
