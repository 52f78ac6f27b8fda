#include "services/config/DeltaHandlerManager.h"

#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {
namespace {

using rt::Value;

constexpr std::string_view REPLACE = "__tuning";
constexpr std::string_view DELETE = "__del";

Value mergedElement(const Value& delta, Value target) {
    if (!delta.isObject() || !target.isObject()) return delta;
    writeLeaves(delta, target);
    return target;
}

Value mergedList(const Value& delta, Value target) {
    bool applied = false;
    for (std::size_t i = 0; i < delta.size() && i <= target.size(); ++i) {
        if (delta[i].text() == DELETE) {
            target.truncate(i);
            return target;
        }
        if (i < target.size() && !(delta[i].toBool() && target[i].toBool())) continue;
        target.setElement(i, mergedElement(delta[i], target[i]));
        applied = true;
    }
    return applied ? target : delta;
}

Value mergedMember(const Value& delta, const Value& target) {
    if (delta.isNull()) return target;
    if (delta.has(REPLACE)) return delta[REPLACE];
    if (delta.text() == DELETE) return {};
    if (delta.isArray() && target.isArray()) return mergedList(delta, target);
    return mergedElement(delta, target);
}

// If a document is a list, the keys of its delta are the positions of the elements.
void writeLeavesIntoList(const Value& delta, Value& list) {
    for (const auto& [key, change] : delta.members()) {
        const auto index = std::size_t(Value(key).toInt());
        if (std::to_string(index) != key || index > list.size()) continue;
        if (const Value merged = mergedMember(change, list[index]); !merged.isAbsent())
            list.setElement(index, merged);
        else if (index < list.size())
            list.setElement(index, nullptr);
    }
}

}  // namespace

void writeLeaves(const Value& delta, Value& target) {
    if (target.isArray()) return writeLeavesIntoList(delta, target);
    for (const auto& [key, change] : delta.members()) target.set(key, mergedMember(change, target[key]));
}

DeltaHandlerManager& Singleton::deltaHandlerManager() {
    return servicesManager().getService<DeltaHandlerManager>();
}

void DeltaHandlerManager::setGsInited(bool ready) {
    _gsInited = ready;
    if (!ready) return;
    _listening.end();
    _listening.on(Singleton::gs(), GS::CONFIG_CHANGE, [this] { onConfigChange(); });
    onConfigChange();
}

Value DeltaHandlerManager::getGSConfig(std::string_view name) const {
    Value delta = _gsInited ? Singleton::gs().config()[name] : Value();
    return delta.isObject() ? delta : Value::object();
}

Value DeltaHandlerManager::applyDeltas(Value document, std::string_view name) {
    writeLeaves(getGSConfig(name), document);
    _fresh.emplace(name);
    return document;
}

}  // namespace game
