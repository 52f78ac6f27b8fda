#include "features/level/screen/Scoreboard.h"

#include "board/session/Board.h"
#include "features/events/streak/GamescreenTruck.h"
#include "features/level/popups/events/EventParts.h"
#include "features/rewards/FirstTryWinManager.h"
#include "runtime/clock/Tween.h"
#include "services/bus/BoardEventType.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/sound/SoundIds.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/boardview/GameView.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {

namespace {

constexpr int FEW_MOVES = 5;

// Red alone would be hard to read on the violet plate.
rt::TextFormat alarming(rt::TextFormat format) {
    format.color = 0xff0000;
    for (auto& outline : format.outlines) outline.color = rt::WHITE;
    return format;
}

}  // namespace

void Scoreboard::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("starFilled1", _starsFilled[0]);
    b.need("starFilled2", _starsFilled[1]);
    b.need("starFilled3", _starsFilled[2]);
    b.need("movesLeft", _movesLeft);
    b.need("levelText", _levelText);
    b.need("fillBar", _fillBar);
    b.need("progressContainer", _progressContainer);
    b.need("levelScoreBackground0", _levelScoreBackground0);
    b.need("levelScoreBackground1", _levelScoreBackground1);
    b.need("starsAtStake", _starsAtStake);
}

void Scoreboard::build() {
    UIBuilderUIElement::build();
    on(bus(), BoardEventType::THRESHOLD_CHANGE, [this](int stars) { lightStars(stars); });
    // This message comes just before the number of moves changes. The new number would stop the animation, so
    // the animation starts a frame later.
    on(bus(), BoardEventType::MOVES_ADDED, [this] {
        if (!rt::isTweening(*_movesLeft)) after(0, [this] { popMoves(); });
    });
    on(bus(), NotificationType::SHOW_PLUS_EXTRA_MOVES_EFFECT,
       [this](const rt::Value& data) { showPlusExtraMovesEffect(data); });

    _initialScale = _movesLeft->scale();
    _calmFormat = _movesLeft->format();
    _fullWidth = _fillBar->width();
    _levelText->setText(
        Singleton::textManager().getText("hud_level", EventParts::levelNumberOf(_board.level().numericId)));
    showMeter(EMPTY_ANGLE);
    showMoves(_board.matchManager().moveLeft());

    const bool hasMeter =
        !FirstTryWinConfigVO::get()->enabled && !BootstrapConfig::getFeaturesConfig()->scoreRemoval;
    _progressContainer->setVisible(hasMeter);
    _levelScoreBackground1->setVisible(hasMeter);
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(_board.level().numericId);
    const bool paysStars = level && Singleton::firstTryWinManager().paysStars(*level);
    _levelScoreBackground0->setVisible(!hasMeter && paysStars);
    for (int i = 0; i < _starsAtStake->numChildren(); ++i)
        _starsAtStake->childAt(i).setVisible(i < _board.options().fixedStars.value_or(0));
}

void Scoreboard::showScore(int score) {
    if (score < 0) return;
    tween(1).number(_angle, meterAngle(score, _board.level().scores)).onUpdate([this] { showMeter(_angle); });
}

float Scoreboard::meterAngle(int score, std::span<const int> thresholds) {
    constexpr float AT_STAR[] = {1, 0.6f, 0};
    int from = 0;
    float angle = EMPTY_ANGLE;
    for (std::size_t star = 0; star < std::min(thresholds.size(), std::size(AT_STAR)); ++star) {
        const int to = thresholds[star];
        if (score < to) return std::lerp(angle, AT_STAR[star], float(score - from) / float(to - from));
        from = to;
        angle = AT_STAR[star];
    }
    return angle;
}

void Scoreboard::showMeter(float angle) {
    _fillBar->setWidth(_fullWidth * (1 - angle / EMPTY_ANGLE));
}

void Scoreboard::showMoves(int left) {
    const std::string moves = std::to_string(left);
    if (moves == _movesLeft->text()) return;

    rt::stopTweens(*_movesLeft);
    _movesLeft->setScale(_initialScale);
    _movesLeft->setText(moves);
    const bool runningOut = left < FEW_MOVES && _board.matchManager().playing();
    _movesLeft->setFormat(runningOut ? alarming(_calmFormat) : _calmFormat);
    if (runningOut && left > 0) pulse();
}

void Scoreboard::pulse() {
    tween(*_movesLeft, 0.25).scale(_movesLeft->scale() * 1.2f).delay(0.5).repeat(3).yoyo().then([this] {
        pulse();
    });
}

void Scoreboard::lightStars(int stars) {
    constexpr rt::Name SOUNDS[] = {SoundIds::SOUND_STAR_GAMEPLAY_01, SoundIds::SOUND_STAR_GAMEPLAY_02,
                                   SoundIds::SOUND_STAR_GAMEPLAY_03};
    for (int star = stars; star < int(_starsFilled.size()); ++star) _starsFilled[star]->setAlpha(0);
    // One cascade may reach two stars at once.
    for (int star = 0; star < std::min(stars, int(_starsFilled.size())); ++star) {
        rt::DisplayObject& filled = *_starsFilled[star];
        if (filled.alpha() > 0) continue;
        filled.setAlpha(1);
        const float scale = filled.scale();
        filled.setScale(scale * 2);
        tween(filled, 0.35).scale(scale).ease(rt::ease::BackOut);
        if (star + 1 == stars && _progressContainer->visible()) playSound(SOUNDS[star]);
    }
}

void Scoreboard::popMoves() {
    showMoves(_board.matchManager().moveLeft());
    if (rt::isTweening(*_movesLeft)) return;
    rt::Timeline& pop = timeline();
    pop.append(*_movesLeft, 0.1).scale(1.5f);
    pop.append(*_movesLeft, 0.4).scale(_initialScale).ease(rt::ease::ElasticOut);
}

void Scoreboard::showPlusExtraMovesEffect(const rt::Value& data) {
    ParticleField& field = GameView::particleField();
    const rt::Point at = _movesLeft->boundsIn(field).center();
    if (data["event"].toBool())
        GamescreenTruck::instance().sendMoves(at);
    else
        Singleton::particleEffects().transitionSparkEffect(field, at);
}

}  // namespace game
