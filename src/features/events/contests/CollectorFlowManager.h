#pragma once
#include "runtime/core/Object.h"

namespace game {

struct EventDef;

// What a player can do with the high rollers' pot.
class CollectorFlowManager : public rt::Object {
public:
    explicit CollectorFlowManager(const EventDef&);

    void saveFlow();  // adds the pot to the player's score
    void betFlow();   // risks it on the next level
    void playFlow();
    void playFlowAtHome();  // waits until home has loaded

private:
    const EventDef* runningEvent() const;

    std::string _eventId;
};

}  // namespace game
