#include "features/quests/daily/WheelPopups.h"

#include "features/promotions/adverts/IronSourceManager.h"
#include "features/quests/DailyBonusManager.h"
#include "features/rewards/Celebration.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/assets/SceneAtOnce.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/ThemeManager.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "ui/PrizeWheel.h"
#include "ui/popups/PopupClasses.h"

#include <algorithm>

namespace game {
namespace {

using namespace NotificationType;

constexpr std::string_view SPIN = "dailyWheel/spin";  // the prize's key in UnseenPrizes during the spin

const PopupClasses::Entry ENTRY{DailyWheelPopup::NAME, [](const PopupContext&) {
                                    return rt::make<DailyWheelPopup>(Singleton::dailyBonusManager());
                                }};

int unlockedLevel() {
    return Singleton::user().unlockedLevelId();
}

}  // namespace

// ---- both wheels ----

void WheelPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("title", _title);
    b.need("hint", _hint);
    b.need("wholeWheel", _wholeWheel);
    b.need("dailywheel_header", _dailywheel_header);
    b.need("spinButton", _spinButton);
    b.need("buttonText", _buttonText);
    b.need("adIcon", _adIcon);
    b.need("button_close", _button_close);
}

void WheelPopup::init() {
    loadSceneAtOnce(PrizeWheel::SCENE, "wheel_face");
    UIBuilderPopup::init();
    _adIcon->setVisible(false);
    _button_close->setVisible(false);
    tap(_button_close, [this] { onExit(); });
    on(bus(), SUBSCRIPTION_STATE_CHANGED, [this] { showTheme(); });
    showTheme();
    fillSlots();
    _untilTheSpin.on(Singleton::gs(), GS::CONFIG_CHANGE, [this] {
        _dailyBonus.tryRefresh();
        _dailyBonus.face().empty() ? closePopUp() : fillSlots();
    });
}

void WheelPopup::showTheme() {
    _wholeWheel->showTheme();
    _dailywheel_header->setTexture(Singleton::themeManager().getThemedTexture("dailyWheel", 2));
}

void WheelPopup::fillSlots() {
    int slot = 0;
    for (const std::string& row : _dailyBonus.face()) {
        const RewardDef prize = _dailyBonus.prizeOf(row, unlockedLevel());
        _wholeWheel->showPrize(slot++, texture(Celebration::largeIconOf(prize)), amountText(prize));
    }
}

void WheelPopup::spin() {
    _untilTheSpin.end();
    _spinButton->setEnabled(false);
    const std::vector<std::string>& face = _dailyBonus.face();
    const auto slot = std::ranges::find(face, _dailyBonus.dailyBonusRewardKey()) - face.begin();
    const auto granted = slot < std::ssize(face) ? _dailyBonus.claimBonus(unlockedLevel()) : std::nullopt;
    send(PAID);
    if (!granted) return closePopUp();
    UnseenPrizes::add({std::string(SPIN), "daily_wheel_title", "", *granted});

    _wholeWheel->spinTo(PrizeWheel::STOP_ANGLES[slot], [this, granted = *granted] {
        if (isClosing()) return;
        UnseenPrizes::forget(SPIN);
        onStopped(makeRewardPopup(granted));
    });
}

// ---- the daily wheel ----

void DailyWheelPopup::init() {
    _dailyBonus.tryRefresh();
    WheelPopup::init();
    tap(_spinButton, [this] { _offersRespin ? onWatchVideo() : onSpin(); });

    // While this popup waited in the queue, the player may have opened the wheel from its badge.
    if (_dailyBonus.getTimeToNextBonus() == 0 && !_dailyBonus.face().empty()) return;
    _spinButton->setEnabled(false);
    after(0, [this] { closePopUp(); });
}

void DailyWheelPopup::onSpin() {
    if (!_adWatched) bus().send(CRM_DISPATCHER, "daily_spin");
    _owesAnnouncement = true;
    spin();
    onButtonClick("daily_bonus_spin");
}

void DailyWheelPopup::onStopped(rt::Ref<BaseUIBuilderPopup> rewardPopup) {
    if (_adWatched || !Singleton::adVideoManager().setUpAdOpportunity(VIDEO_ZONE)) {
        if (rewardPopup) rewardPopup->forceInsertFirstInQueue();
        closePopUp();
    } else if (rewardPopup) {
        rewardPopup->setExitCallback(guarded([this] { offerRespin(); }));
        rewardPopup->displayPopUp();
    } else {
        offerRespin();
    }
    announceClaim();
}

void DailyWheelPopup::onExitCallback() {
    announceClaim();  // in case the popup is closed during the spin
    WheelPopup::onExitCallback();
}

void DailyWheelPopup::announceClaim() {
    if (std::exchange(_owesAnnouncement, false)) bus().send(DAILY_WHEEL_CLAIMED);
}

void DailyWheelPopup::offerRespin() {
    _offersRespin = true;
    _backKey = BackKey::ClosesOnceRead;
    _button_close->setVisible(true);
    _adIcon->setVisible(true);
    _buttonText->setText(localized("hardlevel_postgame_spin_again"));
    _hint->setText(localized("daily_wheel_video_hint"));
    _spinButton->setEnabled(true);
    playLayoutTweens("onOffer");
}

// If the popup was closed during the video, the player can still use the spin from the badge.
void DailyWheelPopup::onWatchVideo() {
    onButtonClick("daily_bonus_ad_spin");
    auto spinAgain = guarded([this] {
        if (isClosing() || std::exchange(_adWatched, true)) return;
        _backKey = BackKey::Ignored;
        _button_close->setVisible(false);
        fillSlots();
        onSpin();
    });
    Singleton::adVideoManager().playVideo(
        [dailyBonus = &_dailyBonus, spinAgain]() mutable {
            dailyBonus->resetDailyBonus();
            spinAgain();
        },
        VIDEO_ZONE, "", 1);
}

// ---- the calendar's wheel ----

SpinWheelPopup::SpinWheelPopup(IDailyBonusManager& dailyBonus, rt::Action onClose)
    : WheelPopup(NAME, dailyBonus), _onClose(std::move(onClose)) {
    _dailyBonus.resetDailyBonus();
}

void SpinWheelPopup::init() {
    WheelPopup::init();
    _title->setText(localized("calendar-wheel"));
    _hint->setText(localized("calendar_wheel_hint"));
    tap(_spinButton, [this] {
        bus().send(CRM_DISPATCHER, "daily_spin");
        spin();
    });
}

void SpinWheelPopup::onStopped(rt::Ref<BaseUIBuilderPopup> rewardPopup) {
    if (!rewardPopup) return closeThen(std::move(_onClose));
    rewardPopup->setExitCallback(std::move(_onClose));
    rewardPopup->displayPopUp();
    closePopUp();
}

}  // namespace game
