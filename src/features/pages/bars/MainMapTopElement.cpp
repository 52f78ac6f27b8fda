#include "features/pages/bars/MainMapTopElement.h"

#include "features/pages/MainMapConfigVO.h"
#include "features/settings/MainMapSettingsRevampPopup.h"
#include "features/title/Scenery.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/ScreenID.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/PlatformUtil.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr float BAR_WIDTH = Scenery::DESIGN.width, BAR_HEIGHT = 96;
constexpr int SLOTS = 3;
constexpr float GAP = 20, ROW_SHARE = 0.9f;
constexpr float DROP_HEIGHT = 150;
constexpr double DROP_SECONDS = 0.3;
constexpr double BLINK_DELAY = 1, BLINK_SECONDS = 1.5;

}  // namespace

void MainMapTopElement::Counters::create() {
    coinHud = rt::make<TopElementCoins>();
    heartHud = rt::make<TopElementHeart>();
    pearlsHud = rt::make<TopElementPearls>();
    uraniumHud = rt::make<TopElementUranium>();
}

UIBuilderUIElement* MainMapTopElement::Counters::named(std::string_view name) const {
    if (name == "heartHud") return heartHud.get();
    if (name == "coinHud") return coinHud.get();
    if (name == "pearlsHud") return pearlsHud.get();
    return name == "uraniumHud" ? uraniumHud.get() : nullptr;
}

void MainMapTopElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("topHUDContainer", _topHUDContainer);
    b.need("topHUDContainerOver", _topHUDContainerOver);
    b.need("topHUDContainerOverImage", _topHUDContainerOverImage);
    b.need("layoutGroup", _layoutGroup);
    b.need("layoutGroup2", _layoutGroup2);
    b.need("settingsButton", _settingsButton);
    b.need("settingsButtonFake", _settingsButtonFake);
}

void MainMapTopElement::build() {
    UIBuilderUIElement::build();
    _counters.create();
    _slidingCounters.create();
    if (_animation == Animation::DropIn) {  // home's bar; a popup's bar shows earnings at once
        _counters.coinHud->letEarningsFlyIn();
        _counters.uraniumHud->letEarningsFlyIn();
        _counters.pearlsHud->letEarningsFlyIn();
    }
    _settingsButton->setX(BAR_WIDTH - 1.5f * _settingsButton->width());
    _settingsButtonFake->setX(_settingsButton->x());
    _topHUDContainerOver->setVisible(false);
    place(_width);
    listen();
    if (_counters.uraniumHud->canGetUraniumFromAd()) blink(_counters.uraniumHud->uraniumAd());
    if (_counters.heartHud->canGetLifeFromAd()) blink(_counters.heartHud->livesAd());
}

void MainMapTopElement::listen() {
    const auto leaveUnlessAtHome = [this] {
        if (ScreenID::active() != ScreenID::MAIN_MAP_SCREEN) dispose();
    };
    on(bus(), NEW_SCREEN_READY, [this](const rt::Value& ready) { setScreenVisual(ready["screen"].text()); });
    on(bus(), START_GAME, [this] { dispose(); });
    on(bus(), EXIT_GAME, leaveUnlessAtHome);
    on(bus(), NEXT_LEVEL, leaveUnlessAtHome);
    on(bus(), BLOCK_TOP_HUD, [this](const rt::Value& block) { setTouchable(block["enable"].toBool()); });
    on(rt::runtime().stage(), rt::RESIZE, [this](rt::Size stage) { place(stage.width); });
    tap(_settingsButton, [] { rt::make<MainMapSettingsRevampPopup>()->pushToQueue(); });
}

void MainMapTopElement::place(float width) {
    setScale(Scenery::scaleOf(Scenery::Fit::Top));
    setX((width - BAR_WIDTH * scale()) / 2);
    _notch = PlatformUtil::notchHeight() / scale();
    _sprite->setY(_notch);
    for (rt::Image* background : {_topHUDContainer, _topHUDContainerOverImage}) {
        background->setSize(width / scale(), BAR_HEIGHT + _notch);
        background->setPosition(-x() / scale(), -_notch);
    }
}

rt::Rect MainMapTopElement::boundsUnder(const rt::Matrix& fromOwnSpace) const {
    return fromOwnSpace.apply(rt::Rect::of({BAR_WIDTH, BAR_HEIGHT + _notch}));
}

void MainMapTopElement::blink(rt::DisplayObject& advertIcon) {
    advertIcon.setVisible(true);
    rt::Timeline& blinking = timeline().wait(BLINK_DELAY);
    blinking.append(advertIcon, BLINK_SECONDS).alpha(0);
    blinking.append(advertIcon, BLINK_SECONDS).alpha(1);
    blinking.endless();
}

void MainMapTopElement::setScreenVisual(std::string_view screenId) {
    const Config<MainMapConfigVO> config = MainMapConfigVO::get();
    const auto entry = config->mainMapTopHUD.find(std::string(screenId));
    if (entry == config->mainMapTopHUD.end() || entry->second.elements == _currentElements) return;

    const TopHudVisual& visual = entry->second;
    _settingsButton->setVisible(visual.settingButton);
    _settingsButtonFake->setVisible(visual.settingButton);
    _topHUDContainer->setVisible(visual.background);
    _topHUDContainerOverImage->setVisible(visual.background);
    placeSlidingRow();
    _currentElements = visual.elements;
    addElements(_currentElements, Row::Sliding);
    _animation == Animation::DropIn ? animateDown() : refreshBarRow();
}

void MainMapTopElement::placeSlidingRow() {
    const float room = _settingsButton->visible() ? _settingsButton->x() : BAR_WIDTH;
    _layoutGroup2->setWidth(room * ROW_SHARE);
    _layoutGroup2->setX(room * (1 - ROW_SHARE) / 2);
}

void MainMapTopElement::addElements(const std::vector<std::string>& names, Row which) {
    rt::Group& row = which == Row::Bar ? *_layoutGroup : *_layoutGroup2;
    const Counters& counters = which == Row::Bar ? _counters : _slidingCounters;
    row.removeChildren();
    const float slotWidth = (row.width() - (SLOTS - 1) * GAP) / SLOTS;
    for (const std::string& name : names) {
        UIBuilderUIElement* counter = counters.named(name);
        if (!counter || !counter->sprite()->visible()) continue;
        const rt::Rect frame = counter->localBounds();
        counter->setScale(std::min(slotWidth / frame.width, row.height() / frame.height));
        row.addChild(*counter);
    }
    row.validate();
}

// The new counters drop in over the old ones, and replace them after the landing.
void MainMapTopElement::animateDown() {
    _slidingCounters.coinHud->showWhatWasSeen();
    _slidingCounters.uraniumHud->showWhatWasSeen();
    _slidingCounters.pearlsHud->showWhatWasSeen();
    _topHUDContainerOver->setVisible(true);
    tween(*_topHUDContainerOver, DROP_SECONDS).from(rt::Property::Y, -DROP_HEIGHT).y(0).then([this] {
        _topHUDContainerOver->setVisible(false);
        refreshBarRow();
    });
}

void MainMapTopElement::refreshBarRow() {
    _layoutGroup->setWidth(_layoutGroup2->width());
    _layoutGroup->setX(_layoutGroup2->x());
    addElements(_currentElements, Row::Bar);
}

}  // namespace game
