// Everything that can be collected. A collectible ("C-1001") consists of up to three components
// ("C1-C-1001"); its texts are "<id>-name" and "<id>-desc", and its pictures are in the scene with its id.
#pragma once
#include "data/OrderedMap.h"
#include "features/rewards/RewardDef.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct ComponentDef {
    std::string component_id, component_name, component_description;
    std::string component_type;  // its rarity
    std::string collectible_id, collectible_name;
    int component_num = 0;
    bool enabled = false;

    std::string rarityKey(std::string_view prefix) const;  // the prefix, then its rarity in lower case
    static const rt::FieldList& fields();
};

using Components = std::vector<ComponentDef>;

struct CollectibleDef {
    std::string collectible_id;
    std::string event_id;  // only that event gives its components
    std::string collectible_name, collectible_description, collectible_type;
    std::string sticker_id, vignette_id, costume_id;
    int id = 0;
    bool enabled = false;
    std::string category;
    bool featured = false;
    Rewards rewards;  // read from all other keys that name a prize

    void afterRead(const rt::Value& record);
    static const rt::FieldList& fields();
};

struct CollectionCategoryDef {
    std::string name;  // its key in "CollectionListConfig"
    std::string key;   // the text key of its title
    std::string asset;
    int sort = 0;

    static const rt::FieldList& fields();
};

// A collectible's place in a category.
struct CollectionEntry {
    std::string collectible_id;
    bool enabled = false;
    double episode_num = 0;
    int unlockedComponents = 0;  // set by sortCustomData, which sorts by it

    static const rt::FieldList& fields();
};

using CollectionList = std::vector<CollectionEntry>;
using CollectionLists = rt::OrderedMap<CollectionList>;  // the document "CollectionListConfig"

template <class Def> struct DefinitionsConfig {
    rt::Value ab;
    rt::OrderedMap<Def> definitions;
    std::vector<std::string> keys;

    void afterRead(const rt::Value&) {
        keys.clear();
        for (const auto& [key, def] : definitions) keys.push_back(key);
    }
    static const rt::FieldList& fields() {
        static const rt::FieldList list{{"ab", &DefinitionsConfig::ab},
                                        {"definitions", &DefinitionsConfig::definitions}};
        return list;
    }
};

using GenericComponentsConfig = DefinitionsConfig<ComponentDef>;
using GenericCollectibleConfig = DefinitionsConfig<CollectibleDef>;

struct ComponentConfigVO : GenericComponentsConfig {
    static Config<ComponentConfigVO> get();
};

struct CollectibleConfigVO : GenericCollectibleConfig {
    static Config<CollectibleConfigVO> get();
};

struct CollectibleCategoriesConfigVO : DefinitionsConfig<CollectionCategoryDef> {
    std::vector<CollectionCategoryDef> definitionsArray() const;
    static Config<CollectibleCategoriesConfigVO> get();
};

}  // namespace game
