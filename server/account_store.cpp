/*
 * Stores each account as one JSON text in an SQL row, and keeps beside it, in columns and tables
 * of their own, what has to be unique or searchable. The constructor brings the tables up to date
 * in order, since later steps read what earlier ones made. Save writes the record and then the
 * profile taken from it, and the searches answer from those profiles without reading whole
 * accounts. The index called names has one row per account, under the account's id, and the
 * methods that change a name have to keep it in step.
 */
#include "server/account_store.h"

#include <cstring>

#include "engine/crypto/crypto.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "game/common/cipher_utility.h"
#include "server/refusal.h"

/// What the client's settings of a character say of his deletion.
struct LeavingCharacter {
    std::string TimeStartDeleteCharacter;
};
RECORD(LeavingCharacter, TimeStartDeleteCharacter)

namespace {

constexpr std::string_view userPrefix = "player";
constexpr auto dateFormat = "yyyy-MM-dd HH:mm:ss";

/// As the index of names has it: each name stands behind two blanks.
std::string Indexed(std::string_view name) { return Join("  ", name); }

/// Finds the text anywhere in the names of this column. The index knows sequences of three letters; shorter
/// texts must begin a name.
std::string SearchFor(std::string_view column, const std::string& text) {
    // Bytes of the form 10xxxxxx continue a UTF-8 letter, so this counts letters rather than
    // bytes.
    const auto isFirst = [](char byte) { return (byte & 0xc0) != 0x80; };
    const auto letters = std::ranges::count_if(text, isFirst);
    // Two letters get one blank and one letter gets two, to meet the blanks before each indexed
    // name: Bo is sought with a blank in front, which finds Bob but not Jumbo.
    std::string quoted(std::max<std::ptrdiff_t>(3 - letters, 0), ' ');
    // Inside quotes FTS5 reads operators as plain text. A quote within the text is doubled for
    // that, and a zero byte is dropped.
    for (const char letter : text) quoted += letter == '"' ? "\"\"" : std::string(letter != '\0', letter);
    return Join(column, " : \"", quoted, "\"");
}

/// Clients may keep any text.
bool IsLeaving(const std::string& setting) {
    try {
        return !FromJson<LeavingCharacter>(setting).TimeStartDeleteCharacter.empty();
    } catch (const std::exception&) {
        return false;
    }
}

// Medicine and a ring had each other's number in the first version.
void RenumberKinds(Database& database) {
    // SQLite starts user_version at 0. The swap and the new number are committed together, because
    // a second run would turn the two kinds back.
    auto version = database.Ask("PRAGMA user_version");
    if (version.Next() && version.Number(0) > 0) return;
    Database::Transaction transaction(database);
    // The kinds change places by way of a marker, since turning 93 into 114 directly would make
    // both the same. The Units after the number keeps 930 from being taken for 93.
    database.Run(
        R"(UPDATE accounts SET record = replace(replace(replace(record, '"Kind":93,"Units"', '"Kind":ring'),
           '"Kind":114,"Units"', '"Kind":93,"Units"'), '"Kind":ring', '"Kind":114,"Units"'))");
    database.Run("PRAGMA user_version = 1");
    transaction.Commit();
}

}  // namespace

