#include "services/device/bridge/ExtensionBinding.h"

namespace game {
namespace {

Native classNameOf(const NativeArguments& given) {
    const auto& [value, object] = given.at(0);
    if (object) return object->qualifiedClassName();
    return value.isNothing()  ? "null"
           : value.isBool()   ? "Boolean"
           : value.isNumber() ? "Number"
           : value.isText()   ? "String"
           : value.isArray()  ? "Array"
                              : "Object";
}

Native propertiesOf(const NativeArguments& given) {
    rt::Value names = rt::Value::array();
    for (const auto& [name, member] : given[0].members()) names.add(name);
    return names;
}

}  // namespace

void ExtensionBinding::build() {
    NativeObject::build();
    _helpers.insert({{"getQualifiedClassName", classNameOf},
                     {"enumerateObjectProperties", propertiesOf},
                     {"__retainObject",
                      [this](const NativeArguments& given) {
                          _pool[++_lastId] = given.at(0);
                          return _lastId;
                      }},
                     {"__getObject", [this](const NativeArguments& given) {
                          const auto found = _pool.find(given[0].toInt());
                          return found == _pool.end() ? Native() : found->second;
                      }}});
    _ownersMethods = nativeMethods();

    _context = ExtensionContext::open(_extensionId, qualifiedClassName());
    if (!_context) return;
    const rt::Handle listening =
        on(*_context, ExtensionContext::STATUS, [this](const StatusEvent& status) { onStatus(status); });
    try {
        _context->call(handOverCall(), {rt::Ref(this)});
    } catch (const ArgumentError&) {
        listening.cancel();
        _context = nullptr;
    }
}

Native ExtensionBinding::invoke(std::string_view method, const NativeArguments& given) {
    return callIn(_helpers.contains(method) ? _helpers : _ownersMethods, method, given);
}

Native ExtensionBinding::callIn(const Methods& methods, std::string_view method,
                                const NativeArguments& given) {
    const auto found = methods.find(method);
    if (found == methods.end()) throw ArgumentError("The game has no method " + std::string(method));
    return found->second(given);
}

ExtensionBinding::Method ExtensionBinding::told(std::function<void(const NativeArguments&)> listener) {
    return [listener = std::move(listener)](const NativeArguments& given) {
        listener(given);
        return Native();
    };
}

Native ExtensionBinding::callDirectly(std::string_view function, const NativeArguments& given) const {
    return _context ? _context->call(function, given) : Native();
}

void ExtensionBinding::onStatus(const StatusEvent& status) {
    if (status.level == "TICKET")
        callDirectly("claimTicket", {status.code});
    else if (status.level == "RELEASE")
        _pool.erase(rt::Value(status.code).toInt());
    else
        onOtherStatus(status);
}

}  // namespace game
