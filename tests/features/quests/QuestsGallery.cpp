#include "features/hub/bottom/BottomHUDPopup.h"
#include "features/quests/CollectionPurchaseBoostPopup.h"
#include "features/quests/daily/DailyLoginMissADayPopup.h"
#include "features/quests/daily/WheelPopups.h"
#include "runtime/clock/TimeSource.h"
#include "support/Adverts.h"
#include "support/Gallery.h"
#include "support/Quests.h"

namespace {

using namespace game;
using test::Exhibit, test::Player;

// Whether a zone offers a video is decided on arrival at home.
void offerVideo(Player& game, std::string_view zone) {
    test::offerVideos(zone, R"({"extensionTimer": 7200000, "chance": {"chance": 1}})");
    test::bus().send(NotificationType::MAP_READY);
    game.wait(1);
}

// One quest is claimed, one in progress and one complete.
void openLateInTheDay(Player& game) {
    QuestLog& log = test::startTheFirstQuests();
    log.fromJSONObject(log.toJSONObject().set("quests_expiration", rt::now() + 4'000'000));
    Singleton::questManager().claimQuest(*log.activeQuests[0]);
    log.activeQuests[1]->requirement()->setCount(3);
    log.activeQuests[2]->forceComplete();
    game.open<BottomHUDPopup>("quests");
}

void spinAndWait(Player& game) {
    game.press("spinButton");
    game.wait(8);
}

void openBoost(Player& game, CollectionPurchaseBoostPopup::Occasion occasion) {
    const QuestVO pears{.id = "harvest",
                        .quest_type = "Drink Collection",
                        .target = "green",
                        .boosterBonusType = "multiplier",
                        .boosterBonusAmount = 1.5,
                        .boosterBonusPrice = 30,
                        .boosterBonusTimeAd = 900'000,
                        .boosterBonusTimePurchase = 3'600'000};
    Singleton::questManager().addEventQuest(pears.id, pears);
    game.open<CollectionPurchaseBoostPopup>(pears, occasion);
}

const Exhibit QUESTS{"quests", [](Player& game) {
                         game.toHub(17);
                         game.open<BottomHUDPopup>("quests");
                     }};

const Exhibit EXTENSION{"quests_extension", [](Player& game) {
                            game.toHub(17);
                            openLateInTheDay(game);
                        }};

const Exhibit EXTENSION_VIDEO{"quests_extension_video", [](Player& game) {
                                  game.toHub(17);
                                  offerVideo(game, "QuestExtension");
                                  openLateInTheDay(game);
                              }};

const Exhibit WHEEL{"daily_wheel",
                    [](Player& game) {
                        game.toHub(9);
                        test::makeTheWheelDue();
                        game.open<DailyWheelPopup>(Singleton::dailyBonusManager());
                    },
                    {.leave = spinAndWait}};

const Exhibit WHEEL_AGAIN{"daily_wheel_again", [](Player& game) {
                              game.toHub(9);
                              test::makeTheWheelDue();
                              offerVideo(game, "DailyBonus");
                              game.open<DailyWheelPopup>(Singleton::dailyBonusManager());
                              spinAndWait(game);
                              game.press("playButton");
                          }};

const Exhibit CALENDAR_WHEEL{"calendar_wheel",
                             [](Player& game) {
                                 game.toHub(9);
                                 game.open<SpinWheelPopup>(Singleton::dailyBonusManager());
                             },
                             {.leave = spinAndWait}};

const Exhibit MISSED_DAY{"missed_day", [](Player& game) {
                             game.toHub(9);
                             game.open<DailyLoginMissADayPopup>();
                         }};

const Exhibit MISSED_DAY_VIDEO{"missed_day_video", [](Player& game) {
                                   game.toHub(9);
                                   offerVideo(game, "QuestRewardBoost");
                                   game.open<DailyLoginMissADayPopup>();
                               }};

const Exhibit BOOST{"quest_boost", [](Player& game) {
                        game.toHub(9);
                        openBoost(game, CollectionPurchaseBoostPopup::Occasion::FirstPurchase);
                    }};

const Exhibit BOOST_AGAIN{"quest_boost_again", [](Player& game) {
                              game.toHub(9);
                              offerVideo(game, "QuestRewardBoost");
                              openBoost(game, CollectionPurchaseBoostPopup::Occasion::RePurchase);
                          }};

}  // namespace
