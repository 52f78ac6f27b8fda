// zlib streams (RFC 1950).
#pragma once
#include <string>
#include <string_view>

namespace rt {

inline constexpr std::size_t MAX_UNCOMPRESSED_SIZE = 256 << 20;

enum class Compression { Usual, None };  // None is for bytes that cannot shrink: it is far quicker to read
std::string compress(std::string_view bytes, Compression = Compression::Usual);
std::string gzip(std::string_view bytes);  // RFC 1952

// Reads gzip streams too. Throws a LoadError when the stream is damaged, cut short, or holds more than
// `limit` bytes.
std::string uncompress(std::string_view stream, std::string_view sourceName = "zlib",
                       std::size_t limit = MAX_UNCOMPRESSED_SIZE);

}  // namespace rt
