#pragma once
#include "features/level/popups/LevelResult.h"
#include "features/level/popups/shared/LevelPopup.h"
#include "features/level/popups/wheels/HardLevelWheel.h"
#include "features/store/AbstractStoreObject.h"

namespace game {

class PrizeWheel;

// The wheel for a hard level that was won at the first try. The prize is granted when the spin begins.
// Afterwards the popup may offer more spins for coins, and then the popup of the won level opens.
class HardLevelSpinner : public LevelPopup {
public:
    static constexpr rt::Name NAME = "HardLevelSpinner";

    enum class Spin { Free, Again };
    HardLevelSpinner(std::string_view lootKey, LevelResult, Spin = Spin::Free);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showPrizes();
    void onRespin();
    void spin();
    void showPrize(const Rewards&);
    void decline();

    const HardLevelWheel _wheel;
    LevelResult _result;
    const bool _spinAgain, _respinEnabled;
    AbstractStoreObject _respinStoreObject;

    PrizeWheel* _wholeWheel = nullptr;
    rt::TextField *_titleTF = nullptr, *_respinCostTF = nullptr;
    rt::DisplayObject *_roll = nullptr, *_reroll = nullptr;
    ContainerButton *_spinButton = nullptr, *_reSpinButton = nullptr, *_button_no = nullptr;
};

}  // namespace game
