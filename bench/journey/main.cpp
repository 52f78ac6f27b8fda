// Plays the real game from a first start, day by day on the virtual clock, and prints how each day went. It
// fails if the player gets stuck, and at any complaint in the log.
#include "SmallChild.h"
#include "Traveller.h"
#include "Turns.h"
#include "support/Possessions.h"

#include "data/formats/Json.h"
#include "services/player/User.h"
#include "support/TestServer.h"

#include <fstream>
#include <gtest/gtest.h>
#include <iostream>
#include <malloc.h>
#include <sqlite3.h>
#include <unistd.h>

namespace {

using game::Singleton;
using rt::Value;

constexpr const char* USAGE =
    "usage: journey [--days N] [--seed N] [--level N] [--live] [--json] [--pictures FOLDER]\n"
    "               [--from N]    begins on that day of the calendar's fortnight\n"
    "               [--frames]    prints what a frame costs, popup by popup\n"
    "               [--weak]      plays worse, and pays for moves more carelessly\n"
    "               [--saver]     spends neither coins nor boosters\n"
    "               [--spender]   spends everything, and plays badly\n"
    "               [--all-events]  also plays the events to which no button of the game leads, such as\n"
    "                             Firefly Jar\n"
    "               [--wins N]    plays until N levels are won each day (10)\n"
    "               [--every N]   plays on every Nth day only\n"
    "               [--diary FILE]  writes all texts, screen by screen, and the buttons that were tapped,\n"
    "                             in the language of LANG\n"
    "               [--open]      leaves the game in the background at night instead of closing it\n"
    "               [--trouble]   uses a server that lies, stalls and is down for days\n"
    "               [--storage FOLDER]  keeps the saved game there, where shot can continue it, and the\n"
    "                             server's records, for hollowmere-server --data FOLDER log\n"
    "               [--kills N]   kills the game after N of a hundred taps\n"
    "               [--absences N]  closes or kills the game after N of a thousand taps, for an hour\n"
    "                             to ten days\n"
    "               [--travellers N]  lets N players share one server; the second saves in FOLDER/2\n"
    "               [--losses N]  loses the save N times, and restores it from the server\n"
    "                             (not with --trouble)\n"
    "               [--restless MINUTES]  lets a small child tap at random first, each morning\n";

constexpr rt::Milliseconds FIRST_MORNING = 1'798'444'800'000;  // 28 December 2026, day 1 of the calendar
constexpr rt::Milliseconds DAY = 86'400'000;

struct Options {
    int days = 30;
    int level = 1;  // the player who begins at a later level owns nothing yet
    std::uint64_t seed = 1;
    journey::Hardships hardships;
    journey::Nature nature;
    bool live = false;  // with the server's calendar
    int from = 1;       // the day of the calendar's fortnight on which the journey begins
    int losses = 0;     // how often the save is lost
    int every = 1;      // days from one session to the next
    int travellers = 1;
    bool json = false;
    bool frames = false;
    std::string pictures, storage, diary;
};

std::optional<Options> readOptions(std::span<char*> words) {
    Options options;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const std::string_view option = *word;
        if (option == "--json")
            options.json = true;
        else if (option == "--frames")
            options.frames = true;
        else if (option == "--live")
            options.live = true;
        else if (option == "--weak")
            options.nature.careful = 0.4, options.nature.counts = false;
        else if (option == "--saver")
            options.nature.saves = true;
        else if (option == "--spender")
            options.nature.careful = 0.2, options.nature.counts = false, options.nature.spends = true;
        else if (option == "--open")
            options.nature.leavesItOpen = true;
        else if (option == "--all-events")
            options.nature.isSentEverywhere = true;
        else if (option == "--trouble")
            options.hardships.trouble = true;
        else if (++word == words.end())
            return std::nullopt;
        else if (option == "--days")
            options.days = Value(*word).toInt();
        else if (option == "--wins")
            options.nature.winsADay = Value(*word).toInt();
        else if (option == "--every")
            options.every = std::max(1, Value(*word).toInt());
        else if (option == "--diary")
            options.diary = *word;
        else if (option == "--seed")
            options.seed = std::uint64_t(Value(*word).toInt64());
        else if (option == "--level")
            options.level = Value(*word).toInt();
        else if (option == "--from")
            options.from = Value(*word).toInt();
        else if (option == "--kills")
            options.hardships.killsPerTap = Value(*word).toDouble() / 100;
        else if (option == "--absences")
            options.hardships.absencesPerTap = Value(*word).toDouble() / 1000;
        else if (option == "--travellers")
            options.travellers = Value(*word).toInt();
        else if (option == "--losses")
            options.losses = Value(*word).toInt();
        else if (option == "--restless")
            options.hardships.restlessMinutes = Value(*word).toDouble();
        else if (option == "--pictures")
            options.pictures = *word;
        else if (option == "--storage")
            options.storage = *word;
        else
            return std::nullopt;
    }
    const bool hasTwoWhoStopTheServer = options.losses > 0 && options.hardships.trouble;
    return options.days > 0 && !hasTwoWhoStopTheServer ? std::optional(options) : std::nullopt;
}

// Each of several travellers has a seed and folders of their own.
Options optionsOf(int traveller, Options options) {
    if (options.travellers == 1) return options;
    const std::string number = std::to_string(traveller);
    options.seed += std::uint64_t(traveller - 1);
    for (std::string* folder : {&options.storage, &options.pictures})
        if (!folder->empty()) folder->append("/").append(number);
    if (!options.diary.empty()) options.diary.append("-").append(number);
    return options;
}

