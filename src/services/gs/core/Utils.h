// Small functions that several of the client's services use.
#pragma once
#include "data/Value.h"

#include <optional>

namespace game::gs {

namespace StringUtils {
inline bool startsWith(std::string_view text, std::string_view start) {
    return text.starts_with(start);
}
inline bool isNullOrWhiteSpace(std::string_view text) {
    return text.find_first_not_of(" \t\r\n\f") == text.npos;
}
std::string toLowerCase(std::string_view);  // ASCII only
}  // namespace StringUtils

namespace ErrorUtils {
// Returns {t: type, m: message, id, s: stackTraceAsData(stackTrace)}.
rt::Value errorAsData(const std::exception&, std::string_view stackTrace = {});
// Returns [{c: class, m: method, f: file, l: line}], or null without a frame.
rt::Value stackTraceAsData(std::string_view);
}  // namespace ErrorUtils

// A social id consists of a prefix for the network and the network's own id: "fb1234". Empty means none.
namespace SocialUtils {
constexpr std::string_view APPLEID = "siwa", FACEBOOKID = "fb", TOLLGARTHID = "tg", VANTORID = "vantor";
constexpr std::string_view ALL[] = {APPLEID, FACEBOOKID, TOLLGARTHID, VANTORID};

bool isValidSocialId(std::string_view id);
std::string_view extractNetwork(std::string_view id);
std::string_view extractNetworkId(std::string_view id);
std::string_view cleanNetwork(std::string_view network);
bool networkEqual(std::string_view first, std::string_view second);
std::string getSocialId(std::string_view network, std::string_view networkId);

// The backend writes the dots of Apple's ids as dashes. All other ids stay as they are.
std::string adaptSocialIdToGsFormat(std::string_view id);
std::string adaptSocialIdFromGsFormat(std::string_view id);
std::string adaptSocialIdUsingNetworkInfoToGsFormat(std::string_view network, std::string_view networkId);
std::string adaptSocialIdUsingNetworkInfoFromGsFormat(std::string_view network, std::string_view networkId);
std::string adaptNetworkIdToGsFormat(std::string_view network, std::string_view networkId);
std::string adaptNetworkIdFromGsFormat(std::string_view network, std::string_view networkId);
}  // namespace SocialUtils

struct URL {
    static URL parse(std::string_view);  // throws an APIError if the text is not an address

    std::string url, host;
    int port = 0;
    std::string protocol, path;
    rt::Value parameters = rt::Value::object();  // null for a key without a value
};

// Returns the result of `code`; absent if it throws.
template <class F> rt::Value isolate(F&& code) {
    try {
        return code();
    } catch (const std::exception&) {
        return {};
    }
}

inline bool isEmpty(const rt::Value& object) {
    return object.empty();
}

// Returns only the names of the parameters for the log, because the values may contain an e-mail address or a
// code.
rt::Value redacted(const rt::Value& parameters);

}  // namespace game::gs
