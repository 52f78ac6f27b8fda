#pragma once
#include "core/Digest.h"
#include "core/Disk.h"

#include <map>
#include <mutex>
#include <set>
#include <vector>

namespace pack {

struct PackedFile {
    std::string path;  // within the package
    std::string bytes;
};
using PackedFiles = std::vector<PackedFile>;

// The folder that the game loads, with a ledger that lists each product's files and the digest of its
// sources. Only one packer can open it at a time, and all threads of that packer may use it.
class Package {
public:
    explicit Package(const fs::path& folder);  // refuses a folder that holds something else

    double scale() const { return _scale; }  // is saved with the package
    void setScale(double scale) { _scale = scale; }

    // Returns true if the product is up to date. Either way, `removeUnwanted` then keeps its files.
    bool holds(const std::string& product, const Digest&);
    void put(const std::string& product, const Digest&, const PackedFiles&);
    void removeUnwanted();
    void saveLedger();

    int productsMade() const { return _productsMade; }

private:
    struct Entry {
        std::string digest;
        std::map<std::string, std::string> fileDigests;
    };

    void loadLedger();

    fs::path _folder;
    FileLock _lock;
    std::mutex _mutex;
    double _scale = 1;
    std::map<std::string, Entry> _ledger;
    std::set<std::string> _wanted;
    int _productsMade = 0;
};

}  // namespace pack
