#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

struct ModifierConfigVO {
    bool enabled = false;
    std::string name;
    rt::Value configsMapper;  // document name -> the document to read in its place
    // Document name -> the members to change. An object with "__override" replaces the old one completely.
    rt::Value configsChanges;

    static const rt::FieldList& fields();
};

// A named variant of the configuration, which the backend assigns to a player. It is applied after the
// backend's deltas. A player who has had it keeps it for as long as its name stays the same.
class ConfigsModifier : public IService {
public:
    static constexpr rt::Name NAME = "ConfigsModifier";

    void tryEnable();
    bool tryEnableIfDeltaWasDelayed();  // returns true if this enabled it

    const std::string& name() const { return _name; }
    bool isEnabled();

    std::string_view replaceByConfigModifier(std::string_view documentName);
    rt::Value applyConfigModifier(rt::Value document, std::string_view documentName);

    static Config<ModifierConfigVO>
        getModifierConfig(BootstrapConfig::Derive = BootstrapConfig::Derive::IfStale);

private:
    void switchOn();

    std::string _name;
    bool _on = false;
};

}  // namespace game
