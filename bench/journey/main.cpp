// Plays the real game from a first start, day by day on the virtual clock, and prints how each day went. It
// fails where the player finds no way on, and at anything that the log complains of.
#include "Traveller.h"

#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/collections/CollectibleManager.h"
#include "features/story/Narrative.h"
#include "services/player/User.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>
#include <iostream>

namespace {

using game::Singleton;
using rt::Value;

constexpr const char* USAGE = "usage: journey [--days N] [--seed N] [--live] [--json] [--pictures FOLDER]\n";

constexpr rt::Milliseconds FIRST_MORNING = 1'798'444'800'000;  // of a fortnight: 28 December 2026

struct Options {
    int days = 30;
    std::uint64_t seed = 1;
    bool live = false;  // with the server's calendar, from its first day
    bool json = false;
    std::string pictures;
};

std::optional<Options> readOptions(std::span<char*> words) {
    Options options;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const std::string_view option = *word;
        if (option == "--json")
            options.json = true;
        else if (option == "--live")
            options.live = true;
        else if (++word == words.end())
            return std::nullopt;
        else if (option == "--days")
            options.days = Value(*word).toInt();
        else if (option == "--seed")
            options.seed = std::uint64_t(Value(*word).toInt64());
        else if (option == "--pictures")
            options.pictures = *word;
        else
            return std::nullopt;
    }
    return options.days > 0 ? std::optional(options) : std::nullopt;
}

int boostersHeld() {
    int count = 0;
    for (const Value& kinds : {Singleton::user().gameBoosters(), Singleton::user().pregameBoosters()})
        for (const auto& [name, held] : kinds.members()) count += held.toInt();
    return count;
}

int stickersOwned() {
    return int(std::ranges::count(Singleton::stickerManager().getStickersUnlocked(), false,
                                  &game::StickerDef::isHolo));
}

int componentsOwned() {
    int count = 0;
    for (const auto& [id, component] : Singleton::collectibleManager().components())
        count += game::CollectibleManager::hasComponent(component);
    return count;
}

int beatsBought(const auto& seasons) {
    int count = 0;
    for (const auto& season : seasons)
        for (const game::NarrativeEpisode& episode : season->episodes)
            for (const game::NarrativeScene& scene : episode.scenes)
                for (const int part : scene.ctaIndexes)
                    count += scene.isStarted() && part <= scene.currentPartId();
    return count;
}

Value reportOf(int number, const journey::Day& day) {
    const game::User& user = Singleton::user();
    return Value::object(
        {{"day", number},
         {"level", user.unlockedLevelId()},
         {"wins", day.wins},
         {"tries", day.tries},
         {"continues", day.continues},
         {"coinsEarned", day.coinsEarned},
         {"coins", user.getCurrencyBalance("coins")},
         {"gems", user.getCurrencyBalance("uranium")},
         {"stars", user.getCurrencyBalance("stars")},
         {"boostersUsed", day.boostersUsed},
         {"boosters", boostersHeld()},
         {"chests", day.chests},
         {"videos", day.videos},
         {"album", stickersOwned()},
         {"components", componentsOwned()},
         {"storyBeats", beatsBought(Singleton::narrativeManager().seasons())},
         {"specialBeats", beatsBought(Singleton::seasonalNarrativeManager().seasonalSeasons())},
         {"mostUnasked", day.mostUnaskedAtOneArrival},
         {"unaskedPopups", rt::writeRecord(day.unaskedPopups)}});
}

void print(const Value& report) {
    for (const auto& [name, value] : report.members()) std::cout << name << " " << rt::toJson(value) << "  ";
    std::cout << std::endl;
}

}  // namespace

int main(int argc, char** argv) {
    const std::optional<Options> options = readOptions(std::span(argv, std::size_t(argc)).subspan(1));
    if (!options) return std::cerr << USAGE, 2;
    testing::InitGoogleTest();

    Value days = Value::array();
    try {
        test::GroundOptions ground{.seed = options->seed, .live = options->live};
        if (options->live) ground.now = FIRST_MORNING;
        journey::Traveller player(ground, options->pictures);
        if (options->live) player.server().offerCampaigns();
        for (int number = 1; number <= options->days && !player.hasRunOutOfLevels(); ++number) {
            if (number > 1) player.sleep();
            days.add(reportOf(number, player.liveADay()));
            if (!options->json) print(days[days.size() - 1]);
        }
    } catch (const std::runtime_error& error) {
        std::cerr << "journey: day " << days.size() + 1 << ", " << error.what() << "\n";
        return 1;
    }
    if (options->json) std::cout << rt::toJson(days, rt::JsonLayout::Pretty) << "\n";
    return testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed();
}
