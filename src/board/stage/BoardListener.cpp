#include "board/stage/BoardListener.h"

#include <algorithm>

namespace game {

rt::Name nameOf(GameState state) {
    constexpr rt::Name NAMES[]{"match_mgr_gamePlaying", "match_mgr_gameOver", "match_mgr_gameComplete",
                               "match_mgr_directFail"};
    return NAMES[int(state)];
}

void BoardListener::listenTo(BoardBus& bus) {
    if (_bus == &bus) return;
    stopListening();
    if (bus._deliveries == 0) std::erase(bus._listeners, nullptr);
    bus._listeners.push_back(this);
    _bus = &bus;
}

void BoardListener::stopListening() {
    if (_bus) std::ranges::replace(std::exchange(_bus, nullptr)->_listeners, this, nullptr);
}

BoardBus::~BoardBus() {
    for (BoardListener* listener : _listeners)
        if (listener) listener->_bus = nullptr;
}

}  // namespace game
