#pragma once
#include <cstdint>
#include <utility>

namespace rt {

class Object;
class Scope;

// Something that an object has requested and that ends with it: a listener, a timer, a tween, a lock, a
// request. The class that carries out the request (such as Timers) keeps a `Held` of the registration until
// it has ended.
class Registration {
public:
    explicit Registration(Scope&);
    Registration(const Registration&) = delete;

    bool ended() const { return !_link; }
    void end();
    virtual void cancel() { end(); }  // called by its Handle

    // Runs a callback for the owner, which is kept alive meanwhile; an exception is reported.
    template <class F> void run(F&& callback) {
        run([](void* f) { (*static_cast<std::remove_reference_t<F>*>(f))(); }, &callback);
    }

protected:
    virtual ~Registration() = default;
    virtual void letGo() {}  // drops what the callbacks captured, when none of them runs any more

private:
    friend class Scope;
    template <class T> friend class Held;
    void run(void (*call)(void*), void* callback);
    void retain() { ++_holders; }
    void release();

    Object* _owner;
    Registration* _next = nullptr;  // in its scope's list
    Registration** _link = nullptr;
    std::uint32_t _holders = 1;  // the scope and each `Held` count as one
    std::uint32_t _running = 0;
};

// A pointer to a registration. It may still be used when the registration has ended; `active` is false then.
template <class T> class Held {
public:
    Held() = default;
    Held(T& registration) : _registration(&registration) { _registration->retain(); }
    Held(const Held& other) : _registration(other._registration) {
        if (_registration) _registration->retain();
    }
    Held(Held&& other) noexcept : _registration(std::exchange(other._registration, nullptr)) {}
    Held& operator=(Held other) noexcept {
        std::swap(_registration, other._registration);
        return *this;
    }
    ~Held() {
        if (_registration) _registration->release();
    }

    T* operator->() const { return static_cast<T*>(_registration); }
    T& operator*() const { return *operator->(); }
    bool active() const { return _registration && !_registration->ended(); }
    void cancel() const {
        if (active()) _registration->cancel();
    }

private:
    Registration* _registration = nullptr;
};

// Can end a registration before its owner ends. Dropping a handle cancels nothing.
using Handle = Held<Registration>;

}  // namespace rt
