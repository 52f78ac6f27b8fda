#include "core/Package.h"

#include "data/Errors.h"

#include <iomanip>
#include <sstream>

namespace pack {
namespace {

constexpr const char* LEDGER = ".ledger";
constexpr const char* LOCK = ".lock";

// The packer deletes files that it did not make, so a mistyped folder must not be taken for a package.
const fs::path& checked(const fs::path& folder) {
    if (fs::exists(folder) && !fs::is_empty(folder) && !fs::exists(folder / LOCK))
        throw rt::LoadError(folder.string() + ": is neither empty nor a package");
    return folder;
}

}  // namespace

Package::Package(const fs::path& folder) : _folder(checked(folder)), _lock(_folder / LOCK) {
    loadLedger();
    // If this run is killed, the old ledger would no longer match the files that the run has changed.
    fs::remove(_folder / LEDGER);
}

// Also compares the files themselves, so that any that were changed or deleted are made again.
bool Package::holds(const std::string& product, const Digest& digest) {
    std::unique_lock guard(_mutex);
    _wanted.insert(product);
    const auto entry = _ledger.find(product);
    if (entry == _ledger.end() || entry->second.digest != digest.hex()) return false;
    const auto files = entry->second.fileDigests;
    guard.unlock();
    return std::ranges::all_of(files, [this](const auto& file) {
        const auto bytes = readFile(_folder / file.first);
        return bytes && Digest(*bytes).hex() == file.second;
    });
}

void Package::put(const std::string& product, const Digest& digest, const PackedFiles& files) {
    const std::lock_guard guard(_mutex);
    Entry& entry = _ledger[product];
    entry = {};
    for (const PackedFile& file : files) {
        replaceFile(_folder / file.path, file.bytes);
        entry.fileDigests[file.path] = Digest(file.bytes).hex();
    }
    entry.digest = digest.hex();
    ++_productsMade;
}

void Package::removeUnwanted() {
    std::erase_if(_ledger, [this](const auto& entry) { return !_wanted.contains(entry.first); });
    std::set<fs::path> kept;
    for (const auto& [product, entry] : _ledger)
        for (const auto& [path, digest] : entry.fileDigests) kept.insert(_folder / path);

    std::vector<fs::path> unwanted;
    for (const auto& file : fs::recursive_directory_iterator(_folder)) {
        const bool hidden = file.path().filename().string().starts_with('.');
        if (file.is_regular_file() && !hidden && !kept.contains(file)) unwanted.push_back(file);
    }
    for (const fs::path& path : unwanted) fs::remove(path);
}

// The scale comes first. Then each product: its name, its digest, how many files it has, their paths and
// digests.
void Package::loadLedger() {
    std::istringstream text(readFile(_folder / LEDGER).value_or(""));
    if (!(text >> _scale)) _scale = 1;
    std::string product, path;
    std::size_t files = 0;
    for (Entry entry; text >> std::quoted(product) >> entry.digest >> files; entry = {}) {
        while (entry.fileDigests.size() < files && text >> std::quoted(path)) text >> entry.fileDigests[path];
        if (text) _ledger[product] = entry;
    }
}

void Package::saveLedger() {
    std::ostringstream text;
    text << _scale << '\n';
    for (const auto& [product, entry] : _ledger) {
        if (entry.digest.empty()) continue;  // its files could not be written
        text << std::quoted(product) << ' ' << entry.digest << ' ' << entry.fileDigests.size() << '\n';
        for (const auto& [path, digest] : entry.fileDigests)
            text << "    " << std::quoted(path) << ' ' << digest << '\n';
    }
    replaceFile(_folder / LEDGER, text.str());
}

}  // namespace pack
