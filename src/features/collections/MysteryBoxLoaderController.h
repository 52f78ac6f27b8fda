#pragma once
#include "runtime/core/Object.h"

#include <map>
#include <set>

namespace game {

struct RewardDef;

// Loads the pictures of a collectible and of its components, a "set", before a popup or a screen shows them.
//
// The callback of every request runs once (at once if the set is there). "collectionLoaded" is always sent on
// a later frame than the request. A load that takes too long counts as done, and placeholders are shown.
class MysteryBoxLoaderController : public rt::Object {
public:
    static constexpr rt::Name NAME = "MysteryBoxLoaderController";
    static constexpr double PATIENCE_SECONDS = 5;
    enum class Sets { Regular, Featured };  // featured: stays loaded across screens until its popup closes

    void loadSetId(std::string_view setId, rt::Action loaded = nullptr, Sets = Sets::Regular);
    void loadSetsOf(const std::vector<RewardDef>&);         // ignores rewards that are not components
    void unloadSet(std::string_view setId);                 // only forgets the set; its pictures stay loaded
    void unloadAllSets(Sets = Sets::Regular);               // does nothing while a set is loading
    int setLoaded() const { return int(_loading.size()); }  // how many sets are still loading

private:
    using Ids = std::set<std::string, std::less<>>;
    void finishLoading(const std::string& setId);

    Ids _regular, _featured;
    std::map<std::string, std::vector<rt::Action>, std::less<>> _loading;  // set id -> callbacks that wait
};

}  // namespace game
