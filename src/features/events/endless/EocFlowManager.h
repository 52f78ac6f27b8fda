#pragma once
#include "runtime/core/Object.h"

#include <vector>

namespace game {

struct EventDef;

// An event for players at the end of the map offers them one level at a time, and the next one after a win.
// These are the map's own levels. While a level is played for the event, its `source` is the event's id.
class EocFlowManager : public rt::Object {
public:
    explicit EocFlowManager(const EventDef&);

    // Set by the event manager: the event's next level, and the files of that level's world.
    int currentLevelId = 0;
    std::vector<std::string> levels;

    void startFlow();  // makes the event's level the player's current one
    void showPlayPopup();
    void replayLevel();
    void exitFlow();
    static void backToMap();
    void onLevelResult() { _hasSeenAResult = true; }

private:
    void build() override;
    void goToHeldLevel();
    void untag();
    void onMapReady();

    std::string _eventId, _eventType;
    int _heldLevelId = 0, _taggedLevelId = 0;
    std::vector<std::string> _heldLevels;
    bool _hasSeenAResult = false;
};

}  // namespace game
