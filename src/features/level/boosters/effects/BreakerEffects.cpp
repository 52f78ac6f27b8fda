#include "features/level/boosters/effects/BreakerEffects.h"

#include "board/boosters/TapBoosters.h"
#include "runtime/clock/Tween.h"
#include "services/config/ThemeManager.h"
#include "services/sound/SoundIds.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {
namespace {

constexpr double MALLET_BLOW_AT = 1.5;  // seconds after the start of the mallet's last animation

}  // namespace

void LineBreakerEffect::playBurst() {
    after(LINE_BOOSTER_RUN_UP, [this] { updateParticle(); });
    BoosterAnimationEffect::playBurst();
}

void LineBreakerEffect::updateParticle() {
    const std::string season = Singleton::themeManager().currentSeasonalName();
    const bool christmas = season == ThemeManager::CHRISTMAS;
    if (christmas || season.empty()) burst(christmas ? _wake.christmasBursts : _wake.bursts);

    const auto trail =
        Singleton::particleEffects().getPresetEmitter(christmas ? _wake.christmasTrail : _wake.trail);
    if (!trail) return;
    trail->jumpTo(_origin);
    GameView::particleField().addEmitter(trail);
    trail->travelTo(_origin + _wake.way, _wake.seconds, rt::ease::Linear);
    trail->leaveFieldAfter(_wake.seconds);
}

RowBreakerEffect::RowBreakerEffect(GameView& board)
    : LineBreakerEffect(board,
                        {.booster = BoosterType::ROW_BREAKER,
                         .loop = SkeletonAnimationName::ANIMATION_BOOSTER_ROW,
                         .shot = "horizontal_booster",
                         .sound = SoundIds::SOUND_BOOSTER_ROW_BREAKER,
                         .soundAt = 0.6,
                         .spin = -12.56f,
                         .rise = rt::ease::QuadIn,
                         .rightsItself = false},
                        {.bursts = {"cat_burst_blue", "bow_particle_blue_01", "bow_particle_blue_02",
                                    "bow_particle_blue_03", "cat_burst_orange"},
                         .christmasBursts = {"cat_burst_star", "cat_burst_circle", "cat_burst_orange"},
                         .trail = "cat_whoosh_trail_01",
                         .christmasTrail = "xmas_horizontal_booster_trail",
                         .way = {-MAX_COLUMNS * CELL, 0},
                         .seconds = RowBreakerBooster::SWEEP_SECONDS}) {}

ColumnBreakerEffect::ColumnBreakerEffect(GameView& board)
    : LineBreakerEffect(
          board,
          {.booster = BoosterType::COLUMN_BREAKER,
           .loop = SkeletonAnimationName::ANIMATION_BOOSTER_COLUMN,
           .shot = "vertical_booster",
           .sound = SoundIds::SOUND_BOOSTER_COLUMN_BREAKER,
           .soundAt = 0.6,
           .spin = -7.85f,
           .rise = rt::ease::QuadOut,
           .rightsItself = true},
          {.bursts = {"spack_explode_yellow", "smoke_explode_yellow", "smoke_explode_yellow"},
           .christmasBursts = {"bullet_burst_center", "bullet_burst_stars", "bullet_burst_particles"},
           .trail = "bullet_smoke_trail_01",
           .christmasTrail = "xmas_vertical_booster_trail",
           .way = {0, -MAX_ROWS * CELL},
           .seconds = ColumnBreakerBooster::SWEEP_SECONDS}) {}

SingleBlockBreakEffect::SingleBlockBreakEffect(GameView& board)
    : BoosterAnimationEffect(board, {.booster = BoosterType::SINGLE_BLOCK_BREAKER,
                                     .loop = SkeletonAnimationName::ANIMATION_BOOSTER_SINGLE,
                                     .shot = "single_booster",
                                     .sound = SoundIds::SOUND_BOOSTER_SINGLE_BLOCK_BREAKER,
                                     .soundAt = 1,
                                     .spin = -7.85f,
                                     .rise = rt::ease::QuadOut,
                                     .rightsItself = true}) {}

void SingleBlockBreakEffect::setupEffect() {
    const GameSprite* sprite = _board.spriteAt(_cell);
    if (!sprite) return;
    auto& copy = add<rt::Container>();
    copy.setPosition(_origin);
    copy.addChild(centredImage("special_aura"));
    copy.addChild(sprite->cloneSprite()).setPosition(sprite->position() - _origin);
    tween(copy, 0.3).scale(1.2f).ease(rt::ease::BackOut);
    _copy = copy;
}

void SingleBlockBreakEffect::shoot() {
    _copy.with([this](rt::Container& copy) {
        tween(copy, 0.05).delay(0.7).from(rt::Property::Rotation, 0).rotation(0.12f).endless().yoyo();
    });
    after(MALLET_BLOW_AT, [this] {
        burst({"spack_burst_purple", "smoke_explode_purple", "smoke_burst_white", "glow_burst_purple_01",
               "glow_burst_purple_02"});
        _board.jolt(8);
        playBurst();
    });
}

void SingleBlockBreakEffect::playBurst() {
    _copy.with([](rt::Container& copy) { copy.dispose(); });
    BoosterAnimationEffect::playBurst();
}

}  // namespace game
