#include "features/level/popups/wheels/HardLevelSpinner.h"

#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/Celebration.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/store/PurchaseFlowManager.h"
#include "services/config/FeaturesConfigVO.h"
#include "ui/PrizeWheel.h"

namespace game {

namespace {

constexpr float DISABLED_ALPHA = 0.8f;

}  // namespace

HardLevelSpinner::HardLevelSpinner(std::string_view lootKey, LevelResult result, Spin spin)
    : LevelPopup(NAME, "hard_wheel", result.level, BackKey::Ignored), _wheel(lootKey),
      _result(std::move(result)), _spinAgain(spin == Spin::Again),
      _respinEnabled(BootstrapConfig::getFeaturesConfig()->hard_level_premium_spin_enabled),
      _respinStoreObject(rt::readRecord<AbstractStoreObject>(
          BootstrapConfig::getFeaturesConfig()->hardLevelRespinStoreObject)) {}

void HardLevelSpinner::bind(rt::Binder& b) {
    LevelPopup::bind(b);
    b.need("wholeWheel", _wholeWheel);
    b.need("titleTF", _titleTF);
    b.need("roll", _roll);
    b.need("spinButton", _spinButton);
    b.need("reroll", _reroll);
    b.need("reSpinButton", _reSpinButton);
    b.need("respinCostTF", _respinCostTF);
    b.need("button_no", _button_no);
}

void HardLevelSpinner::init() {
    loadScene(PrizeWheel::SCENE, "wheel_face");
    LevelPopup::init();
    _titleTF->setText(localized(_spinAgain ? "hardlevel_postgame_spin_again" : "hardlevel_postgame_title"));
    _respinCostTF->setText(std::to_string(_respinStoreObject.price()));
    _roll->setVisible(!_spinAgain);
    _reroll->setVisible(_spinAgain);
    tap(_spinButton, [this] { spin(); });
    tap(_reSpinButton, [this] { onRespin(); });
    tap(_button_no, [this] { decline(); });
    _wholeWheel->showTheme();
    if (_wheel.loot().keys.empty()) return void(after(0, [this] { decline(); }));
    showPrizes();
}

void HardLevelSpinner::showPrizes() {
    const std::vector<std::string>& rows = _wheel.loot().keys;
    for (int slice = 0; slice < PrizeWheel::SLICES; ++slice) {
        const RewardDef prize = _wheel.prizeOf(rows[std::size_t(slice) % rows.size()]);
        _wholeWheel->showPrize(slice, texture(Celebration::largeIconOf(prize)), amountText(prize));
    }
}

void HardLevelSpinner::onRespin() {
    Singleton::purchaseFlowManager().buy(_respinStoreObject, guarded([this](bool bought) {
                                             if (bought) spin();
                                         }));
}

void HardLevelSpinner::spin() {
    for (ContainerButton* button : {_spinButton, _reSpinButton, _button_no}) {
        button->alphaWhenDisabled = DISABLED_ALPHA;
        button->setEnabled(false);
    }
    const auto [row, granted] = _wheel.spin();
    _wholeWheel->spinTo(PrizeWheel::STOP_ANGLES[row], [this, granted = granted] { showPrize(granted); });
}

void HardLevelSpinner::showPrize(const Rewards& granted) {
    if (!beginLeaving()) return;
    closePopUp();
    const auto goOn = [table = _wheel.loot().id, result = _result, again = _respinEnabled] {
        UnseenPrizes::forget(HardLevelWheel::CLAIM);
        if (again)
            rt::make<HardLevelSpinner>(table, result, Spin::Again)->displayPopUp();
        else
            Singleton::popupFlowManager().showLevelCompletePopup(result);
    };
    const auto popup = makeRewardPopup(granted);
    if (!popup) return goOn();
    popup->setExitCallback(goOn);
    popup->displayPopUp();
}

void HardLevelSpinner::decline() {
    if (!beginLeaving()) return;
    closePopUp();
    Singleton::popupFlowManager().showLevelCompletePopup(_result);
}

}  // namespace game
