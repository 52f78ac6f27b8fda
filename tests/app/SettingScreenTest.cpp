#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/diorama/timed/DioramaMenuDEVPopup.h"
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/cascade/CascadeSalesConfig.h"
#include "features/level/config/LevelFlowConfigs.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/social/avatars/AvatarGoals.h"
#include "features/story/NarrativeManager.h"
#include "runtime/controls/PickerList.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/controls/TextInput.h"
#include "runtime/navigation/PopupLayer.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "support/Adverts.h"
#include "support/Designer.h"
#include "support/Race.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace test::designer;
using testing::IsEmpty;

const rt::Value TIMED_DIORAMAS = rt::parseJson(R"({"dioramaProgression": {"enabled": false}})");

// River Trail runs on this day. The server also lists the Fizz Cup, which has just ended, so the tool
// `CompositeEvents` can show the events within the cup.
constexpr rt::Milliseconds A_DAY_OF_THE_RIVER = 1'799'650'000'000;

// The developers' settings, for a player who has reached enough levels for every tool.
struct Settings : testing::Test {
    Settings() {
        game.toHub(60);
        open();
    }
    void open() {
        bus().send(NotificationType::SHOW_OLD_MAP_SCREEN);
        game.wait(0.1);
    }
    void enter(std::string_view input, const std::string& text) {
        type(game, input, text);
        game.press(rt::Key::Enter);
        game.the<rt::TextInput>(input).clearFocus();
        game.wait(0.1);
    }
    static User& user() { return Singleton::user(); }

    test::Player game{{.ground = {.now = A_DAY_OF_THE_RIVER, .live = true},
                       .launch = {.language = "en-US", .developer = true},
                       .documents = {{"FeaturesConfig", TIMED_DIORAMAS}}}};
};

// ---- every button ----

// Everything that a tool may change: the save, the device, the documents, calls to the phone, and what is on
// screen.
std::string theWorld(test::Player& game) {
    std::string world = rt::toJson(Singleton::gs().state()) +
                        rt::toJson(rt::writeRecord(Singleton::localPersist().localData())) +
                        rt::toJson(Singleton::bootstrapConfig().configData());
    for (const char* record :
         {"controller.LifeManager", "features.events.raceEvent.persistence.RaceEventPersistence"})
        world += rt::toJson(Singleton::gs().recover(std::string("com.fernlight.match.").append(record)));
    for (const auto& instance : CascadeSalesInstances::all())
        world += std::to_string(instance.endTime.value_or(0)) + " ";
    for (const auto& [function, calls] : *Phone::script().calls)
        if (!function.starts_with("get") && !function.starts_with("is"))
            world += function + std::to_string(calls.size());
    test::walk(game.stage(), [&](rt::DisplayObject& object, int) {
        if (const auto* toggle = dynamic_cast<rt::ToggleSwitch*>(&object))
            world += toggle->selected() ? '+' : '-';
    });
    for (const std::string& text : game.texts())
        if (text.find(" fps") == text.npos) world += text + "\n";
    return world;
}

std::vector<rt::Ref<rt::Button>> buttonsIn(rt::DisplayObject& page) {
    std::vector<rt::Ref<rt::Button>> buttons;
    test::walk(page, [&](rt::DisplayObject& object, int) {
        auto* button = dynamic_cast<rt::Button*>(&object);
        if (button && !dynamic_cast<rt::Check*>(button) && !dynamic_cast<rt::PickerList*>(button))
            buttons.emplace_back(button);
    });
    return buttons;
}

// Gives each tool something to remove, and another value to set.
void fillIn(rt::DisplayObject& page) {
    User& user = Singleton::user();
    user.adjustBooster(User::BOOSTER, "row_breaker", 3);
    QuestLog& quests = Singleton::questManager().questLog();
    if (quests.activeQuests.empty()) quests.fillActiveQuests();
    Singleton::lifeManager().addInfiniteTime(7'200'000);
    test::walk(page, [&](rt::DisplayObject& object, int) {
        auto* picker = dynamic_cast<rt::PickerList*>(&object);
        if (picker && picker->items().size() > 1) picker->pick(picker->selectedIndex() == 0);
        if (auto* input = dynamic_cast<rt::TextInput*>(&object); input && input->text() == "0")
            input->setText("7");
    });
}

void closePopups() {
    for (const auto& popup : rt::PopupLayer::current().popups()) popup->removeFromParent();
}

