// Covers UnlimitedBooster.
#include "board/definitions/LevelDef.h"
#include "data/formats/Json.h"
#include "features/events/EventGoalDef.h"
#include "features/level/boosters/BoosterElement.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "features/level/boosters/PreLevelBoosters.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/Services.h"
#include "support/Tutorials.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using testing::ElementsAre;
using testing::IsEmpty;

// Grants are in milliseconds, while game.wait and game.restart take seconds.
constexpr rt::Milliseconds MINUTE = 60'000, HOUR = 60 * MINUTE;

// Looks the manager up on each call, so a test that restarts the game never holds on to an earlier
// one.
UnlimitedBoosterManager& unlimited() {
    return Singleton::unlimitedBoosterManager();
}

struct UnlimitedBoosters : testing::Test {
    // getTime gives the moment of expiry, not a span, so the current time is subtracted. The
    // booster must have a record, as the result is dereferenced unchecked.
    rt::Milliseconds left(std::string_view name) { return *unlimited().getTime(name) - rt::now(); }
    test::Services game;
};

// The names with and without the unlimited_ prefix lead to the same record. Two grants of a minute
// make 120 seconds, which the wait of 200 outlasts. The next hour then counts from now instead of
// from the old end, and 1 + 100 hours is cut to 24. An unknown name such as spoon leaves no
// record.
TEST_F(UnlimitedBoosters, time_adds_up_to_the_cap_and_starts_anew_after_running_out) {
    unlimited().CRMUnlimitedGift("unlimited_rainbow", MINUTE);
    unlimited().grant("unlimited_rainbow", MINUTE);
    EXPECT_TRUE(Singleton::user().infiniteBoosterIsActive("rainbow"));
    EXPECT_EQ(left("rainbow"), 2 * MINUTE);
    game.wait(200);
    EXPECT_FALSE(Singleton::user().infiniteBoosterIsActive("rainbow"));

    unlimited().grant("rainbow", HOUR);
    EXPECT_EQ(left("rainbow"), HOUR);
    unlimited().grant("rainbow", 100 * HOUR);
    EXPECT_EQ(left("rainbow"), 24 * HOUR);
    unlimited().grant("spoon", HOUR);
    EXPECT_FALSE(unlimited().checkProperty("spoon"));
}

TEST_F(UnlimitedBoosters, count_down_across_a_restart_and_say_once_that_they_are_over) {
    unlimited().grant("rainbow", 10 * MINUTE);
    unlimited().grant("plus_extra_moves", 10 * MINUTE);
    unlimited().grant("rainbow_double", MINUTE);
    // Takes 590 of the 600 seconds, so two boosters have about 10 left, while the one-minute
    // rainbow_double has run out.
    game.restart(590);
    EXPECT_TRUE(unlimited().isActive("rainbow"));
    EXPECT_TRUE(Singleton::user().infiniteBoosterIsActive("rainbow"));
    EXPECT_FALSE(unlimited().isActive("rainbow_double"));

    // Listens only from here, after the restart. Nothing may come while time remains; then each of
    // the two expiring boosters sends both notifications once, which makes 4.
    test::Recorder ear(REMOVE_UNLIMITED_PRE_LEVEL_UI, REMOVE_UNLIMITED_INVENTORY_UI);
    game.wait(5);
    EXPECT_THAT(ear.heard, IsEmpty());
    game.wait(20);
    EXPECT_EQ(ear.heard.size(), 4u);
    // The stored record stays behind with its flag set to false; it is not removed.
    EXPECT_EQ(Singleton::user().get("unlimitedBoosters.rainbow.boosterIsActive"), rt::Value(false));
}

TEST_F(UnlimitedBoosters, the_time_in_the_background_counts_at_once) {
    // The odd 3500 ms keeps the readings away from a whole second. After 120 seconds away 1h 2m
    // 3.5s remain, shown as 3s; another 2.2 leave 1.3, shown as 1s.
    unlimited().grant("rainbow", HOUR + 4 * MINUTE + 3500);
    unlimited().grant("rainbow_double", MINUTE);
    std::string text;
    test::Recorder ear(REMOVE_UNLIMITED_PRE_LEVEL_UI);
    // The handler writes to text by reference, so text must outlive this subscription. It keeps
    // only the latest update.
    ear.probe->on(test::bus(), UPDATE_UNLIMITED_INVENTORY_TIME,
                  [&](const UnlimitedBoosterNews& time) { text = time.infinityText; });
    test::bus().send(DEACTIVATE);
    game.wait(120);
    // No update is sent in the background; the lost time is settled on ACTIVATE, which also
    // reports the one booster that ended meanwhile.
    EXPECT_EQ(text, "");
    test::bus().send(ACTIVATE);
    EXPECT_THAT(text, testing::EndsWith(" 1h 2m 3s"));
    EXPECT_EQ(ear.heard.size(), 1u);
    game.wait(2.2);
    EXPECT_THAT(text, testing::EndsWith(" 1h 2m 1s"));
}

