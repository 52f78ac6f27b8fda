#pragma once
#include "features/collections/CollectibleDefs.h"
#include "services/assets/BaseAssetLoader.h"

namespace game {

// Loads the pictures of the collectibles and their components, a few more at each request.
class CollectionsAssetLoader : public rt::Object {
public:
    static constexpr rt::Name NAME = "CollectionsAssetLoader";
    static constexpr int COLLECTIBLES_PER_CHUNK = 5;

    struct Collectible {
        std::string key;  // also the scene of its pictures
        int id = 0;
        Components comps;
        bool ofAnEvent = false;
        std::int64_t timestamp = -1;  // when the collectible was made; -1: not yet
        bool craftable = false;       // not made yet, but all its components are owned
    };
    struct Lists {
        std::vector<Collectible> todo;  // those that can be made, then those of events, then the others
        std::vector<Collectible> done;  // in the order in which they were made
    };

    static CollectionsAssetLoader& instance();
    static void resetInstance();

    // Loads the pictures of `collectiblesToEnqueue` or, without it, of all that buildCollectionDataList()
    // returns. Without a callback, only queues the pictures: whoever loads scenes next loads them too.
    void loadCollectiblesSprites(rt::Action onLoadNewAssetsComplete = nullptr,
                                 std::optional<Scenes> collectiblesToEnqueue = {});
    Lists buildCollectionDataList();  // both lists grow with each request, until they are complete
    bool isFullyLoaded() const { return _isFullyLoaded; }

private:
    int _lastIndexLoaded = 0;
    bool _isFullyLoaded = false;
};

}  // namespace game
