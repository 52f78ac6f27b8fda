#include "runtime/navigation/StackScreenNavigator.h"

#include "runtime/clock/Tween.h"

namespace rt {
namespace {

constexpr double SLIDE_SECONDS = 0.25;
constexpr float TO_THE_LEFT = -1, TO_THE_RIGHT = 1;

}  // namespace

void StackScreenNavigator::pushScreen(std::string_view id, Ref<Screen> screen) {
    Screen* below = activeScreen();
    screen->setScreenID(id);
    screen->setSize(box().width, box().height);
    on(*screen, COMPLETE, [this] { popScreen(); });
    _stack.push_back(&addChild(screen));
    if (!below) return;
    slide(*below, *screen, TO_THE_LEFT,
          [below = Weak(below)] { below.with([](Screen& covered) { covered.setVisible(false); }); });
}

void StackScreenNavigator::popScreen() {
    if (_stack.size() < 2) return;
    Screen& top = *_stack.back();
    _stack.pop_back();
    slide(top, *_stack.back(), TO_THE_RIGHT,
          [top = Weak(top)] { top.with([](Screen& gone) { gone.dispose(); }); });
}

void StackScreenNavigator::slide(Screen& leaving, Screen& coming, float direction, Action then) {
    const float way = direction * box().width;
    stopTweens(leaving);
    stopTweens(coming);
    leaving.setTouchable(false);
    coming.setTouchable(true);
    coming.setVisible(true);
    coming.setX(-way);
    tween(coming, SLIDE_SECONDS).x(0);
    tween(leaving, SLIDE_SECONDS).x(way).then(std::move(then));
}

void StackScreenNavigator::arrange(Size box) {
    setClipRect(Rect::of(box));
    for (Screen* screen : _stack) screen->setSize(box.width, box.height);
}

}  // namespace rt
