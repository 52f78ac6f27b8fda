#include "ui/ContainerButton.h"

#include "runtime/Runtime.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/Stage.h"
#include "runtime/layout/LayoutElement.h"
#include "runtime/touch/Input.h"
#include "services/analytics/TrackingManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/sound/Sounds.h"
#include "ui/UIBuilderContainer.h"

namespace game {

namespace {

constexpr double PRESS_SECONDS = 0.08;

// A deliberate button can be pressed only after both of these times:
constexpr rt::Milliseconds TIME_TO_SEE_IT = 350;     // since it stopped moving or was uncovered
constexpr rt::Milliseconds TIME_TO_TAP_AGAIN = 850;  // since the last tap, if that was in the same place
constexpr float FINGERTIP = 30;                      // pixels around the button that count as the same place
constexpr float SWAY = 20;  // pixels; a smaller shift does not count as moving, because some buttons pulse

// A deliberate button appears small: shrunk this many times as much as when it is pressed.
constexpr float SMALLER_AS_IT_COMES = 3;
constexpr double POP_SECONDS = 0.2;

rt::Ref<rt::DisplayObject> fromLayout(rt::LayoutElement& element) {
    auto button = rt::make<ContainerButton>();
    button->scaleWhenDown = element.take("scaleWhenDown").toFloat(button->scaleWhenDown);
    button->scaleWhenOver = element.take("scaleWhenOver").toFloat(button->scaleWhenOver);
    button->alphaWhenDown = element.take("alphaWhenDown").toFloat(button->alphaWhenDown);
    button->alphaWhenDisabled = element.take("alphaWhenDisabled").toFloat(button->alphaWhenDisabled);
    button->useHandCursor = element.take("useHandCursor").toBool(true);
    button->useTracking = element.take("useTracking").toBool(true);
    button->setEnabled(element.take("enabled").toBool(true));
    if (element.take("deliberate").toBool()) button->setDeliberate();
    return button;
}

const rt::LayoutClasses::Entry ENTRY{"ContainerButton", fromLayout};

}  // namespace

void ContainerButton::build() {
    Container::build();
    on(*this, rt::TOUCH, [this](const rt::Touch& touch) { onTouch(touch); });
    on(bus(), NotificationType::START_SCROLLING_SCREEN, [this] {
        _screenScrolling = true;
        if (enabled()) setState(rt::ButtonState::Up);
    });
    on(bus(), NotificationType::END_SCROLLING_SCREEN, [this] { _screenScrolling = false; });
}

void ContainerButton::setState(rt::ButtonState state) {
    if (std::exchange(_press.state, state) != state) showState();
}

void ContainerButton::setEnabled(bool enabled) {
    if (enabled != this->enabled()) setState(enabled ? rt::ButtonState::Up : rt::ButtonState::Disabled);
}

float ContainerButton::contentsAlpha() const {
    if (state() == rt::ButtonState::Down) return alphaWhenDown;
    return enabled() ? 1 : alphaWhenDisabled;
}

void ContainerButton::setDeliberate() {
    if (_rest) return;
    _rest = Rest{.place = globalBounds().center()};
    on(*this, rt::ADDED_TO_STAGE, [this] { watch(); });
    every(0.1, [this] { watch(); });
}

static bool isInAList(const rt::DisplayObject& object) {
    const rt::Container* parent = object.parent();
    return parent && (dynamic_cast<const rt::ScrollContainer*>(parent) || isInAList(*parent));
}

void ContainerButton::watch() {
    const rt::Rect bounds = globalBounds();
    const rt::Point place = bounds.center();
    const rt::DisplayObject* top = stage() ? stage()->hitTest(place) : nullptr;
    const bool isOnTop = top && top->isWithin(*this);
    const bool hasMoved = (place - std::exchange(_rest->place, place)).length() > SWAY;
    if (std::exchange(_rest->isOnTop, isOnTop) == isOnTop && !hasMoved) return;

    const rt::Milliseconds now = rt::sinceStart();
    _rest->readyAt = now + TIME_TO_SEE_IT;
    const std::optional<rt::Input::Tap>& tap = rt::runtime().input().lastTap();
    if (tap && bounds.inflated(FINGERTIP).contains(tap->at))
        _rest->readyAt = std::max(_rest->readyAt, tap->when + TIME_TO_TAP_AGAIN);

    // A button that arrives with its popup stays small until it can be pressed. Buttons in a list do not,
    // because they would flicker while it scrolls.
    if (!isOnTop || !hasMoved || isInAList(*this)) return;
    _contentsScale = 1 - SMALLER_AS_IT_COMES * (1 - scaleWhenDown);
    _pressing.cancel();
    _pressing = tween(POP_SECONDS)
                    .delay(double(_rest->readyAt - now) / 1000 - POP_SECONDS / 2)
                    .number(_contentsScale, 1)
                    .ease(rt::ease::BackOut);
}

bool ContainerButton::isReady() const {
    return !_rest || rt::sinceStart() >= _rest->readyAt;
}

void ContainerButton::onTouch(const rt::Touch& touch) {
    if (_screenScrolling) return;
    if (touch.phase == rt::TouchPhase::Began && _rest) watch();
    if (touch.phase == rt::TouchPhase::Began || touch.phase == rt::TouchPhase::Hover)
        _ignoresFinger = !isReady();
    if (_ignoresFinger && touch.phase != rt::TouchPhase::Left) return;
    const rt::ButtonState before = state();
    rt::Touch heard = touch;
    if (_rest && touch.strayed) heard.phase = rt::TouchPhase::Left;  // a swipe is not meant for a price
    const bool clicked = _press.follow(heard, *this);
    if (state() != before) showState();
    if (clicked) click();
}

void ContainerButton::click() {
    if (useTracking && BootstrapConfig::getFeaturesConfig()->buttonsTracking) {
        Singleton::trackingManager().trackButtonClick(screenName(), name());
    }
    bubble(rt::TRIGGERED);
}

void ContainerButton::showState() {
    const bool down = state() == rt::ButtonState::Down, over = state() == rt::ButtonState::Over;
    _pressing.cancel();
    _pressing = tween(PRESS_SECONDS).number(_contentsScale, down ? scaleWhenDown : over ? scaleWhenOver : 1);
}

std::string_view ContainerButton::screenName() const {
    for (const rt::Container* above = parent(); above; above = above->parent()) {
        if (const auto* holder = dynamic_cast<const UIBuilderContainer*>(above))
            return holder->getPopupName();
    }
    return {};
}

// Only the picture shrinks. The bounds stay, so a quick second tap on the edge still hits the button.
void ContainerButton::draw(rt::Painter& painter, const rt::Matrix& toScreen, rt::Look look) {
    look.alpha *= contentsAlpha();
    if (_contentsScale == 1) return Container::draw(painter, toScreen, look);
    const rt::Point centre = localBounds().center();
    Container::draw(painter,
                    toScreen * rt::Matrix::placing(centre, centre, _contentsScale, _contentsScale, 0), look);
}

bool Sounds::hasItsOwnSound(const rt::EventDispatcher& pressed) {
    const auto* button = dynamic_cast<const ContainerButton*>(&pressed);
    return button && button->extraData == "heistDoor";
}

}  // namespace game