// The gate depends on the highest unlocked level, with 74 the first that passes, and not on the
// level being played.
TEST_F(UnlimitedBoosters, the_gate_opens_at_its_level_and_the_late_configuration_comes_once) {
    Singleton::user().setUnlockedLevelId(73);
    EXPECT_FALSE(unlimited().levelGatePassed());
    Singleton::user().setUnlockedLevelId(74);
    EXPECT_TRUE(unlimited().levelGatePassed());
    Singleton::user().setCurrentLevelId(5);
    EXPECT_TRUE(unlimited().levelGatePassed()) << "an old level that was played again does not shut it";

    test::Recorder ear(GS_CONFIG_CHANGE);
    // The second delta must not announce another configuration change.
    test::bus().send(UPDATE_UNLIMITED_DELTA);
    test::bus().send(UPDATE_UNLIMITED_DELTA);
    EXPECT_EQ(ear.heard.size(), 1u);
}

// The unlimited prize survives only when the level is reached and the feature is active; failing
// either one turns it into a pregame_booster.
TEST_F(UnlimitedBoosters, as_prizes_give_way_to_a_single_one_below_their_level_or_while_they_are_off) {
    // Kept as the base for each round, so that only the active flag differs from the stored
    // configuration.
    const rt::Value shipped = Singleton::bootstrapConfig().stored("UnlimitedBoostersConfig");
    for (const auto& [level, active, prize] : {std::tuple{73, true, "pregame_booster"},
                                               {74, true, "unlimited_booster"},
                                               {74, false, "pregame_booster"}}) {
        Singleton::user().setUnlockedLevelId(level);
        Singleton::bootstrapConfig().store("UnlimitedBoostersConfig",
                                           rt::Value(shipped).set({"unlimited_boosters", "active"}, active));
        EXPECT_EQ(withoutLockedUnlimitedBooster(rewardNamed("unlimited_rainbow", HOUR)).type, prize)
            << level << active;
    }
}

TEST(UnlimitedBoostersSwitchedOff, a_run_without_the_feature_loses_no_record) {
    const test::TempFolder storage;
    // Each run builds a new game on the same storage folder, so only what was saved reaches the
    // next run.
    const auto run = [&](bool active, const std::function<void()>& visit) {
        test::GameOptions options{.ground = {.storageFolder = storage.path()}};
        // This configuration lists plus_extra_moves alone, so the rainbow record has to survive a
        // run whose configuration does not mention it.
        if (!active)
            options.documents["UnlimitedBoostersConfig"] = rt::parseJson(
                R"({"unlimited_boosters": {"active": false, "type": {"moves": {"name": "plus_extra_moves"}}}})");
        test::Game game(options);
        game.toTitle();
        visit();
        game.wait(3);
    };
    run(true, [] { unlimited().grant("rainbow", HOUR); });
    run(false, [] {
        EXPECT_FALSE(unlimited().isActive("rainbow") || unlimited().levelGatePassed());
        // A grant made while the feature is off is still recorded, and it counts once the feature
        // is on again.
        unlimited().grant("plus_extra_moves", HOUR);
    });
    run(true,
        [] { EXPECT_TRUE(unlimited().isActive("rainbow") && unlimited().isActive("plus_extra_moves")); });
}

struct Picker : testing::Test {
    Picker() { game.toHub(12); }
    // Removes the row while the game member still exists. It relies on a child named row, so each
    // test of this fixture must call show.
    ~Picker() override { game.stage().childByName("row")->dispose(); }

    PreLevelBoosters& show(std::vector<std::string> offered) {
        LevelDef level;
        level.pregame_boosters = std::move(offered);
        auto& row = game.stage().add<PreLevelBoosters>(level);
        row.setName("row");
        row.setY(500);
        return row;
    }
    // Returns a reference to the service's own list, so each check sees the choice as it stands
    // then.
    static const std::vector<std::string>& chosen() { return Singleton::service<ChosenBoosters>().types(); }
    static void give(std::string_view name, int amount, User::Source source = User::Source::Earned) {
        Singleton::user().adjustBooster(User::PREGAME_BOOSTER, name, amount, source);
    }

    test::Player game;
};

