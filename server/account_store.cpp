#include "server/account_store.h"

#include "engine/crypto/crypto.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "game/common/cipher_utility.h"
#include "server/refusal.h"

static constexpr std::string_view userPrefix = "player";

AccountStore::AccountStore(Database& database) : database_(database) {
    database_.Run(
        "CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY AUTOINCREMENT, guest TEXT NOT NULL "
        "UNIQUE,"
        " device TEXT NOT NULL, password TEXT NOT NULL, record TEXT NOT NULL DEFAULT '{}')");
    database_.Run(
        "CREATE TABLE IF NOT EXISTS characters (id INTEGER PRIMARY KEY AUTOINCREMENT,"
        " account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,"
        " name TEXT NOT NULL UNIQUE COLLATE NOCASE, setting TEXT NOT NULL DEFAULT '')");
    database_.Run("CREATE INDEX IF NOT EXISTS characters_of_account ON characters (account)");
}

// The password is drawn by the server and long, so that a plain digest of it is safe to keep.
Credentials AccountStore::SignUpGuest(const std::string& guest, const std::string& device) {
    const auto password = CipherUtility::RandomString(32);
    database_.Run(
        "INSERT INTO accounts (guest, device, password) VALUES (?1, ?2, ?3)"
        " ON CONFLICT (guest) DO UPDATE SET password = ?3 WHERE device = ?2",
        {guest, device, ToHex(Sha256(password))});
    auto rows = database_.Ask("SELECT id FROM accounts WHERE guest = ?1 AND device = ?2", {guest, device});
    if (!rows.Next()) throw Refusal(Reason::LinkedElsewhere);
    return {Join(userPrefix, std::to_string(rows.Number(0))), password};
}

Account AccountStore::SignIn(const Credentials& credentials) {
    const auto& user = credentials.user;
    std::int64_t id = 0;
    if (user.starts_with(userPrefix)) ReadNumber(user.substr(userPrefix.size()), id);
    auto rows = database_.Ask("SELECT record, password FROM accounts WHERE id = ?1", {id});
    if (!rows.Next()) throw Refusal(Reason::UnknownAccount);
    if (rows.Text(1) != ToHex(Sha256(credentials.password))) throw Refusal(Reason::WrongPassword);
    auto account = FromJson<Account>(rows.Text(0));
    account.Id = id;
    return account;
}

void AccountStore::Save(const Account& account) {
    database_.Run("UPDATE accounts SET record = ?2 WHERE id = ?1",
                  {account.Id, ToJson(account, JsonForm::Full)});
}

void AccountStore::Delete(std::int64_t account) {
    database_.Run("DELETE FROM accounts WHERE id = ?1", {account});
}

std::int64_t AccountStore::AddCharacter(std::int64_t account, const std::string& name) {
    auto rows = database_.Ask(
        "INSERT INTO characters (account, name) VALUES (?1, ?2) ON CONFLICT DO NOTHING RETURNING id",
        {account, name});
    if (!rows.Next()) throw Refusal(Reason::NameTaken);
    return rows.Number(0);
}

void AccountStore::RemoveCharacter(std::int64_t character) {
    database_.Run("DELETE FROM characters WHERE id = ?1", {character});
}

std::string AccountStore::Setting(std::int64_t character) {
    auto rows = database_.Ask("SELECT setting FROM characters WHERE id = ?1", {character});
    return rows.Next() ? rows.Text(0) : "";
}

void AccountStore::SaveSetting(std::int64_t character, const std::string& text) {
    database_.Run("UPDATE characters SET setting = ?2 WHERE id = ?1", {character, text});
}
