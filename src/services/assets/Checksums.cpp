#include "services/assets/Checksums.h"

#include <cstring>
#include <zlib.h>

namespace game {
namespace {

using namespace std::string_view_literals;

// Reads four bytes, the highest first. After the end of the text, zeros are read.
std::uint32_t wordAt(std::string_view bytes, std::size_t at) {
    std::uint32_t word = 0;
    for (std::size_t i = at; i < at + 4; ++i)
        word = word << 8 | (i < bytes.size() ? std::uint8_t(bytes[i]) : 0);
    return word;
}

// A font has a million words, so this must be fast.
std::uint32_t sumOfWords(std::string_view bytes) {
    std::uint32_t sum = 0, word = 0;
    std::size_t at = 0;
    for (; at + sizeof word <= bytes.size(); at += sizeof word) {
        std::memcpy(&word, bytes.data() + at, sizeof word);
        sum += __builtin_bswap32(word);
    }
    return sum + wordAt(bytes, at);
}

[[noreturn]] void fail(const std::string& sourceName, const char* part, std::size_t at, const char* what) {
    throw rt::LoadError(sourceName + ": the " + part + " at byte " + std::to_string(at) + " is " + what);
}

}  // namespace

// A chunk consists of its length, its type, its data, and the checksum of type and data.
void checkPngChunks(std::string_view bytes, const std::string& sourceName) {
    constexpr std::string_view SIGNATURE = "\x89PNG\r\n\x1a\n";
    if (!bytes.starts_with(SIGNATURE)) return;
    for (std::size_t at = SIGNATURE.size();;) {
        const std::size_t end = at + 8 + wordAt(bytes, at);
        if (end + 4 > bytes.size()) fail(sourceName, "chunk", at, "cut off");
        const std::string_view chunk = bytes.substr(at + 4, end - at - 4);
        if (crc32_z(0, reinterpret_cast<const Bytef*>(chunk.data()), chunk.size()) != wordAt(bytes, end))
            fail(sourceName, "chunk", at, "damaged");
        if (chunk.starts_with("IEND")) return;
        at = end + 4;
    }
}

// For each table, the directory contains its name, the sum of its words, its position and its length.
void checkFontTables(std::string_view bytes, const std::string& sourceName) {
    constexpr std::size_t DIRECTORY = 12, ENTRY = 16, MOST_TABLES = 64;
    if (!bytes.starts_with("\0\1\0\0"sv) && !bytes.starts_with("OTTO")) return;
    const std::size_t tables = std::min<std::size_t>(wordAt(bytes, 4) >> 16, MOST_TABLES);
    for (std::size_t entry = DIRECTORY; entry < DIRECTORY + tables * ENTRY; entry += ENTRY) {
        const std::size_t at = wordAt(bytes, entry + 8), length = wordAt(bytes, entry + 12);
        if (entry + ENTRY > bytes.size() || at + length > bytes.size())
            fail(sourceName, "table", at, "cut off");
        if (bytes.substr(entry, 4) == "head") continue;  // it was changed after its checksum was computed
        if (sumOfWords(bytes.substr(at, length)) != wordAt(bytes, entry + 4))
            fail(sourceName, "table", at, "damaged");
    }
}

}  // namespace game