AccountStore::AccountStore(Database& database) : database_(database) {
    database_.Run(
        "CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY AUTOINCREMENT, guest TEXT NOT NULL "
        "UNIQUE,"
        " device TEXT NOT NULL, password TEXT NOT NULL, friends TEXT UNIQUE, record TEXT NOT NULL DEFAULT "
        "'{}')");
    // NOCASE makes Anna and ANNA one name, of which there can be only one on the server. The
    // cascades work only while SQLite's foreign_keys is on for the connection.
    database_.Run(
        "CREATE TABLE IF NOT EXISTS characters (id INTEGER PRIMARY KEY AUTOINCREMENT,"
        " account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,"
        " name TEXT NOT NULL UNIQUE COLLATE NOCASE, setting TEXT NOT NULL DEFAULT '')");
    database_.Run(
        "CREATE TABLE IF NOT EXISTS identities (provider INTEGER NOT NULL, identity TEXT NOT NULL,"
        " account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE, PRIMARY KEY (provider, identity), "
        "UNIQUE (account, provider))");
    database_.Run(
        "CREATE TABLE IF NOT EXISTS leaving (character INTEGER PRIMARY KEY REFERENCES characters"
        " ON DELETE CASCADE, since TEXT NOT NULL)");
    // Does not refer to accounts, so a code stays taken when the account that used it is deleted.
    database_.Run("CREATE TABLE IF NOT EXISTS taken_codes (code TEXT PRIMARY KEY, account INTEGER NOT NULL)");
    database_.Run("CREATE INDEX IF NOT EXISTS characters_of_account ON characters (account)");
    RenumberKinds(database_);
    if (!Has("profiles")) AddProfiles();
    // Serves FindByFriendsName. SQLite uses an index on an expression only for queries with the
    // same expression, so the two must change together. The table has to exist by now, hence
    // AddProfiles comes first.
    database_.Run(
        "CREATE INDEX IF NOT EXISTS profiles_by_name ON profiles"
        " ((profile ->> 'FriendsName') COLLATE NOCASE)");
    if (Has("names")) return;
    database_.Run("CREATE VIRTUAL TABLE names USING fts5 (heroes, player, tokenize = 'trigram')");
    // Gives the same form as Indexed: Ann and Bob become two blanks, Ann, two blanks, Bob. This
    // fills the index once; afterwards it is changed row by row.
    database_.Run(
        "INSERT INTO names (rowid, heroes, player) SELECT id,"
        " (SELECT group_concat('  ' || name, '') FROM characters WHERE account = accounts.id),"
        " '  ' || ifnull(record ->> 'FriendsName', '') FROM accounts");
}

bool AccountStore::Has(const std::string& table) {
    return database_.Ask("SELECT 1 FROM sqlite_master WHERE name = ?1", {table}).Next();
}

bool AccountStore::KnowsGuest(const std::string& guest) {
    return database_.Ask("SELECT 1 FROM accounts WHERE guest = ?1", {guest}).Next();
}

// The password is drawn by the server and long, so that a plain digest of it is safe to keep.
Credentials AccountStore::SignUpGuest(const std::string& guest, const std::string& device) {
    const auto password = CipherUtility::RandomString(32);
    if (!KnowsGuest(guest)) {
        database_.Run("INSERT INTO accounts (guest, device, password) VALUES (?1, ?2, '')", {guest, device});
        // Must follow the insert directly, since LastId tells of the latest one. IndexHeroes and
        // SetFriendsId only update this row and would change nothing without it.
        database_.Run("INSERT INTO names (rowid) VALUES (?1)", {database_.LastId()});
    }
    // For a guest known from another device no row matches, so nothing is returned and his
    // password stays as it was. Otherwise the former password stops working.
    auto rows =
        database_.Ask("UPDATE accounts SET password = ?3 WHERE guest = ?1 AND device = ?2 RETURNING id",
                      {guest, device, ToHex(Sha256(password))});
    if (!rows.Next()) throw Refusal(Reason::LinkedElsewhere);
    return {Join(userPrefix, std::to_string(rows.Number(0))), password};
}

Account AccountStore::SignIn(const Credentials& credentials) {
    const auto& user = credentials.user;
    std::int64_t id = 0;
    // player17 gives 17. A user without the prefix leaves 0, which finds nobody because the ids
    // count from 1.
    if (user.starts_with(userPrefix)) ReadNumber(user.substr(userPrefix.size()), id);
    auto rows = database_.Ask("SELECT record, password, guest FROM accounts WHERE id = ?1", {id});
    if (!rows.Next()) throw Refusal(Reason::UnknownAccount);
    if (rows.Text(1) != ToHex(Sha256(credentials.password))) throw Refusal(Reason::WrongPassword);
    auto account = FromJson<Account>(rows.Text(0));
    account.Id = id;
    account.PlayerId = rows.Text(2);
    return account;
}

bool AccountStore::TakeCode(const std::string& code, std::int64_t account) {
    // The first account keeps the code, as a later insert is ignored. Reading the owner back gives
    // true to that account however often it asks, and false to others.
    database_.Run("INSERT OR IGNORE INTO taken_codes (code, account) VALUES (?1, ?2)", {code, account});
    auto rows = database_.Ask("SELECT account FROM taken_codes WHERE code = ?1", {code});
    return rows.Next() && rows.Number(0) == account;
}

void AccountStore::Save(const Account& account) {
    database_.Run("UPDATE accounts SET record = ?2 WHERE id = ?1",
                  {account.Id, ToJson(account, JsonForm::Full)});
    SaveProfile(account);
}

