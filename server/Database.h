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
    bool mayBeginAnew = false;
};

// A server renames a damaged file and begins a new one. A command refuses: the running server may never need
// the damaged part.
enum class IfDamaged { BeginAnew, Refuse };

// One SQLite file with one table, records(name, owner, key, value).
class Database {
public:
    static constexpr const char* IN_MEMORY = ":memory:";

    explicit Database(std::string file, IfDamaged = IfDamaged::BeginAnew);
    Database(const Database&) = delete;
    ~Database();

    // Returns the first rows that fit into `mostBytes`, each as a list of texts. Throws a DatabaseError.
    using Rows = std::vector<std::vector<std::string>>;
    Rows run(const char* sql, std::initializer_list<std::string_view> parameters = {},
             std::size_t mostBytes = SIZE_MAX);

    std::int64_t changes() const;                  // rows written so far through this connection
    bool isCrowded() const { return _isCrowded; }  // the file is half full; the rest is for known players
    bool isTimeToTidy(std::string_view what, int everyChanges);  // true once in `everyChanges` changes

    bool begin();  // starts a transaction; true if another process has written since our previous one
    void rollBack();
    void beginAnew();

private:
    void open();
    void close();
    void followTheFile();
    void emptyLog();
    void closeToOthers() const;
    [[noreturn]] void fail(int status) const;

    const std::string _file;
    const IfDamaged _ifDamaged;
    sqlite3* _connection = nullptr;
    bool _isOpen = false;  // false if the last attempt to open the file has failed
    bool _isCrowded = false;
    std::string _othersChanges;
    std::map<const char*, sqlite3_stmt*> _statements;
    std::map<std::string_view, std::int64_t> _tidied;  // by table: `changes()` when it was last tidied
};

// One kind of record, such as `constexpr Table INBOX{"inbox"};`. The owner of a record is a player, or
// something that players share, such as a clan. Some records have none.
struct Table {
    std::string_view name;
};

class Records {
public:
    Records(Database& database, Table table) : _database(database), _name(table.name) {}

    rt::Value get(std::string_view owner, std::string_view key = "") const;  // absent if there is none
    // Returns {key: record} for the owner, the oldest record first. Stops at 8 MB, so that nobody waits long.
    rt::Value all(std::string_view owner) const;
    rt::Value ofAll() const;  // of all owners, without a limit; each key is "owner/key"
    std::string latestKey(std::string_view owner) const;  // empty if there is none
    std::size_t sizeOf(std::string_view owner) const;     // in bytes, without reading the record
    void put(std::string_view owner, std::string_view key, const rt::Value&);
    void put(std::string_view owner, const rt::Value& value) { put(owner, "", value); }
    void erase(std::string_view owner, std::string_view key = "");
    void keepLatest(std::string_view owner, int count);
    // Deletes the oldest records that have no owner. For speed, up to a tenth more than `count` may stay.
    void keepAbout(int count);

private:
    Database& _database;
    std::string_view _name;
};

}  // namespace server
