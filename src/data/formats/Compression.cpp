#include "data/formats/Compression.h"

#include "data/Errors.h"

#include <memory>

#define ZLIB_CONST
#include <zlib.h>

namespace rt {

static constexpr int ZLIB_OR_GZIP = 32;

std::string compress(std::string_view bytes, Compression compression) {
    const int level = compression == Compression::None ? Z_NO_COMPRESSION : Z_DEFAULT_COMPRESSION;
    uLongf size = compressBound(bytes.size());
    std::string stream(size, '\0');
    const int status = compress2(reinterpret_cast<Bytef*>(stream.data()), &size,
                                 reinterpret_cast<const Bytef*>(bytes.data()), bytes.size(), level);
    require(status == Z_OK, "Compression failed");
    stream.resize(size);
    return stream;
}

std::string gzip(std::string_view bytes) {
    constexpr int AS_GZIP = 16, MEMORY_LEVEL = 8;
    z_stream state{};
    require(deflateInit2(&state, Z_BEST_SPEED, Z_DEFLATED, MAX_WBITS + AS_GZIP, MEMORY_LEVEL,
                         Z_DEFAULT_STRATEGY) == Z_OK,
            "Compression failed");
    const std::unique_ptr<z_stream, decltype(&deflateEnd)> cleanUp(&state, deflateEnd);
    std::string stream(deflateBound(&state, bytes.size()), '\0');
    state.next_in = reinterpret_cast<const Bytef*>(bytes.data());
    state.avail_in = uInt(bytes.size());
    state.next_out = reinterpret_cast<Bytef*>(stream.data());
    state.avail_out = uInt(stream.size());
    require(deflate(&state, Z_FINISH) == Z_STREAM_END, "Compression failed");
    stream.resize(state.total_out);
    return stream;
}

std::string uncompress(std::string_view stream, std::string_view sourceName, std::size_t limit) {
    z_stream state{};
    const auto failure = [&](const char* reason) {
        return LoadError(std::string(sourceName) + ": " + reason + " (byte " +
                         std::to_string(state.total_in) + ")");
    };
    state.next_in = reinterpret_cast<const Bytef*>(stream.data());
    state.avail_in = uInt(stream.size());
    if (inflateInit2(&state, MAX_WBITS + ZLIB_OR_GZIP) != Z_OK) throw failure("out of memory");
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> cleanUp(&state, inflateEnd);

    std::string bytes;
    bytes.reserve(std::min(stream.size(), limit));  // enough for asset bundles: they only store
    char chunk[32 << 10];
    for (int status = Z_OK; status != Z_STREAM_END;) {
        state.next_out = reinterpret_cast<Bytef*>(chunk);
        state.avail_out = sizeof chunk;
        status = inflate(&state, Z_NO_FLUSH);
        if (status == Z_BUF_ERROR) throw failure("the compressed data ends too early");
        if (status != Z_OK && status != Z_STREAM_END) throw failure("the compressed data is damaged");
        if (state.total_out > limit) throw failure("the compressed data is too large");
        bytes.append(chunk, sizeof chunk - state.avail_out);
    }
    return bytes;
}

}  // namespace rt
