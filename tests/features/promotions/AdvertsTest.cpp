// Covers AdvertisementConfig and InterstitialAdManager.
#include "support/Adverts.h"

#include "features/promotions/CriteriaManager.h"
#include "features/promotions/adverts/FacebookAdvertisementManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/social/Facebook.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;
using test::Videos;

namespace {

IronSourceManager& ads() {
    return Singleton::adVideoManager();
}

struct Adverts : testing::Test {
    Adverts() {
        game.toHub(40);
        game.wait(1);
    }

    void play(Videos outcome, std::string_view zone = "OOL") {
        test::videos(outcome);
        ads().playVideo([this] { ++paid; }, zone);
        game.wait(1);
    }

    int paid = 0;
    test::Player game;
};

TEST_F(Adverts, a_video_pays_once_and_only_if_it_was_watched_to_its_end) {
    game.phone().tellTwice();
    play(Videos::AreClosedEarly);
    play(Videos::Fail);
    EXPECT_EQ(paid, 0);
    EXPECT_FALSE(ads().adPlaying());
    play(Videos::AreWatched);
    EXPECT_EQ(paid, 1);

    play(Videos::Show);
    EXPECT_TRUE(ads().adPlaying());
    EXPECT_FALSE(ads().playVideo([this] { paid += 100; }, "OOL"));
    game.press("done");
    game.wait(1);
    EXPECT_EQ(paid, 2);
}

TEST_F(Adverts, a_network_that_opens_nothing_blocks_no_later_video) {
    struct Deaf : IronSourceManager {
        void showVideo() override { ++asked; }
        using IronSourceManager::onClosed;
        int asked = 0;
    };
    const auto network = rt::make<Deaf>();
    network->init();
    const auto listener = rt::make<test::Probe>();
    int failed = 0;
    listener->on(test::bus(), NotificationType::REWARD_VIDEO_FAIL, [&] { ++failed; });
    const auto play = [&] { return network->playVideo([this] { ++paid; }, "OOL"); };

    EXPECT_TRUE(play());
    EXPECT_FALSE(play());
    network->onClosed();
    EXPECT_TRUE(play());
    game.wait(31);
    EXPECT_TRUE(play());
    EXPECT_EQ(network->asked, 3);
    EXPECT_EQ(failed, 2);
    EXPECT_EQ(paid, 0);
}

TEST_F(Adverts, of_the_cloud_games_pay_like_the_others) {
    auto& cloud = Singleton::service<FacebookAdvertisementManager>();
    cloud.init();
    test::Recorder ear(NotificationType::REWARD_VIDEO_SUCCESS, NotificationType::REWARD_VIDEO_FAIL);
    const auto watch = [&](Videos outcome) {
        test::videos(outcome);
        EXPECT_TRUE(cloud.playVideo([this] { ++paid; }, "OOL"));
        game.wait(1);
        EXPECT_FALSE(cloud.adPlaying());
    };
    watch(Videos::AreWatched);  // pays nothing, as the cloud mode has not been started
    Facebook::instance().gamingServices().cloudGames.init();
    watch(Videos::AreWatched);
    watch(Videos::AreClosedEarly);
    EXPECT_THAT(ear.heard, testing::ElementsAre("rewardVideoFail", "rewardVideoSuccess", "rewardVideoFail"));
    EXPECT_EQ(paid, 1);
}

TEST_F(Adverts, a_zones_cap_outlives_a_restart_and_ends_with_its_hours) {
    for (int video = 0; video < 3; ++video) {
        EXPECT_TRUE(ads().canShowAd("OOL"));
        play(Videos::AreWatched);
    }
    game.restart();
    game.toHub(40);
    game.wait(1);
    EXPECT_FALSE(ads().canShowAd("OOL"));
    EXPECT_TRUE(ads().canShowAd("UraniumStore"));
    const auto now = rt::now() / 1000;
    EXPECT_TRUE(ads().adLimitReached("OOL", now + 23 * 3600));
    EXPECT_FALSE(ads().adLimitReached("OOL", now + 24 * 3600));
}

TEST_F(Adverts, each_rule_of_a_zone_can_refuse) {
    play(Videos::AreWatched);
    const std::pair<const char*, bool> rules[] = {
        {R"({"levelGate": 39})", true},       {R"({"levelGate": 40})", false},
        {R"({"maxAdsPerSession": 2})", true}, {R"({"maxAdsPerSession": 1})", false},
        {R"({"chanceToViewAd": 0})", false},  {R"({"numberOfImpressions": 0})", false}};
    for (const auto& [properties, allows] : rules) {
        test::offerVideos("OOL", properties);
        EXPECT_EQ(ads().canShowAd("OOL"), allows) << properties;
    }
    EXPECT_FALSE(ads().canShowAd("Nowhere"));
}

TEST_F(Adverts, a_payer_has_rules_of_his_own_and_others_again_once_he_has_lapsed) {
    Singleton::bootstrapConfig().store(
        "LapsedPayerAdvertisementConfig",
        parseJson(R"({"lapsedTime": 5000, "ads": {"OOL": {"numberOfImpressions": 1}}})"));
    Singleton::bootstrapConfig().store("PayerAdvertisementConfig",
                                       parseJson(R"({"id": "payer", "ads": {}})"));
    ads().buildAdvertisementConfigs();
    EXPECT_TRUE(ads().canShowAd("OOL"));
    Singleton::user().updatePayerTimeStamp();
    EXPECT_FALSE(ads().canShowAd("OOL"));
    game.wait(6);
    EXPECT_TRUE(ads().canShowAd("OOL"));
}

TEST_F(Adverts, none_is_offered_in_any_run_until_the_privacy_service_has_allowed_it) {
    const std::string service = "v1/honeypot";
    const auto asked = [&] { return game.server().requests(service).size(); };
    const auto startWith = [&](test::Trouble trouble, int times) {
        game.server().trouble(service, trouble, times);
        const std::size_t before = asked();
        game.restart();
        game.toHub(40);
        game.wait(1);
        EXPECT_FALSE(ads().canShowAd("OOL"));
        game.wait(40);
        return asked() - before;
    };
    ASSERT_EQ(asked(), 1u);
    EXPECT_THAT(game.server().requests(service)[0].request.query, testing::Not(testing::IsEmpty()));

    EXPECT_EQ(startWith(test::Garbled{R"({"showAds": null})"}, 1), 1u);
    EXPECT_FALSE(ads().canShowAd("OOL"));
    for (const test::Trouble& trouble : {test::Trouble(test::Status{500}), {test::Garbled{"{}"}}}) {
        EXPECT_EQ(startWith(trouble, 2), 3u);
        EXPECT_TRUE(ads().canShowAd("OOL"));
    }
}

TEST_F(Adverts, the_criteria_can_ask_for_a_video) {
    const auto passes = [] {
        Singleton::criteriaManager().read({true, parseJson(R"({"offers": {"video":
            {"active": true, "criteria": [{"id": "a", "canShowAd": true}], "extraData": {"a": {}}}}})")});
        return Singleton::criteriaManager().isValidCriteria("offers", "video").isObject();
    };
    EXPECT_TRUE(passes());
    game.phone().fail("isRewardedVideoAvailable");
    EXPECT_FALSE(passes());
}

TEST_F(Adverts, an_interstitial_keeps_to_the_rules_of_its_place_and_the_general_ones) {
    const auto allows = [this](std::string_view interstitials) {
        Singleton::bootstrapConfig().store("InterstitialAdsConfig",
                                           Value::object({{"interstitials", parseJson(interstitials)}}));
        ads().loadInterstitial();
        game.wait(1);
        return ads().interstitialConditionsMeet("Pregame");
    };
    ASSERT_TRUE(allows(R"({"Pregame": {"adInterval": 60000}})"));
    test::videos(Videos::AreWatched);
    ads().showInterstitial("Postgame");
    game.wait(1);

    const std::pair<const char*, bool> cases[] = {
        {R"({"Pregame": {"minLevel": 40, "maxLevel": 41}})", true},
        {R"({"Pregame": {"minLevel": 41}})", false},
        {R"({"Pregame": {"maxLevel": 40}})", false},
        {R"({"Pregame": {"loseLevelCount": 1}})", false},
        {R"({"Pregame": {"minAge": 86400000}})", false},
        {R"({"Pregame": {"payer": {"enabled": false}}})", true},
        {R"({"Pregame": {"nonPayer": {"enabled": false}}})", false},
        {R"({"Pregame": {"adInterval": 60000}})", true},
        {R"({"Pregame": {}, "General": {"adInterval": 60000}})", false},
        {R"({"Pregame": {}, "General": {"refreshCap": 60000, "numberOfImpressions": 1}})", false},
        {R"({"Pregame": {}, "General": {"refreshCap": 1000, "numberOfImpressions": 1}})", true}};
    for (const auto& [interstitials, wanted] : cases)
        EXPECT_EQ(allows(interstitials), wanted) << interstitials;

    constexpr auto NOT_IN_THE_DAYS_FIRST_RUN = R"({"Pregame": {"adsOnFirstSession": true}})";
    EXPECT_FALSE(allows(NOT_IN_THE_DAYS_FIRST_RUN));
    Singleton::gs().saveSoon();
    game.wait(1);
    game.restart();
    game.toHub(40);
    EXPECT_TRUE(allows(NOT_IN_THE_DAYS_FIRST_RUN));
    play(Videos::AreWatched, "PregameBooster");
    EXPECT_FALSE(allows("{}"));  // the player has just watched another video
}

}  // namespace
