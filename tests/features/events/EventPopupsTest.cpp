/*
 * Drives the event popups as a player would, by pressing buttons and restarting the game, and
 * checks what is shown, paid and remembered. `PostAndCatch` follows two linked events through the
 * real calendar by moving the date, while `EventPopups` starts single events with `runEvent`.
 * Popups wait in one shared queue, so many tests first close what comes by itself, then queue the
 * one they need or call `afterMapReady` to let the game decide. Coins are often read again just
 * before a step, as coming home can change them.
 */
#include "SampleEvents.h"
#include "board/session/Board.h"
#include "board/session/MatchManager.h"
#include "features/events/CiclingEventsElement.h"
#include "features/events/EventRewardManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/quests/GenericQuestManager.h"
#include "services/SessionFlagsVO.h"
#include "support/Player.h"
#include "ui/popups/NamedPopups.h"

#include <gtest/gtest.h>

using namespace game;
using namespace test;

namespace {

int balanceOf(std::string_view currency) {
    return Singleton::user().getCurrencyBalance(currency);
}

void giveCoal(int amount) {
    Singleton::user().addCurrency(amount, "coal", User::Source::Earned);
}

// Throws if no such event runs, so that a test stops with the name of the type instead of using a
// null pointer.
const EventDef& active(std::string_view type) {
    const EventDef* event = Singleton::eventManager().getActiveEvent(type);
    if (!event) throw std::runtime_error(std::string("no event runs of the type ").append(type));
    return *event;
}

// Uses the real calendar.
struct PostAndCatch : testing::Test {
    // The server's settings have to be in place before the game first goes to the hub.
    PostAndCatch() {
        game.server().content("calendarSettings", R"({"allEvents": true})");
        game.toHub(80);
        // No time passes, but the two restarts inside load the events of the first day.
        comeBackAfter(0);
    }

    void comeBackAfter(double days) {
        closeWhatComes(game);
        game.runtime().step(days * 24 * 3600);
        for (int starts = 0; starts < 2; ++starts) {  // the first start loads the day's events
            game.restart();
            game.toHub(80);
            closeWhatComes(game);
        }
    }

    void openTheCalendar() {
        Singleton::popupFlowManager().eventPlayPopup(active("LIE"));
        ASSERT_TRUE(game.waitFor("EventCalendarPopup/button_close"));
    }

    // Closes all other popups until the trade opens.
    bool isTradeOffered() {
        // The condition runs again and again for up to 30 seconds. A popup is closed only in its
        // open state, and one that is still on its way is left for a later round. If the trade
        // never comes, the result is false.
        return game.waitUntil(
            [] {
                BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
                if (popup && popup->name() == "EventCurrencyTradeoutPopup") return true;
                if (popup && popup->state() == BaseUIBuilderPopup::State::Open) popup->closePopUp();
                return false;
            },
            30);
    }

