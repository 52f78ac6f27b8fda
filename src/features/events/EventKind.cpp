#include "features/events/EventKind.h"

#include "data/Errors.h"
#include "features/events/UserEventProgressVO.h"

#include <map>

namespace game {
namespace {

std::map<std::string_view, const EventKind*>& kinds() {
    static std::map<std::string_view, const EventKind*> all;
    return all;
}

}  // namespace

EventKind::Entry::Entry(const EventKind& kind) : _type(kind.type) {
    if (!_type.empty() && !kinds().emplace(_type, &kind).second)
        rt::broken("Two kinds of event share a type", _type);
}

EventKind::Entry::~Entry() {
    if (!_type.empty()) kinds().erase(_type);
}

bool EventKind::collects() const {
    return score == &UserEventProgressVO::collectionScore || score == &UserEventProgressVO::pvpScore;
}

const EventKind& EventKind::of(std::string_view type) {
    static const EventKind UNKNOWN{};
    const auto found = kinds().find(type);
    return found == kinds().end() ? UNKNOWN : *found->second;
}

bool EventKind::isPlayable(std::string_view type) {
    return kinds().contains(type);
}

}  // namespace game
