/*
 * Sets customers, boss and runner on a stage beside a board that has no graphics, and checks that
 * they keep up with the game. A test describes a level, and `startLevel` loads it, shows the cast
 * and starts the board. From then on `wait` lets time pass for the cast, while `move` and
 * `playToTheEnd` drive the board, so a test chooses how far the cast lags behind. Results are read
 * from names of animation states, texts on the stage and the `fanfare` flag. Several tests start
 * many levels in a row on the same fixture and singletons.
 */
#include "ui/cast/LevelCast.h"

#include "board/definitions/LevelPlan.h"
#include "board/objectives/orders/Customer.h"
#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "runtime/text/TextField.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/DevicePerformanceCapabilities.h"
#include "services/texts/FontsManager.h"
#include "support/Ground.h"
#include "support/ModeLevels.h"
#include "ui/boardview/GameView.h"
#include "ui/cast/boss/BossBattleUIElement.h"
#include "ui/cast/boss/BossView.h"
#include "ui/cast/customers/CustomerView.h"
#include "ui/cast/customers/SpeechBubble.h"
#include "ui/cast/fanfare/AbstractFanfareView.h"
#include "ui/cast/runner/KRZDView.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/Ribbon.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::Value;
using testing::ElementsAre;
using testing::IsEmpty;

// One customer's wish. `levelOf` turns the list into goals in the same order, so the first order
// is goal 0 and belongs to `customer(1)`.
struct Order {
    const char* armature;
    const char* color;
    int amount;
};

// The cast over a board without graphics. As its pieces need no time to move, the board runs as far ahead of
// the cast as possible.
struct Cast : testing::Test, BoardListener {
    // With `Missing`, the cast's own assets are not requested, and the level has to work all the
    // same.
    enum class Art { Loaded, Missing };

    void SetUp() override {
        Singleton::gameConfig().language = "en-US";
        Singleton::bootstrapConfig().init();
        BaseAssetLoader& loader = Singleton::assetLoader();
        loader.enqueueFonts();
        loader.enqueueParticles();
        loader.enqueuePermanentScenes({"perm", "game", "mode_boss_battle", SpeechBubble::LAYOUT_NAME.text()});
        // Carries out the requests queued above. The fonts and the particle presets are set up
        // after it, since they need the loaded files.
        Singleton::assetManager().loadQueueAtOnce();
        Singleton::fontsManager().init();
        Singleton::particleEffects().parsePresets();
        // Without this, `onPlayFanfare` would not be called and `fanfare` would stay false.
        listenTo(game.bus());
    }

