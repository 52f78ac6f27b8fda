/*
 * Checks the rules of a heist without its popups: doors, traps, the price of playing on, payment,
 * saving and the odds. A run goes by pick, which opens a door and gives a reward or nothing for
 * the trap, and goOn, which leads to the next floor. Loot gathers in the bounty and reaches the
 * balance through awardBounty, or when the next heist starts. Much of this is repeated after a
 * restart, since record and balance have to agree wherever the game stops.
 */
#include "features/heist/run/HeistStateManager.h"

#include "features/heist/doors/RewardSystem.h"
#include "features/heist/run/HeistKeepPlayingUtil.h"
#include "services/bus/HeistNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Heist.h"
#include "support/Kills.h"
#include "support/Services.h"

#include <gmock/gmock.h>

using namespace game;
using State = HeistStateManager::State;
using testing::ElementsAre;

namespace {

// The moment spans practically all time, so its trap chance holds for the whole test. Golden
// floors have no trap even at 100 percent.
constexpr const char* NEVER_TRAPPED =
    R"({"specialMoments": [{"startTime": 1, "endTime": 9e15, "vossbergPercentage": 0}]})";
constexpr const char* ALWAYS_TRAPPED =
    R"({"specialMoments": [{"startTime": 1, "endTime": 9e15, "vossbergPercentage": 100}]})";

struct HeistRun : testing::Test {
    HeistRun() { Singleton::lifeManager().init(5, 20, 300); }

    static HeistManager& heist() { return Singleton::heistManager(); }
    static HeistStateManager& run() { return heist().heistStateManager(); }
    static int held(std::string_view name) { return Singleton::user().getCurrencyBalance(name); }
    static void give(int amount, std::string_view name) {
        Singleton::user().addCurrency(amount, name, User::Source::Earned);
    }

    // Does not store the changes. A test that calls kill afterwards has to put them in _changes
    // too, or the cellar reopens with the defaults.
    void enter(const char* changes = "{}") {
        test::openTheCellar(changes);
        ASSERT_TRUE(heist().startHeist());
    }
    // Works only where door 0 holds no trap. If it does, the ASSERT leaves the function, which
    // also keeps the loop from turning forever.
    static void climbTo(int floor) {
        while (heist().getCurrentFloorLevel() < floor) {
            ASSERT_TRUE(run().pick(0));
            ASSERT_TRUE(run().goOn());
        }
    }
    // Closes the game after the player's save is on the disk, and starts it again a minute later.
    void kill() {
        // The short wait lets the save reach the disk. After the restart the lives and the
        // cellar's config have to be set up again, as they were for the first start.
        game.wait(0.1);
        game.restart(60);
        Singleton::lifeManager().init(5, 20, 300);
        test::openTheCellar(_changes);
    }
    const char* _changes = "{}";

    test::Services game;
};

std::vector<std::string> namesIn(const Rewards& rewards) {
    std::vector<std::string> names;
    for (const RewardDef& reward : rewards) names.push_back(reward.name);
    return names;
}

}  // namespace

TEST_F(HeistRun, goes_past_gold_to_the_last_floor_and_pays_its_loot_once) {
    enter(NEVER_TRAPPED);
    test::Recorder ear(NotificationType::HEIST_SET_GOLDEN_STATE_STATE, NotificationType::HEIST_SET_END_STATE);
    climbTo(15);
    EXPECT_EQ(run().currentState(), State::GoldenVault);
    const int coins = held("coins"), gems = held("uranium");
    ASSERT_TRUE(run().pick(3));
    EXPECT_FALSE(run().goOn());
    // One golden message each for floors 5, 10 and 15, then the end. The last floor is golden as
    // well, and goOn returns false there because nothing lies beyond it.
    EXPECT_THAT(ear.heard, ElementsAre("heistSetGoldenStateState", "heistSetGoldenStateState",
                                       "heistSetGoldenStateState", "heistSetEndState"));
    EXPECT_TRUE(heist().isWinPopupOwed() && !run().isOpen());
    EXPECT_EQ(held("coins") + held("uranium"), coins + gems);

    // Read before paying, since awardBounty empties the bounty. Coins and gems are added together
    // because the draw decides which of them the doors hold.
    const double won = heist().openBounty("coins") + heist().openBounty("uranium");
    EXPECT_GT(won, 0);
    EXPECT_FALSE(heist().awardBounty().empty());
    EXPECT_TRUE(heist().awardBounty().empty());
    EXPECT_EQ(held("coins") + held("uranium"), coins + gems + won);
}

