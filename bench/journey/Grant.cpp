#include "Grant.h"

#include "data/StringUtil.h"
#include "data/Value.h"

namespace journey {

std::optional<Grant> Grant::readFrom(std::string_view auditLine) {
    const std::size_t opening = auditLine.find('('), closing = auditLine.rfind(')');
    if (opening == auditLine.npos || closing == auditLine.npos) return {};
    std::vector<std::string_view> parts =
        rt::StringUtil::split(auditLine.substr(opening + 1, closing - opening - 1), ',');
    if (parts.size() != 6) return {};
    for (std::string_view& part : parts) part = rt::StringUtil::trim(part);
    const auto number = [&parts](std::size_t part) { return rt::Value(parts[part]).toInt(); };
    return Grant{std::string(parts[0].substr(0, parts[0].rfind("_reward"))),
                 std::string(parts[1]),
                 number(2),
                 number(3),
                 number(4),
                 std::string(parts[5])};
}

}  // namespace journey
