#pragma once
#include <cstddef>
#include <new>
#include <type_traits>
#include <vector>

namespace game {

// A small lambda kept without the heap. It captures plain values, pointers and ids.
class ModelCall {
public:
    template <class Lambda>
    requires std::is_invocable_v<const Lambda&> &&
        (!std::is_same_v<Lambda, ModelCall>)ModelCall(const Lambda& lambda)
        : _run([](const void* bytes) { (*static_cast<const Lambda*>(bytes))(); }) {
        static_assert(sizeof(Lambda) <= sizeof _captures && std::is_trivially_copyable_v<Lambda>);
        ::new (_captures) Lambda(lambda);
    }

    void operator()() const { _run(_captures); }

private:
    void (*_run)(const void*);
    alignas(void*) std::byte _captures[64]{};
};

// The time of the rules: seconds since the current pass began. It does not follow real time. Before a pass is
// shown, the clock runs all waiting calls, in order of time. No piece is freed until then, so a call may
// capture a pointer to one, if it checks hasLocation() before it uses the piece.
class ModelClock {
public:
    ModelClock() { _waiting.reserve(256); }

    double now() const { return _now; }
    void at(double time, ModelCall);  // a past time counts as now; calls of one time keep their order
    void after(double seconds, ModelCall call) { at(_now + seconds, call); }

    bool idle() const { return _waiting.empty(); }
    void runOut();  // runs all waiting calls, then goes back to 0
    void reset();   // drops the waiting calls

private:
    struct Waiting {
        double time;
        ModelCall call;
    };

    std::vector<Waiting> _waiting;  // the next call is the last element
    double _now = 0;
};

}  // namespace game
