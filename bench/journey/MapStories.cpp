// The events that are played on a map of their own.
#include "Story.h"

namespace journey {
namespace {

using rt::Value;

// Each stop has its own level.
void followTheTrail(Story& story) {
    for (const Value& stop : story.written["minimap"]["goals"].elements()) {
        const auto isThere = [&stop](const Win& win) { return win.level == stop["level"].toInt(); };
        auto first =
            std::ranges::find_if(story.wins, [&](const Win& win) { return isThere(win) && win.isCertain; });
        if (first == story.wins.end()) first = std::ranges::find_if(story.wins, isThere);
        if (first != story.wins.end())
            story.promise(stop["id"], stop["id"].toString() + " was won", *first, stop["rewards"],
                          first->isCertain);
    }
}

// The prizes depend on how many carts the player holds at once. The rival takes carts back, so a prize is
// certain only if the map has shown that many.
void followTheChase(Story& story) {
    std::erase_if(story.wins, [](const Win& win) { return !isOnAMap(win); });
    for (const Value& goal : story.written["minimap"]["goals"].elements()) {
        const int wanted = goal["amount"].toInt();
        if (std::ssize(story.wins) >= wanted)
            story.promise(goal["id"], "stall " + std::to_string(wanted) + " was taken",
                          story.wins[std::size_t(wanted - 1)], goal["rewards"],
                          story.seen.mostHeld >= wanted);
    }
}

void followAMap(Story& story) {
    story.written["minimap"].has("territoryTimes") ? followTheChase(story) : followTheTrail(story);
}

// Each round pays for the number of stalls that the player holds. A win takes a stall, unless the level was
// begun in one round and won in the next. The rival takes stalls back, but pauses for a while after each win.
// So a prize is certain only if the wins for it followed each other quickly.
void followTheMarket(Story& story) {
    const Value& market = story.written["territory"];
    const rt::Milliseconds length = market["roundDuration"].toInt64();
    const rt::Milliseconds fright = market["stunDuration"].toInt64();
    const auto roundAt = [&](rt::Milliseconds time) { return int((time - story.event.startTime) / length); };
    for (int round = 0; const Value& goals : market["roundGoals"].elements()) {
        std::vector<Win> wins = story.wins;
        std::erase_if(wins, [&](const Win& win) {
            return !isOnAMap(win) || roundAt(win.begunAt) != round || roundAt(win.wonAt) != round;
        });
        ++round;
        const auto hadRespite = [fright](const Win& last, const Win& next) {
            return !last.isCertain || !next.isCertain || next.wonAt - last.wonAt > fright;
        };
        const auto whole = std::ranges::adjacent_find(wins, hadRespite) - wins.begin() + 1;
        for (const Value& goal : goals.elements()) {
            const int wanted = goal["amount"].toInt();
            if (std::ssize(wins) >= wanted)
                story.promise(goal["id"],
                              "stall " + std::to_string(wanted) + " of round " + std::to_string(round) +
                                  " was taken",
                              wins[std::size_t(wanted - 1)], goal["rewards"], wanted <= whole);
        }
    }
}

const Kind KINDS[] = {{"LTM", followAMap}, {"ETT", followTheMarket}};

}  // namespace
}  // namespace journey
