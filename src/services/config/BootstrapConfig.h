// How a document reaches the game
//
// The package's documents are stored once and never changed. What the game reads is derived from them:
//
//     stored document -> the backend's delta -> the player's modifier -> a record of the type asked for
//
// A derived document is kept until the backend's configuration changes, so reading it again costs two
// look-ups and no allocation. After a change the next read returns a new record; a record that is still held
// keeps the old values. Reading never throws. If a document is missing, or its record cannot read it, that is
// logged, and the game uses the packaged document or, if that fails too, the record's defaults.
//
// A feature adds a document without touching this class: content/config/NotchConfig.json, a record, and
//
//     Config<NotchConfigVO> NotchConfigVO::get() {
//         return BootstrapConfig::getConfig<NotchConfigVO>(ConfigsNames::NOTCH_CONFIG);
//     }
#pragma once
#include "data/Record.h"
#include "services/ServicesManager.h"
#include "services/config/ConfigBundle.h"
#include "services/config/ConfigsNames.h"

#include <memory>

namespace game {

class AssetManager;
class ConfigsModifier;
class DeltaHandlerManager;
class LevelDictionary;
struct EpisodesConfigVO;
struct FeaturesConfigVO;
struct GameConfigVO;

template <class T> using Config = std::shared_ptr<const T>;  // never empty

class BootstrapConfig : public IService {
public:
    static constexpr rt::Name NAME = "BootstrapConfig";
    enum class Derive { IfStale, Again };

    void injectDependencies(ServicesManager&) override;

    // If no ConfigBundle is given, this reads the package's documents and layouts, and throws a LoadError if
    // they are missing or damaged.
    void init();
    void init(AssetManager&);
    void init(ConfigBundle);
    void store(std::string_view name, rt::Value document);  // treats it like a document of the package
    void storeLayout(std::string_view name, rt::Value layout) {
        _bundle.layouts.set(name, std::move(layout));
    }

    template <rt::Readable T>
    static Config<T> getConfig(std::string_view name, Derive derive = Derive::IfStale) {
        return std::static_pointer_cast<const T>(instance().record(name, derive, &read<T>));
    }
    static rt::Value getConfig(std::string_view name, Derive = Derive::IfStale);  // absent if unknown

    // For "HardLevelConfig", "TutorialConfig", "FTUEConfig" and "DBAdditionConfig", which the player's
    // modifier may replace by other documents.
    template <rt::Readable T = rt::Value> static Config<T> getMappedConfig(std::string_view name) {
        return getConfig<T>(instance().mappedName(name));
    }

    static Config<FeaturesConfigVO> getFeaturesConfig();
    static Config<GameConfigVO> getGameConfig();  // also updates Singleton::gameConfig()
    static Config<EpisodesConfigVO> getEpisodeConfig();
    static LevelDictionary& getLevelDictionary();

    // The layout as it is in the package; absent if there is no such layout.
    static const rt::Value& getLayout(std::string_view layoutName);
    const rt::Value& getGSDescriptor() const { return stored("GSDescriptorLive"); }
    const rt::Value& stored(std::string_view name) const { return _bundle.documents[name]; }

    // These return only documents that have already been derived.
    rt::Value configData() const;
    rt::Value getConfigDataByName(std::string_view name) const;  // an empty object if it was not derived

    // Applies the backend's delta and the player's modifier to `source`, and keeps the result as `name`.
    const rt::Value& deriveFrom(std::string_view name, rt::Value source);
    void forget(std::string_view name);

    // For the developers' screens: replaces a document until the backend's configuration changes. If T cannot
    // read the new document, this throws a LoadError and changes nothing.
    template <rt::Readable T> void loadCustomVO(const rt::Value& document, std::string_view name) {
        loadCustom(document, name, &read<T>);
    }

    static void trackABTest(const rt::Value& ab);

private:
    using Reader = Config<void> (*)(const rt::Value&);  // its address also identifies the record's type
    struct Derived {
        rt::Value document;
        std::vector<std::pair<Reader, Config<void>>> records;
        bool groupsReported = false;
        bool absenceReported = false;
    };

    template <class T> static Config<void> read(const rt::Value& document) {
        return std::make_shared<T>(rt::readRecord<T>(document));
    }
    static BootstrapConfig& instance();

    Derived& derived(std::string_view name, Derive);
    Config<void> record(std::string_view name, Derive, Reader);
    Config<void> readOrFallBack(std::string_view name, const rt::Value& document, Reader) const;
    void reportGroups(std::string_view name, Derived&);
    void loadCustom(rt::Value document, std::string_view name, Reader);
    std::string_view mappedName(std::string_view name);

    DeltaHandlerManager* _deltas = nullptr;
    ConfigsModifier* _modifier = nullptr;
    ConfigBundle _bundle;
    std::map<std::string, Derived, std::less<>> _derived;
    Config<GameConfigVO> _appliedGameConfig;
};

}  // namespace game
