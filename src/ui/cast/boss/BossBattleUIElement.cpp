#include "ui/cast/boss/BossBattleUIElement.h"

#include "runtime/clock/Tween.h"
#include "runtime/text/TextField.h"
#include "services/sound/SoundIds.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

constexpr double GLOW_FADE_SECONDS = 0.1;

}  // namespace

void BossBattleUIElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("bellContainer", _bellContainer);
    b.need("bg", _bg);
    b.need("barBG", _barBG);
    b.need("playerFill", _playerFill);
    b.need("goalGlow", _goalGlow);
    b.need("goalImage", _goalImage);
    b.need("roundBellGlow", _roundBellGlow);
    b.need("bellImage", _bellImage);
    b.need("goalCountTF", _goalCountTF);
    b.need("roundCount", _roundCount);
}

void BossBattleUIElement::build() {
    UIBuilderUIElement::build();
    setTouchable(false);
    addDividers();
    showFill(0);
}

// The dividers are under the bar's fill, which hides those that it has passed.
void BossBattleUIElement::addDividers() {
    if (_playerFill->parent() != _bellContainer) return;
    const rt::Rect bar = _barBG->bounds();
    for (int i = 1; i < std::min(_goalValue, int(bar.width)); ++i) {
        const rt::Point at{bar.x + bar.width * float(i) / float(_goalValue), bar.center().y};
        _bellContainer->addChildAt(centredImage("mode_boss_score_fill_bar_divider", at),
                                   _bellContainer->indexOf(*_playerFill));
    }
}

void BossBattleUIElement::init(int rounds) {
    showCount(0);
    showRound(1, rounds);
}

void BossBattleUIElement::moveMeter(int playerCount, Motion motion) {
    if (_playerValue == playerCount) return;
    _playerValue = std::min(_goalValue, playerCount);
    if (motion == Motion::Animated) {
        glow(*_goalGlow, *_goalImage, MOVE_SECONDS);
        return slideToPlayerValue(MOVE_SECONDS);
    }
    _sliding.end();
    showFill(playerShare());
    showCount(_playerValue);
}

void BossBattleUIElement::resetForKO(int goalValue, int playerValue, int round, int rounds,
                                     double tweenDuration) {
    _goalValue = goalValue;
    _playerValue = playerValue;
    slideToPlayerValue(tweenDuration);
    showRound(round, rounds);
    glow(*_roundBellGlow, *_bellImage, tweenDuration);
    playSound(SoundIds::SOUND_BOSS_ROUND_DING);
}

float BossBattleUIElement::playerShare() const {
    return std::min(float(_playerValue) / float(std::max(_goalValue, 1)), 1.f);
}

void BossBattleUIElement::slideToPlayerValue(double seconds) {
    _sliding.end();
    _sliding.tween(*this, seconds).number(_share, playerShare()).ease(rt::ease::QuartOut).onUpdate([this] {
        showFill(_share);
    });
    _sliding.tween(*this, seconds)
        .count(_tweenablePlayerValue, _playerValue, [this](double tiles) { showCount(int(tiles)); })
        .ease(rt::ease::Linear);
}

void BossBattleUIElement::glow(rt::DisplayObject& lit, rt::DisplayObject& plain, double seconds) {
    for (rt::DisplayObject* part : {&lit, &plain}) {
        const float atRest = part == &plain;
        rt::stopTweens(*part);
        part->setAlpha(1 - atRest);
        tween(*part, GLOW_FADE_SECONDS)
            .alpha(atRest)
            .ease(rt::ease::Linear)
            .delay(seconds - GLOW_FADE_SECONDS);
    }
}

void BossBattleUIElement::showRound(int round, int rounds) {
    _roundCount->setText(std::to_string(round) + "/" + std::to_string(rounds));
}

void BossBattleUIElement::showCount(int tiles) {
    _tweenablePlayerValue = tiles;
    _goalCountTF->setText(std::to_string(std::max(_goalValue - tiles, 0)));
}

void BossBattleUIElement::showFill(float share) {
    _share = share;
    _playerFill->setVisible(share > 0);
    _playerFill->setWidth(std::max(share * _barBG->width(), 1.f));
}

}  // namespace game
