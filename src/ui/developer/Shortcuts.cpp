#include "ui/developer/Shortcuts.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"

namespace game {

rt::Ref<Shortcut> Shortcut::create(ShortcutDef def) {
    if (def.label.empty() && def.hotKey.empty()) return nullptr;
    if (!def.callback && def.options.empty()) {
        def.options = {false, true};
        if (def.optionLabels.empty()) def.optionLabels = {"Off", "On"};
    }
    return rt::make<Shortcut>(std::move(def));
}

std::string Shortcut::optionLabel() const {
    if (_index < _def.optionLabels.size()) return _def.optionLabels[_index];
    return option().toBool() ? option().toString() : "";
}

bool Shortcut::isCalled(std::string_view name) const {
    return !name.empty() && (name == _def.id || name == _def.label || name == _def.hotKey);
}

bool Shortcut::equalTo(const Shortcut& registered) const {
    const ShortcutDef& other = registered._def;
    if (_def.id.empty() && _def.label.empty()) return _def.hotKey == other.hotKey;
    return (!_def.id.empty() && _def.id == other.id) || (!_def.label.empty() && _def.label == other.label);
}

bool Shortcut::matches(const rt::KeyPress& press) const {
    if (_def.hotKey.empty() || press.key >= rt::Key::Delete) return false;
    const int typed = press.shift ? std::toupper(int(press.key)) : int(press.key);
    return typed == _def.hotKey.back() && (_def.hotKey.size() == 1 || press.control);
}

void Shortcut::execute() {
    const rt::Ref<Shortcut> whole(this);  // keeps the shortcut alive if the callback replaces it
    if (!_def.options.empty()) _index = (_index + 1) % _def.options.size();
    if (_def.callback) _stored = _def.callback(option());
    send(CHANGE, option());
}

Shortcuts& Shortcuts::init() {
    Shortcuts& registry = Singleton::service<Shortcuts>();
    if (std::exchange(registry._listening, true)) return registry;
    rt::Stage& stage = rt::runtime().stage();
    registry.on(stage, rt::KEY_DOWN, [](const rt::KeyPress& press) { instance()->onKeyDown(press); });
    registry.on(stage, rt::KEY_UP, [](const rt::KeyPress& press) { instance()->_ctrlKey = press.control; });
    return registry;
}

Shortcuts* Shortcuts::instance() {
    Shortcuts& registry = Singleton::service<Shortcuts>();
    return registry._listening ? &registry : nullptr;
}

void Shortcuts::add(rt::Scope& scope, ShortcutDef def) {
    Shortcuts* registry = instance();
    if (!registry) return;
    if (rt::Ref<Shortcut> shortcut = Shortcut::create(std::move(def))) registry->addShortcut(scope, shortcut);
}

void Shortcuts::add(rt::Scope& scope, std::string_view hotKey, std::function<void()> action) {
    add(scope, {.hotKey = std::string(hotKey),
                .callback = [run = scope.guarded(std::move(action))](const rt::Value&) mutable {
                    run();
                    return rt::Value();
                }});
}

rt::Value Shortcuts::getValue(std::string_view name) {
    const Shortcut* shortcut = instance() ? instance()->getShortcut(name) : nullptr;
    return shortcut ? shortcut->option() : nullptr;
}

rt::Handle Shortcuts::addChangeListener(rt::Scope& scope, std::string_view name,
                                        std::function<void(const rt::Value&)> listener) {
    Shortcut* shortcut = instance() ? instance()->getShortcut(name) : nullptr;
    return shortcut ? scope.on(*shortcut, Shortcut::CHANGE, std::move(listener)) : rt::Handle();
}

std::vector<Shortcuts::Entry>& Shortcuts::entries() {
    std::erase_if(_entries, [](const Entry& entry) { return !entry.lease.active(); });
    return _entries;
}

std::vector<Shortcuts::Entry>::iterator Shortcuts::findEqual(const Shortcut& shortcut) {
    return std::ranges::find_if(entries(),
                                [&](const Entry& entry) { return shortcut.equalTo(*entry.shortcut); });
}

void Shortcuts::addShortcut(rt::Scope& scope, rt::Ref<Shortcut> shortcut) {
    const auto equal = findEqual(*shortcut);
    Entry entry{shortcut, scope.on(*shortcut, Shortcut::CHANGE, [] {})};
    if (equal == _entries.end())
        _entries.push_back(std::move(entry));
    else
        *equal = std::move(entry);
}

void Shortcuts::removeShortcut(ShortcutDef def) {
    const rt::Ref<Shortcut> like = Shortcut::create(std::move(def));
    if (!like) return;
    if (const auto equal = findEqual(*like); equal != _entries.end()) _entries.erase(equal);
}

Shortcut* Shortcuts::getShortcut(std::string_view name) {
    for (const Entry& entry : entries())
        if (entry.shortcut->isCalled(name)) return entry.shortcut.get();
    return nullptr;
}

std::vector<rt::Ref<Shortcut>> Shortcuts::shortcuts() {
    std::vector<rt::Ref<Shortcut>> all;
    for (const Entry& entry : entries()) all.push_back(entry.shortcut);
    return all;
}

void Shortcuts::onKeyDown(const rt::KeyPress& press) {
    _ctrlKey = press.control;
    for (const rt::Ref<Shortcut>& shortcut : shortcuts())
        if (shortcut->matches(press)) return shortcut->execute();
}

}  // namespace game
