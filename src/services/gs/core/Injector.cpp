#include "services/gs/core/Injector.h"

#include "services/gs/core/APIError.h"

namespace game::gs {
namespace {

using rt::Value;

std::map<std::string, Injector::Class, std::less<>>& classes() {
    static std::map<std::string, Injector::Class, std::less<>> all;
    return all;
}

std::string_view withoutStar(std::string_view name) {
    return name.starts_with('*') ? name.substr(1) : name;
}

}  // namespace

void DefaultInjector::registerClass(std::string_view name, Class description) {
    classes().emplace(name, std::move(description));
}

void DefaultInjector::initService(std::string_view name, rt::Ref<rt::Object> service) {
    _built.push_back({std::string(name), std::move(service)});
}

bool DefaultInjector::providesService(std::string_view name) const {
    return _table[withoutStar(name)].toBool();
}

DefaultInjector::Binding DefaultInjector::bindingOf(std::string_view name) const {
    const Value& binding = _table[name];
    if (binding.has("ref")) return {.alias = binding["ref"].toString()};
    if (binding.isObject())
        return {.className = std::string(withoutStar(binding["class"].text())),
                .shared = binding["singleton"].toBool(true)};
    const std::string_view text = binding.text();
    if (text != name && _table.has(text)) return {.alias = std::string(text)};
    return {.className = std::string(withoutStar(text)), .shared = !text.starts_with('*')};
}

std::string DefaultInjector::classOf(std::string_view name) const {
    Binding binding = bindingOf(name);
    for (std::size_t hops = 0; !binding.alias.empty() && hops < _table.size(); ++hops)
        binding = bindingOf(binding.alias);
    return binding.className;
}

rt::Ref<rt::Object> DefaultInjector::getService(std::string_view name) {
    name = withoutStar(name);
    if (const auto known = std::ranges::find(_built, name, &Built::name); known != _built.end())
        return known->service;
    if (std::ranges::count(_inProgress, name))
        throw APIError("Circular dependency detected while building service '%s'", name);
    if (!providesService(name)) throw APIError("Undefined service '%s'", name);

    struct Unmark {
        std::vector<std::string>& marks;
        ~Unmark() { marks.pop_back(); }
    };
    _inProgress.emplace_back(name);
    const Unmark unmark{_inProgress};

    const Binding binding = bindingOf(name);
    if (!binding.alias.empty()) return getService(binding.alias);
    const rt::Ref<rt::Object> service = construct(name, binding.className);
    if (!binding.shared) return service;
    initService(name, service);
    send(SERVICE_CREATED, std::string(name));
    return service;
}

rt::Ref<rt::Object> DefaultInjector::construct(std::string_view name, const std::string& className) {
    const auto found = classes().find(className);
    if (found == classes().end() && _table.has(className))
        throw APIError("Service '%s' class '%s' is an interface", name, className);
    if (found == classes().end())
        throw APIError("Service '%s' class '%s' not found (or not public)", name, className);

    std::vector<rt::Ref<rt::Object>> arguments;
    for (const auto& [needed, accepts] : found->second.parameters) {
        arguments.push_back(getService(needed));
        if (!accepts(*arguments.back()))
            throw APIError(
                "Unable to coerce type %s to constructor argument #%s of type %s while constructing "
                "service '%s' class '%s'",
                classOf(needed), arguments.size(), needed, name, className);
    }
    try {
        return found->second.construct(arguments);
    } catch (const std::runtime_error& error) {
        throw APIError("Service '%s' class '%s' constructor threw error: %s", name, className, error.what());
    }
}

void DefaultInjector::refuseType(std::string_view name) const {
    throw APIError("Unable to coerce type %s to type %s", classOf(name), name);
}

void DefaultInjector::loadPrioritySingletons() {
    std::set<std::string> names;
    for (const auto& [name, binding] : _table.members()) {
        const auto found = classes().find(withoutStar(binding.text()));
        if (found != classes().end() && found->second.isPriority) names.insert(name);
    }
    for (const std::string& name : names) getService(name);
}

void DefaultInjector::dispose() {
    while (!_built.empty()) {
        const Built last = std::move(_built.back());
        _built.pop_back();
    }
}

}  // namespace game::gs
