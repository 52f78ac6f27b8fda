#include "services/gs/state/StoreFiles.h"

#include "data/StringUtil.h"
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "services/gs/GS.h"
#include "services/gs/core/Logger.h"
#include "services/gs/state/Installation.h"

namespace game {
namespace {

using rt::Value;
using rt::StringUtil::replace;

constexpr gs::Logger LOG = gs::getLogger("com.vantor.gs.store.FileStore");

const std::string STORE_DIRECTORY_NAME = "store", FORMER = "former/";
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
    return entries + rt::writeAmf3(JOURNAL_FILENAME);
}

// Removes the file's name, which is the last value. Returns false if there is none, because early versions
// did not write it.
bool takeName(std::vector<Value>& values, const std::string& name) {
    const bool isJournal = name == JOURNAL_FILENAME;
    if (values.size() > (isJournal ? 0 : 1) && values.back() == name) {
        values.pop_back();
        return true;
    }
    const bool isEarly =
        isJournal ? values.size() % 2 == 0 && (values.empty() || values[0].isText()) : values.size() == 1;
    if (!isEarly) throw rt::LoadError("this is another file than " + name);
    return false;
}

StoreFiles::Outcome outcomeOf(std::error_code error, const std::string& frame, const std::string& step) {
    return error ? StoreFiles::Outcome({frame, step, error.message()}) : std::nullopt;
}

}  // namespace

StoreFiles::StoreFiles(rt::Folder storage, std::string_view storeId)
    : _storage(std::move(storage)), _suffix(storeId.empty() ? "" : "-" + withoutSlashes(storeId)),
      _folder(STORE_DIRECTORY_NAME + _suffix) {}

std::string StoreFiles::pathOf(std::string_view fileName) const {
    return _folder + "/" + withoutSlashes(fileName);
}

// A write renames the .dat to .bak before it creates the new .dat. So a missing .dat is not damage.
StoreFiles::Reading StoreFiles::read(const std::string& key) const {
    const Reading latest = readOrSetAside(key, STORE_EXTENSION);
    if (!latest.value.empty()) return {latest.value[0], {}, latest.isNameless};
    const Reading previous = readOrSetAside(key, BACKUP_EXTENSION);
    if (previous.value.empty()) return {{}, latest.damage ? latest.damage : previous.damage};
    return {previous.value[0], latest.damage ? std::optional(StorageDamage::Restored) : std::nullopt};
}

StoreFiles::Reading StoreFiles::readJournal() const {
    const Reading journal = readOrSetAside(JOURNAL_FILENAME, "");
    if (journal.damage) return {{}, StorageDamage::Restored};
    Value byKey;
    for (std::size_t i = 0; i < journal.value.size(); i += 2)
        byKey.set(journal.value[i].text(), journal.value[i + 1]);
    return {byKey};
}

// Returns the list of the values in the file.
StoreFiles::Reading StoreFiles::readOrSetAside(const std::string& key, const std::string& extension) const {
    const std::string path = pathOf(key + extension);
    if (!_storage.exists(path)) return {};
    const auto bytes = _storage.read(path);
    const std::size_t size = bytes ? bytes->size() : 0;
    std::string step = replace("reading %v0 bytes", size);
    try {
        if (!bytes) throw rt::LoadError(path + ": it cannot be opened");
        step = "unzipping";
        const std::string encoded = rt::uncompress(*bytes, path);
        step = replace("readObject(%v0 bytes)", encoded.size());
        std::vector<Value> values = rt::readAmf3Sequence(encoded, path);
        const bool isNameless = !takeName(values, key);
        return {rt::writeRecord(values), {}, isNameless};
    } catch (const rt::LoadError& error) {
        const std::string aside = unusedPath("damaged/" + path);
        const bool moved = !_storage.rename(path, aside);
        report(
            "The damaged file is kept as " + (moved ? aside : path),
            {replace("readStoreFrom(key=%v0, file=%v1 - %v2 bytes)", key, path, size), step, error.what()});
        return {{}, StorageDamage::Lost};
    }
}

std::string StoreFiles::unusedPath(const std::string& path) const {
    std::string candidate = path;
    for (int number = 2; _storage.exists(candidate); ++number)
        candidate = path + "." + std::to_string(number);
    return candidate;
}

StoreFiles::Outcome StoreFiles::write(const Generation& generation) const {
    const std::string journal = pathOf(JOURNAL_FILENAME), frame = "writeJournal";
    const bool needsJournal = generation.size() > 1 || _storage.exists(journal);
    if (needsJournal)
        if (auto failure = writeFile(frame, journal, rt::compress(journalOf(generation)))) return failure;
    for (const auto& [key, bytes] : generation)
        if (auto failure = writeKey(key, bytes)) return failure;
    return needsJournal ? outcomeOf(_storage.remove(journal), frame, "delete") : std::nullopt;
}