    static Value levelOf(const std::vector<Order>& orders, int moves) {
        Value level = rt::parseJson(R"({"numericId": 1, "mode": "order_fulfillment", "width": 7, "height": 6,
            "colors": {"red": 1, "green": 1, "blue": 1, "yellow": 1}, "scores": [1, 2, 3],
            "object_db": [{"type": "match_object", "id": "match_object_any", "color": "any"},
                          {"type": "spawner", "id": "spawner", "data": {}}]})");
        for (int x = 0; x < 7; ++x) {
            level.set({"layers", "18", std::to_string(x).append("_5")}, 1);
            for (int y = 0; y < 6; ++y)
                level.set({"objects", std::to_string(x).append("_") + std::to_string(y)}, 0);
        }
        Value goals = Value::array();
        for (const auto& [armature, color, amount] : orders)
            goals.add(Value::object({{"type", "customer"},
                                     {"object_type", "match_object"},
                                     {"color", color},
                                     {"value", amount},
                                     {"armature", armature}}));
        return level.set("goals", goals)
            .set("limit", Value::array({Value::object({{"type", "move"}, {"value", moves}})}));
    }

    // The default of 200 moves is plenty for small orders, so a test runs out of moves just when
    // it asks for few moves or large orders.
    void start(const std::vector<Order>& orders, int moves = 200, Art art = Art::Loaded,
               std::uint64_t seed = 1) {
        startLevel(levelOf(orders, moves), art, seed);
    }

    void startLevel(const Value& level, Art art, std::uint64_t seed) {
        const auto config = std::make_shared<const BoardConfig>(
            BootstrapConfig::getConfig("GameObjectConfig"), BootstrapConfig::getConfig("GameBoardConfig"));
        const auto plan = LevelPlan::of(level, config);
        cast = rt::make<LevelCast>(plan);
        // Drops the rigs of the level before. Otherwise a level with `Art::Missing` that follows
        // one with `Art::Loaded` would still find them.
        Singleton::skeletonAnimationManager().unloadAllArmatures();
        if (art == Art::Loaded) cast->enqueueAssets();
        Singleton::assetManager().loadQueueAtOnce();
        Singleton::skeletonAnimationManager().processLoadedSkeletons();

        // A test may start several levels, and the fanfare of an earlier one must not count for
        // this one.
        fanfare = false;
        game.loadLevel(plan, {.seed = seed, .ceremonies = true});
        cells.setPosition(80, 500);
        // Customers come in at x = 760 and stand at 112, 322 or 532. The cast is shown before the
        // board starts, so it is in place for the first move.
        cast->show(game.board(), cells, layers, {{760, 392}, {{{112, 392}, {322, 392}, {532, 392}}}});
        game.board().start();
        game.advanceTime();
        bus().send(NotificationType::START_GAME_SLIDER_END);
    }

    // Time passes only for the cast. Called without an argument, `advanceTime` lets the board play on, but
    // does not count the time for which the board waits. So it never gives up waiting for the cast.
    void wait(double seconds) {
        // Goes in steps of 0.05 s, and the board may go on after each one, so it answers the cast
        // with little delay. Zero or less does nothing at all.
        for (; seconds > 0; seconds -= 0.05) {
            ground.wait(0.05);
            game.advanceTime();
        }
    }
    // Asks before the first step, so a condition that already holds costs no time. After the limit
    // it asks once more and returns that answer, which lets a caller assert on it.
    bool waitUntil(const std::function<bool()>& condition, double seconds = 30) {
        for (; seconds > 0 && !condition(); seconds -= 0.05) wait(0.05);
        return condition();
    }
    // The suggested swipe is used unchecked, so the board must have a possible move and be ready
    // for one. `chance` has a fixed seed, which keeps the choice repeatable.
    void move() {
        game.board().swipe(*game.board().boardMoveMaker().getAIMove(chance));
        game.advanceTime();
    }
    // Ends when the level is won or the moves are used up. With 0 seconds between the moves, the
    // cast gets no time at all and has the whole game still to act out afterwards.
    void playToTheEnd(double secondsBetweenMoves) {
        while (game.matchManager().playing()) {
            move();
            wait(secondsBetweenMoves);
        }
    }

    // Counts from 1. Null once the customer has left, which many tests use as their check.
    // `playing` and `land` follow the pointer unchecked, so they need him to be there.
    CustomerView* customer(int number) {
        return layers.customers.find<CustomerView>("customer_" + std::to_string(number));
    }
    std::string playing(int number) { return customer(number)->armature()->lastStateName().text(); }
    // The 1 is not the customer's number. A customer who is alone has this glass, but among three
    // it belongs to the second, who stands in the middle.
    std::string glass() { return layers.topUI.find<rt::Armature>("customerGlass1")->lastStateName().text(); }
    // Tells the customer directly that pieces have arrived, without a move on the board. That
    // gives a test exact control over how many he gets and when.
    void land(int pieces) {
        for (; pieces > 0; --pieces) customer(1)->animateObjectCollected(nullptr);
    }
    // Waits until the first customer has left, but at most 400 frames. Returns the animations that he began.
    std::vector<std::string> performance() {
        // The state he is in at the start is kept for comparison and left out of the result, so a
        // customer who does nothing new yields an empty list. Going frame by frame catches short
        // states too, and the board stands still meanwhile.
        std::vector<std::string> states{playing(1)};
        for (int frame = 0; frame < 400 && customer(1); ++frame) {
            if (playing(1) != states.back()) states.push_back(playing(1));
            ground.wait(rt::Runtime::FRAME_SECONDS);
        }
        return {states.begin() + 1, states.end()};
    }
    int thingsOnScreen() {
        return layers.customers.numChildren() + layers.front.numChildren() + layers.topUI.numChildren() +
               layers.effects.numChildren();
    }
    void onPlayFanfare() override { fanfare = true; }

    test::Ground ground;
    // Members are made in the order of their declaration. `ground` must therefore come before the
    // layers, which are added to its stage, and the cast, declared after them and the game, is
    // released before them.
    rt::Container& layer() { return ground.stage().add<rt::Container>(); }
    rt::Container& cells = layer();
    CastLayers layers{layer(), layer(), layer(), layer()};
    GameController game;
    rt::Ref<LevelCast> cast;
    rt::Random chance{3};
    bool fanfare = false;
};

