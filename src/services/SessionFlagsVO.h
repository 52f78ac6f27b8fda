#pragma once
#include <string>
#include <vector>

namespace game {

// What this run is currently doing. It is never saved: `Singleton::sessionFlags()`.
struct SessionFlagsVO {
    bool tutorialCompleted = false;  // false again when the hub has celebrated the end of the tutorial
    bool hasBegunARound = false;
    bool isNormalLevel = false;
    bool isEoCLevel = false;         // a level beyond the end of content
    std::string minimapCurrentFlow;  // the live event whose map is open, or empty
    bool minimapJustShown = false;
    bool noLevelEventTracking = false;

    // Automated play and the level editor
    bool aiMode = false;      // one automatic game; leaving it returns to the editor
    bool aiManyMode = false;  // many games, without effects, sounds and popups
    bool aiManyBatch = false;
    bool aiRandomBatch = false;
    std::vector<int> aiManyRange;  // level ids
    int aiManyAmount = 100;        // games of each level
    int aiLevel = 4;               // skill: (4 - aiLevel) / 4 of the moves are random
    bool keepAIRunning = false;
    bool levelFastTest = false;
    int testLevel = 0;

    // Developer switches of the mystery boxes
    bool orderedComponentsInBox = false;
    std::vector<std::string> specificComponentsInBox;
};

}  // namespace game
