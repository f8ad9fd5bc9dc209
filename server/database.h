#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

/// An SQLite file. Values reach it only as parameters, never as part of a statement. Whatever fails throws.
class Database {
public:
    using Values = std::initializer_list<std::variant<std::int64_t, std::string>>;

    /// What a statement has found, row by row.
    class Rows {
    public:
        explicit Rows(sqlite3_stmt* statement) : statement_(statement) {}
        Rows(const Rows&) = delete;
        ~Rows();

        bool Next();
        std::int64_t Number(int column) const;
        std::string Text(int column) const;

    private:
        sqlite3_stmt* statement_;
    };

    /// Makes the file when there is none.
    explicit Database(const std::string& path);
    Database(const Database&) = delete;
    ~Database();

    /// The statement must be a literal: it is kept for the next time.
    Rows Ask(const char* statement, Values values = {});
    void Run(const char* statement, Values values = {});
    std::int64_t LastId() const;

    /// Takes back what was done since it began, unless it was committed.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        Transaction(const Transaction&) = delete;
        ~Transaction();
        void Commit();

    private:
        Database& database_;
        bool isOpen_ = true;
    };

private:
    sqlite3* database_ = nullptr;
    std::unordered_map<const char*, sqlite3_stmt*> statements_;
};
