#include "features/level/popups/wheels/BonusMultSpinner.h"

#include "features/events/EventManager.h"
#include "features/events/contests/Contests.h"
#include "features/promotions/PopupFlowManager.h"
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/gs/GS.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/PrizeWheel.h"

namespace game {

namespace {

struct BonusSlice {
    int picture;  // "multiply_bonus_1", ...
    double multiplier, stopAngle;
};
constexpr BonusSlice SLICES[PrizeWheel::SLICES] = {{3, 3, -0.55},   {1, 1.5, -1.12}, {2, 2, -2},
                                                   {1, 1.5, -2.63}, {2, 2, 2.63},    {1, 1.5, 1.91},
                                                   {2, 2, 1.09},    {1, 1.5, 0.5}};
constexpr double TOP_SPEED = 8.15, SPEED_GAIN = 0.5, STEP = 1.0 / 60;
constexpr double FULL_TURNS = 10 * std::numbers::pi, REST_SECONDS = 0.5;

struct PendingMultiplier : rt::Object {
    static constexpr rt::Name NAME = "PendingMultiplier";
    double multiplier = 1;
};

}  // namespace

double BonusMultSpinner::getResetMultiplier() {
    return std::exchange(Singleton::service<PendingMultiplier>().multiplier, 1);
}

void BonusMultSpinner::bind(rt::Binder& b) {
    LevelPopup::bind(b);
    b.need("wholeWheel", _wholeWheel);
    b.need("spinButton", _spinButton);
    b.need("rizuz_header", _rizuz_header);
    b.need("rewardContainer", _rewardContainer);
    b.need("finalScoreTF", _finalScoreTF);
    for (int number = 1; rt::DisplayObject * &image : _resultImages)
        b.need("multiply_bonus_" + std::to_string(number++), image);
}

void BonusMultSpinner::init() {
    loadScene(PrizeWheel::SCENE, "wheel_face");
    LevelPopup::init();
    _rizuz_header->setText(localized("hardlevel_postgame_title"));
    for (int i = 0; const BonusSlice& slice : SLICES)
        _wholeWheel->showPrize(i++, texture("multiply_bonus_" + std::to_string(slice.picture)),
                               "x" + rt::numberToText(slice.multiplier));
    tap(_spinButton, [this] { spin(); });
}

void BonusMultSpinner::spin() {
    _spinButton->setVisible(false);
    _turned = std::numbers::pi / PrizeWheel::SLICES;  // so that the pointer is in the middle of a slice
    _slice = std::size_t(rt::runtime().random().below(PrizeWheel::SLICES));
    claim(SLICES[_slice].multiplier);
    _spinning = everyFrame([this](double seconds) { advance(seconds); });
}

void BonusMultSpinner::claim(double multiplier) const {
    const int oldScore = _result.score, score = int(oldScore * multiplier);
    Singleton::user().newLevelScore(RoundRecord::current().mapLevel(), score);
    Singleton::user().setWonLastLevel(true);
    Singleton::service<PendingMultiplier>().multiplier = multiplier;
    const EventDef* flow = Singleton::eventManager().flowEvent();
    if (!flow || !flow->fakePvp) return;
    UserEventProgressVO::edit(
        flow->id, [gain = std::max(score - oldScore, 0)](auto& progress) { progress.pvpScore += gain; });
    Singleton::gs().update();
    Contests::instance().updateScore(*flow);
}

// The wheel accelerates in steps of a sixtieth of a second, however long a frame is.
void BonusMultSpinner::advance(double seconds) {
    for (_secondsOwed += seconds; _secondsOwed >= STEP; _secondsOwed -= STEP)
        _speed = std::min(_speed + SPEED_GAIN, TOP_SPEED);
    const double target = SLICES[_slice].stopAngle + FULL_TURNS;
    _turned = std::min(_turned + _speed * seconds, target);
    _wholeWheel->turnTo(_turned);
    if (_turned < target) return;
    _spinning.cancel();
    playSound("hm_sfx_wheel_stop");
    after(REST_SECONDS, [this] { showResult(); });
}

void BonusMultSpinner::showResult() {
    const BonusSlice& slice = SLICES[_slice];
    _rewardContainer->setScale(0);
    _resultImages[std::size_t(slice.picture - 1)]->setAlpha(1);
    showScore(_result.score);
    tween(*_wholeWheel, 0.5).alpha(0).scale(0).delay(0.5);
    tween(*_rewardContainer, 0.5).alpha(1).scale(1).delay(0.75);
    tween(2)
        .count(_result.score, _result.score * slice.multiplier, [this](double score) { showScore(score); })
        .delay(1.5);
    after(3.5, [this] {
        if (!beginLeaving()) return;
        closePopUp();
        Singleton::popupFlowManager().showLevelCompletePopup(_result);
    });
}

void BonusMultSpinner::showScore(double score) {
    _finalScoreTF->setText(Singleton::textManager().getText("win_score_body", int(score)));
}

}  // namespace game
