#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

struct EventDef;

// For an event that consists of several others: shows which of those exist, and which have players.
class BreakdownCompositeDEVPopup : public FormPopup {
public:
    explicit BreakdownCompositeDEVPopup(const EventDef& event)
        : FormPopup("", {550, 750}, 0), _event(event) {}

private:
    void build() override;

    const EventDef& _event;  // valid until the game ends
};

}  // namespace game
