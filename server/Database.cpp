#include "server/Database.h"

#include "data/Log.h"
#include "data/formats/Json.h"
#include "server/Http.h"

#include <filesystem>
#include <sqlite3.h>

namespace server {

using rt::Value;

static constexpr int BUSY_TIMEOUT_MS = 5000;
static constexpr std::size_t MOST_READ = 8 * LARGEST_BODY;
static constexpr const char* DAMAGED = ".damaged";

Database::Database(std::string file, IfDamaged ifDamaged) : _file(std::move(file)), _ifDamaged(ifDamaged) {
    try {
        open();
    } catch (const DatabaseError& error) {
        close();
        if (!error.mayBeginAnew) throw;
        beginAnew();
    }
}

Database::~Database() {
    close();
}

void Database::open() {
    std::error_code ignored;
    if (std::filesystem::file_size(_file, ignored) == 0)  // a new file gets its first page at once
        rt::getLogger("Server").warn("%s is empty; it is begun anew", _file.c_str());
    if (const int status = sqlite3_open(_file.c_str(), &_connection); status != SQLITE_OK) fail(status);
    sqlite3_busy_timeout(_connection, BUSY_TIMEOUT_MS);
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = FULL");
    run("PRAGMA temp_store = MEMORY");      // so that undoing one request needs no file
    run("PRAGMA max_page_count = 500000");  // 2 GB; without a limit, strangers could fill the disk
    run("CREATE TABLE IF NOT EXISTS records(name TEXT, owner TEXT, key TEXT, value TEXT, UNIQUE(name, owner, "
        "key))");
    // SQLite adds the rowid to an index, so this one also sorts each owner's records by age.
    run("CREATE INDEX IF NOT EXISTS latest ON records(name, owner)");
    closeToOthers();
    _isOpen = true;
}

// The file contains client ids, which are secret. SQLite creates its other files with the same permissions.
void Database::closeToOthers() const {
    using std::filesystem::perms;
    std::error_code ignored;
    for (const char* companion : {"", "-wal", "-shm", DAMAGED})
        std::filesystem::permissions(_file + companion, perms::group_all | perms::others_all,
                                     std::filesystem::perm_options::remove, ignored);
}

void Database::close() {
    for (const auto& [sql, statement] : std::exchange(_statements, {})) sqlite3_finalize(statement);
    sqlite3_close(std::exchange(_connection, nullptr));
    _tidied.clear();
    _othersChanges.clear();
    _isOpen = false;
}

// Replaces a damaged file with an empty one. The players' devices have everything that matters, and will send
// it again.
void Database::beginAnew() {
    close();
    rt::getLogger("Server").warn("%s is damaged; it is put aside and begun anew", _file.c_str());
    std::error_code ignored;
    std::filesystem::rename(_file, _file + DAMAGED, ignored);
    for (const char* companion : {"-wal", "-shm"}) std::filesystem::remove(_file + companion, ignored);
    open();
}

void Database::fail(int status) const {
    const bool isDamaged = status == SQLITE_CORRUPT || status == SQLITE_NOTADB;
    if (isDamaged && _ifDamaged == IfDamaged::Refuse)
        throw DatabaseError(_file + " is damaged. To begin a new one, stop the server and move " + _file +
                            "* away; docs/find-a-prize.md says what that loses");
    const bool isFull = status == SQLITE_IOERR && sqlite3_system_errno(_connection) == ENOSPC;
    DatabaseError error(_file + ": " + sqlite3_errstr(isFull ? SQLITE_FULL : status));
    error.mayBeginAnew = isDamaged;
    throw error;
}

Database::Rows Database::run(const char* sql, std::initializer_list<std::string_view> parameters,
                             std::size_t mostBytes) {
    sqlite3_stmt*& statement = _statements[sql];
    if (!statement)
        if (const int status = sqlite3_prepare_v2(_connection, sql, -1, &statement, nullptr);
            status != SQLITE_OK)
            fail(status);
    for (int place = 1; const std::string_view parameter : parameters)
        sqlite3_bind_text(statement, place++, parameter.empty() ? "" : parameter.data(),
                          int(parameter.size()), SQLITE_STATIC);

    Rows rows;
    int status = SQLITE_OK;
    for (std::size_t bytes = 0; (status = sqlite3_step(statement)) == SQLITE_ROW;) {
        auto& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            row.emplace_back(text ? text : "", std::size_t(sqlite3_column_bytes(statement, column)));
            bytes += row.back().size();
        }
        if (bytes > mostBytes) {
            rows.pop_back();
            status = SQLITE_DONE;
            break;
        }
    }
    sqlite3_reset(statement);
    if (status != SQLITE_DONE) fail(status);
    return rows;
}

std::int64_t Database::changes() const {
    return sqlite3_total_changes64(_connection);
}

