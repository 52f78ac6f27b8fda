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
// backend's deltas. A player who has had the variant keeps it until the configuration names another one.
class ConfigsModifier : public IService {
public:
    static constexpr rt::Name NAME = "ConfigsModifier";

    void tryEnable();
    bool tryEnableIfDeltaWasDelayed();  // true if this call enabled the variant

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
