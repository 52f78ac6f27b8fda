#include "board/definitions/LevelDef.h"
#include "data/formats/Json.h"
#include "features/events/contests/GSUserInfo.h"
#include "features/events/streak/MapAvatar.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/Rewarder.h"
#include "features/social/avatars/AvatarGoals.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/social/data/SocialDataManager.h"
#include "features/tutorial/TutorialManager.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/Race.h"
#include "support/Services.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

using namespace game;

namespace {

constexpr const char* LIST = R"({"avatars": [
    {"id": "first", "asset": "a", "goaltype": "Level Reach", "requiredgoalamount": 10, "enabled": true},
    {"id": "gone", "goaltype": "Level Reach", "requiredgoalamount": 10},
    {"id": "far", "asset": "b", "goaltype": "Level Reach", "requiredgoalamount": 12, "enabled": true},
    {"id": "rich", "asset": "c", "goaltype": "Spend", "data": "Coins", "requiredgoalamount": 50, "enabled": true},
    {"id": "prize", "asset": "d", "enabled": true}]})";

struct Avatars : testing::Test {
    Avatars() {
        Singleton::bootstrapConfig().store("AvatarsConfig", rt::parseJson(LIST));
        Singleton::bootstrapConfig().store(
            "FeaturesConfig", rt::parseJson(R"({"avatarFeature": {"enabled": true, "minLevel": 10}})"));
    }

    static AvatarsManager& avatars() { return Singleton::avatarsManager(); }
    static User& user() { return Singleton::user(); }
    static void record(const char* member, const char* json) {
        user().setFeatureData("Avatars", member, rt::parseJson(json));
    }
    static bool isWon(const char* id) { return !avatars().canUnlock(id); }
    static bool isSeen(const char* id) {
        return user()
            .getFeatureData("Avatars", std::string("avatarsList.") + id)["avatarRewardSeen"]
            .toBool();
    }

    test::Services game;
};

}  // namespace

TEST_F(Avatars, of_others_show_in_a_contest_or_else_their_own_picture) {
    user().setFeatureData("Avatars", "selectedIndex", 2);
    const rt::Value worn = rt::parseJson(R"({"selectedAvatar": 3})"),
                    gone = rt::parseJson(R"({"selectedAvatar": 1})");
    const std::string DEFAULT(AvatarsManager::DEFAULT_PORTRAIT);
    const struct {
        GSUserInfo user;
        std::string with, without;  // the picture shown while avatars are on, and while they are off
    } cases[] = {{{.display = {.asset = "townsman", .data = worn}}, "c", "townsman"},
                 {{.display = {.data = gone}}, DEFAULT, DEFAULT},
                 {{.display = {.asset = "townsman"}}, "townsman", "townsman"},
                 {{.display = {.imageUrl = "https://photo"}}, "", ""},
                 {{.display = {.imageUrl = "https://photo"}, .isMe = true}, "b", ""},
                 {{}, DEFAULT, DEFAULT}};
    for (const auto& [shown, with, without] : cases) EXPECT_EQ(avatars().portraitOf(shown), without);
    user().setUnlockedLevelId(10);
    for (const auto& [shown, with, without] : cases) EXPECT_EQ(avatars().portraitOf(shown), with);
    Singleton::bootstrapConfig().store(
        "AvatarsGSBots", rt::parseJson(R"({"replaceAvatarList": {"baker": "b", "towns": "c"}})"));
    EXPECT_EQ(avatars().portraitOf({.display = {.asset = "townsman"}}), "c") << "some stand for an avatar";
}

TEST_F(Avatars, begin_quietly_with_the_first_and_are_announced_once_they_are_known) {
    user().setUnlockedLevelId(9);
    avatars().checkUnlockedAvatars();
    EXPECT_FALSE(avatars().enabled() || isWon("first"));
    user().setUnlockedLevelId(20);
    avatars().checkUnlockedAvatars();
    EXPECT_TRUE(avatars().enabled() && isWon("first") && isSeen("first"));
    EXPECT_FALSE(isWon("far"));

    record("avatarFTUE", "true");
    avatars().checkUnlockedAvatars();
    EXPECT_TRUE(isWon("far") && !isSeen("far"));
    EXPECT_EQ(avatars().getLastUnlockedAvatar()->avatarId, "far");
    EXPECT_FALSE(avatars().getLastUnlockedAvatar());
    EXPECT_EQ(avatars().percentAvatarsUnlocked(), 0.5);

    user().addCurrency(100, "coins", User::Source::Earned);
    EXPECT_TRUE(user().spendCurrency(49, "coins"));
    EXPECT_FALSE(isWon("rich"));
    EXPECT_TRUE(user().spendCurrency(1, "coins"));
    EXPECT_TRUE(isWon("rich"));
}

TEST_F(Avatars, come_once_as_a_prize_and_without_a_word_if_bought) {
    for (const bool isNew : {true, false}) {
        avatars().claimAvatarReward("prize");
        EXPECT_EQ(avatars().getLastUnlockedAvatar().has_value(), isNew);
    }
    avatars().claimAvatarReward("far", AvatarsManager::Bought::Yes);
    EXPECT_TRUE(isSeen("far"));
}