TEST_F(Settings, have_no_button_that_does_nothing_or_complains) {
    const std::set<std::string> withoutEffect{"Test SIWA"}, complaining{"Test Non-Fatal Exception"};
    game.expectUncaughtErrors();
    test::videos(test::Videos::AreWatched);
    rt::DisplayObject& page = *game.find("settings");

    for (std::size_t i = 0; i < buttonsIn(page).size(); ++i) {
        fillIn(page);
        game.wait(0.1);
        const rt::Ref<rt::Button> button = buttonsIn(page)[i];
        const std::string name = button->name(), before = theWorld(game);
        const std::size_t complaints = game.complaints().size();
        SCOPED_TRACE(name);

        auto& view = game.the<rt::ScrollContainer>("settings");
        view.scrollTo(button->boundsIn(view.content()).center() - rt::Point{0, view.box().height / 2});
        const auto finger = game.reachablePointOf(*button);
        ASSERT_TRUE(finger);
        game.tap(*finger);
        game.wait(0.5);
        EXPECT_EQ(theWorld(game) != before, !withoutEffect.contains(name));
        EXPECT_EQ(game.complaints().size() != complaints, complaining.contains(name))
            << testing::PrintToString(game.complaints());
        closePopups();
        if (game.shows("UncaughtErrorOverlay")) game.tap("Clear");
    }
    EXPECT_GE(buttonsIn(page).size(), 45u);
}

// ---- the popups that the settings open ----

TEST_F(Settings, open_popups_without_such_a_button) {
    const std::vector<std::pair<const char*, std::function<void()>>> popups{
        {"the menu of the dioramas", [] { rt::make<DioramaMenuDEVPopup>()->addPopUp(); }},
        {"Diorama Time", nullptr},
        {"Stickers", nullptr},
        {"Memory Allocation Tool", nullptr},
        {"Test Ad Validation", nullptr}};
    click(game, "Diorama Tools: ");
    for (const auto& [name, show] : popups) {
        const auto open = [&] {
            closePopups();
            show ? show() : click(game, name);
            game.wait(0.5);
            if (rt::PopupLayer::current().popups().empty()) throw std::runtime_error(game.tree());
            return rt::PopupLayer::current().popups().back();
        };
        const std::size_t count = buttonsIn(*open()).size();
        for (std::size_t i = 0; i < count; ++i) {
            const auto popup = open();
            if (buttonsIn(*popup)[i]->label().size() == 1) continue;  // "+" and "-" need the home screen
            fillIn(*popup);
            test::walk(*popup, [](rt::DisplayObject& object, int) {
                if (auto* toggle = dynamic_cast<rt::ToggleSwitch*>(&object))
                    toggle->setSelected(!toggle->selected());
            });
            const auto button = buttonsIn(*popup)[i];
            game.wait(2);
            const std::string before = theWorld(game);
            game.wait(1);
            ASSERT_EQ(theWorld(game), before) << "it changes by itself";
            SCOPED_TRACE(std::string(name) + ": " + button->name());
            const auto finger = game.reachablePointOf(*button);
            ASSERT_TRUE(finger);
            game.tap(*finger);
            game.wait(1);
            EXPECT_NE(theWorld(game), before);
        }
        closePopups();
    }
    EXPECT_THAT(game.complaints(), IsEmpty());
}

// ---- switches ----

TEST_F(Settings, have_switches_that_turn_both_ways) {
    const auto features = [] { return BootstrapConfig::getFeaturesConfig(); };
    const std::vector<std::pair<const char*, std::function<bool()>>> switches{
        {"Is Paying user: ", [] { return user().isPayer(); }},
        {"Race Event FTUE Shown: ", [] { return RaceEventPersistence::getInstance().getTutorialSeen(); }},
        {"interstitialDevTools", [] { return Singleton::adVideoManager().devToolEnabled(); }},
        {"Diorama Tools: ", [] { return Singleton::localPersist().localData().dioramaTools; }},
        {"Loading Screen Identifiers: ", [] { return user().showLoadingScreenIdentifiers; }},
        {"EveryoneHard: ", [] { return EveryoneHardConfigVO::get()->enabled; }},
        {"Lost Life Ad: ", [&] { return features()->lifeLost["enabled"].toBool(); }}};
    for (const auto& [name, isOn] : switches) {
        SCOPED_TRACE(name);
        const bool before = isOn();
        EXPECT_EQ(game.the<rt::Check>(name).selected(), before);
        click(game, name);
        EXPECT_EQ(isOn(), !before);
        click(game, name);
        EXPECT_EQ(isOn(), before);
    }
}

