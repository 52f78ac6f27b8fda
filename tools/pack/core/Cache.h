#pragma once
#include "core/Digest.h"
#include "core/Disk.h"

#include <functional>

namespace pack {

// Keeps what is slow to render, by its digest, in a folder that all checkouts share. Thread-safe.
class Cache {
public:
    static fs::path usersFolder();
    explicit Cache(fs::path folder) : _folder(std::move(folder)) {}

    // A damaged entry is rendered again, and a cache that cannot be written only costs time.
    std::string get(const Digest&, const std::function<std::string()>& render) const;

    void forgetUnused() const;

private:
    fs::path _folder;
};

}  // namespace pack
