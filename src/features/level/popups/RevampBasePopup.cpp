#include "features/level/popups/RevampBasePopup.h"

#include "features/hub/bars/MainMapTopElement.h"
#include "features/level/FirstTryWinConfigVO.h"
#include "features/promotions/IronSourceManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/device/PlatformUtil.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

namespace {

constexpr float OVERLAY_ALPHA = 0.82f;

bool showsInterstitials() {
    return PlatformUtil::getPlatform() != PlatformUtil::PLATFORM_DESKTOP;
}

}  // namespace

RevampBasePopup::RevampBasePopup(rt::Name popupName, std::string_view layoutName, LevelDef level,
                                 TopBar topBar, BackKey backKey)
    : UIBuilderPopup(popupName, layoutName, backKey), _levelDef(std::move(level)), _topBarWish(topBar) {
    const auto entry = HardLevelConfigVO::entryOf(_levelDef.numericId);
    _isHard = entry.has_value();
    if (entry) _levelTreatment = entry->treatment;
}

void RevampBasePopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.maybe("headerImage", _headerImage);
    b.maybe("interstitialDevTool", _interstitialDevTool);
}

void RevampBasePopup::init() {
    if (!Singleton::assetManager().hasTexture("event2_star_icon")) {
        Singleton::assetLoader().enqueuePermanentScenes({std::string(SCENE)});
        Singleton::assetManager().loadQueueAtOnce();
    }
    UIBuilderPopup::init();
}

rt::Ref<rt::DisplayObject> RevampBasePopup::OverlayFactoryWithAlpha() {
    return makeOverlay(OVERLAY_ALPHA);
}

void RevampBasePopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    UIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (isClosing() || _topBarWish == TopBar::None || !FirstTryWinConfigVO::get()->showTopHud) return;
    auto& topBar =
        parent()->add<MainMapTopElement>(LayoutUtils::stageWidth(), MainMapTopElement::Animation::None);
    topBar.setScreenVisual("lives");
    _topBar = topBar;
}

void RevampBasePopup::closePopUp(rt::Action closed, TweenMotion motion) {
    _topBar.with([](rt::DisplayObject& topBar) { topBar.dispose(); });
    _interstitial.end();
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

std::string RevampBasePopup::levelTitle() const {
    return Singleton::textManager().getText("level_title", _levelDef.numericId);
}

std::string_view RevampBasePopup::firstGoalArmature() const {
    return _levelDef.goals.empty() ? "" : _levelDef.goals.front()["armature"].text();
}

std::string RevampBasePopup::resultHeaderKey() const {
    if (_levelDef.mode != "collect_target") return _levelDef.mode;
    return _levelDef.mode + (firstGoalArmature() == "quillon" ? "_quillon_win" : "_vessa_win");
}

// A mode without a picture of its own leaves the one of the layout.
void RevampBasePopup::showHeader(const rt::Value& headers, std::string_view key) {
    if (_headerImage && headers.has(key))
        _headerImage->setTexture(texture(headers[key].text()), rt::Image::Fit::KeepSize);
}

void RevampBasePopup::showColorScheme(rt::Image& background) {
    background.setTexture(texture(_isHard ? HARD_BACKGROUND : NORMAL_BACKGROUND), rt::Image::Fit::KeepSize);
    if (auto* ribbon = _sprite->find<rt::Image>("ribbon"); ribbon && _isHard) {
        ribbon->setTexture(texture("header_ribbon_hard"), rt::Image::Fit::KeepSize);
    }
}

void RevampBasePopup::prepareInterstitial(std::string_view placement) {
    IronSourceManager& ads = Singleton::adVideoManager();
    if (showsInterstitials()) ads.loadInterstitial();
    if (!_interstitialDevTool) return;
    _interstitialDevTool->setVisible(Singleton::user().devMenusEnabled() && showsInterstitials() &&
                                     ads.devToolEnabled);
    if (!_interstitialDevTool->visible()) return;
    ads.interstitialConditionsMeet(placement);  // fills the log
    tap(_interstitialDevTool, [placement = std::string(placement)] {
        rt::make<GenericPopup>(placement, Singleton::adVideoManager().getInterstitialLog())->displayPopUp();
    });
}

bool RevampBasePopup::showInterstitial(std::string_view placement, std::function<void()> then) {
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

void RevampBasePopup::afterInterstitial(std::string_view placement, const std::function<void()>& action) {
    if (!isBusy() && !showInterstitial(placement, action)) action();
}

}  // namespace game
