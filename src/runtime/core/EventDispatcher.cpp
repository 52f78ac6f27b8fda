#include "runtime/core/EventDispatcher.h"

#include <unordered_map>
#include <vector>

namespace rt {

// The listeners of one name.
struct EventDispatcher::Audience {
    std::vector<Held<Listener>> listeners;
    std::uint64_t deliveriesBegun = 0;
    int depth = 0;
    bool needsSweep = false;

    void sweep();
};

struct EventDispatcher::Audiences {
    std::unordered_map<Name, Audience> byName;
};

class EventDispatcher::Listener : public Registration {
public:
    Listener(Scope& scope, Audience& audience, bool once, Function<void(Event&)> callback)
        : Registration(scope), _audience(audience), _once(once), _callback(std::move(callback)) {}

    bool cancelled() const { return _lastDelivery != UINT64_MAX; }

    void cancel() override {
        if (_audience.depth == 0) return end();
        _lastDelivery = std::min(_lastDelivery, _audience.deliveriesBegun);
        _audience.needsSweep = true;
    }

    void hear(Event& event, std::uint64_t delivery) {
        if (ended() || delivery > _lastDelivery) return;
        run([&] {
            if (_once) end();
            _callback(event);
        });
    }

private:
    void letGo() override { _callback = nullptr; }

    Audience& _audience;
    bool _once;
    std::uint64_t _lastDelivery = UINT64_MAX;
    Function<void(Event&)> _callback;
};

void EventDispatcher::Audience::sweep() {
    // Ending a listener destroys what it captured, which may run code that sends this message or listens to
    // it. While `depth` is not 0, that code cannot start another sweep.
    ++depth;
    needsSweep = false;
    for (std::size_t i = 0; i < listeners.size(); ++i)
        if (listeners[i]->cancelled()) listeners[i]->end();
    std::erase_if(listeners, [](const Held<Listener>& listener) { return !listener.active(); });
    --depth;
}

EventDispatcher::EventDispatcher() = default;

EventDispatcher::~EventDispatcher() {
    if (!_audiences) return;
    for (auto& [name, audience] : _audiences->byName)
        for (const auto& listener : audience.listeners) listener->end();
}

void EventDispatcher::sendText(std::string_view name, const Value& payload) {
    send(Message<Value>{Name::of(name)}, payload);
}

bool EventDispatcher::hasListener(Name name) const {
    if (!_audiences) return false;
    const auto found = _audiences->byName.find(name);
    if (found == _audiences->byName.end()) return false;
    return std::ranges::any_of(found->second.listeners, [](const auto& listener) {
        return listener.active() && !listener->cancelled();
    });
}

void EventDispatcher::dispatch(Event& event) {
    constexpr int MAX_DEPTH = 64;
    if (!_audiences) return;
    const auto found = _audiences->byName.find(event.name);
    if (found == _audiences->byName.end()) return;

    Audience& audience = found->second;
    if (audience.depth > MAX_DEPTH) broken("a message sends itself without end", event.name);
    const Ref<Object> self(this);
    const std::uint64_t delivery = ++audience.deliveriesBegun;
    ++audience.depth;
    for (std::size_t i = 0, count = audience.listeners.size(); i < count && !event.stopped; ++i) {
        Listener& listener = *audience.listeners[i];
        listener.hear(event, delivery);
        audience.needsSweep |= listener.ended();
    }
    if (--audience.depth == 0 && audience.needsSweep) audience.sweep();
}

Handle Scope::listen(EventDispatcher& at, Name name, Hearing hearing, Listener callback) {
    if (!at._audiences) at._audiences = std::make_unique<EventDispatcher::Audiences>();
    auto& audience = at._audiences->byName[name];
    // Removes ended listeners before the list grows. Otherwise, only sending the message would remove them.
    if (audience.depth == 0 && audience.listeners.size() == audience.listeners.capacity()) audience.sweep();

    auto& listener = add<EventDispatcher::Listener>(audience, hearing == Hearing::Once, std::move(callback));
    audience.listeners.emplace_back(listener);
    return listener;
}

Handle Scope::tap(EventDispatcher* button, Action action) {
    return button ? on(*button, TRIGGERED, std::move(action)) : Handle();
}

}  // namespace rt
