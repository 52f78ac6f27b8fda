#pragma once
#include "data/Value.h"

#include <map>
#include <memory>
#include <stdexcept>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

struct DatabaseError : std::runtime_error {
    using std::runtime_error::runtime_error;
    bool isDamage = false;
};

// One SQLite file with one table, records(name, owner, key, value).
class Database {
public:
    static constexpr const char* IN_MEMORY = ":memory:";

    explicit Database(std::string file);  // a damaged one is renamed and begun anew
    Database(const Database&) = delete;
    ~Database();

    // Answers the rows, each a list of texts; the first of them, if all are longer than that. Throws a
    // DatabaseError.
    using Rows = std::vector<std::vector<std::string>>;
    Rows run(const char* sql, std::initializer_list<std::string_view> parameters = {},
             std::size_t mostBytes = SIZE_MAX);

    std::int64_t changes() const;                  // rows written so far through this connection
    bool isCrowded() const { return _isCrowded; }  // half full; the rest is for whom we know
    bool isTimeToTidy(std::string_view what, int everyChanges);  // true once in so many

    bool begin();  // a transaction; answers whether others have written to the file since the last one
    void rollBack();
    void beginAnew();

private:
    void open();
    void close();
    void closeToOthers() const;
    [[noreturn]] void fail(int status) const;

    const std::string _file;
    sqlite3* _connection = nullptr;
    bool _isCrowded = false;
    std::string _othersChanges;
    std::map<const char*, sqlite3_stmt*> _statements;
    std::map<std::string_view, std::int64_t> _tidied;  // at which of the changes
};

// `static const Table INBOX{"inbox"};` A record's owner is the player, or the thing that players share.
struct Table {
    std::string_view name;
};

class Records {
public:
    Records(Database& database, Table table) : _database(database), _name(table.name) {}

    rt::Value get(std::string_view owner, std::string_view key = "") const;  // absent if there is none
    // By key, the oldest first; so many that nobody has to wait for long.
    rt::Value all(std::string_view owner) const;
    rt::Value ofAll() const;  // owners, without an end: by owner and key, as in "ada/7"
    std::string latestKey(std::string_view owner) const;  // empty if there is none
    std::size_t sizeOf(std::string_view owner) const;     // in bytes, unread
    void put(std::string_view owner, std::string_view key, const rt::Value&);
    void put(std::string_view owner, const rt::Value& value) { put(owner, "", value); }
    void erase(std::string_view owner, std::string_view key = "");
    void keepLatest(std::string_view owner, int count);
    void keepAbout(int count);  // of those without an owner; a tenth more may stay, for long lists

private:
    Database& _database;
    std::string_view _name;
};

}  // namespace server
