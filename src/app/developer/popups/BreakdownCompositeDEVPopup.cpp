#include "app/developer/popups/BreakdownCompositeDEVPopup.h"

#include "features/events/EventDef.h"

namespace game {
namespace {

bool hasPlayers(const EventDef& contest) {
    if (contest.leaderboard) return !contest.leaderboard->users.empty();
    return contest.versus() && !contest.versus()->users.empty();
}

}  // namespace

void BreakdownCompositeDEVPopup::build() {
    FormPopup::build();
    setName("BreakdownCompositeDEVPopup");
    const auto& composite = _event.composite;
    for (const std::string& id : composite ? composite->eventsIds : std::vector<std::string>()) {
        const auto part =
            std::ranges::find(composite->events, id, [](const auto& event) { return event->id; });
        const bool isFound = part != composite->events.end();
        addText(id + ":\n - Founded: " + (isFound ? "true" : "false") +
                "\n - Initialized: " + (isFound && hasPlayers(**part) ? "true" : "false"));
    }
    addButton("Close", [this] { removePopUp(); });
}

}  // namespace game
