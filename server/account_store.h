#pragma once

#include <optional>

#include "server/account.h"
#include "server/database.h"

struct Credentials {
    std::string user, password;
};

/// The accounts on disk. What cannot be is refused.
class AccountStore {
public:
    explicit AccountStore(Database& database);

    bool KnowsGuest(const std::string& guest);
    /// A new password for the account of a guest, which is made when there is none. Refuses guests known from
    /// another device.
    Credentials SignUpGuest(const std::string& guest, const std::string& device);
    Account SignIn(const Credentials& credentials);
    /// A code for one player only; false: somebody else has it.
    bool TakeCode(const std::string& code, std::int64_t account);

    void Save(const Account& account);
    /// Refuses when there is none.
    Account Load(std::int64_t account);

    // Players who look for others. The lists begin after the first ones.
    std::vector<Profile> FindById(std::int64_t account);
    std::vector<Profile> FindByCharacter(const std::string& part, int first, int count);
    std::vector<Profile> FindByFriendsName(const std::string& part, int first, int count);
    std::optional<Profile> FindFriend(const std::string& friendsId);
    /// With the name by which others find him. Refuses an id that somebody else has.
    void SetFriendsId(std::int64_t account, const std::string& friendsId, const std::string& name);
    /// The account's identity at a provider; refuses one that is linked elsewhere. Empty: it has none.
    void Link(std::int64_t account, int provider, const std::string& identity);
    void Delete(std::int64_t account);

    /// The id of the new character. Refuses a name that is taken.
    std::int64_t AddCharacter(std::int64_t account, const std::string& name);
    void RemoveCharacter(std::int64_t account, std::int64_t character);

    /// A text that the client keeps here for a character; empty when there is none.
    std::string Setting(std::int64_t character);
    void SaveSetting(std::int64_t character, const std::string& text, DateTime now);
    /// Since when the player waits for a character to be deleted, by the server's clock; none: he is kept.
    std::optional<DateTime> LeavingSince(std::int64_t character);

private:
    static std::vector<Profile> Read(Database::Rows rows);
    std::vector<Profile> FindByName(const char* column, const std::string& part, int first, int count,
                                    const char* namesakes);
    void IndexHeroes(std::int64_t account);
    void SaveProfile(const Account& account);
    /// For the accounts of earlier versions.
    void AddProfiles();
    bool Has(const std::string& table);

    Database& database_;
};
