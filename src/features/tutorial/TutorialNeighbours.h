// What the tutorials need to know of the features that they introduce
//
// A feature's own tutorial goes by its id. The feature registers for it in a file of its own, and says
// whether it is there and still new to the player:
//
//     const FeatureTutorials::Entry ENTRY{TutorialManager::FTUE_QUEST, {.isWanted = questsAreNew}};
#pragma once
#include "data/NamedRecords.h"

namespace game {

struct TutorialDef;

struct FeatureTutorial {
    bool (*isWanted)(const TutorialDef&) = nullptr;
    void (*noteSkipped)() = nullptr;
    void (*release)() = nullptr;  // what its steps have locked, however it has ended
};

using FeatureTutorials = rt::NamedRecords<FeatureTutorial>;

}  // namespace game

// Each is defined with the feature that it asks: story/StoryTutorial.cpp, quests/QuestTutorial.cpp and
// promotions/PopupFlowArrival.cpp.
namespace game::TutorialNeighbours {

bool storyIsSwitchedOn();
bool hasCompleteQuest();

void playVignette(std::string_view key);  // ends with "tap"
void offerToConnect();                    // ends with "fbConnectPopupClose"

}  // namespace game::TutorialNeighbours
