#pragma once
#include "data/SharedBytes.h"

#include <vector>

namespace rt {

// Bytes that are read straight from an uncompressed zlib stream, which may be on the disk. The stream holds
// them in blocks. Copies and parts share the stream, also between threads.
class StoredBytes {
public:
    StoredBytes() = default;
    StoredBytes(SharedBytes plain);
    static StoredBytes inStream(SharedBytes stream);  // empty if any part of it is compressed

    explicit operator bool() const { return bool(_stream); }
    std::size_t size() const { return _size; }
    StoredBytes part(std::size_t begin, std::size_t size) const;
    std::size_t copy(char* target, std::size_t wanted, std::size_t from) const;  // returns how many it copied

private:
    struct Block {
        std::size_t begin;
        std::string_view bytes;
    };
    using Blocks = std::vector<Block>;

    SharedBytes _stream;
    std::shared_ptr<const Blocks> _blocks;
    std::size_t _begin = 0, _size = 0;
};

}  // namespace rt
