#include "features/hub/MainMapLevelButton.h"

#include "data/Log.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "services/bus/EventNotifications.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/worlds/HardLevelConfigVO.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

constexpr double RESIZE_SECONDS = 0.3, TEXT_FADE_SECONDS = 0.25;
constexpr double MAKE_WAY_SECONDS = 0.3;

// Tries again to load the level if it is missing. If that fails, the button still shows the level's number,
// and a tap explains that the level is not available.
int unlockedLevel() {
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();
    const int id = Singleton::user().unlockedLevelId();
    if (levels.find(id)) return id;
    rt::getLogger("MainMapLevelButton")
        .error("LevelDef is null when setting the main level button. The attempted level was %d. Reloading "
               "variables",
               id);
    levels.load(id);
    return Singleton::user().unlockedLevelId();
}

void showWinStreak() {
    const EventDef* streak = Singleton::eventManager().runningStreak();
    if (!streak) return;
    NamedPopups::queueOnce(
        "EventWinStreakPopup",
        {.eventId = streak->id, .subject = std::string(EventWinStreakDef::lastLevelResult(*streak))});
}

}  // namespace

MainMapLevelButton::MainMapLevelButton()
    : UIBuilderUIElement(NAME, "main_map_level_button_element", Scaling::ToParent),
      _levelId(unlockedLevel()) {}

void MainMapLevelButton::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("nextButton", _nextButton);
    b.need("turboButton", _turboButton);
    b.need("buttonText", _buttonText);
    b.need("fullButton", _fullButton);
    b.need("ftwContainer", _ftwContainer);
    b.need("stwContainer", _stwContainer);
    b.need("levelContainer", _levelContainer);
    b.need("hardLevelContainer", _hardLevelContainer);
    b.need("superHardLevelContainer", _superHardLevelContainer);
    b.need("afterPartyLevelContainer", _afterPartyLevelContainer);
}

void MainMapLevelButton::build() {
    UIBuilderUIElement::build();
    _sprite->setVisible(true);  // also if the layout failed: the player needs this button
    _nextButton->setName("nextLevelButton");
    setButtonLayout();
    tap(_nextButton, [this] {
        const std::function<void()> action = _playAction;  // a copy, as the action may replace itself
        action ? action() : _displayPreGamePopupController.displayPopup();
    });
    tap(_turboButton, showWinStreak);
    for (const EventDef& event : Singleton::eventManager().getActiveEvents())
        if (event.kind().stake == EventKind::Streak || event.kind().road == EventKind::BeyondTheMap)
            Singleton::eventManager().watch(event.id);
    on(bus(), NotificationType::EVENT_EXPIRED, [this] { setButtonLayout(); });
    everyFrame([this](double seconds) { makeWayForPopups(seconds); });
}

// The turbo button's picture is to the left of the play button, so both move to the right to look centred.
void MainMapLevelButton::init() {
    _turboButton->setPosition(_nextButton->position());
    if (!_turboButton->visible()) return;
    on(bus(), NotificationType::EVENT_EXPIRED, [this, middle = _fullButton->x()] {
        if (!_turboButton->visible()) tween(*_fullButton, RESIZE_SECONDS).x(middle);
    });
    _fullButton->setX(_fullButton->x() + (_fullButton->width() - _nextButton->width()) / 3);
}

void MainMapLevelButton::setButtonLayout(int fromLevel) {
    const int level = fromLevel == CURRENT_LEVEL ? _levelId : fromLevel;
    _displayPreGamePopupController.checkEoCActive();
    setButtonImage(level);
    setTryLayout(level);
    setLevelText(level);
    setTurboBadge();
}

void MainMapLevelButton::setButtonImage(int level) {
    const HardLevelDataVO::Treatment treatment =
        HardLevelConfigVO::entryOf(level).value_or(HardLevelDataVO{}).treatment;
    const rt::Container* shown = _levelContainer;
    if (treatment == HardLevelDataVO::HARD) shown = _hardLevelContainer;
    if (treatment == HardLevelDataVO::SUPER_HARD) shown = _superHardLevelContainer;
    if (_displayPreGamePopupController.eocActive()) shown = _afterPartyLevelContainer;
    for (rt::Container* background :
         {_levelContainer, _hardLevelContainer, _superHardLevelContainer, _afterPartyLevelContainer})
        background->setVisible(background == shown);
}

// After a win, the medal of the level just won stays as it was before the winning try.
void MainMapLevelButton::setTryLayout(int level) {
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    const bool marked = firstTry.enabled() && !_displayPreGamePopupController.eocActive();
    const int triesUsed = firstTry.getLevelAttemptFinalValue(level) - (level == _levelId ? 0 : 1);
    _ftwContainer->setVisible(marked && triesUsed == 0);
    _stwContainer->setVisible(marked && triesUsed == 1);
}

void MainMapLevelButton::setLevelText(int level) {
    const DisplayPreGamePopupUI& controller = _displayPreGamePopupController;
    if (!controller.eocActive())
        return _buttonText->setText(Singleton::textManager().getText("level_title", level));
    _buttonText->setText(localized(EventKind::of(controller.eocType()).playButton));
}

void MainMapLevelButton::setTurboBadge() {
    _turboButton->setVisible(Singleton::eventManager().runningStreak());
}

void MainMapLevelButton::animateButton(int fromLevel) {
    setButtonLayout(fromLevel);
    tween(*_buttonText, TEXT_FADE_SECONDS).alpha(0.05f).ease(rt::ease::Linear);
    tween(*_fullButton, RESIZE_SECONDS).scale(0.5f).ease(rt::ease::Linear).then([this] {
        setButtonLayout();
        tween(*_fullButton, RESIZE_SECONDS).scale(1).ease(rt::ease::Linear);
        tween(*_buttonText, TEXT_FADE_SECONDS).alpha(1).ease(rt::ease::Linear);
    });
}

// Fades out under popups, which have their own buttons in the same place.
void MainMapLevelButton::makeWayForPopups(double seconds) {
    const auto step = float(seconds / MAKE_WAY_SECONDS);
    _sprite->setAlpha(_sprite->alpha() + (FLPopUpManager::getCurrentPopUp() ? -step : step));
}

}  // namespace game