TEST_F(Cast, three_customers_walk_in_from_right_to_left_and_show_their_orders) {
    start({{"orlo", "red", 8}, {"bibbo", "green", 12}, {"vessa", "blue", 5}, {"rasko", "yellow", 9}});
    wait(0.4);
    EXPECT_THAT(ground.texts(), IsEmpty());
    wait(0.3);
    // Only 0.7 s have passed, yet the third customer has set out as well: they do not wait for one
    // another.
    for (const int number : {1, 2, 3}) EXPECT_LT(customer(number)->x(), 760) << "they come together";
    wait(2.6);

    EXPECT_THAT(ground.texts(), testing::UnorderedElementsAre("8", "12", "5"));
    EXPECT_EQ(customer(1)->x(), 532);
    EXPECT_EQ(customer(3)->x(), 112);
    EXPECT_NEAR(cast->getObjectiveGlobalPoint(1)->x, ground.find("customerGlass1")->globalBounds().center().x,
                2);
    // Objectives count from 0, so 3 is the fourth order. There are three places, so that customer
    // is still queueing and has no point to fly to.
    EXPECT_FALSE(cast->getObjectiveGlobalPoint(3));
    EXPECT_FALSE(ground.shows("customer_4"));
}

TEST_F(Cast, a_customer_drinks_three_glasses_and_leaves) {
    start({{"orlo", "red", 20}});
    wait(3);
    std::vector<std::string> levels;
    for (int piece = 0; piece < 6; ++piece) {
        land(1);
        levels.push_back(glass());
    }
    // The first of three glasses for 20 pieces holds 6, and the level is rounded down to a
    // quarter: 1 of 6 is still idle, 2 of 6 is 25, 3 and 4 of 6 are 50, 5 of 6 is 75.
    EXPECT_THAT(levels, ElementsAre("glass_red_idle", "glass_red_25", "glass_red_50", "glass_red_50",
                                    "glass_red_75", "glass_red_100"));
    land(2);
    EXPECT_EQ(glass(), "glass_red_100");
    EXPECT_THAT(performance(), ElementsAre("sober-drink1", "drink1", "drink1-dizzy1", "dizzy1_loop"));
    // Eight pieces have landed and the first glass took 6. The other 2 are already in the second
    // glass, a third of it, which shows as 25. The bubble counts all eight: 20 - 8 = 12.
    EXPECT_EQ(glass(), "glass_red_25");
    EXPECT_EQ(ground.textOf("speechBubble_1"), "12");

    // With the 2 pieces already there, these 4 fill the second glass. The 8 still missing then
    // complete the order, so he leaves after the third drink.
    land(4);
    EXPECT_THAT(performance(), ElementsAre("dizzy1-drink2", "drink2", "drink2-dizzy2", "dizzy2_loop"));
    land(8);
    EXPECT_THAT(performance(), ElementsAre("dizzy2-drink3", "drink3", "exit"));
    EXPECT_FALSE(customer(1));
    EXPECT_EQ(layers.topUI.numChildren() + layers.front.numChildren(), 0);
}

TEST_F(Cast, a_served_customer_leaves_whatever_he_was_doing) {
    for (const char* armature : {"orlo", "vessa", "bibbo_path"}) {
        for (const rt::Name mood : {REACT_RAINBOW, REACT_NERVOUS, REACT_FAILED_LEVEL}) {
            for (double servedAt = 0.6; servedAt < 4.5; servedAt += 0.2) {
                start({{armature, "red", 3}});
                // The two waits add up to `servedAt`, with the mood 0.3 s after the middle. For
                // 1.0 he reacts at 0.8 s and gets his last pieces at 1.0 s. Starting at 0.6 keeps
                // the second wait from being negative.
                wait(servedAt / 2 + 0.3);
                land(1);
                customer(1)->react(mood);
                wait(servedAt / 2 - 0.3);
                land(2);
                // Eight seconds is less than the fifteen after which a stuck customer is taken
                // away, so that rescue cannot hide a hang. The message is built only on failure,
                // when he is still there to be asked.
                ASSERT_TRUE(waitUntil([&] { return !customer(1); }, 8))
                    << armature << " hangs in " << customer(1)->currentState() << " when served at "
                    << servedAt;
            }
        }
    }
}