void AccountStore::SaveProfile(const Account& account) {
    // Selecting from accounts makes no profile for an account that is gone. The last condition
    // spares the write when others would see nothing new.
    database_.Run(
        "INSERT INTO profiles (account, profile) SELECT id, ?2 FROM accounts WHERE id = ?1"
        " ON CONFLICT DO UPDATE SET profile = ?2 WHERE profile <> ?2",
        {account.Id, ToJson(account.SeenByOthers(), JsonForm::Full)});
}

Account AccountStore::Load(std::int64_t id) {
    auto rows = database_.Ask("SELECT record FROM accounts WHERE id = ?1", {id});
    if (!rows.Next()) throw Refusal(Reason::UnknownAccount);
    auto account = FromJson<Account>(rows.Text(0));
    account.Id = id;
    return account;
}

void AccountStore::AddProfiles() {
    // The table and its rows are committed together. Were it left half filled, Has would find it
    // at the next start and the remaining accounts would not be added.
    Database::Transaction transaction(database_);
    database_.Run(
        "CREATE TABLE profiles (account INTEGER PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,"
        " profile TEXT NOT NULL)");
    auto accounts = database_.Ask("SELECT id FROM accounts");
    while (accounts.Next()) {
        try {
            SaveProfile(Load(accounts.Number(0)));
        } catch (...) {  // the others are fine
            LogException("reading account " + std::to_string(accounts.Number(0)));
        }
    }
    transaction.Commit();
}

// ---- Players who look for others

std::vector<Profile> AccountStore::Read(Database::Rows rows) {
    std::vector<Profile> profiles;
    while (rows.Next()) profiles.push_back(FromJson<Profile>(rows.Text(0)));
    return profiles;
}

std::vector<Profile> AccountStore::FindById(std::int64_t account) {
    return Read(
        database_.Ask("SELECT profile FROM accounts JOIN profiles ON account = id"
                      " WHERE friends IS NOT NULL AND id = ?1",
                      {account}));
}

std::vector<Profile> AccountStore::FindByCharacter(const std::string& part, int first, int count) {
    return FindByName("heroes", part, first, count,
                      "SELECT profile FROM characters JOIN accounts ON accounts.id = characters.account"
                      " JOIN profiles ON profiles.account = accounts.id"
                      " WHERE name = ?1 AND friends IS NOT NULL LIMIT ?2");
}

std::vector<Profile> AccountStore::FindByFriendsName(const std::string& part, int first, int count) {
    return FindByName(
        "player", part, first, count,
        "SELECT profile FROM profiles JOIN accounts ON id = account"
        " WHERE profile ->> 'FriendsName' = ?1 COLLATE NOCASE AND friends IS NOT NULL LIMIT ?2");
}

std::vector<Profile> AccountStore::FindByName(const char* column, const std::string& part, int first,
                                              int count, const char* namesakes) {
    auto found = Read(
        database_.Ask("SELECT profile FROM names JOIN accounts ON id = names.rowid"
                      " JOIN profiles ON account = id"
                      " WHERE names MATCH ?1 AND friends IS NOT NULL ORDER BY names.rowid LIMIT ?3 OFFSET ?2",
                      {SearchFor(column, part), first, count}));
    // A later page stays as it is, and a page that is not full already holds all matches,
    // namesakes included. Only a full first page can have missed one; it may become longer than
    // count.
    if (first > 0 || std::ssize(found) < count) return found;
    // Whoever has just this name would be lost among all whose names contain it.
    for (auto& namesake : Read(database_.Ask(namesakes, {part, count}))) {
        if (std::ranges::count(found, namesake.Id, &Profile::Id) == 0)
            found.insert(found.begin(), std::move(namesake));
    }
    return found;
}

std::optional<Profile> AccountStore::FindFriend(const std::string& friendsId) {
    auto found = Read(database_.Ask(
        "SELECT profile FROM accounts JOIN profiles ON account = id WHERE friends = ?1", {friendsId}));
    if (found.empty()) return {};
    return std::move(found[0]);
}

