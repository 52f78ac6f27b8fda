#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

struct ModifierConfigVO {
    bool enabled = false;
    std::string name;
    rt::Value configsMapper;   // document name -> the document to read in its place
    rt::Value configsChanges;  // document name -> a part of it; an object with "__override" replaces whole

    static const rt::FieldList& fields();
};

// A named variant of the configuration that the backend assigns to a player. It applies after the backend's
// deltas, and a player who once had it keeps it for as long as its name stays the same.
class ConfigsModifier : public IService {
public:
    static constexpr rt::Name NAME = "ConfigsModifier";

    void tryEnable();
    bool tryEnableIfDeltaWasDelayed();  // true when this switched it on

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
