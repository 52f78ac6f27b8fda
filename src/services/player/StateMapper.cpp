#include "services/player/StateMapper.h"

#include "data/StringUtil.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {

using rt::Value;

static const StateMapper::Path ROOT = Value::Keys{};

StateMapper::Path::Path(std::string_view dotted) : _keys(rt::StringUtil::split(dotted, '.')) {}

std::vector<std::string_view> StateMapper::fromTop(const Path& path) const {
    if (_rootPath.empty()) return path._keys;
    auto keys = rt::StringUtil::split(_rootPath, '.');
    keys.insert(keys.end(), path._keys.begin(), path._keys.end());
    return keys;
}

Value StateMapper::get(const Path& path, const Value& defaultValue) const {
    const Value& stored = Singleton::gs().state().at(fromTop(path));
    return stored.isAbsent() ? defaultValue : stored;
}

Value StateMapper::getOrSetDefault(const Path& path, const Value& defaultValue) {
    if (get(path).isAbsent() && !get(ROOT).isAbsent()) set(path, defaultValue);
    return get(path, defaultValue);
}

void StateMapper::set(const Path& path, Value value) {
    Singleton::gs().edit(fromTop(path), std::move(value));
}

void StateMapper::edit(const Path& path, const std::function<void(Value&)>& change) {
    Value value = get(path);
    change(value);
    set(path, std::move(value));
}

void StateMapper::increment(const Path& path, int amount) {
    set(path, std::int64_t(get(path).toInt()) + amount);
}

Value StateMapper::getRootObject() const {
    const Value root = get(ROOT);
    return root.isObject() ? root : Value::object();
}

void StateMapper::setRootObject(Value value) {
    if (!_rootPath.empty()) set(ROOT, value.isObject() ? std::move(value) : Value::object());
}

}  // namespace game
