#include "services/analytics/Logging.h"

#include "services/Singleton.h"
#include "services/analytics/LoggingManager.h"
#include "support/Services.h"

namespace {

using namespace game;
using testing::ElementsAre, testing::IsEmpty, testing::MatchesRegex;

TEST(Logging, a_note_bears_its_place_and_a_verbose_one_needs_its_switch) {
    test::Services game;
    Logging::logToKibana({"a", nullptr, 3});
    Logging::logToKibana({"quiet", "mVerbose", false});
    Logging::logToKibana({"100%s", "mVerbose", true});
    Logging::logToKibana({"mVerbose", true});
    const std::string place = "ZR3: LoggingTest.cpp:[0-9]+, ";
    EXPECT_THAT(game.complaints(),
                ElementsAre(MatchesRegex(place + "a, null, 3"), MatchesRegex(place + "100%s"),
                            MatchesRegex(place + "mVerbose, true")));
}

TEST(Logging, the_backend_switches_traces_on_feature_by_feature) {
    test::Services game;
    const auto traceAll = [] {
        for (const char* feature : {"quests", "pregame", "unheardOf"})
            Singleton::loggingManager().logMessage(feature, feature);
        Singleton::loggingManager().logInKibanaInfo();
    };
    game.backendSends(R"({"LoggingManagerConfig": {"quests": true, "userInfo": true}})");
    traceAll();
    game.backendSends(R"({"LoggingManagerConfig": {"enabled": true}})");
    Singleton::loggingManager().logInKibanaInfo();
    EXPECT_THAT(game.complaints(), IsEmpty());

    game.backendSends(
        R"({"LoggingManagerConfig": {"enabled": true, "quests": true, "userInfo": true, "eventsInfo": true}})");
    traceAll();
    EXPECT_THAT(
        game.complaints(),
        ElementsAre("quests", "unheardOf",
                    "\n[LoggingManager] User Info: \nUnlocked Level: 1\nPayer: false\nInfiniteLives: false\n"
                    "[LoggingManager] Active Events: \nNone\n[LoggingManager] Pending Dismiss/Claim Events: "
                    "\nNone\n"));
}

}  // namespace