    Player game{{.ground = onDay(1)}};
};

TEST_F(PostAndCatch, a_day_pays_once_and_a_missed_golden_one_costs_coal) {
    const int coins = Player::coins();
    openTheCalendar();
    game.press("claimBtn");
    EXPECT_EQ(Player::coins(), coins + 10);
    EXPECT_EQ(balanceOf("coal"), 10);
    closeWhatComes(game);
    openTheCalendar();
    // Today's prize is taken, so neither a claim nor a payment is offered any more.
    EXPECT_FALSE(game.shows("claimBtn") || game.shows("payBtn"));

    comeBackAfter(3);
    const int later = Player::coins();
    openTheCalendar();
    EXPECT_TRUE(game.shows("claimBtn"));
    // Days 2 and 3 were both missed, but only the golden day 3 can be bought back.
    EXPECT_FALSE(game.shows("containerDay_2/payBtn"));
    // This leaves 9 coal, one short of the price, so the button leads to the shop and not to the
    // prize.
    ASSERT_TRUE(Singleton::user().spendCurrency(1, "coal"));
    game.press("containerDay_3/payBtn");
    game.press("EventCurrencyStorePopup/button_close");
    giveCoal(1);
    game.press("containerDay_3/payBtn");
    EXPECT_EQ(Player::coins(), later + 10);
    // 10 before, 10 paid for the missed day, and 10 received with its prize.
    EXPECT_EQ(balanceOf("coal"), 10 - 10 + 10);
    EXPECT_FALSE(game.shows("payBtn"));
}

TEST_F(PostAndCatch, coal_is_bought_with_coins_and_what_is_left_is_traded_back) {
    const int coins = Player::coins();
    openTheCalendar();
    game.press("addCoal");
    game.press("currency_buy_1");
    EXPECT_EQ(Player::coins(), coins - 20);
    EXPECT_EQ(balanceOf("coal"), 10);

    comeBackAfter(5);
    EXPECT_FALSE(Singleton::eventManager().getActiveEvent("LIE"));
    // The first call opens the help for the new event, and the second one finds it already
    // introduced. A day later the same method answers true again, this time with the trade.
    EXPECT_TRUE(Singleton::popupFlowManager().eventIntroPopup(active("MBE")));
    game.press("EventHelpPopup/playBtn");
    EXPECT_FALSE(Singleton::popupFlowManager().eventIntroPopup(active("MBE")));

    game.runtime().step(25 * 3600);
    closeWhatComes(game);
    const int later = Player::coins();
    EXPECT_TRUE(Singleton::popupFlowManager().eventIntroPopup(active("MBE")));
    game.press("EventCurrencyTradeoutPopup/claimBtn");
    // The 10 coal bought earlier bring 10 coins, one for one.
    EXPECT_EQ(Player::coins(), later + 10);
    EXPECT_EQ(balanceOf("coal"), 0);
}

TEST_F(PostAndCatch, coal_that_is_left_becomes_coins_after_the_end_but_new_coal_is_for_the_next_catch) {
    const auto comeHomeAfter = [this](int days) {
        // `DAY` is in milliseconds and `restart` takes seconds. The time passes while the game is
        // closed, unlike in `comeBackAfter`, and the second restart finds the events that the
        // first one loaded.
        game.restart(days * DAY / 1000);
        game.toHub(80);
        game.restart();
        game.toHub(80);
    };
    comeBackAfter(5);
    // The leftover coal is traded shortly after the end and also two weeks later, and both times
    // all 30 are exchanged.
    for (const int daysAway : {3, 14}) {
        giveCoal(30);
        comeHomeAfter(daysAway);
        ASSERT_TRUE(isTradeOffered()) << daysAway;
        const int coins = Player::coins();
        game.press("EventCurrencyTradeoutPopup/claimBtn");
        EXPECT_EQ(Player::coins(), coins + 30);
        EXPECT_EQ(balanceOf("coal"), 0);
    }
    // By now 5 + 3 + 14 + 6 = 28 days have passed. Coal earned from here on belongs to the coming
    // event and must not be offered for trade.
    comeBackAfter(6);
    giveCoal(10);  // as the post does from this day on
    comeHomeAfter(0);
    EXPECT_FALSE(isTradeOffered());
}

TEST_F(PostAndCatch, a_trade_that_still_waited_when_a_level_began_is_offered_after_it) {
    comeBackAfter(5);
    comeBackAfter(3);
    giveCoal(30);
    // Another popup goes first, so the trade that `afterMapReady` asks for is still waiting when
    // the level begins. It must not be lost with the change of screen.
    NamedPopups::queue("MainMapSettingsRevampPopup");
    Singleton::popupFlowManager().afterMapReady();
    game.toLevel(79);
    game.winAndSee();
    game.press("PostGameRevampPopup/buttonMap");
    EXPECT_TRUE(isTradeOffered());
}

struct EventPopups : testing::Test {
    EventPopups() { game.toHub(6); }

