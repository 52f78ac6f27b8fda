#include "features/level/popups/shared/LevelPopup.h"

#include "features/level/popups/events/EventParts.h"
#include "features/promotions/adverts/DEVInterstitialInfo.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/assets/AssetManager.h"
#include "services/assets/SceneAtOnce.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/device/PlatformUtil.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/popups/PopupClasses.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

namespace {

bool showsInterstitials() {
    return PlatformUtil::getPlatform() != PlatformUtil::PLATFORM_DESKTOP;
}

}  // namespace

LevelPopup::LevelPopup(rt::Name popupName, std::string_view layoutName, LevelDef level, BackKey backKey)
    : UIBuilderPopup(popupName, layoutName, backKey), _levelDef(std::move(level)) {
    const auto entry = HardLevelConfigVO::entryOf(_levelDef.numericId);
    _isHard = entry.has_value();
    if (entry) _levelTreatment = entry->treatment;
}

LevelDef LevelPopup::levelOf(const PopupContext& context) {
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(
        context.levelId < 0 ? Singleton::user().currentLevelId() : context.levelId);
    return level ? *level : LevelDef{};
}

void LevelPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.maybe("interstitialDevTool", _interstitialDevTool);
    b.maybe("onwardText", _onwardText);
}

void LevelPopup::init() {
    loadScene(SCENE, "event2_star_icon");
    UIBuilderPopup::init();
}

void LevelPopup::loadScene(std::string_view scene, std::string_view oneOfItsTextures) {
    loadSceneAtOnce(scene, oneOfItsTextures);
}

void LevelPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    _interstitial.end();
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

void LevelPopup::prepareInterstitial(std::string_view placement) {
    IronSourceManager& ads = Singleton::adVideoManager();
    if (showsInterstitials()) ads.loadInterstitial();
    if (!_interstitialDevTool) return;
    _interstitialDevTool->setVisible(Singleton::user().devMenusEnabled() && showsInterstitials() &&
                                     ads.devToolEnabled());
    if (!_interstitialDevTool->visible()) return;
    ads.interstitialConditionsMeet(placement);  // called only for the log that it writes
    tap(_interstitialDevTool,
        [] { rt::make<DEVInterstitialInfo>(Singleton::adVideoManager().getInterstitialLog())->addPopUp(); });
}

bool LevelPopup::showInterstitial(std::string_view placement, std::function<void()> then) {
    IronSourceManager& ads = Singleton::adVideoManager();
    if (!showsInterstitials() || !ads.interstitialConditionsMeet(placement) ||
        !ads.showInterstitial(placement)) {
        return false;
    }
    _cover = &add<rt::Quad>(1, 1, 0);
    _cover->setName("cover");
    const auto stretchCover = [this] {  // the popup may still be sliding in, and the window may change
        _cover->setSize(LayoutUtils::stageWidth(), LayoutUtils::stageHeight());
        _cover->setPosition(globalToLocal({}));
    };
    stretchCover();
    _interstitial.on(rt::runtime().stage(), rt::VALIDATE, stretchCover);
    const auto over = [this, then = std::move(then)] {
        _interstitial.end();
        std::exchange(_cover, nullptr)->dispose();
        then();
    };
    _interstitial.on(bus(), IronSourceManager::INTERSTITIAL_CLOSED, over);
    _interstitial.on(bus(), IronSourceManager::INTERSTITIAL_SHOW_FAILED, over);
    return true;
}

void LevelPopup::afterInterstitial(std::string_view placement, const std::function<void()>& action) {
    if (!isBusy() && !showInterstitial(placement, action)) action();
}

void LevelPopup::watchTheEvent() {
    const auto look = [this] {
        if (_onwardText && EventParts::hasOutlastedItsEvent())
            _onwardText->setText(localized("event_continue"));
    };
    look();
    every(1, look);
}

void LevelPopup::waitAfterAPurchase(ContainerButton& playButton) {
    on(bus(), NotificationType::BOOSTERS_CHANGE, [&playButton](const BoostersChange& change) {
        if (change.purchased) playButton.setDeliberate();
    });
}

}  // namespace game
