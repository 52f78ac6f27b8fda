#include "features/events/race/popups/RaceEventToolsPopup.h"
#include "features/events/race/popups/RacePopups.h"
#include "support/Gallery.h"
#include "support/Race.h"
#include "ui/popups/FLPopUpManager.h"

namespace {

using namespace game;

const std::map<std::string, std::string> FOR_ALL{{"RaceEventLiveConfig", R"({"instances": [
    {"id": 1, "startTime": 1, "endTime": 1800200000000, "minLevel": 1, "amountOfLevels": 15}]})"}};

RaceEventPersistence& race() {
    return RaceEventPersistence::getInstance();
}

auto atHome(std::function<void()> show) {
    return [show](test::Player& game) {
        race().setIntroSeen(true);
        race().setTutorialSeen(true);
        game.toHub(40);
        game.wait(2);
        FLPopUpManager::closeAllPopUps();
        game.wait(2);
        show();
    };
}

// The player has won some levels, and the rivals have sailed for some hours.
void showRaceUnderWay() {
    rt::make<RaceEventMainPopupHMDefault>();
    race().setRaceRoundInfo({true, race().getRaceRoundInfo().startTime - 5 * 3'600'000}, 1);
    race().setUserLevelsBeaten(7);
    rt::make<RaceEventMainPopupHMDefault>()->pushToQueue();
}

const test::Exhibit EXHIBITS[] = {
    {"race", atHome(showRaceUnderWay), {.documents = FOR_ALL, .settleSeconds = 4}},
    {"race_before",
     atHome([] { RaceEventMainPopupFactory().getMainPopup()->pushToQueue(); }),
     {.documents = FOR_ALL}},
    {"race_first_time",
     atHome([] {
         race().setTutorialSeen(false);
         rt::make<RaceEventMainPopupHMDefault>()->pushToQueue();
     }),
     {.documents = FOR_ALL, .settleSeconds = 4}},
    {"race_start",
     atHome([] { rt::make<RaceEventStartRacePopup>()->pushToQueue(); }),
     {.documents = FOR_ALL}},
    {"race_intro", atHome([] { rt::make<RaceEventIntroPopup>()->pushToQueue(); }), {.documents = FOR_ALL}},
    {"race_podium",
     atHome([] { rt::make<RaceEventPodiumPopup>(0, nullptr)->pushToQueue(); }),
     {.documents = FOR_ALL}},
    {"race_third",
     atHome([] { rt::make<RaceEventPodiumPopup>(2, nullptr)->pushToQueue(); }),
     {.documents = FOR_ALL}},
    {"race_over", atHome([] { rt::make<RaceEventFinishedPopup>(4)->pushToQueue(); }), {.documents = FOR_ALL}},
    {"race_offline",
     atHome([] { showRaceNotice("race_event_offline_tooltip"); }),
     {.documents = FOR_ALL,
      .leave =
          [](test::Player& game) {
              game.tap(rt::Point{game.stage().stageWidth() / 2, 320});
              game.wait(2);
          }}},
    {"race_tools",
     atHome([] {
         rt::make<RaceEventMainPopupHMDefault>();
         rt::make<RaceEventToolsPopup>(race(), 15)->displayPopUp();
     }),
     {.documents = FOR_ALL, .developer = true}},
};

}  // namespace
