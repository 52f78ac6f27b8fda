#include "features/story/page/MainMapNarrativeButton.h"

#include "features/story/NarrativeManager.h"
#include "runtime/display/FrameClip.h"
#include "services/assets/AssetManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr int MOST_ON_THE_BADGE = 9;
constexpr double SECONDS_BETWEEN_CURTAIN_CALLS = 4;

bool hasReadEverything() {
    return std::ranges::all_of(Singleton::narrativeManager().getActiveSeasons(),
                               [](const SeasonRef& season) { return season->isFinished(); });
}

}  // namespace

void MainMapNarrativeButton::bind(rt::Binder& b) {
    MainMapBottomButton::bind(b);
    b.need("narrativeIcon", _narrativeIcon);
    b.need("lockImage", _lockImage);
}

void MainMapNarrativeButton::init() {
    MainMapBottomButton::init();
    _notificationIcon->setVisible(false);
    rt::Container& face = *_narrativeIcon->parent();
    auto& theatre =
        face.addChildAt(rt::make<rt::FrameClip>(Singleton::assetManager().getTextures("narrativetv_")),
                        face.indexOf(*_narrativeIcon));
    const rt::Rect place = _narrativeIcon->bounds();
    theatre.setScale(place.width / theatre.width());
    theatre.setPosition(place.x, place.y);
    theatre.setLoopDelay(SECONDS_BETWEEN_CURTAIN_CALLS);
    _narrativeIcon->setVisible(false);
    if (!Singleton::narrativeManager().enabled()) return;

    theatre.play();
    _lockImage->setVisible(false);
    on(bus(), NotificationType::CURRENCY_UPDATED, [this] { refreshBalance(); });
    on(bus(), NotificationType::START_SCROLLING_SCREEN, [this] { _pageTurns = true; });
    refreshBalance();
}

void MainMapNarrativeButton::refreshBalance() {
    const int now = Singleton::user().getCurrencyBalance(NarrativeManager::PEARLS, User::Shown::Capped);
    if (std::exchange(_pearls, now) < now) setNotificationIcon();
}

void MainMapNarrativeButton::setNotificationIcon() {
    if (_currentScreen == screenId()) return;
    _notificationContainer->setVisible(_pearls > 0 && !hasReadEverything());
    _pearlText->setText(_pearls > MOST_ON_THE_BADGE ? "+9" : std::to_string(_pearls));
}

// A tap lets the tutorial that points at this button go on, but only if the story's page is open already or
// opens now. While home is busy, the page does not open. When the page opens, START_SCROLLING_SCREEN sets
// `_pageTurns` before MainMapBottomButton::onTriggered returns.
void MainMapNarrativeButton::onTriggered() {
    _pageTurns = _currentScreen == screenId();
    MainMapBottomButton::onTriggered();
    if (_pageTurns) bus().send(NotificationType::NARRATIVE_FTUE_NUX_STEP_1);
}

}  // namespace game