TEST_F(HeistRun, shows_the_trap_behind_one_of_the_other_doors_but_not_on_golden_floors) {
    enter(NEVER_TRAPPED);
    for (const auto& [floor, traps] : {std::pair{1, 1}, {4, 1}, {5, 0}}) {
        climbTo(floor);
        ASSERT_TRUE(run().pick(2));
        std::set<int> doors;
        int found = 0;
        // An empty reward stands for the trap. The picked door 2 is not among the others, so three
        // doors are left.
        for (const auto& [door, reward] : run().otherDoors()) found += !reward, doors.insert(door);
        EXPECT_EQ(found, traps) << floor;
        EXPECT_THAT(doors, ElementsAre(0, 1, 3));
        run().goOn();
    }
}

TEST_F(HeistRun, comes_back_with_the_backends_copy_unless_another_is_open_here) {
    enter(NEVER_TRAPPED);
    climbTo(4);
    const Rewards loot = heist().currentBounty();
    const rt::Value copy = Singleton::gs().state();
    for (const bool hasAnother : {false, true}) {
        // Plays on past the copied state, ends the run and wipes the whole record, so that
        // whatever stands open afterwards comes from the copy or from the new run. A new run is on
        // floor 1 with no loot, which tells the two apart.
        run().pick(1);
        run().goOn();
        run().leaveWithLoot();
        heist().awardBounty();
        Singleton::gs().edit(rt::Value::Path(), rt::Value::object());
        if (hasAnother) {
            ASSERT_TRUE(heist().startHeist());
        }
        Singleton::user().onStateRecovered(copy);
        EXPECT_TRUE(run().isOpen());
        EXPECT_EQ(heist().getCurrentFloorLevel(), hasAnother ? 1 : 4);
        EXPECT_EQ(heist().currentBounty(), hasAnother ? Rewards() : loot);
    }
}

TEST_F(HeistRun, is_saved_before_a_door_opens) {
    _changes = NEVER_TRAPPED;
    enter(_changes);
    climbTo(4);
    // The pick alone is followed by the kill, without goOn. The run still comes back on floor 5
    // with the loot of floor 4, so a pick saves the step upward along with the reward.
    run().pick(1);
    const Rewards loot = heist().currentBounty();
    kill();
    EXPECT_EQ(heist().getCurrentFloorLevel(), 5);
    EXPECT_EQ(run().currentState(), State::GoldenVault);
    EXPECT_EQ(heist().currentBounty(), loot);

    climbTo(14);
    run().pick(1);
    kill();
    EXPECT_TRUE(run().isOpen()) << "the floor below the last does not end the run";
    // This is the pick on floor 15. It closes the run by itself, so after the kill only the prize
    // is still owed.
    run().pick(1);
    kill();
    EXPECT_TRUE(heist().isWinPopupOwed() && !run().isOpen());
    EXPECT_FALSE(heist().lostLastVault());
    heist().awardBounty();
    kill();
    EXPECT_FALSE(heist().isWinPopupOwed());
    EXPECT_THAT(heist().currentBounty(), testing::IsEmpty());
}

TEST_F(HeistRun, does_not_let_a_restart_dodge_the_trap_or_pay_for_it_twice) {
    _changes = ALWAYS_TRAPPED;
    enter(_changes);
    // Even at 100 percent the first two floors let the run through under the default config, so
    // floor 3 is the first that can catch it.
    climbTo(3);
    heist().autoPlay = true;
    EXPECT_FALSE(run().pick(2));
    EXPECT_FALSE(heist().autoPlay);
    kill();
    EXPECT_EQ(run().currentState(), State::KeepPlaying);
    EXPECT_EQ(run().doorPicked(), 2);
    EXPECT_FALSE(run().canPick(0));

    // Costs 30 of 90 coins. The kill that follows must bring back neither the coins nor the trap.
    run().keepPlaying(*run().offer());
    EXPECT_EQ(held("coins"), 60);
    kill();
    EXPECT_EQ(run().currentState(), State::PostKeepPlaying);
    EXPECT_FALSE(run().canPick(2));
    ASSERT_TRUE(run().pick(0));
    // Of four doors, door 0 is now picked and door 2 was the trap. The two that are left both hold
    // rewards, because the trap has been found already.
    EXPECT_EQ(run().otherDoors().size(), 2u);
    for (const auto& [door, reward] : run().otherDoors()) EXPECT_TRUE(reward && door != 2);
}

