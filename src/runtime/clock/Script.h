// A scene as a coroutine, written in the order in which it happens
//
//     Script Lamp::blink() {
//         for (;;) {
//             co_await tween(*_light, 0.2).alpha(1);
//             co_await Pause{scope(), 3};
//         }
//     }
//
//     _blinking = blink();
//     _blinking.start();
//
// Only callbacks of a scope resume a script, so it never goes on once that scope has ended. Keep the Script
// as a member, because its destructor ends the coroutine. One script may await another. Awaiting a tween that
// is stopped never returns.
#pragma once
#include "runtime/clock/Tween.h"

#include <coroutine>

namespace rt {

class [[nodiscard]] Script {
public:
    struct promise_type {
        struct BackToCaller : std::suspend_always {
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> ended) noexcept {
                return ended.promise().caller;
            }
        };
        Script get_return_object() { return Script(Frame::from_promise(*this)); }
        std::suspend_always initial_suspend() { return {}; }
        BackToCaller final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { throw; }

        std::coroutine_handle<> caller = std::noop_coroutine();
    };

    Script() = default;
    Script(Script&& other) noexcept : _frame(std::exchange(other._frame, nullptr)) {}
    Script& operator=(Script other) noexcept {
        std::swap(_frame, other._frame);
        return *this;
    }
    ~Script() {
        if (_frame) _frame.destroy();
    }

    void start() { _frame.resume(); }  // runs to the first co_await

    bool await_ready() const { return false; }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<> caller) {
        _frame.promise().caller = caller;
        return _frame;
    }
    void await_resume() const {}

private:
    using Frame = std::coroutine_handle<promise_type>;
    explicit Script(Frame frame) : _frame(frame) {}

    Frame _frame;
};

// ---- what a script can wait for ----

struct Pause : std::suspend_always {
    Pause(Scope& scope, double seconds) : scope(scope), seconds(seconds) {}
    void await_suspend(std::coroutine_handle<> script) const {
        scope.after(seconds, [script] { script.resume(); });
    }

    Scope& scope;
    double seconds;
};

struct Until : std::suspend_always {
    Until(Scope& scope, EventDispatcher& sender, Message<> message)
        : scope(scope), sender(sender), message(message) {}
    void await_suspend(std::coroutine_handle<> script) const {
        scope.once(sender, message, [script] { script.resume(); });
    }

    Scope& scope;
    EventDispatcher& sender;
    Message<> message;
};

struct TweenEnd : std::suspend_always {
    explicit TweenEnd(Tween& tween) : tween(tween) {}
    void await_suspend(std::coroutine_handle<> script) const {
        tween.then([script] { script.resume(); });
    }

    Tween& tween;
};

inline TweenEnd operator co_await(Tween& tween) {
    return TweenEnd(tween);
}

}  // namespace rt
