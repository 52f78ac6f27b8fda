#include "runtime/navigation/ScreenNavigator.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace rt {

void ScreenNavigator::build() {
    Control::build();
    on(runtime().stage(), RESIZE, [this] { invalidate(); });
}

void ScreenNavigator::addScreen(std::string_view id, Factory create, EventMap events) {
    _screens.insert_or_assign(std::string(id), Item{std::move(create), std::move(events)});
}

void ScreenNavigator::showScreen(std::string_view id) {
    const auto found = _screens.find(id);
    if (found == _screens.end()) broken("There is no such screen", id);
    if (id == _activeID && _active) return;
    const auto& [screenID, item] = *found;

    clearScreen();
    _activeID = screenID;
    const Ref<DisplayObject> screen = item.create();
    if (_activeID != screenID) return;  // the new screen has itself called showScreen
    _active = screen;
    if (const auto page = screen.as<Screen>()) page->setScreenID(screenID);
    for (const auto& [event, next] : item.events) {
        _showing.on(*screen, Message<>{event}, [this, next = next] { showScreen(next); });
    }
    arrange(box());
    addChildAt(screen, 0);
    if (activeScreen() == screen.get()) send(TRANSITION_COMPLETE);  // unless the screen was left at once
}

void ScreenNavigator::clearScreen() {
    _showing.end();
    _activeID.clear();
    std::exchange(_active, nullptr).with([](DisplayObject& screen) { screen.dispose(); });
}

Size ScreenNavigator::measure() {
    return runtime().stage().size();
}

void ScreenNavigator::arrange(Size box) {
    if (auto* control = dynamic_cast<Control*>(activeScreen())) control->setSize(box.width, box.height);
}

}  // namespace rt