int residentMegabytes() {
    std::ifstream memory("/proc/self/statm");
    long pages = 0, resident = 0;
    memory >> pages >> resident;
    return int(resident * sysconf(_SC_PAGESIZE) >> 20);
}

// The memory that the game itself uses, without the server's records. It must not grow from day to day.
double heldMegabytes() {
    const struct mallinfo2 heap = mallinfo2();
    const double bytes = double(heap.uordblks + heap.hblkhd) - double(sqlite3_memory_used());
    return std::round(bytes / (1 << 20) * 10) / 10;
}

Value reportOf(int number, const journey::Day& day) {
    Value report = Value::object({{"day", number},
                                  {"level", Singleton::user().unlockedLevelId()},
                                  {"wins", day.wins},
                                  {"tries", day.tries},
                                  {"continues", day.continues},
                                  {"coinsEarned", day.coinsEarned}});
    for (const Value owned = test::possessions(); const auto& [name, count] : owned.members())
        report.set(name, count);
    report.set("coinsAt", rt::writeRecord(day.coinsAt));
    report.set("coinsFrom", rt::writeRecord(day.coinsFrom));
    report.set("gemsFrom", rt::writeRecord(day.gemsFrom));
    report.set("boostersFrom", rt::writeRecord(day.boostersFrom));
    report.set("boostersUsed", day.boostersUsed);
    report.set("chests", day.chests);
    report.set("videos", day.videos);
    if (day.kills > 0) report.set("kills", day.kills);
    if (day.absences > 0) report.set("absences", day.absences);
    if (day.misdeeds > 0) report.set("misdeeds", day.misdeeds);
    if (day.isServerAway) report.set("isServerAway", true);
    report.set("megabytes", residentMegabytes());
    report.set("megabytesHeld", heldMegabytes());
    report.set("objects", std::int64_t(rt::liveObjects()));
    report.set("mostUnasked", day.mostUnaskedAtOneArrival);
    report.set("unaskedPopups", rt::writeRecord(day.unaskedPopups));
    report.set("met", rt::writeRecord(day.met));
    return report;
}

void print(const std::string& name, const Value& report) {
    if (name != "journey") std::cout << name << "  ";
    for (const auto& [name, value] : report.members()) std::cout << name << " " << rt::toJson(value) << "  ";
    std::cout << std::endl;
}

}  // namespace

int main(int argc, char** argv) {
    std::optional<Options> options = readOptions(std::span(argv, std::size_t(argc)).subspan(1));
    if (!options) return std::cerr << USAGE, 2;
    journey::Turns turns(options->travellers);
    if (turns.hasTravellers()) return turns.lead(options->storage);
    options = optionsOf(turns.number(), *options);
    const std::string name =
        options->travellers == 1 ? "journey" : "traveller " + std::to_string(turns.number());
    testing::InitGoogleTest();

    Value days = Value::array();
    bool agrees = true;  // true if all that was earned was paid
    try {
        test::GroundOptions ground{
            .storageFolder = options->storage, .seed = options->seed, .live = options->live};
        if (options->live) ground.now = FIRST_MORNING + (options->from - 1) * DAY;
        journey::Traveller player(ground, options->pictures, options->hardships, options->nature);
        turns.await(player.server());
        if (options->live) player.server().offerCampaigns();
        if (options->losses > 0) player.closeTheAccount();
        if (options->frames) player.frames.emplace(player);
        if (!options->diary.empty()) player.diary.emplace(player, options->diary);
        if (options->level > 1) player.toHub(options->level);
        journey::SmallChild child(player, options->seed);
        for (int number = 1; number <= options->days; number += options->every) {
            const bool isTheLast = number + options->every > options->days;
            if (number > 1) turns.await(player.server()), player.sleep(options->every);
            if (isTheLast) player.makePeace();  // what is owed must be paid by the evening
            if (player.diary) player.diary->beginADay(number);
            child.play(options->hardships.restlessMinutes);
            const int visits = (options->days - 1) / options->every + 1,
                      visit = (number - 1) / options->every;
            player.lostSave.expect((visit + 1) * options->losses / visits - visit * options->losses / visits);
            const journey::Day& day = player.liveADay();
            if (isTheLast) player.lostSave.settle(player);
            turns.pass(player.server(), day.contests);
            days.add(reportOf(number, day));
            if (!options->json) print(name, days[days.size() - 1]);
            for (const std::string& difference : player.today.differences) {
                std::cerr << name << ": day " << number << ", " << difference << "\n";
                agrees = false;
            }
        }
        if (!options->storage.empty()) player.server().keepIn(options->storage);
        if (player.lettersOwed() > 0) throw std::runtime_error("a letter with coins never came");
        if (options->losses > 0)
            std::cerr << "lost saves: " << rt::toJson(rt::writeRecord(player.lostSave.account())) << "\n";
        if (player.frames) test::FrameBook::print(player.frames->places, 20);
        if (options->live) std::cerr << "prizes paid, of those earned: " << player.prizes() << "\n";
        std::cerr << "never met: " << rt::toJson(rt::writeRecord(player.missed())) << "\n";
    } catch (const std::runtime_error& error) {
        std::cerr << name << ": day " << days.size() + 1 << ", " << error.what() << "\n";
        return 1;
    }
    if (options->json) std::cout << rt::toJson(days, rt::JsonLayout::Pretty) << "\n";
    return !agrees || testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed();
}
