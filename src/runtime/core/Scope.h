#pragma once
#include "data/Record.h"
#include "runtime/core/Function.h"
#include "runtime/core/Message.h"
#include "runtime/core/Registration.h"

namespace rt {

class DisplayObject;
class HttpTransfer;
class Timeline;
class Tween;
struct HttpRequest;

// The callbacks that an object has registered: listeners, timers, tweens, requests. Every object has a scope,
// which ends with it; the object's own functions `on`, `after`, `tween` and so on register there. For
// callbacks that must end earlier, add a member such as `Scope _round{*this};` and call its `end`. A callback
// captures `this`, values and Weak; never [&], a Ref, or a bare pointer to another object.
class Scope {
public:
    explicit Scope(Object& owner);
    Scope(const Scope&) = delete;
    ~Scope();

    void end();  // the scope may be used again afterwards

    // The listener takes (), (const T&) or (const T&, Event&); for a message without payload, () or (Event&).
    template <class T, class F> Handle on(EventDispatcher& at, const Message<T>& message, F listener) {
        return listen(at, message.name, Hearing::Always, adapt<T>(std::move(listener)));
    }
    template <class T, class F> Handle once(EventDispatcher& at, const Message<T>& message, F listener) {
        return listen(at, message.name, Hearing::Once, adapt<T>(std::move(listener)));
    }
    Handle tap(EventDispatcher* button, Action);  // does nothing for null: a layout may lack the button

    // In seconds of the frame clock, which stands still in the background. 0 means this frame or the next.
    Handle after(double seconds, Action);
    Handle every(double seconds, Action, int times = 0);  // times 0: forever
    Handle everyFrame(Function<void(double seconds)>);

    // In milliseconds, also in the background; missed ticks are dropped. 0 means this frame or the next.
    Handle afterMs(std::int64_t milliseconds, Action);
    Handle everyMs(std::int64_t milliseconds, Action);

    // See runtime/clock/Tween.h: `tween(*star, 0.3).scale(1).ease(ease::BackOut).then([this] { ... });`
    Tween& tween(Object& target, double seconds);
    Tween& tween(double seconds);  // the owner is the target
    Timeline& timeline();

    HttpTransfer& request(HttpRequest&&);  // see runtime/net/Http.h

    Handle lockInput();  // no touch and no back key until every lock has ended

    // Wraps a callback that is kept elsewhere, so that it does nothing once this scope has ended.
    template <class F> auto guarded(F callback) {
        return [alive = token(), callback = std::move(callback)](auto&&... args) mutable {
            if (alive.active()) alive->run([&] { callback(std::forward<decltype(args)>(args)...); });
        };
    }

    // Makes a registration in this scope: `scope.add<Timer>(args...)` creates a Timer(scope, args...).
    template <class R, class... Args> R& add(Args&&... args) {
        return *new R(*this, std::forward<Args>(args)...);
    }
    Object& owner() const { return _owner; }

private:
    friend class Object;
    friend class Registration;
    enum class Hearing { Always, Once };
    using Listener = Function<void(Event&)>;

    Handle listen(EventDispatcher&, Name, Hearing, Listener);
    Handle token();
    template <class T, class F> static Listener adapt(F listener);

    Object& _owner;
    Registration* _first = nullptr;
    Scope* _next = nullptr;  // the owner's other scopes
    Handle _token;
};

template <class T, class F> Scope::Listener Scope::adapt(F listener) {
    return [listener = std::move(listener)](Event& event) mutable {
        if constexpr (std::is_invocable_v<F&>) {
            listener();
        } else if constexpr (std::is_void_v<T>) {
            listener(event);
        } else {
            const auto deliver = [&](const T& payload) {
                if constexpr (std::is_invocable_v<F&, const T&>)
                    listener(payload);
                else
                    listener(payload, event);
            };
            if (const T* payload = event.payloadAs<T>()) return deliver(*payload);
            // The payload came as text, from a tutorial, the console or a link.
            if constexpr (Readable<T>) {
                if (const Value* plain = event.payloadAs<Value>()) return deliver(readRecord<T>(*plain));
            }
            if constexpr (std::is_default_constructible_v<T>) deliver(T());
        }
    };
}

}  // namespace rt