TEST_F(Settings, take_moves_from_the_next_level_also_after_one_was_started) {
    enter("Unlocked Level Id: ", "41");
    user().setLastUnlockedWorldTimestamp(rt::now() / 1000);
    std::vector<int> moves;
    for (const bool harder : {false, true, false}) {
        if (harder != EveryoneHardConfigVO::get()->enabled) click(game, "EveryoneHard: ");
        game.press("Exit");
        game.enterFromTheHub();
        moves.push_back(std::stoi(game.textOf("movesLeft")));
        game.press(rt::Key::Back);
        game.press("setting_home_button");
        game.press("Quit_button");
        ASSERT_TRUE(game.waitFor("nextLevelButton"));
        open();
    }
    EXPECT_THAT(moves, testing::ElementsAre(moves[0], moves[0] - 2, moves[0]));
}

// ---- single tools ----

TEST_F(Settings, set_levels_boosters_and_balances_as_they_are_typed) {
    for (const auto& [typed, level] :
         {std::pair{"30", 30}, {"0", 1}, {"x", 1}, {"99999", user().maxLevel()}}) {
        enter("Unlocked Level Id: ", typed);
        EXPECT_EQ(user().unlockedLevelId(), level) << typed;
    }
    pick(game, "Set Booster", "row_breaker");
    for (const auto& [typed, count, shown] :
         {std::tuple{"50", 20, "50"}, {"-3", 0, "0"}, {"many", 0, "0"}, {"4", 4, "4"}}) {
        enter("boosterCount", typed);
        EXPECT_EQ(user().getBooster(User::BOOSTER, "row_breaker"), count) << typed;
        EXPECT_EQ(game.textOf("boosterCount"), shown);
    }
    user().adjustBooster(User::PREGAME_BOOSTER, "rainbow", 2);
    click(game, "Remove All Boosters");
    EXPECT_EQ(user().getBooster(User::BOOSTER, "row_breaker"), 0);
    EXPECT_EQ(user().getBooster(User::PREGAME_BOOSTER, "rainbow"), 0);
    for (const auto& [typed, coins] : {std::pair{"-250", 250}, {"40", 40}, {"none", 0}}) {
        enter("balance", typed);
        click(game, "Set");
        EXPECT_EQ(user().getCurrencyBalance("coins"), coins) << typed;
    }
}

TEST_F(Settings, give_every_reward_that_there_is) {
    auto& rewards = game.the<rt::PickerList>("reward");
    for (int i = 0; i < int(rewards.items().size()); ++i) {
        rewards.pick(i);
        click(game, "Set Reward");
        game.wait(0.1);
        EXPECT_THAT(game.complaints(), IsEmpty()) << rewards.selectedItem();
    }
}

TEST_F(Settings, are_built_anew_once_all_levels_are_unlocked) {
    const std::size_t buttons = buttonsIn(*game.find("settings")).size();
    click(game, "Unlock All Levels with Progress");
    EXPECT_EQ(buttonsIn(*game.find("settings")).size(), buttons);
    EXPECT_EQ(game.textOf("Unlocked Level Id: "), std::to_string(user().maxLevel()));
    EXPECT_EQ(user().getLevelScore(user().maxLevel()), 1'000'000);
    click(game, "Exit");
    game.wait(0.5);
    EXPECT_EQ(game.stage().size().width, 640);
}

TEST_F(Settings, add_one_hour_of_hearts_at_a_time) {
    LifeManager& lives = Singleton::lifeManager();
    click(game, "Stop Infinite Lives");
    for (const int hours : {1, 2}) {
        click(game, "Add an hour");
        EXPECT_NEAR(lives.timeLeftForInfiniteSeconds(), hours * 3600, 5);
    }
    click(game, "Remove an hour");
    EXPECT_NEAR(lives.timeLeftForInfiniteSeconds(), 3600, 5);
}

TEST_F(Settings, suggest_stickers_while_their_id_is_typed) {
    StickerManager& album = Singleton::stickerManager();
    const std::string id = album.getStickersDefs().front()->id();
    type(game, "Sticker Id: ", id.substr(0, id.size() - 1));
    game.wait(0.1);
    game.press(id);
    EXPECT_EQ(game.the<rt::PickerList>("Select Sticker by Id: ").selectedItem(), id);
    click(game, "Unlock");
    EXPECT_TRUE(album.getStickerDef(id)->isOwned());
    type(game, "Sticker Id: ", "no such sticker");
    click(game, "Lives");
    game.press(rt::Key::Back);
    EXPECT_EQ(game.the<rt::PickerList>("Select Sticker by Id: ").selectedItem(), id);
}

