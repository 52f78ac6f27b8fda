#pragma once
#include "runtime/core/Object.h"

namespace rt {

// A callback that must be called exactly once. If it is destroyed before that, it calls its receiver with the
// fallback. It belongs to no scope, so wrap a receiver that captures `this` in `guarded`.
template <class T = void> class Reply {
public:
    Reply() = default;  // empty: nothing to call
    Reply(T fallback, Function<void(T)> receiver)
        : _fallback(std::move(fallback)), _receiver(std::move(receiver)) {}
    Reply(Reply&&) = default;
    Reply& operator=(Reply other) {
        std::swap(_fallback, other._fallback);
        std::swap(_receiver, other._receiver);
        return *this;
    }
    ~Reply() {
        try {
            if (owed()) (*this)(std::move(_fallback));
        } catch (const std::exception& error) {
            reportUncaught(error);
        }
    }

    bool owed() const { return bool(_receiver); }
    void operator()(T answer) {
        require(owed(), "a reply was given twice");
        std::exchange(_receiver, nullptr)(std::move(answer));
    }

private:
    T _fallback{};
    Function<void(T)> _receiver;
};

template <> class Reply<void> {
public:
    Reply() = default;
    explicit Reply(Action receiver) : _reply(true, [receiver = std::move(receiver)](bool) { receiver(); }) {}

    bool owed() const { return _reply.owed(); }
    void operator()() { _reply(true); }

private:
    Reply<bool> _reply;
};

}  // namespace rt