TEST_F(Cast, every_state_that_a_customer_plays_is_in_his_rig) {
    for (const char* armature : {"bibbo", "zelvin", "bibbo_path"}) {
        for (int round = 0; round < 12; ++round) {
            start({{armature, "red", 10}});
            wait(1);
            while (customer(1)) {
                ASSERT_TRUE(customer(1)->armature()->hasState(rt::Name::of(playing(1)))) << playing(1);
                // Rolled 20 times per second of the cast's time. At 0.02 a piece lands about every
                // 2.5 s, so ten pieces take some 25 s and leave room for many moods in between.
                if (chance.chance(0.03))
                    customer(1)->react(chance.pick(
                        std::array{REACT_RAINBOW, REACT_NERVOUS, REACT_FAILED_LEVEL, REACT_KEEP_PLAYING}));
                if (chance.chance(0.02)) land(1);
                wait(0.05);
            }
        }
    }
}

TEST_F(Cast, a_won_level_gets_its_fanfare_at_any_pace_of_play_and_also_without_art) {
    std::uint64_t seed = 0;
    for (const Art art : {Art::Loaded, Art::Missing}) {
        // At pace 0 the game is over before the first customer has taken a step. At 2 s the cast
        // can act between the moves.
        for (const double pace : {0.0, 0.3, 2.0}) {
            start({{"orlo", "red", 1},
                   {"vessa", "green", 7},
                   {"nobody", "blue", 2},
                   {"bibbo", "red", 9},
                   {"zelvin", "yellow", 3},
                   {"rasko", "green", 4}},
                  200, art, ++seed);
            playToTheEnd(pace);
            ASSERT_TRUE(waitUntil([&] { return fanfare; })) << "at a move every " << pace << " s";
            wait(3);
            EXPECT_EQ(cast->fanfareView()->armature()->lastStateName(), rt::Name("dance_loop"));
        }
    }
}

TEST_F(Cast, fruit_for_a_customer_who_is_still_queueing_waits_for_him) {
    // The orders of 99 keep the second and third customer in their places, so the fourth can come
    // in only when the first is served.
    start({{"orlo", "red", 3}, {"bibbo", "green", 99}, {"rasko", "blue", 99}, {"nubbley", "yellow", 99}});
    wait(3);
    while (game.board().goals[3].current < 4) move();
    EXPECT_FALSE(ground.shows("customer_4"));

    // The moves took no time for the cast, so the fourth customer comes in only now. The pieces
    // already collected for him must still be in flight when he arrives.
    ASSERT_TRUE(waitUntil([&] { return customer(4)->hasArrived(); }));
    EXPECT_FALSE(customer(1));
    EXPECT_TRUE(ground.shows("collectShot"));
    wait(4);
    EXPECT_FALSE(ground.shows("collectShot"));
    // Once the shots have landed, the bubbles must agree with the board, so no piece was lost or
    // counted twice while waiting.
    for (int number = 2; number <= 4; ++number)
        EXPECT_EQ(ground.textOf("speechBubble_" + std::to_string(number)),
                  std::to_string(game.board().goals[number - 1].left()));
}

TEST_F(Cast, customers_sulk_when_the_moves_run_out_cheer_up_with_more_and_go_home_after_a_loss) {
    // Three moves cannot fill orders of 99, so the loss is certain.
    start({{"orlo", "red", 99}, {"vessa", "green", 99}}, 3);
    wait(3);
    playToTheEnd(0);
    wait(8);
    EXPECT_THAT((std::array{playing(1), playing(2)}), testing::Each(testing::StartsWith("lose_")));

    game.matchManager().keepPlaying(5);
    wait(2);
    EXPECT_THAT((std::array{playing(1), playing(2)}), testing::Each(testing::EndsWith("_loop")));

    playToTheEnd(0);
    cast->sendCustomersHome();
    wait(0.1);
    EXPECT_THAT((std::array{playing(1), playing(2)}), testing::Each("lose_exit"));
    wait(4);
    // His right edge is beyond the left side of the stage. He is out of sight but still in the
    // layer, unlike a served customer, who is removed.
    EXPECT_LT(customer(1)->armature()->globalBounds().right(), 0);
    EXPECT_TRUE(ground.shows("speechBubble_1")) << "the unfilled order stays";
    EXPECT_FALSE(fanfare);
}