// The latest changes are only in the file's log, which SQLite finds by its name. After the file has moved,
// SQLite would delete the log, or apply it to the file that has taken its place. So the changes are written
// into the old file, wherever it is, and the log is removed.
void Database::emptyLog() {
    std::error_code ignored;
    sqlite3_file *file = nullptr, *log = nullptr;
    sqlite3_int64 logSize = 0;
    sqlite3_file_control(_connection, "main", SQLITE_FCNTL_FILE_POINTER, &file);
    sqlite3_file_control(_connection, "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
    if (log && log->pMethods) log->pMethods->xFileSize(log, &logSize);
    const auto disk = std::filesystem::space(std::filesystem::path(_file).parent_path(), ignored);
    // Writing would damage the file if the disk has no room for all of the log, or if another server already
    // uses the file in its new place. Then it stays without the latest changes.
    if (disk.available > std::uintmax_t(logSize) &&
        file->pMethods->xLock(file, SQLITE_LOCK_EXCLUSIVE) == SQLITE_OK)
        sqlite3_wal_checkpoint_v2(_connection, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);

    const auto isLog = [&](const auto& open) { return equivalent(open.path(), _file + "-wal", ignored); };
    if (std::ranges::any_of(std::filesystem::directory_iterator("/proc/self/fd", ignored), isLog))
        for (const char* companion : {"-wal", "-shm"}) std::filesystem::remove(_file + companion, ignored);
}

// The operator may have moved the file away, or another server has found it damaged. What we write to the old
// file would be lost.
void Database::followTheFile() {
    int hasMoved = 0;
    sqlite3_file_control(_connection, "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    if (_isOpen && !hasMoved) return;
    if (hasMoved) {
        rt::getLogger("Server").warn("%s was moved away; a new one is used", _file.c_str());
        emptyLog();
    }
    close();
    open();
}

bool Database::begin() {
    followTheFile();
    const auto pages = [this](const char* which) { return std::stoll(run(which)[0][0]); };
    run("BEGIN IMMEDIATE");
    _isCrowded =
        pages("PRAGMA page_count") - pages("PRAGMA freelist_count") > pages("PRAGMA max_page_count") / 2;
    const std::string others = run("PRAGMA data_version")[0][0];
    return std::exchange(_othersChanges, others) != others;
}

bool Database::isTimeToTidy(std::string_view what, int everyChanges) {
    const auto [last, isFirst] = _tidied.try_emplace(what, changes());
    if (!isFirst && changes() - last->second < everyChanges) return false;
    last->second = changes();
    return true;
}

void Database::rollBack() {
    if (_connection && !sqlite3_get_autocommit(_connection))
        sqlite3_exec(_connection, "ROLLBACK", nullptr, nullptr, nullptr);
}

// ---- records; an unreadable one counts as missing ----

Value Records::get(std::string_view owner, std::string_view key) const {
    const auto rows = _database.run("SELECT value FROM records WHERE name = ? AND owner = ? AND key = ?",
                                    {_name, owner, key});
    return rows.empty() ? Value() : rt::tryParseJson(rows[0][0]).value_or(Value());
}

Value Records::all(std::string_view owner) const {
    Value byKey = Value::object();
    for (const auto& row :
         _database.run("SELECT key, value FROM records WHERE name = ? AND owner = ? ORDER BY rowid",
                       {_name, owner}, MOST_READ))
        byKey.set(row[0], rt::tryParseJson(row[1]).value_or(Value()));
    return byKey;
}

Value Records::ofAll() const {
    Value found = Value::object();
    for (const auto& row :
         _database.run("SELECT owner, key, value FROM records WHERE name = ? ORDER BY rowid", {_name}))
        found.set(row[0].empty() ? row[1] : row[0] + "/" + row[1],
                  rt::tryParseJson(row[2]).value_or(Value()));
    return found;
}

std::string Records::latestKey(std::string_view owner) const {
    const auto rows = _database.run(
        "SELECT key FROM records WHERE name = ? AND owner = ? ORDER BY rowid DESC LIMIT 1", {_name, owner});
    return rows.empty() ? "" : rows[0][0];
}

std::size_t Records::sizeOf(std::string_view owner) const {
    const auto rows = _database.run("SELECT length(CAST(value AS BLOB)) FROM records WHERE name = ? AND "
                                    "owner = ? AND key = ''",
                                    {_name, owner});
    return rows.empty() ? 0 : std::stoul(rows[0][0]);
}

void Records::put(std::string_view owner, std::string_view key, const Value& value) {
    const std::string json = rt::toJson(value);
    if (json.size() > LARGEST_BODY) throw Rejection{413, "too large to keep"};
    _database.run("INSERT INTO records VALUES(?, ?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value "
                  "WHERE value != excluded.value",
                  {_name, owner, key, json});
}

void Records::erase(std::string_view owner, std::string_view key) {
    _database.run("DELETE FROM records WHERE name = ? AND owner = ? AND key = ?", {_name, owner, key});
}

void Records::keepLatest(std::string_view owner, int count) {
    _database.run(
        "DELETE FROM records WHERE rowid IN (SELECT rowid FROM records WHERE name = ? AND owner = ? "
        "ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
        {_name, owner, std::to_string(count)});
}

// Finding the oldest records means counting them all, so old records are not deleted at every call.
void Records::keepAbout(int count) {
    if (_database.isTimeToTidy(_name, count / 10)) keepLatest("", count);
}

}  // namespace server
