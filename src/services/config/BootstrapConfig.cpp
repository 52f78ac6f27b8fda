#include "services/config/BootstrapConfig.h"

#include "data/Log.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetManager.h"
#include "services/config/ConfigsModifier.h"
#include "services/config/DeltaHandlerManager.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/GameConfigVO.h"
#include "services/config/ReadBundle.h"

namespace game {

using rt::Value;

static constexpr rt::Logger LOG = rt::getLogger("Config");

BootstrapConfig& Singleton::bootstrapConfig() {
    return servicesManager().getService<BootstrapConfig>();
}

BootstrapConfig& BootstrapConfig::instance() {
    return Singleton::bootstrapConfig();
}

void BootstrapConfig::injectDependencies(ServicesManager& services) {
    _deltas = &services.getService<DeltaHandlerManager>();
    _modifier = &services.getService<ConfigsModifier>();
}

void BootstrapConfig::init() {
    init(Singleton::assetManager());
}

void BootstrapConfig::init(AssetManager& assets) {
    init(readBundle(assets).get());
}

void BootstrapConfig::init(ConfigBundle bundle) {
    _bundle = std::move(bundle);
    _deltas->resetConfigTimes();
}

void BootstrapConfig::store(std::string_view name, Value document) {
    _bundle.documents.set(name, std::move(document));
    _deltas->resetIndividualConfigTimes(name);
}

Value BootstrapConfig::getConfig(std::string_view name, Derive derive) {
    return instance().derived(name, derive).document;
}

Config<FeaturesConfigVO> BootstrapConfig::getFeaturesConfig() {
    return getConfig<FeaturesConfigVO>(ConfigsNames::FEATURES_CONFIG);
}

Config<GameConfigVO> BootstrapConfig::getGameConfig() {
    auto config = getConfig<GameConfigVO>(ConfigsNames::GAME_CONFIG);
    const bool isNew = std::exchange(instance()._appliedGameConfig, config) != config;
    if (isNew) config->applyTo(Singleton::gameConfig());
    return config;
}

const Value& BootstrapConfig::getLayout(std::string_view layoutName) {
    return instance()._bundle.layouts[layoutName];
}

Value BootstrapConfig::configData() const {
    Value all = Value::object();
    for (const auto& [name, entry] : _derived) all.set(name, entry.document);
    return all;
}

Value BootstrapConfig::getConfigDataByName(std::string_view name) const {
    const auto found = _derived.find(name);
    return found == _derived.end() ? Value::object() : found->second.document;
}

const Value& BootstrapConfig::deriveFrom(std::string_view name, Value source) {
    Value document = _modifier->applyConfigModifier(_deltas->applyDeltas(std::move(source), name), name);
    Derived& entry = _derived[std::string(name)];
    entry.records.clear();
    return entry.document = std::move(document);
}

void BootstrapConfig::forget(std::string_view name) {
    _derived.erase(std::string(name));
    _deltas->resetIndividualConfigTimes(name);
}

BootstrapConfig::Derived& BootstrapConfig::derived(std::string_view name, Derive derive) {
    const auto found = _derived.find(name);
    if (found != _derived.end() && derive == Derive::IfStale && !_deltas->isUpdateNeeded(name))
        return found->second;

    deriveFrom(name, stored(name));
    Derived& entry = _derived.find(name)->second;
    const bool isMissing = entry.document.isAbsent() && !_bundle.documents.empty();
    if (isMissing && !std::exchange(entry.absenceReported, true))
        LOG.warn("There is no document \"%s\"; its defaults are used", std::string(name).c_str());
    reportGroups(name, entry);
    return entry;
}

Config<void> BootstrapConfig::record(std::string_view name, Derive derive, Reader reader) {
    Derived& entry = derived(name, derive);
    for (const auto& [type, known] : entry.records)
        if (type == reader) return known;
    Config<void> fresh = readOrFallBack(name, Value(entry.document), reader);
    entry.records.emplace_back(reader, fresh);
    return fresh;
}

Config<void> BootstrapConfig::readOrFallBack(std::string_view name, const Value& document,
                                             Reader reader) const {
    try {
        return reader(document);
    } catch (const rt::LoadError& error) {
        if (document.isAbsent()) throw;
        const bool wasChanged = document != stored(name);
        LOG.error("%s: %s; %s", std::string(name).c_str(), error.what(),
                  wasChanged ? "the packaged document is used" : "its defaults are used");
        return readOrFallBack(name, wasChanged ? stored(name) : Value(), reader);
    }
}

// When the game first reads a document, this reports the player's groups in the A/B tests that change it.
void BootstrapConfig::reportGroups(std::string_view name, Derived& entry) {
    const Value groups = _deltas->getGSConfig(name)["ab"];
    if (!groups.members().empty() && !std::exchange(entry.groupsReported, true)) trackABTest(groups);
}

void BootstrapConfig::trackABTest(const Value& ab) {
    for (const auto& [test, group] : ab.members())
        Singleton::trackingManager().abtestGroup(test, group.toString());
}

void BootstrapConfig::loadCustom(Value document, std::string_view name, Reader reader) {
    if (_deltas->isUpdateNeeded(name)) writeLeaves(_deltas->getGSConfig(name), document);
    Config<void> custom = reader(document);
    Derived& entry = derived(name, Derive::IfStale);
    entry.document = std::move(document);
    entry.records = {{reader, std::move(custom)}};
}

std::string_view BootstrapConfig::mappedName(std::string_view name) {
    return _modifier->replaceByConfigModifier(name);
}

bool FeaturesConfig::ADS_ENABLED() {
    return BootstrapConfig::getFeaturesConfig()->enableAds;
}

bool FeaturesConfig::TOVREL_ENABLED() {
    return BootstrapConfig::getFeaturesConfig()->enableTovrel;
}

bool FeaturesConfig::EVENTS_REWARD_POPUP() {
    return BootstrapConfig::getFeaturesConfig()->eventsRewardPopup;
}

int FeaturesConfig::CRASH_UPLOADER_HISTORY_LENGTH() {
    return BootstrapConfig::getFeaturesConfig()->hockey_crash_history;
}

}  // namespace game