TEST_F(Cast, no_drink_keeps_the_last_pieces_of_an_order_waiting) {
    start({{"orlo", "red", 10}});
    wait(3);
    customer(1)->expectLastPieces();
    // Seven of ten pieces would otherwise be enough for a drink. After `expectLastPieces` he holds
    // back, and the last 3 lead to a single drink and his exit.
    land(7);
    EXPECT_THAT(performance(), IsEmpty());
    land(3);
    EXPECT_THAT(performance(), ElementsAre("sober-drink1", "drink1", "exit"));
}

TEST_F(Cast, a_served_customer_who_is_stuck_is_taken_away_after_fifteen_seconds) {
    start({{"orlo", "red", 2}});
    wait(3);
    // A frozen armature does not reach the end of any animation, so only the time limit can take
    // him away.
    customer(1)->armature()->setTimeScale(0);
    land(2);
    // The two checks stand at 14.5 s and 15.5 s after the last piece, on either side of the limit.
    wait(14.5);
    EXPECT_TRUE(customer(1));
    wait(1);
    EXPECT_FALSE(customer(1) || ground.shows("speechBubble_1"));
}

TEST_F(Cast, the_third_tap_makes_a_customer_jump) {
    start({{"orlo", "red", 9}});
    wait(3);
    for (const char* expected : {"sober_loop", "sober_loop", "happy_sober"}) {
        // A lone customer stands in the middle place, at x = 322, so the tap hits him.
        ground.tap(rt::Point{322, 280});
        wait(0.1);
        EXPECT_EQ(playing(1), expected);
    }
}

TEST_F(Cast, only_the_bubble_that_is_named_pulses) {
    start({{"orlo", "red", 9}, {"bibbo", "green", 9}});
    wait(4);
    bus().send(NotificationType::PULSE_SPEECH_BUBBLE, Value::object({{"customerNumber", 2}}));
    wait(0.5);
    EXPECT_EQ(ground.find("speechBubble_1")->scale(), 1);
    EXPECT_GT(ground.find("speechBubble_2")->scale(), 1.3);
    // Names no customer, yet it must stop the pulse and bring the bubble back to its normal size.
    bus().send(NotificationType::STOP_PULSE_SPEECH_BUBBLE);
    wait(0.2);
    EXPECT_EQ(ground.find("speechBubble_2")->scale(), 1);
}

TEST_F(Cast, nothing_of_a_level_lives_on_into_the_next) {
    const std::vector<Order> orders{
        {"orlo", "red", 4}, {"vessa", "green", 4}, {"bibbo", "blue", 4}, {"rasko", "red", 4}};
    // The board has finished before the wait begins, so these twenty moments, from 0.2 s to 13.5
    // s, interrupt the cast at different points of its performance.
    for (double abandonedAt = 0.2; abandonedAt < 14; abandonedAt += 0.7) {
        start(orders);
        playToTheEnd(0);
        wait(abandonedAt);
        game.reset();
        ASSERT_EQ(thingsOnScreen(), 0) << "abandoned at " << abandonedAt;

        // Keeps the old cast alive while the next level runs. If it still listened or had
        // something pending, it would disturb the untouched orders or set off a fanfare below.
        const rt::Ref<LevelCast> old = cast;
        start(orders);
        wait(20);
        ASSERT_THAT(ground.texts(), ElementsAre("4", "4", "4"));
        ASSERT_FALSE(fanfare);
    }
}

