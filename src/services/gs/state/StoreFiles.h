// How a save is written to the disk
//
// Each key has a file, <key>.dat. It contains the value in AMF3 and the key's name, compressed, which also
// adds a checksum. A file is replaced completely or not at all, and the old one stays as <key>.bak.
//
// The game often changes several keys at once, for example coins and hearts. So that a crash can never save
// only one of them, they are first written together into one file, the journal. From then on they count as
// saved: the keys' own files follow, and the journal is deleted. If a start finds a journal, it takes the
// values from there.
//
// If a file cannot be read, or is a copy of another key's, it is never overwritten. It is moved to the folder
// "damaged", and the .bak is used.
#pragma once
#include "runtime/files/Folder.h"
#include "services/gs/state/AbstractStore.h"

namespace game {

// The files of a FileStore. The members never change, so a copy may write on another thread.
class StoreFiles {
public:
    using Generation = std::map<std::string, std::string>;  // key -> value in AMF3; empty: delete the key

    struct Reading {
        rt::Value value;
        std::optional<StorageDamage> damage;
        bool isNameless = false;  // from an early version, which did not write the key into its file
    };

    struct Failure {
        std::string frame;  // the operation that failed: "writeStore(key=coins)"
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
    // Moves this store to the folder "former", and brings back the one of the descriptor's server, if any.
    // Throws a LoadError if that fails, and leaves this store where it was.
    void exchangeFor(const rt::Value& descriptor) const;

    // The single file of early versions. Absent after its values have been taken over.
    rt::Value readLegacyStore() const;
    [[nodiscard]] Outcome markMigrated() const;

private:
    std::string pathOf(std::string_view fileName) const;
    Outcome beginFor(const rt::Value& descriptor) const;
    std::string formerStoreOf(const rt::Value& descriptor) const;
    Reading readOrSetAside(const std::string& key, const std::string& extension) const;
    std::string unusedPath(const std::string& path) const;
    Outcome writeKey(const std::string& key, const std::string& bytes) const;
    Outcome writeFile(const std::string& frame, const std::string& path, std::string_view bytes) const;

    rt::Folder _storage;
    std::string _suffix, _folder;
};

}  // namespace game
