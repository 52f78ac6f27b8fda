#include "features/hub/MainMapHUD.h"

#include "data/Log.h"
#include "features/diorama/DioramaHome.h"
#include "features/hub/InternetErrorIconElement.h"
#include "features/hub/MainMapScreenScroller.h"
#include "features/pages/HomePages.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/pages/bars/MainMapBottomElement.h"
#include "features/pages/bars/MainMapTopElement.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/settings/ExitGamePopup.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Input.h"
#include "services/bus/DioramaNotifications.h"
#include "services/player/User.h"
#include "services/worlds/LevelLoaderHelper.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {

using namespace MainMapScreenTypes;
using namespace NotificationType;

constexpr rt::Logger LOG = rt::getLogger("Hub");

static bool isOnAButton(const rt::DisplayObject* object) {
    while (object && !dynamic_cast<const ContainerButton*>(object)) object = object->parent();
    return object;
}

// An error in a page removes that page, not the whole hub.
static bool succeeds(std::string_view page, const std::function<void()>& work) {
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        LOG.error("The page %s is left out: %s", std::string(page).c_str(), error.what());
        return false;
    }
}

void MainMapHUD::build() {
    UIBuilderContainer::build();
    LevelLoaderHelper::getInstance().unloadReplacementLevels();
    createPages();
    on(bus(), MAIN_SCREEN_TOUCHABLE, [this](bool on) { _content->setTouchable(on); });
    on(bus(), ANDROID_BACK_PRESSED, [this] { onBackKey(); });
    on(bus(), SCREEN_BLOCK, [this] { _locked = true; });
    on(bus(), SCREEN_UNBLOCK, [this] { _locked = false; });
    keepEarlyTaps();
}

void MainMapHUD::createPages() {
    const DioramaHome home = DioramaHome::make();  // even without a home page, the album needs its controller
    _albumController = home.albumController;
    const auto make = [&](std::string_view id) -> rt::Ref<IMainMapScreen> {
        if (id == DIORAMA_SCREEN) return home.page;
        const HomePage* page = HomePages::find(id);
        return page ? page->make(_albumController) : nullptr;
    };
    const Config<MainMapConfigVO> config = MainMapConfigVO::get();
    for (const std::string& id : config->screens)
        succeeds(id, [&] {
            if (rt::Ref<IMainMapScreen> page = make(id)) _screens.push_back(std::move(page));
        });
}

void MainMapHUD::withEachPage(const std::function<void(IMainMapScreen&)>& work) {
    std::erase_if(_screens, [&](const rt::Ref<IMainMapScreen>& page) {
        return !succeeds(page->getScreenId(), [&] { work(*page); });
    });
}

std::vector<std::string> MainMapHUD::assetsToLoad() {
    std::vector<std::string> scenes;
    withEachPage(
        [&](IMainMapScreen& page) { std::ranges::copy(page.assetsToLoad(), std::back_inserter(scenes)); });
    return scenes;
}

std::vector<rt::Name> MainMapHUD::skeletonsToLoad() const {
    std::vector<rt::Name> rigs;
    for (const rt::Ref<IMainMapScreen>& page : _screens)
        std::ranges::copy(page->skeletonsToLoad(), std::back_inserter(rigs));
    return rigs;
}

void MainMapHUD::bind(rt::Binder& b) {
    UIBuilderContainer::bind(b);
    b.need("layoutGroup", _layoutGroup);
    b.need("devTool", _devTool);
}

void MainMapHUD::init(rt::Size size) {
    loadLayout();
    _size = size;
    _layoutGroup->setSize(size.width, size.height);
    _layoutGroup->addChild(*_content);
    createPager();
    _bottomBar = &_content->add<MainMapBottomElement>(_albumController);
    _topBar = rt::make<MainMapTopElement>(size.width, MainMapTopElement::Animation::DropIn);
    _content->addChild(*_topBar);
    _internetErrorIcon = &_content->add<InternetErrorIconElement>();
    _content->addChild(*_devTool);
    _devTool->setVisible(Singleton::user().devMenusEnabled());
    tap(_devTool, [] { bus().send(SHOW_OLD_MAP_SCREEN); });
    placeBottomRow();

    for (const rt::Ref<IMainMapScreen>& page : _screens) page->postInit(*_topBar, *_bottomBar);
    bus().send(MAP_ACTIVATED);
}