// The test moves as soon as the board allows it, and keeps running out of moves. So the rival is still busy
// whenever the board tells him something.
TEST_F(Cast, a_rival_always_gives_the_board_back_with_or_without_his_art) {
    const Value oneMove = rt::parseJson(R"([{"type": "move", "value": 1}])");
    for (Value level : {test::bossLevel().set("movesToTrigger", 1), test::runnerLevel()})
        for (std::uint64_t seed = 1; seed <= 4; ++seed) {
            SCOPED_TRACE(level["mode"].toString() + " " + std::to_string(seed));
            // With one move per level, the board runs out again and again. The fourth seed plays
            // without art.
            startLevel(level.set("limit", oneMove), seed == 4 ? Art::Missing : Art::Loaded, seed);
            for (int turn = 0; turn < 200 && !game.matchManager().complete(); ++turn) {
                // This is the real check: whatever the rival is doing, the board must come to rest
                // within 10 s.
                ASSERT_TRUE(waitUntil([this] { return game.board().settled(); }, 10)) << ground.tree();
                if (game.board().interactable()) {
                    move();
                } else if (!game.matchManager().playing()) {
                    // Waits 0, 1 or 2 s before play goes on, so the rival is met at different
                    // moments. Every fourth turn grants 9 moves, the others a single one.
                    wait(turn % 3);
                    game.matchManager().keepPlaying(turn % 4 ? 1 : 9);
                    game.advanceTime();
                }
            }
            EXPECT_TRUE(waitUntil([this] { return fanfare; }, 10));
        }
}

TEST_F(Cast, the_cook_says_after_every_move_how_many_fires_still_burn) {
    startLevel(test::fireLevel(), Art::Loaded, 2);
    const auto fires = [this] {
        return std::ranges::count_if(game.board().objects(),
                                     [](const GameObject* piece) { return piece->is("fire"); });
    };
    // The cook gets 4 s here and after each move to catch up with the board before his number is
    // compared.
    wait(4);
    std::set<long> seen;
    while (fires() > 0) {
        seen.insert(fires());
        EXPECT_TRUE(ground.showsText(std::to_string(fires()))) << ground.tree();
        move();
        wait(4);
    }
    // Without this, a level whose fires go out all at once would pass after a single number.
    EXPECT_GT(seen.size(), 1u);
}

TEST_F(Cast, a_tutorial_keeps_the_callouts_of_a_duel_away_until_it_is_over) {
    startLevel(test::bossLevel(), Art::Loaded, 1);
    wait(6);
    const test::Recorder ear(NotificationType::GAME_MODE_BOSS_START);
    // Going on with play should bring up the callout. It is looked for after 0.5 s, and 3 more
    // seconds let it vanish, so the next call cannot see an old one.
    const auto callsOut = [this] {
        game.matchManager().keepPlaying(1);
        wait(0.5);
        const bool shown = ground.showsText("go!");
        wait(3);
        return shown;
    };
    bus().sendText("boss_suppressCallout", {});
    EXPECT_FALSE(callsOut());
    bus().sendText("tutorialComplete", {});
    EXPECT_TRUE(callsOut());
    // Play went on twice, but just one start was announced. The recorder was made after the
    // opening, which therefore does not count.
    EXPECT_THAT(ear.heard, testing::SizeIs(1));
}

TEST_F(Cast, a_duel_that_is_left_between_its_rounds_gives_the_particles_back) {
    // Two goals of 1 make two rounds, so there is a pause between them in which the cast can be
    // hidden.
    startLevel(test::bossLevel().set("goals", rt::parseJson(R"([{"value": 1}, {"value": 1}])")), Art::Loaded,
               1);
    move();
    ASSERT_TRUE(waitUntil([] { return !GameView::particleField().visible(); }));
    cast->hide();
    // The particle field is reached through a static method, not through this level. If it stayed
    // hidden, later levels would have to do without it.
    EXPECT_TRUE(GameView::particleField().visible());
}

