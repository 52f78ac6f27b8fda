#pragma once
#include <functional>

namespace game::gs {

// Cancels an operation, so that its callback is never called. If the result comes from the flood filter or
// the cache and not from the server, the operation cannot be cancelled.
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
