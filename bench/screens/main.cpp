// What a frame of each screen and popup costs. It shows every entry of the gallery, scrolls what can be
// scrolled, and prints the slowest. It fails if one misses its limit.
//
// Other programs can only slow a frame down. So an entry that misses a limit is shown again with exactly the
// same frames, and the better time of each frame counts.
#include "runtime/controls/ScrollContainer.h"
#include "support/FrameTimes.h"
#include "support/Gallery.h"

#include <gtest/gtest.h>
#include <iostream>

namespace {

constexpr std::size_t LINES = 40;  // how many of the slowest are printed, besides all that miss a limit

void scrollToTheEnd(test::Player& game) {
    constexpr double SECONDS = 2;
    bool scrolls = false;
    test::walk(game.stage(), [&scrolls](rt::DisplayObject& object, int) {
        auto* list = dynamic_cast<rt::ScrollContainer*>(&object);
        if (!list || list->maxScrollPosition() == rt::Point()) return;
        list->scrollTo(list->maxScrollPosition(), SECONDS);
        scrolls = true;
    });
    if (scrolls) game.wait(SECONDS);
}

test::FrameTimes bringUp(const test::Exhibit& exhibit) {
    test::Player game(exhibit.optionsOver({}));
    test::FrameBook book(game);
    exhibit.bringUp(game);
    const std::string place = book.place;
    scrollToTheEnd(game);
    return book.places[place];
}

test::FrameTimes timesOf(const test::Exhibit& exhibit) {
    constexpr int ATTEMPTS = 4;
    test::FrameTimes best = bringUp(exhibit);
    for (int attempt = 1; attempt < ATTEMPTS && !best.areMet(); ++attempt) {
        const test::FrameTimes again = bringUp(exhibit);
        std::ranges::transform(best.milliseconds, again.milliseconds, best.milliseconds.begin(),
                               [](float one, float other) { return std::min(one, other); });
    }
    return best;
}

}  // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    const std::string folder = arguments.empty() ? "all" : arguments[0];
    const std::string name = arguments.size() > 1 ? arguments[1] : "";
    testing::InitGoogleTest();

    std::map<std::string, test::FrameTimes> times;
    for (const test::Exhibit* exhibit : test::Exhibit::find(folder, name))
        times[exhibit->folder() + " " + exhibit->name()] = timesOf(*exhibit);
    if (times.empty()) return std::cerr << "usage: screens [FOLDER [NAME]], of the gallery\n", 2;
    return !test::FrameBook::print(times, LINES);
}
