#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

struct EventDef;

// Which parts of a composite event are there, and whether the server has placed the player in them.
class BreakdownCompositeDEVPopup : public FormPopup {
public:
    explicit BreakdownCompositeDEVPopup(const EventDef& event)
        : FormPopup("", {550, 750}, 0), _event(event) {}

private:
    void build() override;

    const EventDef& _event;  // event definitions last for the run
};

}  // namespace game
