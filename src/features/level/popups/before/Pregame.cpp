#include "features/level/popups/before/Pregame.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/popups/before/PregameRevampPopup.h"
#include "features/level/popups/classic/RegularPlayLevelPopup.h"
#include "features/navigation/UIManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/story/Narrative.h"
#include "features/story/Vignettes.h"
#include "features/tutorial/TutorialManager.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/PopupClasses.h"

namespace game::Pregame {
namespace {

bool isVignetteDue(const LevelDef& level) {
    const bool vignettesOn =
        BootstrapConfig::getFeaturesConfig()->vignettesEnabled && !Singleton::narrativeManager().switchedOn();
    return vignettesOn && !level.vignette.empty() &&
           Singleton::vignetteManager().checkVignetteEnabled(level.vignette) &&
           !Singleton::sessionFlags().levelFastTest && !Singleton::user().getVignetteWatched(level.vignette);
}

}  // namespace

rt::Ref<BaseUIBuilderPopup> makePopup(std::string_view popupClass, const LevelDef& level,
                                      const RequestStartGameDef& request) {
    if (popupClass == RegularPlayLevelPopup::NAME.text())
        return rt::make<RegularPlayLevelPopup>(level, request);
    if (!PopupClasses::contains(popupClass)) return rt::make<PregameRevampPopup>(level, request);
    return makePopupNamed(popupClass, {.eventId = request.eventId,
                                       .levelId = level.numericId,
                                       .replay = request.replay,
                                       .onConfirm = request.playCallback,
                                       .onCancel = request.cancelCallback});
}

RequestStartGameDef requestOf(const PopupContext& context) {
    return {context.eventId, context.replay, context.onConfirm, context.onCancel};
}

bool isOnLevelScreen() {
    return Singleton::uiManager().activeScreenID() == ScreenID::GAME_MAIN_SCREEN;
}

bool offersVideoBooster(int levelId, const std::vector<std::string>& boosters) {
    IronSourceManager& ads = Singleton::adVideoManager();
    if (!ads.setUpAdOpportunity(VIDEO_ZONE) || !ads.canShowAd(VIDEO_ZONE)) return false;
    const rt::Value types = ads.getAdPropertyConfig(VIDEO_ZONE, "boosterTypes");
    const rt::Value screens = ads.getAdPropertyConfig(VIDEO_ZONE, "screensIds");
    const int fails = Singleton::user().getLevelValue("statsFails", levelId);
    return std::ranges::any_of(boosters, [&](const std::string& booster) { return types.has(booster); }) &&
           ads.getAdPropertyConfig(VIDEO_ZONE, "losesToTrigger").toInt() <= fails &&
           std::ranges::count(screens.elements(), Singleton::uiManager().activeScreenID(), &rt::Value::text) >
               0;
}

void onPlayVignetteCallback(const StartGameDef& start) {
    bus().send(NotificationType::START_GAME, start);
    if (Singleton::tutorialManager().started()) bus().send(NotificationType::TAP);
}

void onPlayCallback(const StartGameDef& start) {
    FLPopUpManager::clearQueue();
    if (!isVignetteDue(*start.levelDef)) return onPlayVignetteCallback(start);
    Singleton::user().setVignetteWatched(start.levelDef->vignette);
    rt::make<VignettePopup>(start.levelDef->vignette, [start] {
        onPlayVignetteCallback(start);
    })->displayPopUp();
}

void announceCancel() {
    bus().send(NotificationType::CANCEL_PREGAME);
    if (!Singleton::sessionFlags().levelFastTest) return bus().send(NotificationType::MAP_ACTIVATED);

    EventManager& events = Singleton::eventManager();
    const EventDef* flow = events.getActiveEventById(Singleton::sessionFlags().minimapCurrentFlow);
    if (!flow || !isOnLevelScreen() || FLPopUpManager::hasPopupInQueue("MiniMapDisplayPopup")) {
        return bus().send(NotificationType::MINIMAP_PLAYLEVELPOPUP_CLOSED);
    }
    bus().send(NotificationType::MAP_ACTIVATED);
    if (flow->kind().road == EventKind::Trail) events.mapFlowOf(*flow).showMapPopup();
}

}  // namespace game::Pregame
