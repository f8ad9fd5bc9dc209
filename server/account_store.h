#pragma once

#include "server/account.h"
#include "server/database.h"

struct Credentials {
    std::string user, password;
};

/// The accounts on disk. What cannot be is refused.
class AccountStore {
public:
    explicit AccountStore(Database& database);

    /// A new password for the account of a guest, which is made when there is none. Refuses guests known from
    /// another device.
    Credentials SignUpGuest(const std::string& guest, const std::string& device);
    Account SignIn(const Credentials& credentials);
    void Save(const Account& account);
    void Delete(std::int64_t account);

    /// The id of the new character. Refuses a name that is taken.
    std::int64_t AddCharacter(std::int64_t account, const std::string& name);
    void RemoveCharacter(std::int64_t character);

    /// A text that the client keeps here for a character; empty when there is none.
    std::string Setting(std::int64_t character);
    void SaveSetting(std::int64_t character, const std::string& text);

private:
    Database& database_;
};
