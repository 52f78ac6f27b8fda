#include "features/heist/popups/HeistAreYouSurePopup.h"

#include "features/heist/HeistManager.h"
#include "features/heist/popups/HeistBounty.h"
#include "features/heist/popups/HeistEndPopup.h"
#include "runtime/controls/ScrollContainer.h"
#include "services/bus/HeistNotifications.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

const PopupClasses::Entry LEAVE{HeistAreYouSureWinPopup::NAME,
                                [](const PopupContext&) { return rt::make<HeistAreYouSureWinPopup>(); }};
const PopupClasses::Entry GIVE_UP{HeistAreYouSureLosePopup::NAME,
                                  [](const PopupContext&) { return rt::make<HeistAreYouSureLosePopup>(); }};

}  // namespace

HeistAreYouSurePopup::HeistAreYouSurePopup(rt::Name name, std::string_view exitLabel)
    : UIBuilderPopup(name, Singleton::heistManager().layoutOf("areYouSure", "heist_areyousure")),
      _heist(Singleton::heistManager()), _exitLabel(exitLabel) {}

void HeistAreYouSurePopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("redButtonText", _redButtonText);
    b.need("keepPlayingButton", _keepPlayingButton);
    b.need("exitButton", _exitButton);
    b.need("bountyContainer", _bountyContainer);
    b.need("wonContainer", _wonContainer);
    b.need("vaultIndicator", _vaultIndicator);
    b.need("vaultNumberContainer", _vaultNumberContainer);
    b.need("vaultIndicatorBounce", _vaultIndicatorBounce);
    b.need("vaultNumberContainerBounce", _vaultNumberContainerBounce);
}

void HeistAreYouSurePopup::init() {
    UIBuilderPopup::init();
    _redButtonText->setText(localized(_exitLabel));
    tap(_keepPlayingButton, [this] { closePopUp(); });
    tap(_exitButton, [this] {
        endTheRun();
        showHeistEnd();
    });
}

void HeistAreYouSureWinPopup::init() {
    HeistAreYouSurePopup::init();
    _bountyContainer->setVisible(false);
    _vaultIndicator->setVisible(false);
    // The current vault is not won, so the result does not count it.
    HeistBounty::showFloor(*_vaultNumberContainerBounce, _heist.getCurrentFloorLevel() - 1);
}

void HeistAreYouSureWinPopup::endTheRun() {
    _heist.heistStateManager().leaveWithLoot();
}

void HeistAreYouSureLosePopup::init() {
    HeistAreYouSurePopup::init();
    _wonContainer->setVisible(false);
    _vaultIndicatorBounce->setVisible(false);
    HeistBounty::fill(part<rt::ScrollContainer>(*_bountyContainer, "bountyScroller"));
    HeistBounty::showFloor(*_vaultNumberContainer, _heist.getCurrentFloorLevel());
}

void HeistAreYouSureLosePopup::endTheRun() {
    bus().send(NotificationType::HEIST_TOP_BAR, false);
    _heist.heistStateManager().giveUp();
}

}  // namespace game
