#include "features/promotions/criteria/CriteriaObject.h"

#include <algorithm>

namespace game {

CriteriaObject::CriteriaObject(const rt::Value& data)
    : active(data["active"].toBool()), _extraData(data["extraData"]) {
    for (const rt::Value& group : data["criteria"].elements())
        _totalCriteriaList.push_back(createGroup(group));
}

CriteriaObject::Group CriteriaObject::createGroup(const rt::Value& data) {
    Group group;
    for (const auto& [key, parameter] : data.members())
        if (rt::Ref<ICriteriaChecker> checker = createCriteria(key, data))
            group.push_back(std::move(checker));
    return group;
}

// A group without checkers is most likely misspelt, and must not open an offer to every player.
rt::Value CriteriaObject::validateCriteriaAndReturnExtraData() const {
    if (!active) return nullptr;
    for (const Group& group : _totalCriteriaList) {
        if (group.empty() || !std::ranges::all_of(group, &ICriteriaChecker::validateCriteria)) continue;
        const rt::Value& data = _extraData[group.front()->id];
        return data.isAbsent() ? nullptr : data;
    }
    return nullptr;
}

std::vector<CriteriaObject::DescriptionLine> CriteriaObject::devToolShowCriteriasWithDescription() const {
    constexpr std::uint32_t GREEN = 0x00ff00, RED = 0xff0000;
    std::vector<DescriptionLine> lines;
    for (const Group& group : _totalCriteriaList)
        for (const rt::Ref<ICriteriaChecker>& checker : group)
            lines.push_back({checker->validateCriteria() ? GREEN : RED, checker->getDescription() + "\n"});
    return lines;
}

}  // namespace game
