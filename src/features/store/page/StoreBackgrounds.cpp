#include "features/store/page/StoreBackgrounds.h"

#include "features/store/StoreManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/texts/TextManager.h"

namespace game {

using rt::Value;
using Target = StorePanel::Target;
using namespace NotificationType;

static constexpr double RELOAD_AFTER_TUTORIAL_SECONDS = 1;

void AbstractStoreBackground::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("scrollContainer", _scrollContainer);
    b.need("storeContainer", _storeContainer);
    b.need("elementsContainer", _elementsContainer);
}

void AbstractStoreBackground::build() {
    UIBuilderUIElement::build();
    _storeContainer->setName("storeContainer");
    _elementsContainer->setName("elementContainer");
    AbstractStoreBackground::onTutorial(false);
    _scrollContainer->content().setArrangement({.kind = rt::Arrangement::Vertical,
                                                .gap = StorePanel::GAP,
                                                .padding = {.top = SPACE_ABOVE, .bottom = SPACE_BELOW},
                                                .hAlign = rt::HAlign::Center});
    on(bus(), STORE_FTUE_ACTIVE, [this](const Value& state) { onTutorial(state["ftueActive"].toBool()); });
    on(bus(), STORE_FTUE_COMPLETED, [this] {
        after(RELOAD_AFTER_TUTORIAL_SECONDS, [this] {
            if (_currentPanel) _currentPanel->reloadPanel();
        });
    });
}

void AbstractStoreBackground::addListeners() {
    for (const auto& change :
         {STORE_TIMED_ITEM_STATE_CHANGE, REFRESH_CRM_SALE_BADGE, REWARD_VIDEO_AVAILABILITY_CHANGED})
        _listeners.on(bus(), change, [this] { markStale(); });
    _listeners.on(bus(), START_SCROLLING_SCREEN, [this] { rebuildIfStale(); });
    _listeners.on(bus(), STORE_SCREEN_TAB_CHANGE, [this](const StoreWish& wish) {
        if (!_currentPanel) return;
        rebuildIfStale();
        onTabChange(wish.tabId.empty() ? StorePanel::TOP : wish.minValue,
                    wish.tabId == StoreManager::URANIUM ? Target::Uranium : Target::AnyItem);
    });
}

void AbstractStoreBackground::onTutorial(bool active) {
    _scrollContainer->setOptions(
        {.horizontal = false, .elasticEdges = false, .scrollBar = false, .byHand = !active});
}

void AbstractStoreBackground::setShown(bool shown) {
    _isShown = shown;
    if (shown) rebuildIfStale();
}

void AbstractStoreBackground::markStale() {
    _isStale = true;
    if (_isShown) after(0, [this] { rebuildInSight(); });
}

// Sales add and remove rows at the top, so the scroll position is kept relative to the end of the list.
void AbstractStoreBackground::rebuildInSight() {
    if (!_isStale || !_currentPanel) return;
    const float place = _scrollContainer->scrollPosition().y;
    const float fromTheEnd = _scrollContainer->maxScrollPosition().y - place;
    rebuild();
    if (place > 0) _scrollContainer->scrollTo({0, _scrollContainer->maxScrollPosition().y - fromTheEnd});
}

void AbstractStoreBackground::rebuildIfStale() {
    if (_isStale && _currentPanel) rebuild();
}

void AbstractStoreBackground::rebuild() {
    _isStale = false;
    _scrollContainer->scrollTo({});
    _currentPanel->reloadPanel();
}

// ---- two tabs ----

void TabbedStoreBackground::bind(rt::Binder& b) {
    AbstractStoreBackground::bind(b);
    b.need("storeButton", _coins.button);
    b.need("coinTitleContainer", _coins.title);
    b.need("coinsContainer", _coins.content);
    b.need("backgroundImageCoins", _coins.frame);
    b.need("backgroundPatternCoins", _coins.pattern);
    b.need("uraniumButton", _uranium.button);
    b.need("uraniumTitleContainer", _uranium.title);
    b.need("uraniumContainer", _uranium.content);
    b.need("backgroundImageUranium", _uranium.frame);
    b.need("backgroundPatternUranium", _uranium.pattern);
    b.need("storeTitleContainer", _storeTitleContainer);
    b.need("coinsTextActive", _coinsTextActive);
    b.need("coinsTextInactive", _coinsTextInactive);
}

