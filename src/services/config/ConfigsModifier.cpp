#include "services/config/ConfigsModifier.h"

#include "services/Singleton.h"
#include "services/config/DeltaHandlerManager.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"

namespace game {
namespace {

using rt::Value;

constexpr std::string_view FEATURE = "ConfigModifier";
// The save lists the modifiers that the player has had, as {name: true}.
const SavedMembers MODIFIERS{"features.ConfigModifier", {{"*", Take::Offered}}};
constexpr std::string_view OVERRIDE = "__override";

// In a change to a list, the keys are positions. A key that equals the list's size adds an element.
std::optional<std::size_t> positionIn(const Value& list, const std::string& key) {
    const auto position = std::size_t(Value(key).toInt());
    return std::to_string(position) == key && position <= list.size() ? std::optional(position)
                                                                      : std::nullopt;
}

Value changed(Value target, Value change) {
    if (change.isNothing()) return target;
    if (change.remove(OVERRIDE) || !change.isObject()) return change;
    for (const auto& [key, member] : change.members()) {
        if (!target.isArray())
            target.set(key, changed(target[key], member));
        else if (const auto position = positionIn(target, key))
            target.setElement(*position, changed(target[*position], member));
    }
    return target;
}

}  // namespace

const rt::FieldList& ModifierConfigVO::fields() {
    static const rt::FieldList list{{"enabled", &ModifierConfigVO::enabled},
                                    {"name", &ModifierConfigVO::name},
                                    {"configsMapper", &ModifierConfigVO::configsMapper},
                                    {"configsChanges", &ModifierConfigVO::configsChanges}};
    return list;
}

ConfigsModifier& Singleton::configsModifier() {
    return servicesManager().getService<ConfigsModifier>();
}

Config<ModifierConfigVO> ConfigsModifier::getModifierConfig(BootstrapConfig::Derive derive) {
    return BootstrapConfig::getConfig<ModifierConfigVO>(ConfigsNames::MODIFIER_CONFIG, derive);
}

void ConfigsModifier::tryEnable() {
    const auto config = getModifierConfig(BootstrapConfig::Derive::Again);
    _name = config->name;
    _on = false;
    if (config->enabled) switchOn();
    if (!isEnabled()) return;
    Singleton::user().setFeatureData(FEATURE, _name, true);
}

bool ConfigsModifier::tryEnableIfDeltaWasDelayed() {
    if (_on || !getModifierConfig()->enabled) return false;
    tryEnable();
    return true;
}

bool ConfigsModifier::isEnabled() {
    if (_name.empty()) return false;
    const auto config = getModifierConfig();
    if (!config->enabled && config->name != _name) return false;  // replaced by one for other players
    if (!_on && Singleton::user().getFeatureData(FEATURE, _name).toBool()) switchOn();
    return _on;
}

void ConfigsModifier::switchOn() {
    _on = true;
    Singleton::deltaHandlerManager().resetConfigTimes();
}

std::string_view ConfigsModifier::replaceByConfigModifier(std::string_view documentName) {
    if (!isEnabled()) return documentName;
    const std::string_view mapped = getModifierConfig()->configsMapper[documentName].text();
    return mapped.empty() ? documentName : rt::Name::of(mapped);
}

Value ConfigsModifier::applyConfigModifier(Value document, std::string_view documentName) {
    if (documentName == ConfigsNames::MODIFIER_CONFIG.text() || !isEnabled()) return document;
    return changed(std::move(document), getModifierConfig()->configsChanges[documentName]);
}

}  // namespace game
