#pragma once
#include <functional>

namespace game::gs {

// Cancels an operation, so that its callback is never called. There are two exceptions: if AsyncOpAntiDDoS
// has refused the operation, or if a saved response is returned without asking the server, `cancel` does
// nothing, and the callback is called anyway.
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