void TabbedStoreBackground::build() {
    AbstractStoreBackground::build();
    std::string label = Singleton::textManager().getText("store_fixed", "");
    if (const std::size_t blank = label.find(' '); blank != label.npos) label.erase(blank, 1);
    _coinsTextActive->setText(label);
    _coinsTextInactive->setText(label);
    _uranium.button->setName("uraniumTabButton");  // the rows with gems have a "uraniumButton" too
    tap(_coins.button, [this] { onTabChange(StorePanel::TOP, Target::AnyItem); });
    tap(_uranium.button, [this] { onTabChange(StorePanel::TOP, Target::Uranium); });
}

void TabbedStoreBackground::addListeners() {
    AbstractStoreBackground::addListeners();
    _listeners.on(bus(), URANIUM_PURCHASED, [this] { markStale(); });
}

void TabbedStoreBackground::setOnScreen(float top, float width, float height) {
    _storeContainer->setY(top);
    const float wider = width - _coins.frame->width();
    const float taller = height - _scrollContainer->y() - _coins.frame->height();
    for (rt::DisplayObject* part : std::initializer_list<rt::DisplayObject*>{
             _coins.frame, _coins.pattern, _uranium.frame, _uranium.pattern, _scrollContainer}) {
        part->setSize(part->width() + wider, part->height() + taller);
        part->setX(-part->width() / 2);
    }
    if (_currentPanel) return markStale();

    _coins.panel = rt::make<StorePanel>(*_scrollContainer);
    _uranium.panel = rt::make<UraniumPanel>(*_scrollContainer);
    _storeTitleContainer->setVisible(false);
    onTabChange(StorePanel::TOP, Target::AnyItem);
}

void TabbedStoreBackground::onTabChange(int minValue, Target target) {
    changePanel(minValue, target);
    if (target == Target::Uranium && _ftueActive)
        bus().send(FTUE_STORE_SCREEN_TAB_OPEN, std::string(StoreManager::URANIUM));
}

void TabbedStoreBackground::changePanel(int minValue, Target target) {
    const Tab& wanted = target == Target::Uranium ? _uranium : _coins;
    if (wanted.panel != _currentPanel) {
        _currentPanel = wanted.panel;
        for (const Tab* tab : {&_coins, &_uranium}) {
            tab->title->setVisible(tab == &wanted);
            tab->content->setVisible(tab == &wanted);
        }
        rebuild();
    } else if (minValue != StorePanel::TOP) {
        _currentPanel->scrollTo(minValue, target);
    }
}

void TabbedStoreBackground::rebuild() {
    StorePanel& hidden = *(_currentPanel == _coins.panel ? _uranium : _coins).panel;
    hidden.removeAllElements();
    AbstractStoreBackground::rebuild();
    hidden.enabled(false);
}

void TabbedStoreBackground::onTutorial(bool active) {
    AbstractStoreBackground::onTutorial(active);
    _ftueActive = active;
    _coins.button->setEnabled(!active);
}

// ---- one list ----

void ExpandedStoreBackground::setOnScreen(float top, float, float height) {
    _scrollContainer->setY(top);
    _scrollContainer->setHeight(height - PlatformUtil::notchHeight() - SPACE_BELOW);
    if (_currentPanel) return;

    _currentPanel = rt::make<StoreExpandedPanel>(*_scrollContainer, StorePlace::Page);
    markStale();  // builds no rows yet: most players who come home never open the store
}

void ExpandedStoreBackground::rebuild() {
    AbstractStoreBackground::rebuild();
    if (std::exchange(_hasRows, true)) return;
    // Starts at the first item for sale. A tap on the store's tab scrolls up to the free box above it.
    _currentPanel->scrollTo(0, Target::AnyItem, 0);
}

}  // namespace game
