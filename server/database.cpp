/*
 * Wraps one SQLite connection. Ask prepares a statement the first time, keeps it by the address of
 * its text, binds the values and returns Rows; nothing is executed until Next steps it. Run does
 * both for statements whose rows do not matter. Rows from the same literal share one statement, so
 * the first must be gone before that literal is asked again. Transaction sends its BEGIN, COMMIT
 * and ROLLBACK the same way.
 */
#include "server/database.h"

#include <sqlite3.h>

#include "engine/log/log.h"

namespace {

void Check(int result, sqlite3* database) {
    if (result != SQLITE_OK && result != SQLITE_DONE && result != SQLITE_ROW)
        throw std::runtime_error(std::string("the database: ") + sqlite3_errmsg(database));
}

}  // namespace

Database::Database(const std::string& path) {
    const int result = sqlite3_open(path.c_str(), &database_);
    if (result != SQLITE_OK) {
        const std::string reason = sqlite3_errmsg(database_);
        // Even a failed opening leaves a handle to close, and the reason is copied first because
        // its text belongs to that handle.
        sqlite3_close(database_);
        throw std::runtime_error(path + ": " + reason);
    }
    constexpr int patience = 5000;  // milliseconds, while another program opens or closes the file
    sqlite3_busy_timeout(database_, patience);
    // A commit survives the end of this program, however it comes.
    Ask("PRAGMA journal_mode = WAL").Next();
    Run("PRAGMA synchronous = NORMAL");
    Run("PRAGMA foreign_keys = ON");
}

Database::~Database() {
    // SQLite refuses to close a connection that still has statements.
    for (const auto& [text, statement] : statements_) sqlite3_finalize(statement);
    sqlite3_close(database_);
}

Database::Rows Database::Ask(const char* text, Values values) {
    auto& statement = statements_[text];
    if (!statement)
        Check(sqlite3_prepare_v3(database_, text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr),
              database_);
    int place = 0;
    for (const auto& value : values) {
        ++place;
        if (const auto* number = std::get_if<std::int64_t>(&value)) {
            Check(sqlite3_bind_int64(statement, place, *number), database_);
        } else {
            const auto& letters = std::get<std::string>(value);
            // SQLite copies the text, since the values are gone before the rows are read.
            Check(sqlite3_bind_text64(statement, place, letters.data(), letters.size(), SQLITE_TRANSIENT,
                                      SQLITE_UTF8),
                  database_);
        }
    }
    return Rows(statement);
}

void Database::Run(const char* statement, Values values) {
    auto rows = Ask(statement, values);
    while (rows.Next()) {
    }
}

std::int64_t Database::LastId() const { return sqlite3_last_insert_rowid(database_); }

Database::Rows::~Rows() {
    // Without the reset the statement could not be bound again, and an unfinished reading would
    // stay open.
    sqlite3_reset(statement_);
    sqlite3_clear_bindings(statement_);
}

bool Database::Rows::Next() {
    const int result = sqlite3_step(statement_);
    Check(result, sqlite3_db_handle(statement_));
    return result == SQLITE_ROW;
}

std::int64_t Database::Rows::Number(int column) const { return sqlite3_column_int64(statement_, column); }

std::string Database::Rows::Text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
    return text ? std::string(text, sqlite3_column_bytes(statement_, column)) : std::string();
}

Database::Transaction::Transaction(Database& database) : database_(database) { database_.Run("BEGIN"); }

Database::Transaction::~Transaction() {
    if (!isOpen_) return;
    try {
        // An exception that left a destructor would end the program.
        database_.Run("ROLLBACK");
    } catch (...) {
        LogException("taking back changes of the database");
    }
}

void Database::Transaction::Commit() {
    // If this throws, the transaction still counts as open and the destructor rolls it back.
    database_.Run("COMMIT");
    isOpen_ = false;
}