    Player game;
};

TEST_F(EventPopups, an_event_is_introduced_once_and_its_introduction_leads_on_to_it) {
    const EventDef& streak = runEvent("it", R"({"defaultConfigId": "streak"})");
    EXPECT_TRUE(Singleton::popupFlowManager().eventIntroPopup(streak));
    // The help closes back onto the introduction, whose own button then opens the event.
    game.press("EventIntroPopup/helpButton");
    game.press("EventHelpPopup/playBtn");
    game.press("EventIntroPopup/playBtn");
    EXPECT_TRUE(game.waitToSee("EventWinStreakPopup", 5));
    EXPECT_FALSE(Singleton::popupFlowManager().eventIntroPopup(streak));
    // The event is started afresh after the restart, but its stored progress under the same id
    // still says that it was introduced.
    game.restart();
    game.toHub(6);
    EXPECT_FALSE(
        Singleton::popupFlowManager().eventIntroPopup(runEvent("it", R"({"defaultConfigId": "streak"})")));
}

TEST_F(EventPopups, a_truck_is_announced_though_a_later_win_on_a_trail_came_first) {
    const EventDef& streak = runEvent("it", R"({"defaultConfigId": "streak"})");
    // The player last saw 4 wins and now has 6. A goal passed on the way is still news, although
    // the latest win lies beyond it.
    changeProgress("it", R"({"previousProgress": 4, "currentProgress": 6})");
    EXPECT_TRUE(EventWinStreakDef::hasNewsOfAGoal(streak));
    NamedPopups::queue("EventWinStreakPopup", {.eventId = "it", .subject = "win"});
    game.press("EventWinStreakPopup/playBtn");
    EXPECT_TRUE(game.waitToSee("EventWinStreakUpgradePopup", 5));
}

TEST_F(EventPopups, the_calendar_closes_when_its_event_ends) {
    Singleton::popupFlowManager().eventPlayPopup(
        runEvent("it", R"({"defaultConfigId": "post", "login": {"goals": [{"id": "a"}]}})"));
    ASSERT_TRUE(game.waitFor("EventCalendarPopup/button_close"));
    // The event ends while its popup is open, and the popup has to close without a button being
    // pressed.
    game.runtime().step(31 * 3600);
    game.wait(3);
    EXPECT_FALSE(game.shows("EventCalendarPopup"));
}

TEST_F(EventPopups, nobody_is_asked_about_chips_that_have_left_the_table) {
    runEvent("it", R"({"defaultConfigId": "HighRollers"})");
    NamedPopups::queue("HighRollersQuitPopup", {.eventId = "it"});
    ASSERT_TRUE(game.waitFor("HighRollersQuitPopup/giveup_button"));
    game.runtime().step(31 * 3600);
    game.wait(1);
    EXPECT_FALSE(game.shows("HighRollersQuitPopup"));
}

TEST_F(EventPopups, a_trade_that_would_bring_nothing_takes_nothing) {
    runEvent("it",
             R"({"defaultConfigId": "catch", "mysterybox": {"currency": "coal", "recycleExchangeRate": 0.1,
        "recycleCurrencyTarget": "coins"}})");
    // 9 coal at a rate of 0.1 are worth 0.9 coins, less than a whole one. The button then must not
    // take the coal.
    giveCoal(9);
    NamedPopups::queue("EventCurrencyTradeoutPopup", {.eventId = "it"});
    game.press("EventCurrencyTradeoutPopup/claimBtn");
    EXPECT_EQ(balanceOf("coal"), 9);
}

TEST_F(EventPopups, keys_are_sold_only_to_whoever_can_pay_and_then_invite_to_the_gate_once) {
    runEvent("it",
             R"({"type": "LTM", "minimap": {"currency": "key", "goals": [{"id": "a", "currencyAmount": 3}],
        "keysStoreObject": {"type": "keys", "amount": 3, "price_per_unit": 20}}})");
    const auto buy = [this] {
        NamedPopups::queue("BuyKeysPopup", {.eventId = "it"});
        game.press("BuyKeysPopup/button_buy");
        game.wait(1);
    };
    // Arrives at home, closes whatever appears and tells whether the invitation was among it. A
    // call therefore uses up the invitation, which is why the order of the calls below matters.
    const auto isInvitedAtHome = [this] {
        Singleton::popupFlowManager().afterMapReady();
        return std::ranges::count(closeWhatComes(game), "EnoughKeysPopup") > 0;
    };
    EXPECT_FALSE(isInvitedAtHome());
    buy();
    // The purchase brings the 3 keys that node "a" asks for. The second arrival with the same keys
    // stays silent.
    EXPECT_TRUE(isInvitedAtHome());
    EXPECT_FALSE(isInvitedAtHome());

    // 3 keys at 20 each cost 60. The first purchase left 90 - 60 = 30 coins, too few for a second,
    // so the store opens and neither coins nor keys change.
    buy();
    EXPECT_TRUE(game.waitToSee("RevampStorePopup", 5));
    EXPECT_EQ(Player::coins(), 90 - 60);
    EXPECT_EQ(Singleton::user().getKeyTotalAmount("it"), 3);
}

TEST_F(EventPopups, whoever_would_earn_keys_is_led_to_the_last_level_with_stars_left) {
    runEvent("it", R"({"type": "LTM", "minimap": {"currency": "key", "goals": [{"id": "a"}]}})");
    closeWhatComes(game);
    // Level 4 was won on the second attempt and has stars left to earn, while 5 and 6 were won on
    // the first. The button has to skip these two and go back to 4.
    for (const auto& [level, attempt] : {std::pair{4, 2}, {5, 1}, {6, 1}})
        Singleton::user().setFirstWinAttemptRevamp(level, attempt);
    NamedPopups::queue("BuyKeysPopup", {.eventId = "it"});
    game.press("BuyKeysPopup/button_play");
    EXPECT_TRUE(game.waitFor("PregameRevampPopup/button_next"));
    EXPECT_EQ(Singleton::user().currentLevelId(), 4);
}

