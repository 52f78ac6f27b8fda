// Prizes whose player has earned them and then closes the game, and is away until their event is over.
#include "../features/events/maps/SampleMaps.h"
#include "board/session/GameController.h"
#include "features/rewards/UnseenPrizes.h"
#include "support/Player.h"

#include <gmock/gmock.h>

using namespace game;
using namespace test;

namespace {

struct PrizeRoad : testing::Test {
    static constexpr int LEVEL = 91;

    void begin(int day, GameOptions options = {}) {
        options.ground = onDay(day);
        options.documents.insert(WITHOUT_THE_RACE.begin(), WITHOUT_THE_RACE.end());
        game.emplace(std::move(options));
        game->toHub(LEVEL);
        comeHome();
    }
    void beginBeyondTheMap(int day) {
        begin(day);
        finishTheMap();
        level = Singleton::user().unlockedLevelId();
        comeHome();
    }
    void comeHome() {
        game->wait(3);
        game->restart();
        game->toHub(level);
        closeWhatComes(*game);
    }
    const EventDef& running(std::string_view type) {
        const EventDef* event = Singleton::eventManager().getActiveEvent(type);
        if (!event) throw std::runtime_error(std::string("no event runs of the type ").append(type));
        return *event;
    }
    void press(std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) game->press(button);
    }

    void win() {
        game->waitForTheBoard();
        game->swipeOnce();
        game->waitForTheBoard();
        if (Player::board().matchManager().playing()) Player::board().matchManager().forceFanfare();
    }
    // The game is closed here and now, and opened again so many days later. Answers what home tells.
    std::vector<std::string> beAwayFor(double days) {
        game->runtime().step();
        game->kill();
        game->runtime().time().advance(days * 24 * 3600);
        game->restart();
        game->toHub(level);
        std::vector<std::string> told;
        while (game->waitToSee("FakeClaimPopup", 8)) {
            told.push_back(game->textOf("FakeClaimPopup/title"));
            game->press("FakeClaimPopup/okButton");
            closeWhatComes(*game);
        }
        closeWhatComes(*game);
        return told;
    }

    std::optional<Player> game;
    int level = LEVEL;
};

constexpr double AFTER_ITS_END = 8, FORGOTTEN = 45;

TEST_F(PrizeRoad, a_milestone_of_the_party_that_the_last_win_reached_is_paid_after_its_end) {
    for (const double days : {AFTER_ITS_END, FORGOTTEN}) {
        beginBeyondTheMap(4);
        changeProgress(running("EOC").id, R"({"collectionScore": 46, "currentProgress": 17})");
        comeHome();
        press({"nextLevelButton", "EocIntroPopup/playBtn", "EocPlayLevelPopup/button_next"});
        win();
        ASSERT_TRUE(game->waitToSee("EocLevelCompletedPopup", 90));
        const int coins = Player::coins();
        EXPECT_THAT(beAwayFor(days), testing::Contains("Lantern Party"));
        EXPECT_GE(Player::coins(), coins + 10);
        EXPECT_THAT(UnseenPrizes::all(), testing::IsEmpty());
    }
}

}  // namespace