void MainMapHUD::createPager() {
    _scroller = &_content->add<MainMapScreenScroller>();
    _scroller->resize(_size);
    withEachPage([this](IMainMapScreen& page) {
        page.init();
        _scroller->addScreenToScroller(page);
    });
    _scroller->addEventListeners();
    const Config<MainMapConfigVO> config = MainMapConfigVO::get();
    const int home = _scroller->indexOf(DIORAMA_SCREEN).value_or(0);
    _scroller->goToIndexPositionInstantly(_scroller->indexOf(config->defaultScreen).value_or(home));
}

void MainMapHUD::placeBottomRow() {
    _bottomBar->placeAtBottomOf(_size);
    _internetErrorIcon->setScale(_bottomBar->scale());
    _internetErrorIcon->setPosition(0, _bottomBar->y() - _internetErrorIcon->height());
    _devTool->alignPivot(1, 1);
    _devTool->setPosition(_size.width, _internetErrorIcon->y());
}

void MainMapHUD::resize(rt::Size size) {
    if (!_scroller || std::exchange(_size, size) == size) return;
    _layoutGroup->setSize(size.width, size.height);
    _scroller->resize(size);
    placeBottomRow();
    for (const rt::Ref<IMainMapScreen>& page : _screens) page->windowResized();
}

IMainMapScreen* MainMapHUD::currentScreen() const {
    return _scroller ? _scroller->currentScreen() : nullptr;
}

void MainMapHUD::onBackKey() {
    const IMainMapScreen* page = currentScreen();
    if (FLPopUpManager::getCurrentPopUp() || _locked || !page || Singleton::tutorialManager().started())
        return;
    if (page->getScreenId() == DIORAMA_SCREEN) return rt::make<ExitGamePopup>()->displayPopUp();
    if (page->hasSubScreenOpen()) return bus().send(BACK);
    bus().send(CHANGE_CURRENT_SCREEN, std::string(DIORAMA_SCREEN));
}

// On arrival, buttons do not react while stars fly and badges appear. The last tap in that time is repeated
// afterwards, unless it is too old, or a popup or a tutorial has opened.
void MainMapHUD::keepEarlyTaps() {
    const auto keep = [this](rt::Point at) {
        constexpr double PATIENCE = 4;
        _earlyTap.cancel();
        // A tap that has already opened a popup must not be repeated when that closes.
        if (FLPopUpManager::getCurrentPopUp() || FLPopUpManager::queueLength() > 0) return;
        _earlyTapAt = at;
        _earlyTap = after(PATIENCE, [] {});
    };
    on(bus(), START_SCROLLING_SCREEN, [this] { _buttonsAreDeaf = true; });
    on(bus(), END_SCROLLING_SCREEN, [this] { _buttonsAreDeaf = false; });
    on(rt::runtime().stage(), rt::LOCKED_PRESS, keep);
    on(*this, rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase == rt::TouchPhase::Began) _touchIsUnheard = _buttonsAreDeaf;
    });
    on(*this, rt::TAPPED, [this, keep](const rt::Touch& touch) {
        if (_touchIsUnheard && isOnAButton(touch.target)) keep(touch.global);
    });
    on(bus(), DISPLAY_POPUP, [this] { _earlyTap.cancel(); });
    on(bus(), DIORAMA_SCREEN_FLOW_ENDED, [this] { after(0, [this] { repeatEarlyTap(); }); });
}

void MainMapHUD::repeatEarlyTap() {
    constexpr int FINGER = -1;
    const bool isFresh = _earlyTap.active();
    _earlyTap.cancel();
    if (!isFresh || FLPopUpManager::getCurrentPopUp() || Singleton::tutorialManager().started()) return;
    rt::runtime().input().press(_earlyTapAt, FINGER);
    rt::runtime().input().release(_earlyTapAt, FINGER);
}

}  // namespace game
