#include "features/hub/MainMapScreenScroller.h"

#include "features/promotions/CRMManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "runtime/display/Quad.h"
#include "runtime/display/SlicedImages.h"
#include "services/assets/AssetManager.h"
#include "services/sound/SoundIds.h"
#include "services/sound/SoundNotification.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr float FADE_THICKNESS = 10;

void addEdgeFade(rt::Container& edges, float length, rt::Point start, float rotation) {
    auto& strip = edges.add<rt::ThreeSlice>(Singleton::assetManager().getTexture("fade"));
    strip.setSize(length, FADE_THICKNESS);
    strip.setPivotY(FADE_THICKNESS);
    strip.setRotation(rotation);
    strip.setPosition(start);
}

}  // namespace

void MainMapScreenScroller::resize(rt::Size size) {
    _scrollContainer.setPageSize(size);
    for (const Slot& slot : _slots) fit(slot);
}

void MainMapScreenScroller::addScreenToScroller(IMainMapScreen& page) {
    rt::Container& holder = _scrollContainer.addPage();
    auto& behind = holder.add<rt::Container>();
    holder.addChild(page);
    auto& edges = holder.add<rt::Container>();
    edges.setTouchable(false);
    _slots.push_back({page, behind, edges});
    fit(_slots.back());
}

void MainMapScreenScroller::fit(const Slot& slot) {
    const auto [width, height] = _scrollContainer.pageSize();
    slot.behind.removeChildren();
    const rt::Ref<rt::DisplayObject> background = slot.page.getBackground(width, height);
    slot.behind.addChild(background ? background : rt::make<rt::Quad>(width, height, rt::Color(0)));

    // Uses the layout's frame, as a page may have added things that reach beyond it.
    const rt::Rect frame = slot.page.sprite() ? slot.page.sprite()->bounds() : slot.page.localBounds();
    if (frame.width > 0 && frame.height > 0) {
        const float scale = std::min(width / frame.width, height / frame.height);
        slot.page.setScale(scale);
        slot.page.setPosition(rt::Point{width / 2, height / 2} - frame.center() * scale);
    }

    slot.edges.removeChildren();
    addEdgeFade(slot.edges, height, {0, 0}, rt::PI / 2);
    addEdgeFade(slot.edges, height, {width, height}, -rt::PI / 2);
}

void MainMapScreenScroller::addEventListeners() {
    // A tab can be tapped before the map is ready, and the end of that scroll must be announced too.
    _listening.on(_scrollContainer, rt::SCROLL_COMPLETE, [this] { onScrollEnd(); });
    on(bus(), MAP_READY, [this] { onMapReady(); });
    on(bus(), CHANGE_CURRENT_SCREEN, [this](const std::string& screenId) { onChangeScreen(screenId); });
    on(bus(), SCREEN_BLOCK, [this] { setStopped(true); });
    on(bus(), SCREEN_UNBLOCK, [this] { setStopped(false); });
}

IMainMapScreen* MainMapScreenScroller::currentScreen() const {
    if (_slots.empty()) return nullptr;
    return &_slots[std::min(std::size_t(_currentIndex), _slots.size() - 1)].page;
}

std::optional<int> MainMapScreenScroller::indexOf(std::string_view screenId) const {
    for (std::size_t index = 0; index < _slots.size(); ++index)
        if (_slots[index].page.getScreenId() == screenId) return int(index);
    return std::nullopt;
}

void MainMapScreenScroller::goToIndexPosition(int index) {
    if (_stopped) return;
    _scrollContainer.scrollToPage(index, ANIMATION_TIME);
    _currentIndex = _scrollContainer.pageIndex();
}

void MainMapScreenScroller::onMapReady() {
    _listening.end();
    _listening.on(_scrollContainer, rt::SCROLL_COMPLETE, [this] { settle(); });
    _listening.on(_scrollContainer, rt::SCROLL_START, [this] { onScrollStart(); });
    _listening.on(_scrollContainer, rt::SCROLL_COMPLETE, [this] { onScrollEnd(); });
    settle();
}

void MainMapScreenScroller::settle() {
    _currentIndex = _scrollContainer.pageIndex();
    const IMainMapScreen* shown = currentScreen();
    if (!shown) return;
    for (const Slot& slot : _slots) slot.page.enabled(&slot.page == shown);
    bus().send(NEW_SCREEN_READY, rt::Value::object({{"screen", shown->getScreenId()}}));
}

void MainMapScreenScroller::onChangeScreen(const std::string& screenId) {
    const std::optional<int> index = indexOf(screenId);
    if (_stopped || !index || index == _scrollContainer.pageIndex()) return;
    bus().send(START_SCROLLING_SCREEN);
    SoundNotification::play(SoundIds::SOUND_BOTTLE_DRAG);
    goToIndexPosition(*index);
}

void MainMapScreenScroller::onScrollStart() {
    if (_stopped) return;
    Singleton::crmManager().hideCRM();
    if (PopupFlowManager::isAtHome()) FLPopUpManager::putQueueAside();
    bus().send(START_SCROLLING_SCREEN);
}

void MainMapScreenScroller::onScrollEnd() {
    _endIsOwed = _stopped;
    if (!_stopped) bus().send(END_SCROLLING_SCREEN, std::string(currentScreen()->getScreenId()));
}

// Buttons ignore touches until the end of a scroll is announced. So if a scroll ends while the pager is
// stopped, its end is announced when the pager continues.
void MainMapScreenScroller::setStopped(bool stopped) {
    _stopped = stopped;
    _scrollContainer.setSwipeEnabled(!stopped);
    if (stopped) _currentIndex = _scrollContainer.pageIndex();  // where a scroll in progress will end
    if (_endIsOwed) onScrollEnd();
}

}  // namespace game
