// The developers' keys
//
//     Shortcuts::add(scope(), "^u", [] { ... });                 // Ctrl+U, for as long as the scope lasts
//     Shortcuts::add(scope(), {.id = "GRID", .label = "Grid"});  // a switch on the shortcut panel
//
// Until `init` is called there is no registry and adding does nothing, so a player's game has no such keys. A
// text control that has the focus keeps its keys to itself.
#pragma once
#include "runtime/core/EventDispatcher.h"
#include "runtime/touch/Keyboard.h"

namespace game {

struct ShortcutDef {
    std::string id, label;
    std::string hotKey;  // one character, or "^" and a character for Ctrl; case matters
    // Receives the next of `options`, or, if there are none, what it returned at the previous execution.
    std::function<rt::Value(const rt::Value& option)> callback;
    std::vector<rt::Value> options;  // without a callback, the default is {false, true}
    std::vector<std::string> optionLabels;
};

class Shortcut : public rt::EventDispatcher {
public:
    static constexpr rt::Message<rt::Value> CHANGE{"change"};  // the option, after every execution

    static rt::Ref<Shortcut> create(ShortcutDef);  // null if it has neither a label nor a key
    explicit Shortcut(ShortcutDef def) : _def(std::move(def)) {}

    const std::string& label() const { return _def.label; }
    const rt::Value& option() const { return _def.options.empty() ? _stored : _def.options[_index]; }
    std::string optionLabel() const;

    bool isCalled(std::string_view name) const;  // matches its id, label or key
    bool equalTo(const Shortcut& registered) const;
    bool matches(const rt::KeyPress&) const;
    void execute();

private:
    ShortcutDef _def;
    std::size_t _index = 0;
    rt::Value _stored;
};

class Shortcuts : public rt::Object {
public:
    static constexpr rt::Name NAME = "Shortcuts";

    static Shortcuts& init();
    static Shortcuts* instance();  // null before `init`

    static void add(rt::Scope&, ShortcutDef);
    static void add(rt::Scope&, std::string_view hotKey, std::function<void()>);
    static rt::Value getValue(std::string_view name);  // null if there is no such shortcut
    static rt::Handle addChangeListener(rt::Scope&, std::string_view name,
                                        std::function<void(const rt::Value&)>);

    void addShortcut(rt::Scope&, rt::Ref<Shortcut>);  // replaces an equal one, or is added at the end
    void removeShortcut(ShortcutDef);
    Shortcut* getShortcut(std::string_view name);
    std::vector<rt::Ref<Shortcut>> shortcuts();
    bool ctrlKey() const { return _ctrlKey; }

private:
    struct Entry {
        rt::Ref<Shortcut> shortcut;
        rt::Handle lease;  // ends with the scope for which it was added
    };

    std::vector<Entry>& entries();
    std::vector<Entry>::iterator findEqual(const Shortcut&);
    void onKeyDown(const rt::KeyPress&);

    std::vector<Entry> _entries;
    bool _listening = false, _ctrlKey = false;
};

}  // namespace game
