/*
 * Sorts the CPU cost of each frame by what was on the screen, and reports the places that are too
 * slow. A FrameBook has the game call it with each frame's time and files that under the popup or
 * screen then showing. print takes such a collection, ranks it by longest frame and tells whether
 * all limits were met.
 */
#include "support/FrameTimes.h"

#include "features/navigation/UIManager.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <cstdio>
#include <ctime>

namespace test {

using game::Singleton;

// Time spent asleep or in other threads doesn't count. The start of the count has no meaning, so
// use the difference of two calls.
double cpuMilliseconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// Works on a copy, since nth_element reorders and the frames should keep their order. An even
// number of frames gives the upper of the two middle ones: 1, 2, 3, 4 gives 3.
double FrameTimes::usual() const {
    std::vector<float> sorted = milliseconds;
    const auto middle = sorted.begin() + std::ptrdiff_t(sorted.size() / 2);
    std::ranges::nth_element(sorted, middle);
    return sorted.empty() ? 0 : *middle;
}

double FrameTimes::longest() const {
    return milliseconds.empty() ? 0 : std::ranges::max(milliseconds);
}

// Before the singletons exist there is neither popup nor screen to ask, hence the first test. A
// popup goes before the screen beneath it.
static std::string whatShows() {
    if (!Singleton::inited()) return "the start";
    if (const game::BaseUIBuilderPopup* popup = game::FLPopUpManager::getCurrentPopUp())
        return popup->getPopupName().text();
    return std::string(Singleton::uiManager().activeScreenID());
}

FrameBook::FrameBook(Ground& game) {
    // The callback holds this book's address, so the book must stay where it is while frames are
    // played.
    game.timeFrames([this](double milliseconds) {
        place = whatShows();
        places[place].milliseconds.push_back(float(milliseconds));
    });
}

bool FrameBook::print(const std::map<std::string, FrameTimes>& places, std::size_t lines) {
    std::vector<std::pair<double, std::string>> dearestFirst;
    for (const auto& [place, times] : places) dearestFirst.emplace_back(times.longest(), place);
    std::ranges::sort(dearestFirst, std::greater());

    bool allMet = true;
    std::printf("ms of CPU a frame: usual (at most %g), longest (at most %g), how many were longer\n",
                FrameTimes::USUAL_LIMIT, FrameTimes::LONGEST_LIMIT);
    for (const auto& [longest, place] : dearestFirst) {
        const FrameTimes& times = places.at(place);
        allMet &= times.areMet();
        // With the lines used up, places within the limits are skipped, but a miss is still
        // printed. Misses use up lines too.
        if (times.areMet() && lines == 0) continue;
        // Stops at 0, because the unsigned count would otherwise wrap round to a huge number.
        lines -= lines > 0;
        const auto longer = std::ranges::count_if(times.milliseconds,
                                                  [](float ms) { return ms > FrameTimes::LONGEST_LIMIT; });
        std::printf("%8.2f %8.2f %4ld of %-7zu %s%s\n", times.usual(), longest, long(longer),
                    times.milliseconds.size(), place.c_str(), times.areMet() ? "" : ": MISSED");
    }
    return allMet;
}

}  // namespace test