TEST_F(Settings, put_the_reader_anywhere_in_the_story_and_back_to_its_beginning) {
    NarrativeManager& story = Singleton::narrativeManager();
    pick(game, "Season: ", "2");
    pick(game, "Episode: ", "2");
    pick(game, "Part: ", "3");
    click(game, "Save");
    EXPECT_EQ(story.currentSeasonId(), 2);
    EXPECT_EQ(story.currentSeason()->position(), (StoryPosition{1, 0, 2}));
    EXPECT_EQ(story.getSeason(1)->timesCompleted(), 1);
    EXPECT_EQ(story.getSeason(2)->timesCompleted(), 0);
    click(game, "Clear All Data");
    EXPECT_EQ(story.currentSeasonId(), 1);
    EXPECT_EQ(story.getSeason(2)->position(), StoryPosition());
    EXPECT_EQ(game.the<rt::PickerList>("Season: ").selectedItem(), "1");
}

TEST_F(Settings, run_an_event_for_a_day_until_all_are_called_off) {
    EventManager& events = Singleton::eventManager();
    auto& picker = game.the<rt::PickerList>("event");
    click(game, "Activate Selected Event");
    const std::string id = picker.selectedItem();
    EXPECT_NEAR(events.getConfiguredEvent(id)->endTime, EventClock::now() + 86'400'000, 1000);
    EXPECT_TRUE(Singleton::localPersist().localData().debugEvents.has(id));
    click(game, "Deactivate All Events");
    EXPECT_THAT(events.getActiveEvents(), IsEmpty());
    EXPECT_TRUE(Singleton::localPersist().localData().debugEvents.empty());

    const auto raceLasts = [] {
        return RaceEventLiveConfigVO::get()->instances.front().endTime - EventClock::now();
    };
    click(game, "Activate Race Event");
    EXPECT_NEAR(raceLasts(), 86'400'000, 1000);
    click(game, "Deactivate Race Event");
    EXPECT_LE(raceLasts(), 0);
}

TEST_F(Settings, say_why_home_has_no_badge_for_an_event_that_they_start) {
    const std::pair<std::string, std::string> cases[] = {{"catch", "It begins at level 77"},
                                                         {"streak", "Its type has no badge"},
                                                         {"market", "It has its badge"},
                                                         {"river_20270123", "river_20270109 has it"},
                                                         {"hill", "It begins at level 67"}};
    for (const auto& [theme, note] : cases) {
        const auto& items = game.the<rt::PickerList>("event").items();
        pick(game, "event",
             *std::ranges::find_if(items, [&theme](const std::string& id) { return id.starts_with(theme); }));
        click(game, "Activate Selected Event");
        EXPECT_THAT(game.textOf("whetherItHasABadge"), testing::HasSubstr(note)) << theme;
    }
}

TEST_F(Settings, say_which_rule_holds_an_advert_back) {
    click(game, "Test Ad Validation");
    game.wait(0.5);
    EXPECT_THAT(game.textOf("GenericTextViewPopup/text"),
                testing::HasSubstr("AdLevelGatePassed: true (Should be True)\n\n"));
}

TEST_F(Settings, count_won_levels_of_each_kind_for_the_avatars) {
    click(game, "Avatars Tools");
    enter("OF Level Beat: ", "4");
    enter("Capsule Level Beat: ", "-2");
    const rt::Value counts = user().getFeatureData(UserData::F_AVATARS, UserData::DM_LEVEL_PROGRESS);
    EXPECT_EQ(counts[AvatarGoals::goalKeyOf("OF Level Beat")].toInt(), 4);
    EXPECT_EQ(counts[AvatarGoals::goalKeyOf("Capsule Level Beat")], rt::Value(0));
}

