// The regatta. The rivals' times of arrival are fixed when a race begins. A player who wins its levels before
// the third rival arrives is paid for the place.
#include "Story.h"

#include "features/events/race/RaceEventPersistence.h"
#include "services/config/BootstrapConfig.h"

namespace journey {
namespace {

using rt::Value;

void watchTheStart(const server::Calendar::Event&, Seen& seen) {
    const auto& race = game::RaceEventPersistence::getInstance();
    if (!race.isRoundActive()) return;
    const auto start = rt::Milliseconds(race.getRaceRoundInfo().startTime);
    std::vector<rt::Milliseconds> rivals;
    for (const game::RaceBotVO& rival : race.getBots()) rivals.push_back(start + rival.duration);
    if (!rivals.empty()) seen.note("race of " + std::to_string(start), start, std::move(rivals));
}

// The player arrives only after the last win's celebration, during which a rival may still get ahead.
void followARace(Story& story, int number, const Deed& start, std::span<const Win> wins) {
    constexpr rt::Milliseconds CELEBRATION = 60'000;
    constexpr int PLACES_WITH_A_PRIZE = 3;
    const Value prizes =
        game::BootstrapConfig::getConfig("RaceEventRewardsConfig")["rewards"][0]["byPositions"];
    const auto placeAt = [&start](rt::Milliseconds time) {
        return 1 + int(std::ranges::count_if(start.rivals, [time](auto rival) { return rival < time; }));
    };
    const int best = placeAt(wins.back().wonAt), worst = placeAt(wins.back().wonAt + CELEBRATION);
    const bool isSure =
        start.isCertain && std::ranges::all_of(wins, [](const Win& win) { return win.isCertain; });
    for (int place = best; place <= worst; ++place)
        if (const Value& prize = prizes[std::to_string(place)]; !prize.empty())
            story.promise("RACE_EVENT",
                          "place " + std::to_string(place) + " in race " + std::to_string(number),
                          wins.back(), prize, isSure && best == worst);
    if (isSure && worst == best + 1 && worst <= PLACES_WITH_A_PRIZE)
        story.letOneBePaid("race " + std::to_string(number), 2);
}

void followTheRegatta(Story& story) {
    const Value& written = story.event.row["config"]["RaceEventLiveConfig"]["instances"][0];
    const auto length = std::size_t(written["amountOfLevels"].toInt());
    for (std::size_t race = 0; race < story.seen.deeds.size(); ++race) {
        const Deed& start = story.seen.deeds[race];
        std::vector<Win> wins = story.wins;
        std::erase_if(wins, [&](const Win& win) {
            const bool isOfTheNext =
                race + 1 < story.seen.deeds.size() && win.wonAt > story.seen.deeds[race + 1].time;
            return isOnAMap(win) || win.wonAt < start.time || isOfTheNext;
        });
        if (wins.size() >= length) followARace(story, int(race) + 1, start, std::span(wins).first(length));
    }
}

const Kind RACE{"RE", followTheRegatta, watchTheStart, "RACE_EVENT"};

}  // namespace
}  // namespace journey
