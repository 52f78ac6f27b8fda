#include "features/heist/popups/HeistEndPopup.h"

#include "features/heist/HeistManager.h"
#include "features/heist/popups/HeistBounty.h"
#include "features/heist/popups/HeistEquipmentStore.h"
#include "runtime/controls/ScrollContainer.h"
#include "services/bus/StoreNotifications.h"
#include "services/sound/Sounds.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {

using namespace NotificationType;

namespace {

const PopupClasses::Entry WON{HeistEndWinPopup::NAME,
                              [](const PopupContext&) { return rt::make<HeistEndWinPopup>(); }};
const PopupClasses::Entry LOST{HeistEndLosePopup::NAME,
                               [](const PopupContext&) { return rt::make<HeistEndLosePopup>(); }};

}  // namespace

void showHeistEnd() {
    const bool won = Singleton::heistManager().isWinPopupOwed();
    FLPopUpManager::closeAllPopUps();
    NamedPopups::queueFirst(won ? HeistEndWinPopup::NAME : HeistEndLosePopup::NAME);
}

HeistEndPopup::HeistEndPopup(rt::Name name)
    : UIBuilderPopup(name, Singleton::heistManager().layoutOf("heistEndPopup", "heist_end_popup")),
      _heist(Singleton::heistManager()) {}

void HeistEndPopup::build() {
    UIBuilderPopup::build();
    // When the player opens the store, this popup closes, even if it is still waiting in the queue.
    on(bus(), STORE_SCREEN_TAB_CHANGE, [this] { onExit(); });
}

void HeistEndPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("titleText", _titleText);
    b.need("titleTextEffect", _titleTextEffect);
    b.maybe("vaultReachedText", _vaultReachedText);
    b.maybe("leftBehindText", _leftBehindText);
    b.need("vaultNumberContainer", _vaultNumberContainer);
    b.need("bountyScroller", _bountyScroller);
    b.need("winContainer", _winContainer);
    b.need("loseContainer", _loseContainer);
    b.need("heistAgainButton", _heistAgainButton);
    b.need("leaveButton", _leaveButton);
}

void HeistEndPopup::init() {
    UIBuilderPopup::init();
    if (_vaultReachedText) _vaultReachedText->setText(std::to_string(_heist.getCurrentFloorLevel()));
    HeistBounty::showFloor(*_vaultNumberContainer, _heist.getCurrentFloorLevel());
    HeistBounty::fill(*_bountyScroller);
    tap(_heistAgainButton, [this] { playAgain(); });
    tap(_leaveButton, [this] {
        Singleton::soundManager().stopMusic();
        Singleton::soundManager().playMapMusic();
        onExit();
    });
}

void HeistEndPopup::playAgain() {
    settle();
    FLPopUpManager::clearQueue();
    closePopUp();  // frees the old loot's pictures before the new run loads its own
    const bool started = _heist.startHeist();
    if (!started) return rt::make<HeistEquipmentStore>()->displayPopUp();
    Singleton::soundManager().stopMusic();
    NamedPopups::display("HeistPlayPopup");
}

void HeistEndPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (!isClosing()) _heist.unloadAllCollectibles();
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

void HeistEndWinPopup::init() {
    HeistEndPopup::init();
    _loseContainer->setVisible(false);
}

void HeistEndWinPopup::onExit() {
    if (isClosing()) return;
    HeistEndPopup::onExit();
    settle();
}

void HeistEndWinPopup::settle() {
    _heist.awardBounty();
}

void HeistEndLosePopup::init() {
    HeistEndPopup::init();
    _winContainer->setVisible(false);
    for (rt::TextField* title : {_titleText, _titleTextEffect}) title->setText(localized("theheist_caught"));
    _bountyScroller->setAlpha(0.5f);
    if (_leftBehindText) _leftBehindText->setVisible(!_heist.currentBounty().empty());
}

}  // namespace game
