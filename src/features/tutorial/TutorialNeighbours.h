// What the tutorials need to know of the features that they introduce.
#pragma once
#include <string_view>

namespace game {
struct TutorialDef;
}

namespace game::TutorialNeighbours {

// False if it is a feature's own tutorial, and that feature is not there yet or has been shown.
bool featureWants(const TutorialDef&);
void noteSkipped(const TutorialDef&);
void release(const TutorialDef&);  // what its steps have locked, however it has ended

bool storyIsSwitchedOn();
bool hasCompleteQuest();

void playVignette(std::string_view key);  // "tap" follows it
void offerToConnect();                    // "fbConnectPopupClose" follows it

}  // namespace game::TutorialNeighbours