TEST_F(HeistRun, costs_more_each_time_it_is_played_on_and_a_refusal_leaves_the_offer) {
    enter(
        R"({"keepPlayingRecharge": 5, "keepPlayingTiersPayer": ["keep_playing_heist_1"], "avoidVossberg": [],
              "specialMoments": [{"startTime": 1, "endTime": 9e15, "vossbergPercentage": 100}]})");
    give(300, "coins");
    // The first three prices are tiers, and after them each offer adds the recharge of 5. Floors 1
    // to 4 bring four traps. Floor 5 is golden and has none, so the fifth trap waits on floor 6,
    // and its offer is left open for the refusal below.
    for (const int price : {30, 60, 90, 95, 100}) {
        if (heist().isGoldenVault()) climbTo(6);
        ASSERT_FALSE(run().pick(0));
        EXPECT_EQ(run().offer()->price(), price);
        if (price == 100) break;
        run().keepPlaying(*run().offer());
        ASSERT_TRUE(run().pick(1));
        run().goOn();
    }
    int refused = 0;
    ASSERT_TRUE(Singleton::user().spendCurrency(held("coins"), "coins"));
    // Without coins the payment stays pending until the message says that the player left the
    // purchase. Only then does the callback get its false.
    run().keepPlaying(*run().offer(), [&](bool paid) { refused += !paid; });
    test::bus().send(rt::Message<>{"purchase_item_exit_flow"});
    EXPECT_EQ(refused, 1);
    EXPECT_EQ(run().currentState(), State::KeepPlaying);

    Singleton::user().updatePayerTimeStamp();
    // The price is worked out anew each time it is asked for: the same open offer falls from 100
    // to 30 once the player counts as a payer.
    EXPECT_EQ(run().offer()->price(), 30);
    run().giveUp();
    EXPECT_TRUE(heist().lostLastVault());
    EXPECT_FALSE(heist().isWinPopupOwed());
    EXPECT_FALSE(heist().currentBounty().empty()) << "the player sees what was lost";
    EXPECT_EQ(heist().openBounty("coins"), 0);
    EXPECT_TRUE(heist().awardBounty().empty());
}

TEST_F(HeistRun, left_with_the_loot_does_not_count_the_floor_that_stands_open) {
    enter(NEVER_TRAPPED);
    climbTo(4);
    run().leaveWithLoot();
    EXPECT_EQ(heist().getCurrentFloorLevel(), 3);
    // Leaving counts only the floors that were finished, so the current floor drops to 3, while
    // the floor where the heist stopped is remembered as 4.
    EXPECT_EQ(heist().previousHeistLostInVault(), 4);
    const int coins = held("coins"), gems = held("uranium");
    const double won = heist().openBounty("coins") + heist().openBounty("uranium");
    give(1, "heist_bag");
    ASSERT_TRUE(heist().startHeist());  // a new heist first pays the loot of the last one
    EXPECT_EQ(held("coins") + held("uranium"), coins + gems + won);
    EXPECT_THAT(heist().currentBounty(), testing::IsEmpty());
}

TEST_F(HeistRun, is_free_once_a_day_and_else_takes_a_bag) {
    test::openTheCellar();
    give(1, "heist_bag");
    ASSERT_TRUE(heist().startHeist());
    EXPECT_EQ(held("heist_bag"), 1);
    // Starting while a run is open returns true and takes nothing.
    ASSERT_TRUE(heist().startHeist()) << "the open run goes on";
    EXPECT_EQ(held("heist_bag"), 1);

    constexpr double A_DAY = 20 * 3600;  // less than a day: players may come a little earlier
    run().leaveWithLoot();
    EXPECT_NEAR(heist().freeHeistTimeLeft(), A_DAY, 1);
    ASSERT_TRUE(heist().startHeist());
    EXPECT_EQ(held("heist_bag"), 0);
    run().leaveWithLoot();
    const std::string before = heistRecord().getRootObject().toString();
    EXPECT_FALSE(heist().startHeist());
    EXPECT_FALSE(run().isOpen());

    game.runtime().time().advance(A_DAY);
    EXPECT_TRUE(heist().isFreeEquipmentAvailable());
    // As if the last free heist was taken while the clock was ahead.
    test::makeTheNextFreeHeistCome(9'000'000);
    EXPECT_NEAR(heist().freeHeistTimeLeft(), A_DAY, 1);
}