void AccountStore::SetFriendsId(std::int64_t account, const std::string& friendsId, const std::string& name) {
    if (friendsId.empty() || friendsId.size() > 100) throw Refusal(Reason::BadRequest);
    // Asked beforehand so that a taken id ends in a refusal rather than an error from the UNIQUE
    // column. Setting one's own id again is allowed.
    const auto owner = FindFriend(friendsId);
    if (owner && owner->Id != account) throw Refusal(Reason::LinkedElsewhere);
    database_.Run("UPDATE accounts SET friends = ?2 WHERE id = ?1", {account, friendsId});
    database_.Run("UPDATE names SET player = ?2 WHERE rowid = ?1", {account, Indexed(name)});
}

void AccountStore::Link(std::int64_t account, int provider, const std::string& identity) {
    if (identity.size() > 100) throw Refusal(Reason::BadRequest);
    // The table allows an account one identity per provider, so the old one has to go first or it
    // would block the new row. A conflict that remains comes from another account.
    database_.Run("DELETE FROM identities WHERE account = ?1 AND provider = ?2", {account, provider});
    auto rows = database_.Ask(
        "INSERT INTO identities (provider, identity, account) VALUES (?1, ?2, ?3) ON CONFLICT DO NOTHING "
        "RETURNING 1",
        {provider, identity, account});
    if (!rows.Next()) throw Refusal(Reason::LinkedElsewhere);
}

void AccountStore::Delete(std::int64_t account) {
    database_.Run("DELETE FROM accounts WHERE id = ?1", {account});
    // A virtual table takes no part in the cascades, so its row is deleted by hand.
    database_.Run("DELETE FROM names WHERE rowid = ?1", {account});
}

std::int64_t AccountStore::AddCharacter(std::int64_t account, const std::string& name) {
    // Whoever names the id may write the settings of the character, so 36 of its bits cannot be guessed. The
    // others count, since the older of two equals comes first.
    std::int64_t id = 0;
    std::memcpy(&id, RandomBytes(sizeof id).data(), sizeof id);
    // The upper bits are one more than those of the largest id: after 5 << 36 | x comes 6 << 36 |
    // y, with y random. An empty table starts at 1 << 36. WHERE true is needed because SQLite
    // would otherwise read ON CONFLICT as part of a join.
    auto rows = database_.Ask(
        "INSERT INTO characters (id, account, name)"
        " SELECT ((ifnull(max(id), 0) >> 36) + 1) << 36 | ?3, ?1, ?2 FROM characters WHERE true"
        " ON CONFLICT DO NOTHING RETURNING id",
        {account, name, id & 0xf'ffff'ffff});
    if (!rows.Next()) throw Refusal(Reason::NameTaken);
    IndexHeroes(account);
    return rows.Number(0);
}

void AccountStore::RemoveCharacter(std::int64_t account, std::int64_t character) {
    // The character is found by its id alone, so the caller must pass the account that owns it, or
    // the wrong index row is rebuilt.
    database_.Run("DELETE FROM characters WHERE id = ?1", {character});
    IndexHeroes(account);
}

// Writes the column anew from the table, so it has to run after the change to characters.
void AccountStore::IndexHeroes(std::int64_t account) {
    std::string heroes;
    auto names = database_.Ask("SELECT name FROM characters WHERE account = ?1", {account});
    while (names.Next()) heroes += Indexed(names.Text(0));
    database_.Run("UPDATE names SET heroes = ?2 WHERE rowid = ?1", {account, heroes});
}

std::string AccountStore::Setting(std::int64_t character) {
    auto rows = database_.Ask("SELECT setting FROM characters WHERE id = ?1", {character});
    return rows.Next() ? rows.Text(0) : "";
}

void AccountStore::SaveSetting(std::int64_t character, const std::string& text, DateTime now) {
    database_.Run("UPDATE characters SET setting = ?2 WHERE id = ?1", {character, text});
    if (IsLeaving(text)) {
        // IGNORE keeps the first date, so saving the settings again does not restart the wait. A
        // text without a deletion date removes it, and a later wish counts from the beginning.
        database_.Run("INSERT OR IGNORE INTO leaving SELECT id, ?2 FROM characters WHERE id = ?1",
                      {character, now.ToString(dateFormat)});
    } else {
        database_.Run("DELETE FROM leaving WHERE character = ?1", {character});
    }
}

std::optional<DateTime> AccountStore::LeavingSince(std::int64_t character) {
    auto rows = database_.Ask("SELECT since FROM leaving WHERE character = ?1", {character});
    return rows.Next() ? DateTime::Parse(rows.Text(0)) : std::nullopt;
}
