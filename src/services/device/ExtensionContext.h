// The border between the game and the phone
//
// For everything that the game needs from a phone, it calls a named function of a context. The phone replies
// by a status event, or by calling a named method of an object that the game has passed to it. On the game's
// side are the bridge and the wrappers, which would be the same on a real phone. On the other side is the
// pretend phone, in phone/.
#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

class NativeObject;

// A value that is passed between the game and the phone: plain data (bytes as text), or an object.
struct Native {
    Native() = default;
    Native(std::convertible_to<rt::Value> auto plain) : value(std::move(plain)) {}
    template <std::derived_from<NativeObject> T> Native(rt::Ref<T> object) : object(std::move(object)) {}

    rt::Value value;
    rt::Ref<NativeObject> object;
};

// A missing argument is read as an absent value.
class NativeArguments {
public:
    NativeArguments() = default;
    NativeArguments(std::initializer_list<Native> list) : _list(list) {}

    const Native& at(std::size_t index) const;
    const rt::Value& operator[](std::size_t index) const { return at(index).value; }
    std::string text(std::size_t index) const { return at(index).value.toString(); }
    std::span<const Native> all() const { return _list; }

    NativeArguments after(Native first) const {
        NativeArguments longer = *this;
        longer._list.insert(longer._list.begin(), std::move(first));
        return longer;
    }
    NativeArguments withoutFirst() const {
        NativeArguments rest = *this;
        if (!_list.empty()) rest._list.erase(rest._list.begin());
        return rest;
    }

private:
    std::vector<Native> _list;
};

// Thrown if a function or method does not exist, or if an argument is invalid.
struct ArgumentError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class NativeObject : public rt::EventDispatcher {
public:
    virtual Native invoke(std::string_view method, const NativeArguments&) = 0;
    virtual std::string qualifiedClassName() const { return "Object"; }
};

// A function that the other side can call. If it captures `this`, wrap it in `guarded`.
class NativeCallback : public NativeObject {
public:
    using Function = rt::Function<void(const NativeArguments&)>;
    explicit NativeCallback(Function function) : _function(std::move(function)) {}

    Native invoke(std::string_view, const NativeArguments& arguments) override {
        _function(arguments);
        return {};
    }
    std::string qualifiedClassName() const override { return "Function"; }

private:
    Function _function;
};

struct StatusEvent {
    std::string level, code;
};

class ExtensionContext : public rt::EventDispatcher {
public:
    static constexpr rt::Message<StatusEvent> STATUS{"status"};

    // Null if the extension is not installed. Both functions are defined in phone/.
    static rt::Ref<ExtensionContext> open(std::string_view id, std::string_view type);
    static std::optional<std::string> getExtensionDirectory(std::string_view id);  // a path in the package

    virtual Native call(std::string_view function, const NativeArguments& = {}) = 0;
};

inline const Native& NativeArguments::at(std::size_t index) const {
    static const Native absent{};
    return index < _list.size() ? _list[index] : absent;
}

}  // namespace game
