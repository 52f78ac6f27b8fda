// STAND-IN
#pragma once
#include "runtime/core/Object.h"

#include <algorithm>
#include <vector>

namespace game {

struct CollectibleDef {
    int id = 0;
    bool enabled = true;
    std::string event_id;
    bool featured = false;
};

// There is nothing to collect, unless a test lists components. No collectible is ever complete.
class CollectibleManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CollectibleManager";
    using Text = std::string_view;
    using Ids = std::vector<std::string>;

    void init() {}
    std::string getCategoryNameByCollectionId(Text) const { return {}; }
    std::map<std::string, int> enabledCollectionsByList() const { return {}; }
    int calculatePiecesByCategory(Text) const { return 0; }

    bool knowsComponent(Text id) const { return std::ranges::count(components, id, &Component::id) > 0; }
    bool hasComponentByName(Text id) const { return std::ranges::count(owned, id) > 0; }
    bool claimComponent(Text id) {  // true for a duplicate
        if (hasComponentByName(id)) return true;
        owned.emplace_back(id);
        return false;
    }

    Ids getAllCompsWithUnownedCollectible(Text rarity) const {
        return getAllCompsFromSetWithUnownedCollectible("", rarity);
    }
    Ids getAllCompsFromSetWithUnownedCollectible(Text set, Text rarity) const {
        Ids ids;
        for (const Component& component : components)
            if (component.rarity == rarity && (set.empty() || component.set == set))
                ids.push_back(component.id);
        return ids;
    }
    Ids getUnownedComps(Text rarity) const { return getUnownedCompsFromSet("", rarity); }
    Ids getUnownedCompsFromSet(Text set, Text rarity) const {
        Ids ids = getAllCompsFromSetWithUnownedCollectible(set, rarity);
        std::erase_if(ids, [this](Text id) { return hasComponentByName(id); });
        return ids;
    }
    Ids getUnownedCompsFromSetWithoutRarity(Text set) const {
        Ids ids = getAllComps(set);
        std::erase_if(ids, [this](Text id) { return hasComponentByName(id); });
        return ids;
    }

    bool hasComponents(const Ids& ids) const {
        return std::ranges::all_of(ids, [this](Text id) { return hasComponentByName(id); });
    }
    std::map<std::string, Ids> compsByCollectibleKey() const {
        std::map<std::string, Ids> byKey;
        for (const auto& [key, def] : collectibles) byKey[key] = getAllComps(key);
        return byKey;
    }
    Ids getAllComps(Text set) const {
        Ids ids;
        for (const Component& component : components)
            if (component.set == set) ids.push_back(component.id);
        return ids;
    }

    // For a test.
    std::map<std::string, CollectibleDef> collectibles;
    struct Component {
        std::string id, rarity, set;
    };
    std::vector<Component> components;
    Ids owned;
};

}  // namespace game