StoreFiles::Outcome StoreFiles::writeKey(const std::string& key, const std::string& bytes) const {
    const std::string latest = pathOf(key + STORE_EXTENSION), previous = pathOf(key + BACKUP_EXTENSION);
    const std::string frame = "writeStore(key=" + key + ")";
    if (_storage.exists(latest))
        if (auto failure = outcomeOf(_storage.rename(latest, previous), frame, "moveTo(" + previous + ")"))
            return failure;
    if (bytes.empty()) return outcomeOf(_storage.remove(previous), frame, "delete");
    return writeFile(frame, latest, rt::compress(bytes + rt::writeAmf3(key)));
}

StoreFiles::Outcome StoreFiles::writeFile(const std::string& frame, const std::string& path,
                                          std::string_view bytes) const {
    const std::string step = "writeFile(" + std::to_string(bytes.size()) + " bytes, " + path + ")";
    return outcomeOf(_storage.write(path, bytes), frame, step);
}

void StoreFiles::report(const std::string& message, const Failure& failure) const {
    gs::ErrorContext context(LOG, [this] { return "diskFree=" + std::to_string(freeSpace()); });
    context.push(failure.frame);
    context.step(failure.step);
    const std::runtime_error error(failure.error);
    context.report(message, failure.error.empty() ? nullptr : &error);
}

void StoreFiles::deleteAll() const {
    LOG.error("Clearing Store Files That Are Saved On Disk");
    for (const std::string& name : _storage.list(_folder))
        if (name != MIGRATION_FILENAME) _storage.remove(pathOf(name));
    _storage.remove("damaged");
}

void StoreFiles::exchangeFor(const Value& descriptor) const {
    _storage.remove(GS::FRESH_START_MARKER);  // it was meant for this store, which has been emptied
    const std::string next = formerStoreOf(descriptor), aside = unusedPath(FORMER + _folder);
    const auto refuse = [&](const std::string& error) {  // or one server would get the saved game of another
        throw rt::LoadError("The saved game of another server cannot be moved to " + aside + ": " + error);
    };
    const std::error_code error = _storage.rename(_folder, aside);
    if (error && _storage.exists(_folder)) refuse(error.message());
    const Outcome failure =
        next.empty() ? beginFor(descriptor)
                     : outcomeOf(_storage.rename(next, _folder), "exchangeFor", "moveTo(" + _folder + ")");
    if (!failure) return LOG.warn("The former store is kept as %s", aside);
    _storage.remove(_folder);
    if (_storage.rename(aside, _folder)) LOG.error("The store is still in %s", aside);
    refuse(failure->error);
}

// Names the new store's server at once. Without that, the player could not return from there after a kill.
StoreFiles::Outcome StoreFiles::beginFor(const Value& descriptor) const {
    const Value server = Installation::identifiersOf(descriptor);
    if (auto failure = write({{std::string(Installation::IDENTIFIERS), rt::writeAmf3(server)}}))
        return failure;
    return markMigrated();
}

// Earlier versions never brought a store back, so there may be several of one server. The latest has the
// highest number: the store in use has left the only gap, and returns to it.
std::string StoreFiles::formerStoreOf(const Value& descriptor) const {
    std::string latest;
    for (const std::string& name : _storage.list(FORMER)) {
        if (name != _folder && !name.starts_with(_folder + ".")) continue;
        StoreFiles former(*this);
        former._folder = FORMER + name;
        const Value saved = former.read(std::string(Installation::IDENTIFIERS)).value;
        const bool isOurs =
            saved.has(Installation::SERVER) && Installation::differenceOf(saved, descriptor).empty();
        if (isOurs && former._folder.size() >= latest.size())
            latest = former._folder;  // "store.10" after "store.9"
    }
    return latest;
}

Value StoreFiles::readLegacyStore() const {
    if (_storage.exists(pathOf(MIGRATION_FILENAME))) return {};
    for (const std::string& extension : {STORE_EXTENSION, BACKUP_EXTENSION}) {
        const std::string path = "gs-persist" + _suffix + extension;
        const auto bytes = _storage.read(path);
        if (!bytes) continue;
        std::string step = "unzipping";
        try {
            const std::string json = rt::uncompress(*bytes, path);
            step = replace("parsingJson(%v0 bytes)", json.size());
            if (const Value store = rt::parseJson(json, path); store.isObject()) return store;
        } catch (const rt::LoadError& error) {
            report("readLegacyStore",
                   {replace("readLegacyStore(%v0 - %v1 bytes)", path, bytes->size()), step, error.what()});
        }
    }
    return {};
}

StoreFiles::Outcome StoreFiles::markMigrated() const {
    return outcomeOf(_storage.write(pathOf(MIGRATION_FILENAME), ""), "migrating", "touchSentry");
}

}  // namespace game
