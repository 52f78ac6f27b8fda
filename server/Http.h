#pragma once
#include "data/Value.h"

#include <cstring>
#include <map>

namespace server {

using Milliseconds = std::int64_t;

constexpr std::size_t LARGEST_BODY = 1 << 20;  // bytes; also the limit of inflated bodies and stored records
// After a month of every event, a copy of a player's state has some 130 KB. Larger copies than this are kept
// too, but their saves have to wait.
constexpr std::size_t LARGEST_QUICK_COPY = 256 << 10;

struct HttpRequest {
    std::string_view header(const std::string& lowerCaseName) const {
        const auto found = headers.find(lowerCaseName);
        return found == headers.end() ? std::string_view() : found->second;
    }

    // The size of the body once it is inflated, as its sender claims: a gzip file ends with it.
    std::size_t inflatedSize() const {
        std::uint32_t size = 0;
        if (header("content-encoding") != "gzip" || body.size() < sizeof size) return body.size();
        std::memcpy(&size, body.data() + body.size() - sizeof size, sizeof size);
        return size;
    }

    std::string method;
    std::string path;  // decoded, without its first "/"
    std::map<std::string, std::string> query, headers;
    std::string body;
    Milliseconds waited = 0;  // how long a long poll has been waiting
};

struct Response {
    static Response json(const rt::Value&, int status = 200);
    static Response error(int status, std::string_view why);

    int status = 200;
    std::string contentType, body;
    std::map<std::string, std::string> headers;
    bool later = false;  // a long poll without news yet: handle the request again later
};

// Thrown to respond with that status. Everything that the request wrote is rolled back.
struct Rejection {
    int status;
    std::string why;
};

}  // namespace server
