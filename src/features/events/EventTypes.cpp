#include "features/events/EventTypes.h"

#include <set>

namespace game {
namespace {

std::multiset<std::string, std::less<>>& playableTypes() {
    static std::multiset<std::string, std::less<>> types;
    return types;
}

}  // namespace

PlayableEvent::PlayableEvent(EventTypes::Code type) : _type(type) {
    playableTypes().insert(_type);
}

PlayableEvent::~PlayableEvent() {
    playableTypes().erase(playableTypes().find(_type));
}

bool PlayableEvent::isOne(EventTypes::Code type) {
    return playableTypes().contains(type);
}

}  // namespace game
