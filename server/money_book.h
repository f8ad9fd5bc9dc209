#pragma once

#include <map>

#include "server/account.h"
#include "server/database.h"

/// Says of all gold and gems where they come from and where they go: a line for each change.
class MoneyBook {
public:
    /// What somebody owns: "gems", and "gold of" each hero.
    using Purses = std::map<std::string, std::int64_t>;
    static Purses PursesOf(const Account& account);

    explicit MoneyBook(Database& database);

    /// The request is its key; 0: nobody has asked.
    void Write(const Account& account, const Purses& before, int request, const std::string& why,
               DateTime now);

private:
    Database& database_;
    int lines_ = 0;
};