TEST_F(HeistRun, draws_a_floor_whose_pool_is_too_small_or_kept_back) {
    test::changeDocument("HeistEventsConfig", R"({
        "tables": {"default": {"1-2": {"rewardId": "p"}}, "lucky": {"1": {"rewardId": "gems"}}},
        "rewards_pools": {"p": [{"rewardId": "life", "quantity": 1, "weightNormalVault": 1}],
                          "gems": [{"rewardId": "uranium", "quantity": 1, "weightNormalVault": 1}]}})");
    enter(NEVER_TRAPPED);
    // The pool has one entry and the floor needs three rewards, so the entry is repeated.
    EXPECT_THAT(namesIn(heist().floorRewards), ElementsAre("life", "life", "life"));
    run().leaveWithLoot();

    test::makeTheNextFreeHeistCome(-1);
    enter(R"({"filters": {"life": {"enabled": true, "maxValue": 5}}})");
    // The lives are full at 5, which is the filter's maximum, so life is held back. That empties
    // the pool, and coins fill the floor instead.
    EXPECT_THAT(namesIn(heist().floorRewards), ElementsAre("coins", "coins", "coins"));
    test::changeDocument("HeistConfig", R"({"filters": {}})");
    climbTo(2);
    // Floor 2 uses the same pool. Although the filter is gone from the config, the open run still
    // holds life back.
    EXPECT_THAT(namesIn(heist().floorRewards), ElementsAre("coins", "coins", "coins")) << "a run keeps them";
    run().leaveWithLoot();

    test::makeTheNextFreeHeistCome(-1);
    enter(R"({"specialMoments": [{"startTime": 1, "endTime": 9e15, "table": "lucky"}]})");
    EXPECT_THAT(namesIn(heist().floorRewards), ElementsAre("uranium", "uranium", "uranium"));
}

// ---- the odds ----

TEST_F(HeistRun, meets_the_configured_odds_over_ten_thousand_heists) {
    for (const char* system : {"random", "fixed"}) {
        if (system == std::string("fixed")) kill();
        // With a reset time of 0 every heist is free, and four floors end before the first golden
        // one, so each pick has a trap to meet.
        test::openTheCellar(
            R"({"freeHeistResetTime": 0, "avoidVossberg": [], "maxVaults": 4, "rewardSystem": ")" +
            std::string(system) + R"("})");
        int picks = 0, traps = 0;
        std::map<std::string, int> won;
        for (int i = 0; i < 5000; ++i) {
            Singleton::user().set("boosters", rt::Value::object());  // or there would be no room for more
            ASSERT_TRUE(heist().startHeist());
            for (bool goesOn = true; goesOn;) {
                const auto reward = run().pick(0);
                ++picks;
                traps += !reward;
                // Boosters come under several names and are counted together by type.
                if (reward) ++won[reward->type == "booster" ? reward->type : reward->name];
                goesOn = reward && run().goOn();
            }
            run().giveUp();
        }
        const double trapShare = double(traps) / picks;
        // The random system hides one trap behind four doors, hence 0.25. That makes about 13,700
        // picks with a spread near 0.004, so 0.015 leaves room for chance but not for wrong odds.
        EXPECT_NEAR(trapShare, system == std::string("fixed") ? 15 / 99. : 0.25, 0.015) << system;
        for (const auto& [name, share] : {std::pair{"coins", 0.6}, {"uranium", 0.25}, {"booster", 0.15}})
            EXPECT_NEAR(double(won[name]) / (picks - traps), share, 0.015) << system << " " << name;
    }
}

