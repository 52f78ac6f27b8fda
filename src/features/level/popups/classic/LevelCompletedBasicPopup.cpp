#include "features/level/popups/classic/LevelCompletedBasicPopup.h"

#include "features/level/popups/classic/HighScoreList.h"
#include "runtime/display/SlicedImages.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "ui/effects/particles/ParticleBezierEffect.h"
#include "ui/popups/PopupClasses.h"

namespace game {

namespace {

constexpr double SECONDS_BETWEEN_STARS = 0.4, STAR_FLIGHT = 0.7, LIST_SLIDE = 0.2;
constexpr float LIST_DROP = 400, CURVE_Y = 400;

const PopupClasses::Entry ENTRY{LevelCompletedBasicPopup::NAME, [](const PopupContext& context) {
                                    return rt::make<LevelCompletedBasicPopup>(
                                        LevelCompletedBasePopup::resultOf(context));
                                }};

}  // namespace

void LevelCompletedBasicPopup::bind(rt::Binder& b) {
    LevelCompletedBasePopup::bind(b);
    b.need("text_header", _text_header);
    b.need("firstTryHeaderContainer", _firstTryHeaderContainer);
    for (int number = 0; rt::Image * &star : _stars)
        b.need("level_star_filled" + std::to_string(number++), star);
    b.maybe("bottomPart", _bottomPart);
    b.maybe("placeholder", _placeholder);
    b.maybe("leader_board_frame", _leader_board_frame);
}

void LevelCompletedBasicPopup::init() {
    LevelCompletedBasePopup::init();
    _text_header->setText(titleOf(_levelDef.numericId));
    if (_bottomPart) _bottomPart->setVisible(false);
    if (_bottomPart && _placeholder && !BootstrapConfig::getFeaturesConfig()->scoreRemoval) addHighScores();
    showStars();
    showHardMarks(HardLevelConfigVO::isFirstHardTry(_levelDef.numericId));
}

void LevelCompletedBasicPopup::addHighScores() {
    const rt::Rect place = _placeholder->bounds();
    rt::DisplayObject &cork = _bottomPart->add<rt::Tiled>(texture("corkboard_textile")),
                      &list = _bottomPart->add<HighScoreList>(_levelDef, _score);
    for (rt::DisplayObject* part : {&cork, &list}) {
        part->setPosition(place.origin());
        part->setSize(place.width, place.height);
    }
    if (_leader_board_frame) {
        _bottomPart->addChild(*_leader_board_frame);
        _leader_board_frame->setTouchable(false);
    }
    after(LIST_SLIDE, [this] {
        _bottomPart->setVisible(true);
        tween(*_bottomPart, LIST_SLIDE).from(rt::Property::Y, -LIST_DROP);
    });
}

void LevelCompletedBasicPopup::showStars() {
    const int stored = _levelDef.scoreThreshold(Singleton::user().getLevelScore(_levelDef.numericId));
    const bool reveals = _starsWon >= stored && _firstTryHeaderContainer->numChildren() == 0;
    for (std::size_t i = 0; i < _stars.size(); ++i) {
        _stars[i]->setVisible(!reveals && int(i) < _starsWon);
        if (reveals && int(i) < _levelDef.scoreThreshold(_score))
            after(SECONDS_BETWEEN_STARS * double(i), [this, i] { sendStar(i); });
    }
}

void LevelCompletedBasicPopup::sendStar(std::size_t index) {
    playSound(Sounds::SOUND_STAR_LEVELCOMPLETE_SPARKLE);
    const float width = _sprite->localBounds().width;
    const rt::Point star = _stars[index]->boundsIn(*_particleField).center();
    const std::vector<rt::Point> paths[] = {{{0, 0}, {width * 0.25f, CURVE_Y}, star},
                                            {{width * 0.5f, 0}, star},
                                            {{width, 0}, {width * 0.75f, CURVE_Y}, star}};
    ParticleBezierEffectPool::instance().createMulti(
        *_particleField, {"postGameStarTrail1", "postGameStarTrail2", "postGameStarTrail3"},
        {.period = STAR_FLIGHT, .coords = paths[index], .segment = 0});
    after(STAR_FLIGHT, [this, index] { landStar(index); });
}

void LevelCompletedBasicPopup::landStar(std::size_t index) {
    constexpr rt::Name SOUNDS[] = {Sounds::SOUND_STAR_LEVELCOMPLETE_01, Sounds::SOUND_STAR_LEVELCOMPLETE_02,
                                   Sounds::SOUND_STAR_LEVELCOMPLETE_03};
    Singleton::particleEffects().executePresetEffects(
        *_particleField, _stars[index]->boundsIn(*_particleField).center(),
        {"postGameStarGlow", "postGameStarBeam1", "postGameStarBeam2", "postGameStarBeam3",
         "postGameStarBeam4", "postGameStarRing1", "postGameStarRing2", "postGameStarParticles"});
    _stars[index]->setVisible(true);
    playSound(SOUNDS[index]);
}

}  // namespace game
