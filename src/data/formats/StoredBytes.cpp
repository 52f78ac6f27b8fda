#include "data/formats/StoredBytes.h"

#include <algorithm>
#include <cstdint>

namespace rt {
namespace {

// What a block of a stream begins with (RFC 1951).
struct BlockHead {
    static constexpr std::size_t SIZE = 5;

    explicit BlockHead(std::string_view bytes) {
        const auto byte = [&](int at) { return std::uint8_t(bytes[std::size_t(at)]); };
        isLast = byte(0) & 1;
        isStored = (byte(0) >> 1 & 3) == 0;
        length = std::size_t(byte(1) | byte(2) << 8);
    }

    bool isLast, isStored;
    std::size_t length;
};

}  // namespace

StoredBytes::StoredBytes(SharedBytes plain)
    : _stream(std::move(plain)), _blocks(std::make_shared<const Blocks>(Blocks{{0, _stream}})),
      _size(_stream.view().size()) {}

StoredBytes StoredBytes::inStream(SharedBytes stream) {
    constexpr std::size_t STREAM_HEAD = 2;
    Blocks blocks;
    StoredBytes all;
    std::string_view rest = stream.view().substr(std::min(STREAM_HEAD, stream.view().size()));
    for (bool isLast = false; !isLast;) {
        if (rest.size() < BlockHead::SIZE) return {};
        const BlockHead head(rest);
        rest.remove_prefix(BlockHead::SIZE);
        if (!head.isStored || rest.size() < head.length) return {};
        blocks.push_back({all._size, rest.substr(0, head.length)});
        all._size += head.length;
        rest.remove_prefix(head.length);
        isLast = head.isLast;
    }
    all._stream = std::move(stream);
    all._blocks = std::make_shared<const Blocks>(std::move(blocks));
    return all;
}

StoredBytes StoredBytes::part(std::size_t begin, std::size_t size) const {
    StoredBytes part = *this;
    part._begin += begin;
    part._size = size;
    return part;
}

std::size_t StoredBytes::copy(char* target, std::size_t wanted, std::size_t from) const {
    const std::size_t count = std::min(wanted, _size - std::min(from, _size));
    auto block = std::ranges::upper_bound(*_blocks, _begin + from, {}, &Block::begin) - 1;
    for (std::size_t done = 0; done < count; ++block)
        done += block->bytes.copy(target + done, count - done, _begin + from + done - block->begin);
    return count;
}

}  // namespace rt
