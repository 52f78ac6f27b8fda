#pragma once
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace game {

struct EventDef;

// Queues the downloaded art and levels of events that need them; home's next load then loads them. A package
// P consists of files "spritesheets/P-<n>.xml", each with a picture of the same name.
class EventDLCManager {
public:
    struct Entry {
        std::vector<std::string> packages, armatures, levelFiles;
        bool enqueuedXML = false, enqueuedIMG = false, enqueuedArmatures = false;
        std::optional<bool> enqueuedLevels;  // no value for an event without level files

        bool isQueued() const {
            return enqueuedXML && enqueuedIMG && enqueuedArmatures && enqueuedLevels.value_or(true);
        }
    };
    using Queue = std::map<std::string, Entry>;  // by event id

    static void checkDLCAssetsToLoad(const EventDef&, Queue&);
    void loadDLCAssets(Queue&);

private:
    enum class Package { Queued, NotThere, Incomplete };
    Package enqueue(const std::string& package);

    std::set<std::string> _alreadyLoaded;
};

}  // namespace game
