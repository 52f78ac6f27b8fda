#pragma once
#include <functional>

namespace game::gs {

// Cancels an operation, so that its callback is never called. One that is answered without the server, by the
// flood filter or from the cache, cannot be cancelled.
class AsyncOpHandler {
public:
    explicit AsyncOpHandler(std::function<void()> cancel = {}) : _cancel(std::move(cancel)) {}

    void cancel() const {
        if (_cancel) _cancel();
    }

private:
    std::function<void()> _cancel;
};

}  // namespace game::gs
