#include "services/player/SavedMembers.h"

#include "data/StringUtil.h"

namespace game {

static std::vector<MemberLine>& lines() {
    static std::vector<MemberLine> lines;
    return lines;
}

SavedMembers::SavedMembers(std::string_view record, std::initializer_list<SavedMember> members) {
    for (const auto& [path, take, when] : members) {
        MemberLine line{{}, {}, take, when};
        if (!record.empty()) line.path = rt::StringUtil::split(record, '.');
        for (const std::string_view name : rt::StringUtil::split(path, '.')) line.path.push_back(name);
        lines().push_back(std::move(line));
    }
}

DeviceMoments::DeviceMoments(std::string_view key, std::initializer_list<Member> members) {
    for (const auto& [path, when] : members)
        lines().push_back({key, rt::StringUtil::split(path, '.'), Take::ThisDevice, when});
}

const std::vector<MemberLine>& savedMembers() {
    return lines();
}

bool isNamed(std::string_view key, std::string_view name) {
    return name.ends_with('*') ? key.starts_with(name.substr(0, name.size() - 1)) : name == key;
}

}  // namespace game