TEST_F(Settings, plan_a_notification_for_half_a_minute_later) {
    rt::Value features = BootstrapConfig::getConfig(ConfigsNames::FEATURES_CONFIG);
    Singleton::bootstrapConfig().loadCustomVO<FeaturesConfigVO>(
        features.set("notification_revamp_enable", true), ConfigsNames::FEATURES_CONFIG);
    for (const char* kind : {"Simple", "Custom"}) {
        Singleton::vantorMobile().setScheduledLocalNotifications({});
        click(game, std::string("Set ") + kind + " Notifications");
        const auto planned = Singleton::vantorMobile().scheduledLocalNotifications();
        ASSERT_EQ(planned.size(), 1u) << kind;
        EXPECT_NEAR(planned[0]["fireDate"].toDouble(), double(rt::now() + 30'000), 1000);
        EXPECT_NE(planned[0]["alertBody"].text(), "");
    }
}

TEST_F(Settings, list_the_members_of_each_contest) {
    const auto contest = [](const char* id, const char* member, const char* opponent) {
        EventDef event{.id = id, .type = "TVT", .minimap = EventMiniMapDef()};
        event.tvt.emplace();
        event.tvt->groupId = std::string(id) + "'s";
        event.tvt->users = {{.id = member, .currentVal = 30, .initialVal = 10, .rank = 1}};
        event.tvt->opponentsIds = {"others"};
        event.tvt->opponents["others"] = {{.id = opponent}};
        Singleton::eventManager().activate(std::move(event));
    };
    click(game, "Exit");
    contest("a", "ada", "bob");
    contest("b", "cyd", "dan");
    open();
    const auto buttons = buttonsIn(*game.find("settings"));
    std::vector<std::string> lines;
    for (const auto& button : buttons) {
        if (button->name() != "Team" && button->name() != "Opponent") continue;
        button->send(rt::TRIGGERED);
        game.wait(0.5);
        lines.push_back(game.textOf("GenericTextViewPopup/text"));
        closePopups();
    }
    EXPECT_THAT(lines, testing::UnorderedElementsAre("Rank: 1. Id: ada. Score: 20. GroupId: a's\n",
                                                     "Rank: 0. Id: bob. Score: 0. GroupId: others\n",
                                                     "Rank: 1. Id: cyd. Score: 20. GroupId: b's\n",
                                                     "Rank: 0. Id: dan. Score: 0. GroupId: others\n"));
}

TEST_F(Settings, measure_all_scenes_and_give_the_game_its_pictures_back) {
    const LoadedScenes before = Singleton::assetLoader().loadedScenes();
    click(game, "Memory Allocation Tool");
    click(game, "Start Process");
    ASSERT_TRUE(game.waitUntil([&] { return game.textOf("status") == "Done"; }, 60));
    game.wait(1);
    const std::string report = game.runtime().clipboard();
    EXPECT_THAT(report, testing::StartsWith("RAM: "));
    for (const char* scene : {"game", "perm", "uiMap"})
        EXPECT_THAT(report, testing::ContainsRegex(std::string("\n") + scene + " = [1-9]"));
    const LoadedScenes after = Singleton::assetLoader().loadedScenes();
    EXPECT_EQ(after.permanent, before.permanent);
    EXPECT_EQ(after.temporary, before.temporary);
    click(game, "Start Process");
    game.wait(0.1);
    ASSERT_EQ(game.textOf("status"), "Processing...");
    click(game, "DEVMemoryAllocationTool/Exit");
    game.wait(1);
    EXPECT_EQ(Singleton::assetLoader().loadedScenes().temporary, before.temporary) << "left in the middle";
    click(game, "tabBar/Exit");
    game.wait(1);
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST(DioramasMenu, leads_on_from_home) {
    test::Player game{{.launch = {.language = "en-US", .developer = true},
                       .documents = {{"FeaturesConfig", TIMED_DIORAMAS}}}};
    game.toHub();
    DioramaManager& dioramas = Singleton::dioramaManager();
    const DioramaDef& first = *dioramas.currentDiorama();
    game.press("devToolMenu");
    for (const auto& [button, stars] : {std::pair{"+", 1}, {"-", 0}}) {
        game.press(button);
        EXPECT_EQ(Singleton::user().getCurrencyBalance("stars"), stars);
    }
    game.press("Next Diorama");
    EXPECT_TRUE(game.waitUntil([&] { return dioramas.getUnclaimedStickers(first).empty(); }));
}

TEST_F(Settings, let_the_later_dioramas_follow_each_other) {
    DioramaManager& dioramas = Singleton::dioramaManager();
    const rt::Milliseconds third = dioramas.getDioramaById(3)->startTime;
    click(game, "Diorama Tools: ");
    click(game, "Diorama Time");
    enter("Hours:", "10");
    enter("Active Time Min:", "30");
    click(game, "Save Time");
    const DioramaDef &fourth = *dioramas.getDioramaById(4), &fifth = *dioramas.getDioramaById(5);
    EXPECT_EQ(fifth.startTime - fourth.startTime, 1'800'000);
    EXPECT_EQ(fifth.dioramaActiveTime(), 1'800'000);
    EXPECT_EQ(dioramas.getDioramaById(3)->startTime, third);
}

}  // namespace
