#pragma once
#include "runtime/core/Object.h"

#include <memory>

namespace rt {

// Delivers messages to listeners. Every display object is a dispatcher, and so is the notification bus. To
// listen, an object calls its own function `on(dispatcher, message, callback)`.
//
// Delivery is synchronous, in the order of registration, to the listeners that are registered when it begins.
// A listener whose handle is cancelled during a delivery still gets that message. A listener whose scope ends
// does not.
class EventDispatcher : public Object {
public:
    EventDispatcher();

    template <class T> void send(const Message<T>& message) {  // a listener that takes a T gets T{}
        deliver({.name = message.name, .target = this});
    }
    template <class T> void send(const Message<T>& message, const std::type_identity_t<T>& payload) {
        deliver(eventOf(message, payload));
    }
    // For a message whose name comes as text, such as from the server. Each listener gets the payload as the
    // type that it takes.
    void sendText(std::string_view name, const Value& payload = {});

    bool hasListener(Name) const;

    void dispatch(Event&);

protected:
    ~EventDispatcher() override;

    Event eventOf(const Message<>& message) { return {.name = message.name, .target = this}; }
    template <class T> Event eventOf(const Message<T>& message, const T& payload) {
        return {message.name, &payload, &Event::TYPE<T>, this};
    }

private:
    friend class Scope;
    class Listener;
    struct Audience;
    struct Audiences;

    void deliver(Event event) { dispatch(event); }

    std::unique_ptr<Audiences> _audiences;  // created with the first listener; most display objects have none
};

}  // namespace rt
