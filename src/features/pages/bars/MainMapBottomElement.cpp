#include "features/pages/bars/MainMapBottomElement.h"

#include "features/pages/HomePages.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/title/Scenery.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr double ANIMATION_TIME = 0.2;
constexpr double HIGHLIGHT_SLOWNESS = 4;
constexpr float ACTIVE_SCALE = 1.15f, INACTIVE_SCALE = 0.8f;
constexpr float RAISE_SHARE = 0.2f;  // a share of the tab's height

}  // namespace

void MainMapBottomElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("background", _background);
    b.need("scrollContainer", _scrollContainer);
    b.need("activeButtonBG", _activeButtonBG);
    b.need("separators", _separators);
}

void MainMapBottomElement::build() {
    UIBuilderUIElement::build();
    const Config<MainMapConfigVO> config = MainMapConfigVO::get();
    _slotWidth = _scrollContainer->width() / float(config->screens.size() + 1);
    _activeButtonBG->setWidth(2 * _slotWidth);
    for (const std::string& id : config->screens) {
        MainMapBottomButton& tab = _scrollContainer->addChild(createButton(id));
        _tabs.push_back(&tab);
        // Not scaled up: with few pages the slots are wide, and a tab of that width would be too high.
        tab.setScale(std::min(1.f, _slotWidth / tab.width()));
        tab.alignPivot(0.5f, 0);
    }
    _activeIndex = std::min(_activeIndex, int(_tabs.size()) - 1);
    layOut(0);

    on(bus(), CHANGE_CURRENT_SCREEN, [this](const std::string& id) { activate(id, ANIMATION_TIME); });
    on(bus(), NEW_SCREEN_READY, [this](const rt::Value& ready) { onNewScreenReady(ready["screen"].text()); });
    on(bus(), SCREEN_BLOCK, [this] { _blocked = true; });
    on(bus(), SCREEN_UNBLOCK, [this] { onUnblock(); });
}

rt::Ref<MainMapBottomButton> MainMapBottomElement::createButton(std::string_view screenId) const {
    if (const HomePage* page = HomePages::find(screenId)) return page->makeTab(screenId, _albumController);
    return rt::make<MainMapDioramaButton>(screenId);
}

void MainMapBottomElement::placeAtBottomOf(rt::Size window) {
    setScale(Scenery::scaleOf(Scenery::Fit::Bottom));
    setPosition((window.width - width()) / 2, window.height - height());
    _background->setWidth(window.width / scale());
    _background->setX(-x() / scale());
}

MainMapBottomButton* MainMapBottomElement::tabOf(std::string_view screenId) const {
    const auto found = std::ranges::find(_tabs, screenId, &MainMapBottomButton::screenId);
    return found == _tabs.end() ? nullptr : *found;
}

void MainMapBottomElement::onNewScreenReady(std::string_view screenId) {
    if (_blocked) _reachedWhileBlocked = screenId;
    activate(screenId, ANIMATION_TIME / 2);
}

// A swipe that began before the hub was blocked may have turned the page meanwhile. The tab of that page is
// raised now.
void MainMapBottomElement::onUnblock() {
    _blocked = false;
    activate(std::exchange(_reachedWhileBlocked, {}), ANIMATION_TIME / 2);
}

void MainMapBottomElement::activate(std::string_view screenId, double seconds) {
    const auto found = std::ranges::find(_tabs, screenId, &MainMapBottomButton::screenId);
    if (_blocked || found == _tabs.end()) return;
    _activeIndex = int(found - _tabs.begin());
    layOut(seconds);
}

float MainMapBottomElement::xOf(int index) const {
    const float shift = index < _activeIndex ? 0 : index == _activeIndex ? 0.5f : 1;
    return (float(index) + shift) * _slotWidth;
}

void MainMapBottomElement::layOut(double seconds) {
    const auto move = [&](rt::DisplayObject& part, rt::Point to, double slowness, rt::Ease ease) {
        if (seconds == 0) return part.setPosition(to);
        tween(part, seconds * slowness).position(to).ease(ease);
    };
    const float separatorWidth = _separators->numChildren() > 0 ? _separators->childAt(0).width() : 0;
    move(*_activeButtonBG, {float(_activeIndex) * _slotWidth + separatorWidth / 2, _activeButtonBG->y()},
         HIGHLIGHT_SLOWNESS, rt::ease::CircOut);

    for (int index = 0; index < _separators->numChildren(); ++index) {
        rt::DisplayObject& separator = _separators->childAt(index);
        const float x = xOf(index + 1) - (index + 1 == _activeIndex ? _slotWidth / 2 : 0);
        separator.setVisible(index + 1 < int(_tabs.size()));
        move(separator, {x, separator.y()}, 1, rt::ease::QuadOut);
    }

    for (int index = 0; index < int(_tabs.size()); ++index) {
        MainMapBottomButton& tab = *_tabs[std::size_t(index)];
        const bool active = index == _activeIndex;
        const float scale = active ? ACTIVE_SCALE : INACTIVE_SCALE;
        move(tab, {xOf(index) + _slotWidth / 2, active ? -tab.height() * RAISE_SHARE : 0}, 1,
             rt::ease::QuadOut);
        tab.icon().setTouchable(!active);
        seconds == 0 ? tab.icon().setScale(scale) : void(tween(tab.icon(), seconds).scale(scale));
    }
}

}  // namespace game