TEST_F(Picker, fills_its_three_places_with_defaults_and_locks) {
    using Names = std::vector<std::string>;
    // Each entry is the last character of a child's name, a space and its booster. An empty offer
    // falls back to two defaults, magnet gets no place at all, and locks fill the remaining
    // places, numbered down from 3.
    const std::pair<Names, Names> cases[] = {{{}, {"0 plus_extra_moves", "1 rainbow", "3 locked"}},
                                             {{"magnet"}, {"3 locked", "2 locked", "1 locked"}},
                                             {{"butterfly"}, {"0 butterfly", "3 locked", "2 locked"}}};
    for (const auto& [offered, expected] : cases) {
        // The previous row goes first, since show gives every row the same name. The first round
        // finds none.
        if (rt::DisplayObject* last = game.find("row")) last->dispose();
        Names shown;
        // The inner parentheses matter: they build a string first, whereas a char plus a literal
        // would be pointer arithmetic.
        for (const auto& child : show(offered).children())
            shown.push_back(child->name().back() + (" " + child.as<BoosterElement>()->boosterName()));
        EXPECT_EQ(shown, expected);
    }
}

TEST_F(Picker, a_tap_chooses_and_drops_and_what_is_bought_is_chosen_outside_a_tutorial) {
    give("rainbow", 2);
    PreLevelBoosters& row = show({"rainbow", "butterfly", "x_breaker"});
    game.tap("booster_instance_0");
    EXPECT_THAT(chosen(), ElementsAre("rainbow"));
    EXPECT_TRUE(game.shows("booster_instance_0/check"));
    game.tap("booster_instance_0");
    // Choosing and then dropping costs nothing: the count reads 2 again.
    EXPECT_EQ(game.textOf("booster_instance_0/countTF"), "2");

    // No butterfly has been given, so the tap leads to a purchase, and what was bought is chosen
    // without another tap.
    game.tap("booster_instance_1");
    game.press("Buy_button");
    game.wait(2);
    EXPECT_THAT(chosen(), ElementsAre("butterfly"));

    // During a tutorial a purchase still raises the count but leaves the choice alone. The video
    // then adds to butterfly, which stays chosen just once.
    test::beginTutorial();
    give("x_breaker", 3, User::Source::Purchased);
    EXPECT_EQ(game.textOf("booster_instance_2/countTF"), "3");
    row.incrementBoosterFromAdVideo("butterfly");
    EXPECT_THAT(chosen(), ElementsAre("butterfly"));
    EXPECT_EQ(Singleton::user().getBooster(User::PREGAME_BOOSTER, "butterfly"), 4);
}

TEST_F(Picker, a_video_gives_only_what_is_offered_allowed_and_has_weight) {
    const PreLevelBoosters& row = show({"rainbow", "butterfly"});
    const std::vector<std::string> allowed{"x_breaker", "butterfly"}, none;
    // Repeated because the pick is random. Only butterfly is both offered and allowed; in the
    // weighted draw magnet has weight 0 and is not offered, which leaves rainbow. With nothing to
    // draw from, no name comes back.
    for (int draw = 0; draw < 10; ++draw) {
        EXPECT_EQ(row.selectRandomBooster(&allowed), "butterfly");
        EXPECT_EQ(row.selectBoosterWithProbability(rt::parseJson(R"({"magnet": 0, "rainbow": 2})")),
                  "rainbow");
    }
    EXPECT_FALSE(row.selectRandomBooster(&none));
    EXPECT_FALSE(row.selectBoosterWithProbability({}));
}

TEST_F(Picker, an_unlimited_booster_stays_chosen_until_it_runs_out) {
    give("rainbow", 1);
    // The extra half second lets the label still start with 30 when it is read.
    unlimited().grant("rainbow", 30'500);
    Singleton::service<ChosenBoosters>().choose("rainbow");  // left over from a popup that was forced shut
    show({"rainbow"});
    EXPECT_THAT(game.textOf("unlimitedTimeLeft"), testing::StartsWith("30"));
    // A tap would drop a counted booster, but an unlimited one stays chosen.
    game.tap("booster_instance_0");
    EXPECT_THAT(chosen(), ElementsAre("rainbow"));

    // Outlasts the 30.5 seconds. Expiry clears the choice and brings back the owned count of 1,
    // which can be chosen by a tap as usual.
    game.wait(32);
    EXPECT_THAT(chosen(), IsEmpty());
    EXPECT_EQ(game.textOf("booster_instance_0/countTF"), "1");
    game.tap("booster_instance_0");
    EXPECT_THAT(chosen(), ElementsAre("rainbow"));
}

TEST(PickerInItsPopup, takes_no_choice_once_the_popup_is_leaving) {
    test::Player game({.documents = {{"FirstTryWinConfig", rt::parseJson(R"({"enabled": false})")}}});
    game.toHub(12);
    // Stocked, so that an empty choice at the end cannot be explained by a missing booster.
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, "plus_extra_moves", 1);
    game.press("nextLevelButton");
    game.press("button_close");
    // Sends the trigger straight to the button, which still exists after the close button was
    // pressed.
    game.the<BoosterElement>("booster_instance_0").button()->bubble(rt::TRIGGERED);
    EXPECT_THAT(Singleton::service<ChosenBoosters>().types(), IsEmpty());
}

}  // namespace