TEST_F(Cast, the_sign_rattles_harder_with_each_move_until_the_runner_leaves) {
    startLevel(test::runnerLevel(), Art::Loaded, 1);
    auto& runner = *layers.customers.find<KRZDView>("runner");
    const auto sign = [this] {
        const auto* found = layers.topUI.find<rt::Armature>("runnerSign");
        return std::string(found ? found->lastStateName().text() : "gone");
    };
    std::vector<std::string> shakes;
    // Four moves before he leaves the sign is still at rest, and then each move brings the next
    // stronger shake: 3 gives 01, 2 gives 02, 1 gives 03.
    for (int movesLeft = 4; movesLeft > 0; --movesLeft) {
        runner.setBucketTelegraph(movesLeft);
        shakes.push_back(sign());
    }
    EXPECT_THAT(shakes, ElementsAre("idle", "shake_01_loop", "shake_02_loop", "shake_03_loop"));

    runner.leave();
    EXPECT_EQ(sign(), "idle");  // it stays, because it also counts the catches
}

// The chase is slowed down so much that the runner seems to be stuck.
TEST_F(Cast, a_runner_who_gets_stuck_is_sent_off_if_that_is_switched_on_and_the_level_goes_on) {
    for (const bool timeout : {false, true}) {
        // Clears the switches of the round before, so the level starts without them.
        Singleton::bootstrapConfig().store("FeaturesConfig", Value::object({}));
        // Two catches are needed, so the first one starts a chase without winning the level.
        startLevel(
            test::runnerLevel().set("goals", rt::parseJson(R"([{"object_type": "skidder", "value": 2}])")),
            Art::Loaded, 1);
        ASSERT_TRUE(waitUntil([this] { return game.board().interactable(); }));
        Singleton::bootstrapConfig().store(
            "FeaturesConfig",
            Value::object({{"krzdAnimationDuration", 5}, {"enable_krzd_view_timeout", timeout}}));
        const auto state = [this] {
            const auto* runner = layers.customers.find<ObjectiveView>("runner");
            return runner ? runner->currentState() : "gone";
        };
        while (game.board().goals[0].current == 0 && game.board().interactable()) move();
        ASSERT_TRUE(waitUntil([&] { return state() == "enter_chase"; }));

        // The limit is tested from both sides: after 2.5 s he still chases in either case, after
        // 3.5 s he is gone if the timeout is on.
        wait(2.5);
        EXPECT_EQ(state(), "enter_chase");
        wait(1);
        EXPECT_EQ(state(), timeout ? "gone" : "enter_chase");
        // Without the timeout the board goes on waiting for him. With it, the player can move
        // again.
        EXPECT_EQ(game.board().interactable(), timeout);
    }
}

TEST_F(Cast, a_weak_device_draws_no_trails_behind_what_is_collected) {
    for (const bool enabled : {true, false}) {
        Singleton::devicePerformanceCapabilities().PARTICLES_ENABLED = enabled;
        start({{"orlo", "red", 3}});
        wait(3);
        // The order is filled before the cast gets any time, so the collected pieces fly within
        // the second that is watched below.
        playToTheEnd(0);
        const auto seesATrail = [this] {
            bool seen = false;
            test::walk(layers.effects,
                       [&](rt::DisplayObject& part, int) { seen = seen || dynamic_cast<Ribbon*>(&part); });
            return seen;
        };
        // `waitUntil` returns false if no trail turns up within a second, so one line checks both
        // that trails appear and that they stay away.
        EXPECT_EQ(waitUntil(seesATrail, 1), enabled);
    }
}

TEST_F(Cast, the_meter_of_a_duel_fills_no_further_than_its_goal_and_starts_anew_each_round) {
    auto& meter = ground.stage().add<BossBattleUIElement>(8);
    const auto fill = [&] { return ground.find("_playerFill")->width() / ground.find("_barBG")->width(); };
    meter.init(3);
    EXPECT_TRUE(ground.showsText("8") && ground.showsText("1/3"));

    // Ten is more than the goal of 8. The number left must stop at 0 instead of showing -2, and
    // the bar must not grow beyond its background.
    meter.moveMeter(10);
    ground.wait(1);
    EXPECT_TRUE(ground.showsText("0"));
    EXPECT_FLOAT_EQ(fill(), 1);

    // A new round with a goal of 6, of which 2 are already reached: 4 are left, the label shows
    // round 2 of 3, and the bar is filled to 2/6.
    meter.resetForKO(6, 2, 2, 3);
    ground.wait(1);
    EXPECT_TRUE(ground.showsText("4") && ground.showsText("2/3"));
    EXPECT_NEAR(fill(), 1 / 3., 0.001);
}

}  // namespace
