#pragma once
#include "runtime/core/Object.h"

namespace game {

struct EventDef;
struct EventRoundsModule;

// Checks every second whether an event's round has ended, except while the game is in the background.
class RoundFlowManager : public rt::Object {
public:
    explicit RoundFlowManager(const EventDef&);

    bool hasRoundEnded() const;

protected:
    void build() override;
    virtual void finishCurrentRound();
    const EventRoundsModule* rounds() const;  // null once the event is gone

    std::string _eventId;

private:
    void startClock();

    rt::Scope _clock{*this};
};

}  // namespace game
