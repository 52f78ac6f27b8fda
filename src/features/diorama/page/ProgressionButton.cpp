#include "features/diorama/page/ProgressionButton.h"

#include "features/diorama/page/DioramaProgressionDEVPopup.h"
#include "features/diorama/page/DioramaRewardPopup.h"
#include "features/diorama/tutorial/InfoPopupWithOkButton.h"
#include "runtime/clock/Tween.h"
#include "runtime/text/TextField.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/QuestNotifications.h"
#include "services/player/User.h"
#include "ui/ContainerButton.h"
#include "ui/popups/GenericPopup.h"

namespace game {
namespace {

constexpr double FILL_SECONDS = 0.25;

std::string outOf(int stars, int target) {
    return std::to_string(stars) + " / " + std::to_string(target);
}

}  // namespace

ProgressionButton::ProgressionButton(rt::Name className, std::string_view layoutName,
                                     DioramaControllers controllers)
    : UIBuilderUIElement(className, layoutName, Scaling::ToParent), _controllers(std::move(controllers)) {}

ProgressionButton::~ProgressionButton() = default;

int ProgressionButton::starsLanded() {
    const User& user = Singleton::user();
    return std::max(
        user.getCurrencyBalance("stars") - (user.showWinAnimation ? user.lastLevelEarnedStars : 0), 0);
}

void ProgressionButton::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("collectingButton", _collectingButton);
    b.need("claimButton", _claimButton);
    b.need("fill", _fill);
    b.need("starContainer", _starContainer);
    b.need("amountText", _amountText);
    b.need("devTool", _devTool);
    b.need("devToolMenu", _devToolMenu);
}

void ProgressionButton::build() {
    UIBuilderUIElement::build();
    on(bus(), NotificationType::STAR_ANIMATION_COMPLETE, [this] { onStarLanded(); });
    on(bus(), NotificationType::ENABLE_STARS_BUTTON_HELP, [this] { _helpEnabled = true; });
    tap(_claimButton, [this] { press(); });
    tap(_collectingButton, [this] { press(); });
    _shownStars = starsLanded();
    fillTo(_shownStars, Motion::None);
    _devButtons = rt::make<DioramaDEVButtons>(_controllers.dev, *_devTool, *_devToolMenu, *this);
}

void ProgressionButton::press() {
    if (_claimButton->visible()) return onClaim();
    if (_helpEnabled) explain();
}

void ProgressionButton::explain() const {
    rt::make<InfoPopupWithOkButton>(InfoPopupWithOkButton::DIORAMA_HELP)->displayPopUp();
}

void ProgressionButton::update() {
    _shownStars = Singleton::user().getCurrencyBalance("stars");
    fillTo(_shownStars, Motion::Animated);
}

void ProgressionButton::fillTo(int stars, Motion motion) {
    const int target = getStarsToUnlock();
    const bool full = stars >= target;
    const float share = full ? 1 : float(stars) / float(target);
    _amountText->setText(outOf(std::min(stars, target), target));
    rt::stopTweens(*_fill);
    if (motion == Motion::Animated) {
        tween(*_fill, FILL_SECONDS).scaleX(share).then([this, full] { offerClaim(full && shouldUnlock()); });
        return;
    }
    _fill->setScaleX(share);
    offerClaim(full && shouldUnlock());
}

void ProgressionButton::offerClaim(bool offered) {
    _collectingButton->setVisible(!offered);
    _claimButton->setVisible(offered);
    offered ? playLayoutTweens("onOffer") : _sprite->stopTweens({"_claimButton"});
}

void ProgressionButton::onStarLanded() {
    playLayoutTweens("onStar");
    if (++_shownStars <= getStarsToUnlock()) fillTo(_shownStars, Motion::Animated);
}

void ProgressionButton::onClaim() {
    if (!shouldUnlock()) return update();
    claim();
    _helpEnabled = false;
    bus().send(NotificationType::QUEST_STEP, {"Snapshot", "stickerPack"});
    rt::stopTweens(*_fill);
    _fill->setScaleX(0);
    _amountText->setText(outOf(0, getStarsToUnlock()));
    offerClaim(false);
}

void StarsProgressionButton::claim() {
    rt::make<DioramaStickerRewardPopup>(_controllers.diorama)->pushToQueue();
    _controllers.tracker.trackClick("snapshot_sticker_claim_cta");
}

void ChestProgressionButton::claim() {
    const Rewards granted = Singleton::rewardGeneralSystem().claimRewards({_controllers.chest->claimChest()},
                                                                          Rewarder::SRC_DIORAMA_EXTRA_PACK);
    if (!granted.empty()) rt::make<DioramaChestRewardPopup>(granted)->insertFirstInQueue();
    _controllers.tracker.trackClick("snapshot_sticker_extrareward_cta");
}

void ChestProgressionButton::explain() const {
    const char* why = _controllers.isTownDone() ? "snapshot_chest_tooltip" : "snapshot_dlc_tooltip";
    rt::make<GenericPopup>(localized("snapshot_chest_title"), localized(why))->displayPopUp();
}

}  // namespace game