TEST_F(Avatars, are_earned_by_what_the_player_has_done) {
    user().setUnlockedLevelId(13);
    record("firstLevel", "10");
    user().setFirstWinAttemptRevamp(10, 1);
    user().setFirstWinAttemptRevamp(11, 1);
    record("levelProgress", R"({"pathLevelBeat": 4})");
    record("purchased", R"({"livesPurchase": 2})");
    const std::tuple<const char*, const char*, double, bool> cases[] = {
        {"Level Reach", "", 13, true},    {"Level Reach", "", 14, false},   {"Star Reach", "", 6, true},
        {"Star Reach", "", 7, false},     {"Path Level Beat", "", 4, true}, {"Path Level Beat", "", 5, false},
        {"KRZD Level Beat", "", 0, true}, {"Purchase", "Lives", 2, true},   {"Purchase", "Lives", 3, false},
        {"Purchase", "Coins", 1, false},  {"Spend", "Coins", 0, false},     {"Whistle", "", 0, false}};
    for (const auto& [goal, data, amount, achieved] : cases)
        EXPECT_EQ(AvatarGoals::goalAchieved({.goalType = goal, .requiredGoalAmount = amount, .data = data}),
                  achieved)
            << goal << " " << data << " " << amount;
}

TEST_F(Avatars, count_a_level_of_the_road_once_and_one_of_an_event_each_time) {
    user().setUnlockedLevelId(20);
    LevelDef boss, event, tooEarly;
    tooEarly.numericId = 20;
    tooEarly.mode = "path";
    record("firstLevel", "20");
    avatars().onLevelWin(tooEarly);
    record("firstLevel", "10");
    boss.numericId = 19;
    boss.mode = "boss_battle";
    boss.goals = {rt::parseJson(R"({"armature": "bossVossberg"})")};
    event.numericId = 90'021;
    event.mode = "clear_tiles";
    event.source = "market";
    LevelDef vessas;
    vessas.numericId = 18;
    vessas.mode = "collect_target";
    vessas.goals = {rt::parseJson(R"({"armature": "vessa_collection"})")};  // the character who collects
    for (int time = 0; time < 2; ++time) {
        avatars().onLevelWin(boss);
        avatars().onLevelWin(event);
        avatars().onLevelWin(vessas);
    }
    EXPECT_EQ(user().getFeatureData("Avatars", "levelProgress"),
              rt::parseJson(R"({"vossbergLevelBeat": 1, "capsuleLevelBeat": 2, "vessaLevelBeat": 1})"));
}

TEST(AvatarRoad, an_avatar_is_earned_put_on_and_drives_the_truck) {
    test::Player game({.documents = {{"RaceEventLiveConfig", rt::parseJson(R"({"instances": [
        {"id": 1, "startTime": 1, "endTime": 1800600000000, "minLevel": 1, "amountOfLevels": 9}]})")},
                                     {"HeistConfig", rt::parseJson(R"({"active": false})")}}});
    game.toTitle();
    Singleton::user().setFeatureData("Avatars", "avatarFTUE", true);
    RaceEventPersistence::getInstance().setTutorialSeen(true);
    game.toHub(64);
    ASSERT_TRUE(game.waitUntil([&game] {
        BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
        if (popup && popup->getPopupName() != "NewAvatarPopup") popup->onExit();
        return game.shows("NewAvatarPopup");
    })) << game.tree();
    EXPECT_EQ(game.textOf("avatarRequirement"), "For reaching level 64");
    const auto driver = [&game] {
        auto& truck = game.stage().add<MapAvatar>();
        const std::string_view texture = truck.find<rt::Image>("avatarImage")->texture().name();
        truck.removeFromParent();
        return texture;
    };
    EXPECT_EQ(driver(), "fb_portrait_orlo");
    game.press("equipButton");
    EXPECT_EQ(driver(), "profile_14");
    EXPECT_EQ(SocialDataManager::instance().getData().selectedAvatar, 1) << "others see it";
    for (int i = 0; i < 5 && !game.waitFor("RaceEventBadge", 3); ++i) game.press(rt::Key::Back);
    game.press("RaceEventBadge");
    game.press("goButton");
    game.wait(2);
    EXPECT_THAT(game.tree(), testing::HasSubstr("<profile_14>")) << "and it sails in the regatta";
    game.press("race_event_main_popoup/exitButton");

    game.wait(1);
    const RewardDef prize{std::string(Rewarder::REWARD_AVATAR), "vessa", "", 1};
    Rewarder::showRewardPopup(Rewarder::claimReward(prize, "test"));
    EXPECT_TRUE(game.waitFor("NewAvatarPopup"));
    game.wait(1);
    game.press("exitButton");
    Singleton::popupFlowManager().afterMapReady();
    EXPECT_FALSE(game.waitFor("NewAvatarPopup", 3)) << "it is announced once";
}

TEST(AvatarRoad, the_tutorial_introduces_them_once) {
    test::Player game({.tutorials = true});
    game.toTitle();
    User& user = Singleton::user();
    user.setNarrativeFTUEShown(true);
    user.setQuestFTUEShown(true);
    user.setStoreFTUEShown(true);
    user.setOneTimeSeen("FTUE_COLLECTIONS");
    game.toHub(44);
    ASSERT_TRUE(game.waitUntil([&game] { return game.showsText("A portrait, for you!"); })) << game.tree();
    game.press("containerButton");
    game.wait(2);
    EXPECT_FALSE(game.showsText("A portrait, for you!"));
    EXPECT_TRUE(Singleton::user().getFeatureData("Avatars", "avatarFTUE").toBool());
    EXPECT_FALSE(Singleton::avatarsManager().canUnlock("orlo"));
    EXPECT_FALSE(Singleton::tutorialManager().started());
}
