// What the tutorials need to know of the features that they introduce
//
// A feature registers the id of its own tutorial in one of its files, with a function that returns whether
// the feature is available and still new to the player:
//
//     const FeatureTutorials::Entry ENTRY{TutorialManager::FTUE_QUEST, {.isWanted = questsAreNew}};
#pragma once
#include "data/NamedRecords.h"

namespace game {

struct TutorialDef;

struct FeatureTutorial {
    bool (*isWanted)(const TutorialDef&) = nullptr;
    void (*noteSkipped)() = nullptr;
    void (*release)() = nullptr;  // unlocks what the steps have locked, however the tutorial ended
};

using FeatureTutorials = rt::NamedRecords<FeatureTutorial>;

}  // namespace game

// Each function is defined by the feature that it concerns: story/StoryTutorial.cpp, quests/QuestTutorial.cpp
// and promotions/PopupFlowArrival.cpp.
namespace game::TutorialNeighbours {

bool storyIsSwitchedOn();
bool hasCompleteQuest();

void playVignette(std::string_view key);  // sends "tap" at the end
void offerToConnect();                    // sends "fbConnectPopupClose" at the end

}  // namespace game::TutorialNeighbours
