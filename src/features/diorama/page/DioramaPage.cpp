#include "features/diorama/page/DioramaPage.h"

#include "features/diorama/scene/DioramaFlyingAnimations.h"
#include "features/diorama/scene/DioramaScene.h"
#include "features/hub/MainMapLevelButton.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/pages/bars/MainMapBottomElement.h"
#include "features/pages/bars/MainMapTopElement.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/effects/particles/ParticleField.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

using namespace NotificationType;

std::string_view DioramaPage::getScreenId() const {
    return MainMapScreenTypes::DIORAMA_SCREEN;
}

void DioramaPage::bind(rt::Binder& b) {
    IMainMapScreen::bind(b);
    b.need("backgroundContainer", _backgroundContainer);
    b.need("xPromo", _xPromo);
    b.need("xPopup", _xPopup);
    b.need("originalSize", _originalSize);
}

void DioramaPage::init() {
    IMainMapScreen::init();
    bus().send(CRM_SET_POPUP_POINT, rt::Value::object({{"xPopupPoint", shareOfPage(_xPopup->pivot())}}));
}

rt::Value DioramaPage::shareOfPage(rt::Point point) const {
    return rt::Value::object(
        {{"x", point.x / _originalSize->width()}, {"y", point.y / _originalSize->height()}});
}

rt::Value DioramaPage::promoPlace() const {
    return rt::Value::object(
        {{"xPromoPoint", shareOfPage(_xPromo->position())}, {"xPromoScale", _xPromo->scaleX()}});
}

rt::Ref<rt::DisplayObject> DioramaPage::getBackground(float width, float height) {
    auto background = rt::make<rt::Container>();
    background->add<rt::Quad>(width, height, 0u);
    if (Singleton::user().devMenusEnabled())
        background->addChild(PlumageUIUtil::textField({width / 3, height / 2 - 20, width / 3, 40},
                                                      "Reload the Screen", rt::WHITE, 24));
    return background;
}

void DioramaPage::addControls(MainMapTopElement& topBar, MainMapBottomElement& bottomBar, Counters counters,
                              FlowReport report) {
    _topBar = &topBar;
    _bottomBar = &bottomBar;
    _counters = std::move(counters);
    _controls = &parent()->add<rt::Container>();
    _badgesState = rt::make<BadgesState>(report);
    _badgesState->postInit(*_controls);
    for (const auto& counter : _counters) _controls->addChild(counter);
    _levelButton = &_controls->add<MainMapLevelButton>();
    _levelButton->alignPivot();
    windowResized();
    _levelButton->init();
    if (Singleton::user().showWinAnimation) _levelButton->setButtonLayout(RoundRecord::current().frontier());

    auto& particles = _controls->add<ParticleField>();
    particles.run(ParticleField::POPUP);
    const auto stars = rt::make<DioramaFlyingAnimations>(
        *_levelButton,
        [this] {
            const rt::Rect counter = _counters.front()->bounds();  // the counter's star is at the left end
            return rt::Point{counter.x + 0.125f * counter.width, counter.center().y};
        },
        particles);
    _levelWinState = rt::make<DioramaLevelWinState>(*_levelButton, *stars, report);

    on(bus(), UPDATE_DIZZYOFF_BUTTON,
       [this] { _levelButton->setButtonLayout(Singleton::user().unlockedLevelId()); });
    on(*this, DioramaScene::SWAP_BEGAN, [this] {
        _controls->setAlpha(0);
        tween(*_controls, 0.3).alpha(1).delay(DioramaScene::SWAP_SECONDS);
    });
}

void DioramaPage::addSceneBehind(const rt::Ref<DioramaScene>& scene) {
    fit(_backgroundContainer->addChildAt(scene, 0));
}

void DioramaPage::fit(DioramaScene& scene) const {
    const rt::Size window = rt::runtime().stage().size();
    const float pageScale = _backgroundContainer->matrixTo(*parent()).a;
    scene.resetOnScreen(window.width / pageScale, window.height / pageScale);
}

void DioramaPage::windowResized() {
    for (const auto& scene : _backgroundContainer->children()) fit(*scene.as<DioramaScene>());
    if (!_controls) return;

    const rt::Rect top = _topBar->bounds(), bottom = _bottomBar->bounds();
    _levelButton->setScale(_bottomBar->scale());
    _levelButton->setPosition(bottom.center().x, _bottomBar->y() - _levelButton->height() * 2 / 3);
    for (const auto& counter : _counters) {
        counter->scaleToWidth(0.45f * top.width);
        counter->setPosition(top.right() - counter->width() - 0.025f * top.width, 1.1f * top.height);
    }
    _badgesState->setRoom(
        top, rt::Rect::between(top.x, _counters.front()->bounds().bottom() + 8, top.right(), bottom.y));
}

void DioramaPage::enabled(bool shown) {
    _whileShown.end();
    if (!shown) return _flow->onDisable();
    _whileShown.on(bus(), NETWORK_STATUS_CHANGED, [] { checkNetworkStatus(); });
    checkNetworkStatus();
    _flow->onEnable();
    FLPopUpManager::takeUpQueue();
    onShown();
}

void DioramaPage::onShown() {
    Singleton::crmManager().showCRM();
}

bool DioramaPage::checkNetworkStatus() {
    if (Singleton::networkAvailable()) return true;
    if (Singleton::popupFlowManager().networkUnavailablePopupShown()) return false;
    for (const auto& shown : FLPopUpManager::getAllPopUps()) {
        const auto popup = shown.as<BaseUIBuilderPopup>();
        if (popup &&
            (popup->getPopupName() == rt::Name("HeistPlayPopup") || popup.as<NetworkUnavailablePopup>()))
            return false;
    }
    rt::make<NetworkUnavailablePopup>()->displayPopUp();
    return false;
}

}  // namespace game
