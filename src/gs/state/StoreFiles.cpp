#include "gs/state/StoreFiles.h"

#include "data/Amf3.h"
#include "data/Compression.h"
#include "data/Json.h"
#include "data/Log.h"
#include "data/StringUtil.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Store");

const std::string STORE_DIRECTORY_NAME = "store";
const std::string MIGRATION_FILENAME = "migrationStatus";
const std::string JOURNAL_FILENAME = "journal";
const std::string STORE_EXTENSION = ".dat";
const std::string BACKUP_EXTENSION = ".bak";

std::string withoutSlashes(std::string_view name) {
    return rt::StringUtil::replaceAll(name, "/", "%2F");
}

std::string journalOf(const StoreFiles::Generation& generation) {
    std::string entries;
    for (const auto& [key, bytes] : generation)
        entries += rt::writeAmf3(key) + (bytes.empty() ? rt::writeAmf3(nullptr) : bytes);
    return entries;
}

}  // namespace

StoreFiles::StoreFiles(rt::Folder storage, std::string_view storeId)
    : _storage(std::move(storage)), _suffix(storeId.empty() ? "" : "-" + withoutSlashes(storeId)) {}

std::string StoreFiles::pathOf(std::string_view fileName) const {
    return STORE_DIRECTORY_NAME + _suffix + "/" + withoutSlashes(fileName);
}

// A .bak without a .dat is no damage: the game was stopped between the two steps of a write.
StoreFiles::Reading StoreFiles::read(const std::string& key) const {
    const Reading latest = readOrSetAside(pathOf(key + STORE_EXTENSION));
    if (!latest.value.empty()) return {latest.value[0]};
    const Reading previous = readOrSetAside(pathOf(key + BACKUP_EXTENSION));
    if (previous.value.empty()) return {{}, latest.damage ? latest.damage : previous.damage};
    return {previous.value[0], latest.damage ? std::optional(StorageDamage::Restored) : std::nullopt};
}

StoreFiles::Reading StoreFiles::readJournal() const {
    const Reading journal = readOrSetAside(pathOf(JOURNAL_FILENAME));
    if (journal.damage) return {{}, StorageDamage::Restored};
    Value byKey;
    for (std::size_t i = 0; i < journal.value.size(); i += 2) byKey.set(journal.value[i].text(), journal.value[i + 1]);
    return {byKey};
}

// Answers the list of the values in the file.
StoreFiles::Reading StoreFiles::readOrSetAside(const std::string& path) const {
    if (!_storage.exists(path)) return {};
    try {
        const auto bytes = _storage.read(path);
        if (!bytes) throw rt::LoadError(path + ": it cannot be opened");
        return {rt::writeRecord(rt::readAmf3Sequence(rt::uncompress(*bytes, path), path))};
    } catch (const rt::LoadError& error) {
        const std::string aside = unusedPath("damaged/" + path);
        const bool moved = !_storage.rename(path, aside);
        LOG.error("%s; it is kept as %s", error.what(), (moved ? aside : path).c_str());
        return {{}, StorageDamage::Lost};
    }
}

std::string StoreFiles::unusedPath(const std::string& path) const {
    std::string candidate = path;
    for (int number = 2; _storage.exists(candidate); ++number) candidate = path + "." + std::to_string(number);
    return candidate;
}

std::error_code StoreFiles::write(const Generation& generation) const {
    const std::string journal = pathOf(JOURNAL_FILENAME);
    const bool needsJournal = generation.size() > 1 || _storage.exists(journal);
    if (needsJournal)
        if (const auto error = _storage.write(journal, rt::compress(journalOf(generation)))) return error;
    for (const auto& [key, bytes] : generation)
        if (const auto error = writeKey(key, bytes)) return error;
    return needsJournal ? _storage.remove(journal) : std::error_code();
}

std::error_code StoreFiles::writeKey(const std::string& key, const std::string& bytes) const {
    const std::string latest = pathOf(key + STORE_EXTENSION), previous = pathOf(key + BACKUP_EXTENSION);
    if (_storage.exists(latest))
        if (const auto error = _storage.rename(latest, previous)) return error;
    return bytes.empty() ? _storage.remove(previous) : _storage.write(latest, rt::compress(bytes));
}

void StoreFiles::deleteAll() const {
    LOG.error("Clearing Store Files That Are Saved On Disk");
    for (const std::string& name : _storage.list(STORE_DIRECTORY_NAME + _suffix))
        if (name != MIGRATION_FILENAME) _storage.remove(pathOf(name));
    _storage.remove("damaged");
}

void StoreFiles::moveAside() const {
    const std::string folder = STORE_DIRECTORY_NAME + _suffix, aside = unusedPath("former/" + folder);
    std::error_code error = _storage.rename(folder, aside);
    if (!error) error = markMigrated();
    if (error) return LOG.error("The former store cannot be moved: %s", error.message().c_str());
    LOG.warn("The former store is kept as %s", aside.c_str());
}

Value StoreFiles::readLegacyStore() const {
    if (_storage.exists(pathOf(MIGRATION_FILENAME))) return {};
    for (const std::string& extension : {STORE_EXTENSION, BACKUP_EXTENSION}) {
        const std::string path = "gs-persist" + _suffix + extension;
        try {
            const auto bytes = _storage.read(path);
            const Value store = bytes ? rt::parseJson(rt::uncompress(*bytes, path), path) : Value();
            if (store.isObject()) return store;
        } catch (const rt::LoadError& error) {
            LOG.error("readLegacyStore: %s", error.what());
        }
    }
    return {};
}

std::error_code StoreFiles::markMigrated() const {
    return _storage.write(pathOf(MIGRATION_FILENAME), "");
}

}  // namespace game
