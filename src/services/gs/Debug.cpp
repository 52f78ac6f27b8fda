#include "services/gs/Debug.h"

namespace game {

rt::Value Debug::setDebug(std::string_view flag, rt::Value value) {
    rt::Value previous = getDebug(flag);
    if (previous == value) return previous;
    _flags.set(flag, std::move(value));
    send(CHANGE);
    return previous;
}

void Debug::clear() {
    _flags = {};
    send(CHANGE);
}

}  // namespace game
