#pragma once
#include "runtime/core/Object.h"

#include <memory>

namespace rt {

// Serves the display tree, the notification bus and the text commands. Delivery is synchronous, in the order
// of registration, to the listeners that are registered when it begins. A listener that is cancelled by its
// handle during the delivery is still called, but not if its scope has ended. Listen through your own `on`.
class EventDispatcher : public Object {
public:
    EventDispatcher();

    template <class T> void send(const Message<T>& message) {  // a listener that takes a T gets T{}
        deliver({.name = message.name, .target = this});
    }
    template <class T> void send(const Message<T>& message, const std::type_identity_t<T>& payload) {
        deliver(eventOf(message, payload));
    }
    // For messages that are named in data. Each listener gets the payload as the type that it takes.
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
