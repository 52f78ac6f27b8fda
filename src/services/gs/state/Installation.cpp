#include "services/gs/state/Installation.h"

#include "runtime/net/Http.h"

namespace game::Installation {

using rt::Value;

static std::string_view hostOf(std::string_view url) {
    if (const std::size_t scheme = url.find("://"); scheme != url.npos) url.remove_prefix(scheme + 3);
    url = url.substr(0, url.find_first_of("/?#"));
    url.remove_prefix(url.rfind('@') + 1);
    return url.substr(0, url.starts_with('[') ? url.find(']') : url.find(':'));
}

static bool contains(std::string_view host, std::string_view part) {
    return !part.empty() && host.find(part) != host.npos;
}

// Players keep their progress if our servers move from one of our domains to the other.
static bool isAllowedMove(std::string_view from, std::string_view to, const Value& domains) {
    if (from == to) return true;
    if (contains(from, "staging") != contains(to, "staging")) return false;
    const std::string_view current = domains["current"].text(), former = domains["former"].text();
    return (contains(from, former) && contains(to, current)) ||
           (contains(from, current) && contains(to, former));
}

Value identifiersOf(const Value& descriptor) {
    Value identifiers = Value::object();
    const auto watch = [&](std::string_view path, const Value& current) {
        if (!current.toString().empty()) identifiers.set(path, current.toString());
    };
    watch(SERVER, descriptor["http"]["url"]);
    if (descriptor["isSimulator"].toBool()) watch("deviceIdentifier", descriptor["deviceIdentifier"]);
    return identifiers;
}

std::string differenceOf(const Value& savedIdentifiers, const Value& descriptor) {
    const Value identifiers = identifiersOf(descriptor);
    for (const auto& [path, stored] : savedIdentifiers.members()) {
        const std::string before = stored.toString(), now = identifiers[path].toString();
        if (before.empty() || now.empty() || now == before) continue;
        const bool isSameMachine = rt::isLoopback(before) && rt::isLoopback(now);  // localhost, 127.0.0.1
        if (path == SERVER &&
            (isSameMachine || isAllowedMove(hostOf(before), hostOf(now), descriptor["backendDomains"])))
            continue;
        return path;
    }
    return {};
}

}  // namespace game::Installation
