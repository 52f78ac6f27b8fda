// Collections
//
// Components come out of boxes, quests and events, always as rewards (ComponentRewards.cpp). A component that
// the player has already is worth points on the duplicate meter instead. A player who has all components of a
// collectible makes it by hand, in its row, and gets its rewards. This manager knows what there is and what
// the player owns; boxes/ sells and opens the boxes, and rows/ shows the collectibles.
#pragma once
#include "features/collections/CollectibleDefs.h"
#include "services/ServicesManager.h"

namespace game {

struct CollectionsConfigVO;

class CollectibleManager : public IService {
public:
    static constexpr rt::Name NAME = "CollectibleManager";
    using Text = std::string_view;
    static constexpr Text COMP_RARITY_COMMON = "Common", COMP_RARITY_UNCOMMON = "Uncommon",
                          COMP_RARITY_RARE = "Rare", COMP_RARITY_EPIC = "Epic";
    static constexpr int RANK_READY = 1337, RANK_MADE = 200;

    // The defaults for values that "CollectionsConfig" leaves out or sets to 0.
    struct Tuning {
        int DUPLICATE_METER_MAX = 50;
        int COMMON_DUPLICATE_VALUE = 1, UNCOMMON_DUPLICATE_VALUE = 2, RARE_DUPLICATE_VALUE = 5;
        int EPIC_DUPLICATE_VALUE = 10;
        double REG_COMMON_DROP_RATE = 3.65, REG_UNCOMMON_DROP_RATE = 1.17, REG_RARE_DROP_RATE = 0.5;
        double PLUS_COMMON_DROP_RATE = 1.43, PLUS_UNCOMMON_DROP_RATE = 4.75, PLUS_RARE_DROP_RATE = 2.5;
        double DUPE_COMMON_DROP_RATE = 1, DUPE_UNCOMMON_DROP_RATE = 1, DUPE_RARE_DROP_RATE = 1;
        int COLLECTIBLE_LOAD_AMOUNT = 10;
    };

    void injectDependencies(ServicesManager&) override { init(); }
    void init();  // reads the documents again

    // ---- what there is ----
    const Tuning& tuning() const { return _tuning; }
    const rt::OrderedMap<CollectibleDef>& collectibles() const { return _collectibles->definitions; }
    const rt::OrderedMap<ComponentDef>& components() const { return _components->definitions; }
    const rt::OrderedMap<Components>& compsByCollectibleKey() const { return _compsByCollectibleKey; }
    Components componentsOf(Text collectibleId) const { return _compsByCollectibleKey.get(collectibleId); }
    bool knowsComponent(Text id) const { return components().contains(id); }
    int getDuplicateValue(Text rarity) const;

    // ---- what the player owns ----
    bool claimComponent(Text id);    // true for a duplicate
    bool claimCollectible(Text id);  // true if newly made; the caller then grants its rewards
    bool hasComponentByName(Text id) const;
    static bool hasComponent(const ComponentDef&);  // false for a disabled component
    static bool hasComponents(const Components&);
    static bool isMade(Text collectibleId);
    bool ownsAllComponents() const;
    void addAllCollectibles();
    void addAllMysteryComponents();

    // ---- for random draws: enabled components, without those of events and "non_random_collectibles" ----
    Components getUnownedComps(Text rarity) const;
    Components getUnownedCompsFromSet(Text collectibleId, Text rarity) const;
    // For LastComponentPopup, which sells the last missing component of a set. Returns nothing if the player
    // owns exactly one component, so the popup never sells the second component of a set of two.
    Components getUnownedCompsFromSetWithoutRarity(Text collectibleId) const;
    Components getAllCompsWithUnownedCollectible(Text rarity) const;  // skips sets that are fully owned
    Components getAllCompsFromSetWithUnownedCollectible(Text collectibleId, Text rarity) const;
    Components getAllCompsFromSetWithUnownedCollectibleWithoutRarity(Text collectibleId) const;
    struct Chances {
        double common, uncommon, rare;
    };
    struct Filters {
        bool filterOwnedCollectibles = false, filterOwnedComponents = false;
    };
    // Unlike the functions above, includes the components of "non_random_collectibles".
    rt::OrderedMap<double> generateComponentTable(Chances, Filters) const;

    // ---- categories ----
    CollectionList listOf(Text category) const { return getCollectionListConfig()->get(category); }
    std::string getCategoryNameByCollectionId(Text collectibleId) const;
    int calculatePiecesByCategory(Text category) const;
    std::map<std::string, int> enabledCollectionsByList() const;
    enum class Completed { Listed, Filtered };
    // Sorts the entries: first those that can be made now, then those already made, then by owned components.
    CollectionList sortCustomData(const CollectionList&, Completed = Completed::Listed) const;

    int duplicateMeter = 0;  // the value that was shown last; the real one is User::collectionDuplicateMeter

protected:
    virtual Config<CollectionsConfigVO> getCollectionsConfig() const;
    virtual Config<CollectibleConfigVO> getCollectibleConfig() const { return CollectibleConfigVO::get(); }
    virtual Config<ComponentConfigVO> getComponentsConfig() const { return ComponentConfigVO::get(); }
    virtual Config<CollectionLists> getCollectionListConfig() const;

private:
    void readTuning();
    Components eligibleOf(Text collectibleId, std::optional<Text> rarity = {}) const;

    Tuning _tuning;
    Config<CollectibleConfigVO> _collectibles;
    Config<ComponentConfigVO> _components;
    rt::OrderedMap<Components> _compsByCollectibleKey;
};

}  // namespace game
