// How a save reaches the disk
//
// Each key has a file, <key>.dat: its AMF3 value and its name, compressed, which also gives it a checksum. A
// file is replaced whole or not at all, and the one that it replaces stays as <key>.bak.
//
// One moment of play often changes several keys: coins go and hearts come. So that no crash can come between
// them, they are first written together into one file, the journal. From then on the save counts: the keys'
// own files follow, the journal is deleted, and a start that still finds one takes its values from there.
//
// A file that cannot be read, or that is a copy of another, is never written over. It moves to the folder
// "damaged", and the .bak serves.
#pragma once
#include "runtime/files/Folder.h"
#include "services/gs/state/AbstractStore.h"

namespace game {

// The files of a FileStore. It keeps nothing in memory, so a copy may write on another thread.
class StoreFiles {
public:
    using Generation = std::map<std::string, std::string>;  // key -> its AMF3; empty to delete it

    struct Reading {
        rt::Value value;
        std::optional<StorageDamage> damage;
        bool isNameless = false;  // from an early version, which did not write the key into its file
    };

    struct Failure {
        std::string frame;  // the step that failed: "writeStore(key=coins)"
        std::string step;
        std::string error;
    };
    using Outcome = std::optional<Failure>;

    StoreFiles(rt::Folder storage, std::string_view storeId);

    Reading read(const std::string& key) const;
    Reading readJournal() const;  // key -> value, or null for a key that was deleted
    [[nodiscard]] Outcome write(const Generation&) const;
    std::uint64_t freeSpace() const { return _storage.freeSpace(); }
    void report(const std::string& message, const Failure&) const;  // to the log, with the free space

    void deleteAll() const;
    void moveAside() const;

    // The one file in which early versions kept everything; absent once it has been taken over.
    rt::Value readLegacyStore() const;
    [[nodiscard]] Outcome markMigrated() const;

private:
    std::string pathOf(std::string_view fileName) const;
    Reading readOrSetAside(const std::string& key, const std::string& extension) const;
    std::string unusedPath(const std::string& path) const;
    Outcome writeKey(const std::string& key, const std::string& bytes) const;
    Outcome writeFile(const std::string& frame, const std::string& path, std::string_view bytes) const;

    rt::Folder _storage;
    std::string _suffix;
};

}  // namespace game