TEST_F(EventPopups, the_daily_challenge_gives_its_pack_once) {
    runCup().getSecondaryQuest()->requirement()->setCount(10);
    // With the introduction marked as shown, the cup opens in its normal state.
    changeProgress("fizz", R"({"shownPopups": ["FTUE"]})");
    for (const bool waits : {true, false}) {
        NamedPopups::queue("EOCHudPopup", {.eventId = "fizz"});
        ASSERT_TRUE(game.waitFor("EOCHudPopup/closeButton"));
        EXPECT_EQ(game.shows("claimDailyButton"), waits);
        // Waits behind the cup, so the last check can show that the queue goes on after the pack
        // as well as without it.
        NamedPopups::queue("MainMapSettingsRevampPopup");
        if (waits) {
            game.press("claimDailyButton");
            EXPECT_TRUE(game.waitFor("StickerPackClaimV2Popup/packButton", 5))
                << "it comes while the cup is open";
        }
        EXPECT_THAT(closeWhatComes(game), testing::Contains("MainMapSettingsRevampPopup"));
    }
}

const EventDef& beginALevelOfTheCup(Player& game) {
    // The cup's levels come after the last one of the map, so the map has to be finished first.
    finishTheMap();
    game.toHub(Singleton::user().unlockedLevelId());
    closeWhatComes(game);
    // A composite event does not run when one of its parts is missing, so the list of parts is
    // emptied to let the cup run alone.
    const EventDef& cup = runEvent("it", R"({"defaultConfigId": "fizz", "composite": {"eventsIds": []}})");
    // The node pressed below starts the level that is loaded here.
    Singleton::eventManager().loadEOCLevel(cup);
    changeProgress("it", R"({"shownPopups": ["FTUE"]})");
    closeWhatComes(game);
    NamedPopups::queue("EOCHudPopup", {.eventId = "it"});
    game.press("EOCHudPopup/node");
    game.press("DizzyOffPlayLevelPopup/button_next");
    return cup;
}

TEST_F(EventPopups, a_won_level_of_the_cup_brings_the_daily_challenge_its_stars) {
    const EventDef& cup = beginALevelOfTheCup(game);
    game.swipeOnce();
    game.waitForTheBoard();
    Player::board().matchManager().forceWin();
    ASSERT_TRUE(game.waitToSee("PostGameRevampPopup", 60));
    // The won level counts for the daily challenge with 3 stars.
    EXPECT_EQ(cup.getSecondaryQuest()->requirement()->count(), 3);
}

TEST_F(EventPopups, a_lost_level_of_the_cup_can_be_left_through_the_cup) {
    beginALevelOfTheCup(game);
    game.waitForTheBoard();
    EXPECT_TRUE(Singleton::sessionFlags().isEoCLevel);
    Player::board().matchManager().forceLose();
    game.giveUp();
    game.press("EocLevelFailedPopup/containerButtonReplay");
    game.press("DizzyOffPlayLevelPopup/button_close");
    game.press("EOCHudPopup/closeButton");
    closeWhatComes(game);
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
    // The cup changes the current level while it is played. Leaving through its popups has to put
    // the player back at the newest level of the map.
    EXPECT_EQ(Singleton::user().currentLevelId(), Singleton::user().unlockedLevelId());
}

TEST_F(EventPopups, a_bar_whose_turn_comes_again_has_grown_already) {
    const EventList events{runContest("pie", "pvp", R"({"type": "PVP"})"),
                           runEvent("river", R"({"type": "LTM", "minimap": {"goals": [{}]}})")};
    changeProgress("pie", R"({"collectionScore": 70})");
    auto& bars = game.stage().add<CiclingEventsElement>(events);
    bars.init();
    // Early enough to catch the bar while it is still growing.
    game.wait(0.2);
    const auto& fill = dynamic_cast<rt::Container&>(*game.find("pvpEventBar/fillbar"));
    const auto shown = [&fill] { return fill.clipRect()->width; };
    const float atFirst = shown();
    game.wait(3);
    const float whole = shown();
    EXPECT_GT(whole, 2 * atFirst);
    // Looks 20 times over 4 seconds, long enough for the other event to have its turn. If the
    // growth started over when the bar returned, one of the widths would be smaller.
    for (int moment = 0; moment < 20; ++moment, game.wait(0.2)) EXPECT_GE(shown(), whole);
}

