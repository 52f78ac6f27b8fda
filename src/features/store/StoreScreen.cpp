#include "features/store/StoreScreen.h"

#include "features/pages/HomePages.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/pages/bars/MainMapBottomElement.h"
#include "features/pages/bars/MainMapTopElement.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreScreenController.h"
#include "features/store/page/StoreBackgrounds.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/display/SlicedImages.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {
namespace {

using namespace NotificationType;
using namespace UserData;

constexpr float TABLET_RATIO = 0.7f, WIDEST = 700;
constexpr float AWNING_RISE = 52;  // the awning begins this far above the top bar's lower edge

const SavedMembers SALES{
    "features.NUX", {{"saleSeenOnSession", Take::ThisDevice}, {"lastSeenSale", Take::Further, When::Done}}};
const SavedMembers LESSONS{"features.Store", {{"FTUEShown", Take::Further}}};

}  // namespace

void StoreScreen::bind(rt::Binder& b) {
    IMainMapScreen::bind(b);
    b.need("shelves", _shelves);
    b.need("awning", _awning);
}

void StoreScreen::init() {
    IMainMapScreen::init();
    if (StoreScreenController::isExpanded())
        _background = &_shelves->add<ExpandedStoreBackground>();
    else
        _background = &_shelves->add<TabbedStoreBackground>();
    _background->addListeners();
}

rt::Ref<rt::DisplayObject> StoreScreen::getBackground(float width, float height) {
    const auto backdrop = rt::make<rt::Container>();
    backdrop->add<rt::NineSlice>(texture("BG_bg")).setSize(width, height);
    auto& glow = backdrop->add<rt::Image>(texture("store_bg_glow_cut"));
    const float fit = width / glow.width();
    glow.setScale(fit, -fit);
    glow.setY(glow.height());
    return backdrop;
}

void StoreScreen::postInit(MainMapTopElement& topBar, MainMapBottomElement& bottomBar) {
    _topBar = &topBar;
    _bottomBar = &bottomBar;
    windowResized();
}

void StoreScreen::windowResized() {
    const rt::Size window = parent()->localBounds().size();
    const float width = window.width / scale(), height = window.height / scale();
    const float barEdge = (_topBar->height() - y()) / scale();
    _awning->setWidth(width);
    _awning->setPosition(-x() / scale(), barEdge - AWNING_RISE);

    const float top = std::max(barEdge * (y() >= 0 ? 1.2f : 0.8f), barEdge);
    const float share = width > TABLET_RATIO * height ? 0.8f : 0.95f;
    _background->setOnScreen(top, std::min(width * share, WIDEST), height - _bottomBar->height() / scale());
}

void StoreScreen::enabled(bool isThePageShown) {
    _watchingNetwork.cancel();
    _background->setShown(isThePageShown);
    if (!isThePageShown) {
        Singleton::crmManager().coinsStoreClosed();
        return Singleton::purchaseFlowManager().leave(PurchaseFlowManager::Store::Page);
    }
    _watchingNetwork = on(bus(), NETWORK_STATUS_CHANGED, checkNetwork);
    checkNetwork();
    Singleton::user().setFeatureData(F_NUX, DM_LAST_SEEN_SALE, double(rt::now()) / 1000);
    _background->removeListeners();
    _background->addListeners();
    bus().send(STORE_SCREEN_TAB_OPEN);
}

void StoreScreen::checkNetwork() {
    if (Singleton::networkAvailable() || Singleton::popupFlowManager().networkUnavailablePopupShown()) return;
    rt::make<NetworkUnavailablePopup>()->pushToQueue();
}

// ---- the store's tab ----

void MainMapStoreButton::init() {
    MainMapBottomButton::init();
    _pearlText->setVisible(false);
    on(bus(), REFRESH_CRM_SALE_BADGE, [this] {
        if (Singleton::crmManager().isSaleBadgeAvailable())
            Singleton::user().setFeatureData(F_NUX, DM_SALE_SEEN_ON_SESSION, false);
        setNotificationIcon();
    });
}

void MainMapStoreButton::setNotificationIcon() {
    _notificationContainer->setVisible(
        !Singleton::user().getFeatureData(F_NUX, DM_SALE_SEEN_ON_SESSION).toBool());
}

void MainMapStoreButton::onTriggered() {
    bus().send(STORE_SCREEN_TAB_CHANGE);
    Singleton::user().setFeatureData(F_NUX, DM_SALE_SEEN_ON_SESSION, true);
    MainMapBottomButton::onTriggered();
}

static const HomePages::Entry PAGE{
    MainMapScreenTypes::STORE_SCREEN,
    {[](const HomePage::Dioramas&) -> rt::Ref<IMainMapScreen> { return rt::make<StoreScreen>(); },
     [](std::string_view id, const HomePage::Dioramas&) -> rt::Ref<MainMapBottomButton> {
         return rt::make<MainMapStoreButton>(id);
     }}};

}  // namespace game
