#pragma once
#include <string>
#include <vector>

namespace game {

// What this run of the game is doing now (`Singleton::sessionFlags()`). It is never saved.
struct SessionFlagsVO {
    bool tutorialCompleted = false;  // true from the end of the tutorial until home is shown
    bool hasBegunARound = false;
    bool isNormalLevel = false;
    bool isEoCLevel = false;         // a level of the Lantern Party or the Fizz Cup
    std::string minimapCurrentFlow;  // the live event whose map is open, or empty
    bool minimapJustShown = false;
    bool noLevelEventTracking = false;

    // Automated play and the level editor
    bool aiMode = false;      // the game plays by itself, and then returns to the editor
    bool aiManyMode = false;  // many games, without effects, sounds and popups
    bool aiManyBatch = false;
    bool aiRandomBatch = false;
    std::vector<int> aiManyRange;  // level ids
    int aiManyAmount = 100;        // games of each level
    int aiLevel = 4;
    bool keepAIRunning = false;
    bool levelFastTest = false;
    int testLevel = 0;

    // Developer switches of the mystery boxes
    bool orderedComponentsInBox = false;
    std::vector<std::string> specificComponentsInBox;
};

}  // namespace game
