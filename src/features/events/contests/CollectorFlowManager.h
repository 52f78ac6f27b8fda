#pragma once
#include "runtime/core/Object.h"

namespace game {

struct EventDef;

// What a high roller may do with the pot.
class CollectorFlowManager : public rt::Object {
public:
    explicit CollectorFlowManager(const EventDef&);

    void saveFlow();  // banks it
    void betFlow();   // stakes it on the next level
    void playFlow();
    void playFlowAtHome();  // after home has loaded

private:
    const EventDef* runningEvent() const;

    std::string _eventId;
};

}  // namespace game
