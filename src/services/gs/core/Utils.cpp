#include "services/gs/core/Utils.h"

#include "data/StringUtil.h"
#include "services/gs/core/APIError.h"

namespace game::gs {

using rt::Value;
using rt::StringUtil::replaceAll, rt::StringUtil::split;

std::string StringUtils::toLowerCase(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return lower;
}

// ---- errors ----

// Reads a line such as "Class/method()[File.cpp:12]".
static Value frameOf(std::string_view line) {
    Value frame = Value::object();
    const std::size_t close = line.rfind(']'), open = close == line.npos ? close : line.rfind('[', close);
    if (open != line.npos && open > 0) {
        const auto place = split(line.substr(open + 1, close - open - 1), ':');
        frame.set("f", place[0]).set("l", place.size() > 1 ? Value(place[1]).toInt() : 0);
        line = line.substr(0, open);
    }
    if (const std::size_t slash = line.find('/'); slash != line.npos) {
        std::string owner(line.substr(0, slash));
        if (const std::size_t scope = owner.find("::"); scope != owner.npos) owner.replace(scope, 2, ".");
        frame.set("c", owner);
        line.remove_prefix(slash + 1);
    }
    return frame.set("m", line);
}

Value ErrorUtils::stackTraceAsData(std::string_view trace) {
    constexpr std::string_view AT = "\n\tat ";
    Value frames = nullptr;
    for (std::size_t at = 0; (at = trace.find(AT)) != trace.npos;) {
        trace.remove_prefix(at + AT.size());
        frames.add(frameOf(trace.substr(0, trace.find(AT))));
    }
    return frames;
}

Value ErrorUtils::errorAsData(const std::exception& error, std::string_view stackTrace) {
    const auto* ours = dynamic_cast<const APIError*>(&error);
    Value data = Value::object({{"t", ours ? "com.vantor.gs." + std::string(ours->name) : "Error"},
                                {"m", error.what()},
                                {"id", ours ? APIError::ERROR_ID : 0}});
    if (const Value frames = stackTraceAsData(stackTrace); !frames.empty()) data.set("s", frames);
    return data;
}

// ---- social ids ----

namespace SocialUtils {

bool isValidSocialId(std::string_view id) {
    return !extractNetworkId(id).empty();
}

std::string_view extractNetwork(std::string_view id) {
    for (const std::string_view prefix : ALL)
        if (id.size() > 2 && id.starts_with(prefix)) return prefix;
    return {};
}

std::string_view extractNetworkId(std::string_view id) {
    const std::string_view network = extractNetwork(id);
    return network.empty() ? network : id.substr(network.size());
}

std::string_view cleanNetwork(std::string_view network) {
    return network == "facebook" ? FACEBOOKID : network;
}

bool networkEqual(std::string_view first, std::string_view second) {
    return cleanNetwork(first) == cleanNetwork(second);
}

std::string getSocialId(std::string_view network, std::string_view networkId) {
    if (StringUtils::isNullOrWhiteSpace(network) || StringUtils::isNullOrWhiteSpace(networkId)) return {};
    return std::string(cleanNetwork(network)).append(networkId);
}

std::string adaptNetworkIdToGsFormat(std::string_view network, std::string_view networkId) {
    return network.starts_with(APPLEID) ? replaceAll(networkId, ".", "-") : std::string(networkId);
}

std::string adaptNetworkIdFromGsFormat(std::string_view network, std::string_view networkId) {
    return network.starts_with(APPLEID) ? replaceAll(networkId, "-", ".") : std::string(networkId);
}

std::string adaptSocialIdToGsFormat(std::string_view id) {
    return adaptNetworkIdToGsFormat(id, id);
}

std::string adaptSocialIdFromGsFormat(std::string_view id) {
    return adaptNetworkIdFromGsFormat(id, id);
}

std::string adaptSocialIdUsingNetworkInfoToGsFormat(std::string_view network, std::string_view networkId) {
    return adaptSocialIdToGsFormat(getSocialId(network, networkId));
}

std::string adaptSocialIdUsingNetworkInfoFromGsFormat(std::string_view network, std::string_view networkId) {
    return adaptSocialIdFromGsFormat(getSocialId(network, networkId));
}

}  // namespace SocialUtils

// ---- addresses ----

URL URL::parse(std::string_view text) {
    URL url{.url = std::string(text)};
    const auto takeUntil = [&](std::size_t end) {
        const std::string taken(text.substr(0, end));
        text.remove_prefix(taken.size());
        return taken;
    };
    const std::size_t colon = text.find("://");
    std::size_t start = colon == text.npos ? 0 : colon;
    while (start > 0 && std::isalpha(static_cast<unsigned char>(text[start - 1]))) --start;
    if (colon == text.npos || start == colon) throw APIError("Not an address: %s", text);

    url.protocol = text.substr(start, colon - start);
    text.remove_prefix(colon + 3);
    url.host = takeUntil(text.find_first_of(":/?"));
    url.port = url.protocol == "https" ? 443 : 80;
    if (text.starts_with(':'))
        url.port = Value(takeUntil(text.find_first_not_of("0123456789", 1)).substr(1)).toInt();
    url.path = takeUntil(text.find('?'));
    if (text.size() < 2) return url;
    for (const std::string_view piece : split(text.substr(1), '&')) {
        const auto parts = split(piece, '=');
        url.parameters.set(parts[0], parts.size() > 1 ? Value(parts[1]) : nullptr);
    }
    return url;
}

Value redacted(const Value& parameters) {
    Value shown = Value::object();
    for (const auto& [name, value] : parameters.members()) shown.set(name, "...");
    return shown;
}

}  // namespace game::gs