TEST_F(EventPopups, home_offers_the_prize_of_an_ended_contest_once_and_only_to_whoever_took_part) {
    constexpr const char* HARVEST =
        R"({"type": "COE", "expirable": true, "noticeImageLg": "event_header_catch"})";
    // The two differ in the score alone, which is what tells a player who took part from one who
    // merely saw the contest.
    for (const auto& [id, progress] : {std::pair{"played", R"({"eventShowed": true, "pvpScore": 50})"},
                                       {"watched", R"({"eventShowed": true})"}}) {
        runContest(id, "fakePvp", HARVEST);
        changeProgress(id, progress);
    }
    EventDef versus = runContest("paid", "pvp", R"({"type": "COE", "expirable": true})");
    versus.noticeImageLg = "event_header_catch";
    // An empty list is a known result without a prize, whereas `nullopt` means that no result has
    // arrived. The first can be settled without a popup, and the second has to stay open.
    for (const auto& [id, result] :
         {std::pair{"unpaid", std::optional(Rewards())}, {"undecided", std::nullopt}}) {
        versus.id = id;
        versus.pvp->finalRewards = result;
        Singleton::eventManager().activate(versus);
        changeProgress(id, R"({"eventShowed": true, "pvpScore": 50})");
    }
    closeWhatComes(game);
    const int coins = Player::coins();
    const auto arrive = [] { Singleton::popupFlowManager().afterMapReady(); };
    // Holds the front of the queue, so the result asked for by the first arrival is not shown
    // before the queue is cleared.
    NamedPopups::queue("MainMapSettingsRevampPopup");
    game.runtime().step(31 * 3600);
    Singleton::eventManager().init();
    arrive();
    game.wait(1);
    FLPopUpManager::clearQueue();  // the player begins a level before the result could be shown
    FLPopUpManager::closeAllPopUps();
    // After the lost popup the prize must be offered again, but two arrivals in a row must not
    // offer it twice.
    for (int arrivals = 0; arrivals < 2; ++arrivals) arrive();
    game.press("EventEndRewardsPopup/claimButton");
    closeWhatComes(game);
    EXPECT_GE(Player::coins(), coins + 10);
    // Claims are recorded per event, so "watched" has none although it ended at the same time.
    EXPECT_TRUE(Singleton::rewardGeneralSystem().isClaimed(EventRewardManager::finalClaimOf("played")));
    EXPECT_FALSE(Singleton::rewardGeneralSystem().isClaimed(EventRewardManager::finalClaimOf("watched")));
    EXPECT_THAT(Singleton::eventManager().getEventsWithUnshownEndPopup(), testing::IsEmpty());
    EXPECT_TRUE(UserEventProgressVO::of("unpaid").shownCompleted);
    EXPECT_TRUE(Singleton::eventManager().isAResultAwaited());
    // Once the result is known, even an empty one, nothing is awaited any longer.
    Singleton::eventManager().editEvent("undecided")->pvp->finalRewards = Rewards();
    EXPECT_FALSE(Singleton::eventManager().isAResultAwaited());
}

TEST_F(EventPopups, a_final_prize_is_paid_whole_and_once_wherever_the_player_leaves_off) {
    const int coins = Player::coins();
    // Used before and after the restart with the same id, so the second offer meets the claim that
    // the first one left.
    const auto offer = [] {
        runContest("it", "pvp", R"({"type": "PVP"})");
        NamedPopups::queue("EventEndRewardsPopup", {.eventId = "it"});
    };
    offer();
    game.press("EventEndRewardsPopup/RewardElement");
    game.press("RewardPopup/playButton");
    // The player opened a single reward and left from there, yet the full 40 coins are paid and
    // the claim is recorded.
    EXPECT_EQ(Player::coins(), coins + 40);
    EXPECT_TRUE(Singleton::rewardGeneralSystem().isClaimed(EventRewardManager::finalClaimOf("it")));

    game.wait(3);
    game.restart();
    game.toHub(6);
    closeWhatComes(game);
    offer();
    // The popup can be shown again for a claimed prize. Its button then closes the matter without
    // paying, and nothing stays pending.
    game.press("EventEndRewardsPopup/claimButton");
    closeWhatComes(game);
    EXPECT_EQ(Player::coins(), coins + 40);
    EXPECT_TRUE(UserEventProgressVO::of("it").shownCompleted);
    EXPECT_FALSE(Singleton::popupFlowManager().checkPendingRewards("it"));
}

}  // namespace