TEST_F(HeistRun, adds_up_what_makes_the_trap_likelier) {
    enter(R"({"rewardSystem": "fixed", "goldenVaults": [5, 10], "avoidVossberg": [],
              "fixedRewardSystemVossbergPercentage": {"baseChance": 10, "distanceFromLastGoldenVault": 5,
              "enoughCoinsToKeepPlaying": 1, "lostLastVault": 2, "previousHeistLostInSameVault": 4,
              "keepPlayingButtonPressed": 15}})");
    const auto chanceOn = [&](int floor) {
        heist().setCurrentFloorLevel(floor);
        return heist().rewardSystem().getVossbergPercentage();
    };
    ASSERT_TRUE(Singleton::user().spendCurrency(held("coins"), "coins"));
    // The base is 10, and each floor past the last golden one adds 5. Floor 8 is three past 5 and
    // gives 25, floor 12 is two past 10 and gives 20. Floor 4 has no golden floor before it and
    // stays at 10. The coins were spent first because enough of them would add 1.
    EXPECT_THAT((std::array{chanceOn(4), chanceOn(8), chanceOn(12)}), ElementsAre(10, 25, 20));
    give(30, "coins");
    EXPECT_EQ(chanceOn(4), 11);
    test::bus().send(NotificationType::HEIST_KEEP_PLAYING_BUTTON_PRESSED);
    test::bus().send(NotificationType::HEIST_KEEP_PLAYING_BUTTON_PRESSED);
    // Each press adds 15, so two make 11 + 30 = 41.
    EXPECT_EQ(chanceOn(4), 41);
    // Ends the run as lost on floor 4, where the last call of chanceOn left it. The presses no
    // longer count. Floor 4 now gives 10 + 1 + 2 + 4 = 17, while floor 3 goes without the 4 for
    // the same vault.
    heist().finishHeist(true);
    EXPECT_THAT((std::array{chanceOn(4), chanceOn(3)}), ElementsAre(17, 13));
}

TEST(HeistKills, leave_all_of_a_step_or_none_of_it) {
    // Looks the singletons up on each call, because the steps run against several games in turn
    // and a kept reference would belong to one that is gone.
    const auto heist = []() -> HeistManager& { return Singleton::heistManager(); };
    const auto held = [](std::string_view name) { return Singleton::user().getCurrencyBalance(name); };
    const struct {
        const char* name;
        std::function<void()> prepare, deed;
        std::function<bool()> isWhole;
    } steps[] = {{"a bag for a run",
                  [&] {
                      test::makeTheNextFreeHeistCome(9000);
                      Singleton::user().addCurrency(1, "heist_bag", User::Source::Earned);
                  },
                  [&] { std::ignore = heist().startHeist(); },
                  [&] { return held("heist_bag") == (heist().hasSavedRun() ? 0 : 1); }},
                 {"coins for a pie",
                  [&] {
                      std::ignore = heist().startHeist();
                      heist().setCurrentFloorLevel(3);
                      heist().heistStateManager().pick(0);
                  },
                  [&] {
                      HeistStateManager& run = heist().heistStateManager();
                      run.keepPlaying(*run.offer());
                  },
                  [&] {
                      const State state = heist().heistStateManager().currentState();
                      // The balance must be 60 exactly when the run was played on, and 90
                      // otherwise. The second condition depends on the order of the State values,
                      // so a new state has to be placed with care.
                      return held("coins") == (state == State::PostKeepPlaying ? 60 : 90) &&
                             state >= State::PostKeepPlaying;
                  }},
                 {"the loot",
                  [&] {
                      std::ignore = heist().startHeist();
                      heist().addRewardToBounty(rewardNamed("coins", 50));
                      heist().heistStateManager().leaveWithLoot();
                  },
                  [&] { heist().awardBounty(); },
                  [&] { return held("coins") + heist().openBounty("coins") == 140; }}};
    for (const auto& step : steps) {
        for (const bool inBackground : {false, true}) {
            test::Kills kills;
            {
                // Lives in a scope of its own, so this game is gone before the saves are opened.
                // The list of saves lies outside the scope and outlasts it.
                test::Services game;
                Singleton::lifeManager().init(5, 20, 300);
                test::openTheCellar(ALWAYS_TRAPPED);
                step.prepare();
                // Gives the prepared state time to be saved, so that the saves taken during the
                // deed differ by the deed alone.
                game.wait(10);
                if (inBackground) game.runtime().enterBackground();
                kills.during(game, step.deed);
            }
            for (const test::TempFolder& leftBehind : kills.saves) {
                // Starts a new game on each save left behind, and asks that game whether the step
                // is whole.
                test::Services game({.storageFolder = leftBehind.path()});
                Singleton::lifeManager().init(5, 20, 300);
                test::openTheCellar(ALWAYS_TRAPPED);
                EXPECT_TRUE(step.isWhole()) << step.name << inBackground;
            }
        }
    }
}
