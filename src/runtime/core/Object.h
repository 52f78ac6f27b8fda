// Lifetimes: a destroyed object is never called
//
// An object is made by make<T>() and held by Ref<T>. It registers its callbacks through its own protected
// functions (on, after, tween, ...). The registration belongs to the object's Scope and ends with it, so no
// code is needed to unregister. While a callback runs its owner is kept alive, so a callback may close,
// remove or replace its own object. When the last Ref is gone, the scopes end before the object is destroyed,
// so no callback ever sees a half-destroyed object. All of this is for the main thread only.
#pragma once
#include "data/Errors.h"
#include "runtime/core/Scope.h"

namespace rt {

template <class T> class Ref;
template <class T, class... Args> Ref<T> make(Args&&...);

long liveObjects();

// Sets the handler for exceptions that leave a callback; they are logged first. The runtime passes them on as
// UNCAUGHT_ERROR.
void onUncaughtError(Function<void(const char* message)>);
void reportUncaught(const std::exception&);  // call it where no exception may escape

class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

protected:
    Object();
    virtual ~Object();
    virtual void build() {}   // runs once, when the whole object exists; an override calls its base first
    virtual void ending() {}  // before destruction: still whole, its callbacks already ended

    // Register callbacks; Scope explains them.
    Scope& scope() { return _scope; }
    template <class T, class F> Handle on(EventDispatcher& at, const Message<T>& message, F listener) {
        return _scope.on(at, message, std::move(listener));
    }
    template <class T, class F> Handle once(EventDispatcher& at, const Message<T>& message, F listener) {
        return _scope.once(at, message, std::move(listener));
    }
    Handle tap(EventDispatcher* button, Action action) { return _scope.tap(button, std::move(action)); }
    Handle after(double seconds, Action action) { return _scope.after(seconds, std::move(action)); }
    Handle every(double seconds, Action action, int times = 0) {
        return _scope.every(seconds, std::move(action), times);
    }
    Handle everyFrame(Function<void(double)> step) { return _scope.everyFrame(std::move(step)); }
    Handle afterMs(std::int64_t ms, Action action) { return _scope.afterMs(ms, std::move(action)); }
    Handle everyMs(std::int64_t ms, Action action) { return _scope.everyMs(ms, std::move(action)); }
    Tween& tween(Object& target, double seconds) { return _scope.tween(target, seconds); }
    Tween& tween(double seconds) { return _scope.tween(seconds); }
    Timeline& timeline() { return _scope.timeline(); }
    HttpTransfer& request(HttpRequest&& wanted) { return _scope.request(std::move(wanted)); }
    Handle lockInput() { return _scope.lockInput(); }
    template <class F> auto guarded(F callback) { return _scope.guarded(std::move(callback)); }

    void endScopes();  // ends all its scopes now, even if a Ref still holds the object

private:
    template <class T> friend class Ref;
    template <class T> friend class Weak;
    template <class T, class... Args> friend Ref<T> make(Args&&...);
    friend class Scope;
    friend class Registration;
    friend class FrameClock;

    struct WeakCell {
        Object* object;
        std::uint32_t holders;
    };
    void retain() { ++_refs; }
    void release() {
        if (--_refs == 0) finish();
    }
    void finish();
    WeakCell* holdWeakly();
    static void letGo(WeakCell*);

    std::uint32_t _refs = 1;  // the one that make() returns
    bool _dying = false;
    WeakCell* _weak = nullptr;
    Scope _scope{*this};
};

// Shared ownership. A member may be a Ref to a class that is only declared.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    explicit Ref(T* object) : _object(const_cast<std::remove_const_t<T>*>(object)) { retain(); }
    Ref(const Ref& other) : _object(other._object) { retain(); }
    Ref(Ref&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(Ref<U> other)
        : _object(std::exchange(other._object, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(_object, other._object);
        return *this;
    }
    ~Ref() {
        if (_object) _object->release();
    }

    T* get() const { return static_cast<T*>(_object); }
    T* operator->() const {
        require(_object, "an empty Ref was used");
        return get();
    }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return _object; }
    bool operator==(const Ref&) const = default;

    template <class U> Ref<U> as() const { return Ref<U>(dynamic_cast<U*>(_object)); }

private:
    template <class U> friend class Ref;
    template <class U, class... Args> friend Ref<U> make(Args&&...);
    void retain() {
        if (_object) _object->retain();
    }

    Object* _object = nullptr;
};

// A weak reference: empty once the object has ended.
template <class T> class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* object) : _cell(object ? static_cast<Object*>(object)->holdWeakly() : nullptr) {}
    Weak(T& object) : Weak(&object) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Weak(const Ref<U>& object) : Weak(object.get()) {}
    Weak(const Weak& other) : _cell(other._cell) {
        if (_cell) ++_cell->holders;
    }
    Weak(Weak&& other) noexcept : _cell(std::exchange(other._cell, nullptr)) {}
    Weak& operator=(Weak other) noexcept {
        std::swap(_cell, other._cell);
        return *this;
    }
    ~Weak() {
        if (_cell) Object::letGo(_cell);
    }

    T* get() const { return _cell ? static_cast<T*>(_cell->object) : nullptr; }
    Ref<T> lock() const { return Ref<T>(get()); }  // for calls: keeps the object alive meanwhile
    explicit operator bool() const { return _cell && _cell->object; }
    template <class F> void with(F&& use) const {
        if (const Ref<T> object = lock()) use(*object);
    }

private:
    Object::WeakCell* _cell = nullptr;
};

template <class T, class... Args> Ref<T> make(Args&&... args) {
    Ref<T> made;
    made._object = new T(std::forward<Args>(args)...);
    made._object->build();
    return made;
}

}  // namespace rt
