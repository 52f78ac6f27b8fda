// What GameEffectManager shows when a special piece goes off. RECIPES lists the sound, the rays and the beams
// of particles for each shape that a piece can break, such as a row or a cross. Pieces that break a row, a
// column or an X have a sound in their own definitions, so the sounds in RECIPES for these three shapes are
// played only when a rocket has carried the piece.
#include "board/session/Board.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/GameConfigVO.h"
#include "services/sound/SoundIds.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/effects/particles/ParticleBezierEffect.h"

namespace game {
namespace {

constexpr double doubleRainbowTransitionTime = 0.6, doubleRainbowFadeTime = 1;

// ---- beams: paths in cells from the piece, y downwards ----

using BeamPath = std::vector<rt::Point>;
enum class Paths {
    Spot,
    Straight,
    LongStraight,
    EightDirections,
    ShortDiagonals,
    BombLoops,
    SmallPetals,
    BigPetals
};

constexpr rt::Point ROW[] = {{1, 0}, {-1, 0}}, COLUMN[] = {{0, 1}, {0, -1}};
constexpr rt::Point STRAIGHT[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
constexpr rt::Point DIAGONAL[] = {{1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
constexpr rt::Point EIGHT[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};

std::vector<BeamPath> spokes(std::span<const rt::Point> directions, float length) {
    std::vector<BeamPath> paths;
    for (const rt::Point direction : directions) paths.push_back({{}, direction * length});
    return paths;
}

std::vector<BeamPath> petals(rt::Point bend, rt::Point tip) {
    std::vector<BeamPath> paths;
    for (const auto [x, y] : DIAGONAL) {
        paths.push_back({{}, {x * bend.x, y * bend.y}, {x * tip.x, y * tip.y}});
        paths.push_back({{}, {x * bend.y, y * bend.x}, {x * tip.y, y * tip.x}});
    }
    return paths;
}

std::vector<BeamPath> bombLoops() {
    std::vector<BeamPath> paths{{{}, {1, -1}, {2, 0}, {1.3f, 0.5f}, {0.5f, 0.1f}}};
    while (paths.size() < 4) {
        BeamPath turned = paths.back();
        for (rt::Point& point : turned) point = {-point.y, point.x};
        paths.push_back(turned);
    }
    return paths;
}

std::vector<BeamPath> pathsOf(Paths paths) {
    switch (paths) {
    case Paths::Straight: return spokes(STRAIGHT, 7);
    case Paths::LongStraight: return spokes(STRAIGHT, 7.5f);
    case Paths::EightDirections: return spokes(EIGHT, 7);
    case Paths::ShortDiagonals: return spokes(DIAGONAL, 1);
    case Paths::BombLoops: return bombLoops();
    case Paths::SmallPetals: return petals({1.3f, 1}, {0.4f, 2});
    case Paths::BigPetals: return petals({1.4f, 1.5f}, {0.4f, 3});
    case Paths::Spot: break;
    }
    return {{{}}};
}

struct Beam {
    rt::Name preset;
    double period;
    Paths paths = Paths::Spot;
    float segment = 1;
};

// clang-format off
constexpr Beam LINE[] = {{"breakerLine_burstGlow_01", 0.1}, {"breakerLine_beamShower_01", 0.2}};
constexpr Beam CROSS[] = {
    {"breakerLine_runPulse_01", 0.7, Paths::LongStraight, 0.05f}, {"breakerLine_ringBeam_01", 1.2, Paths::Straight, 0.7f},
    LINE[0], LINE[1]};
constexpr Beam SMALL_X[] = {
    {"breakerLine_runPulse_01", 0.5, Paths::ShortDiagonals, 0.05f},
    {"breakerLine_ringBeam_01", 0.6, Paths::ShortDiagonals, 0.7f}, LINE[0], LINE[1]};
constexpr Beam EIGHT_DIRECTIONS[] = {
    {"bombBreaker8Way_arrowhead_01", 1, Paths::EightDirections, 0.1f},
    {"bombBreaker8Way_arrowtail_01", 1, Paths::EightDirections, 0.2f},
    {"bombBreaker8Way_flurry_01", 1.2, Paths::EightDirections},
    {"bombBreaker8Way_fireBottom_01", 0.5}, {"bombBreaker_ring_01", 0.1}, {"bombBreaker_bright_01", 0.1}};
constexpr Beam LARGE_CROSS[] = {
    {"bombBreaker_arrowhead_01", 1, Paths::Straight, 0.1f}, {"bombBreaker_arrowtail_01", 1, Paths::Straight, 0.2f},
    {"bombBreaker_flurry_01", 1.2, Paths::Straight},
    {"bombBreaker_fireBottom_01", 0.5}, {"bombBreaker_ring_01", 0.1}, {"bombBreaker_bright_01", 0.1}};
constexpr Beam BOMB[] = {
    {"PowerUpBomb_LoopTop_02", 0.5, Paths::BombLoops},
    {"PowerUpBomb_Loop_FireCenter_02", 0.6}, {"PowerUpBomb_Loop_FireOrange_02", 0.4},
    {"PowerUpBomb_Loop_ring_03", 0.2}, {"PowerUpBomb_Loop_bright_03", 0.2}};
constexpr Beam SMALL_BOMB[] = {
    {"PowerUpBomb_LoopTop_02", 1, Paths::SmallPetals},
    {"PowerUpBomb_Loop_FireCenter_02", 0.8}, {"PowerUpBomb_Loop_FireOrange_02", 0.7},
    {"PowerUpBomb_Loop_ring_01", 0.2}, {"PowerUpBomb_Loop_bright_01", 0.2}};
constexpr Beam BIG_BOMB[] = {
    {"PowerUpBomb_LoopTop", 1, Paths::BigPetals},
    {"PowerUpBomb_Loop_FireCenter", 0.8}, {"PowerUpBomb_Loop_FireOrange", 0.7},
    {"PowerUpBomb_Loop_ring_01", 0.2}, {"PowerUpBomb_Loop_bright_01", 0.2}};
// clang-format on

// Rays that start together.
struct Volley {
    std::span<const rt::Point> directions;
    double delay = 0;
    int sideLanes = 0;  // further rays on each side of every ray
};
constexpr Volley ROW_RAYS[] = {{ROW}}, COLUMN_RAYS[] = {{COLUMN}}, X_RAYS[] = {{DIAGONAL}};
constexpr Volley CROSS_RAYS[] = {{ROW}, {COLUMN, COLUMNS_AFTER_ROWS}};
constexpr Volley WIDE_CROSS_RAYS[] = {{ROW, 0, 1}, {COLUMN, COLUMNS_AFTER_ROWS, 1}};
constexpr Volley EIGHT_RAYS[] = {{STRAIGHT}, {DIAGONAL, DIAGONALS_AFTER_LINES}};

struct Recipe {
    BreakType shape;
    rt::Name sound;
    std::span<const Beam> beams;
    std::span<const Volley> volleys = {};
    float jolt = 0;        // pixels by which the board jumps
    float blastCells = 0;  // how far a bomb reaches
};

constexpr Recipe RECIPES[] = {
    {BreakType::ROW, SoundIds::SOUND_EXPLODE_ROW_COLUMN, LINE, ROW_RAYS},
    {BreakType::COLUMN, SoundIds::SOUND_EXPLODE_ROW_COLUMN, LINE, COLUMN_RAYS},
    {BreakType::ROW_BREAKER_BOOST, {}, LINE, ROW_RAYS},
    {BreakType::COLUMN_BREAKER_BOOST, {}, LINE, COLUMN_RAYS},
    {BreakType::X, SoundIds::SOUND_EXPLODE_X, LINE, X_RAYS},
    {BreakType::CROSS, SoundIds::SOUND_EXPLODE_CROSS, CROSS, CROSS_RAYS, 4},
    {BreakType::BIG_CROSS, SoundIds::SOUND_EXPLODE_BIG_CROSS, LARGE_CROSS, WIDE_CROSS_RAYS, 10},
    {BreakType::SMALL_X, SoundIds::SOUND_EXPLODE_BOMB_X, SMALL_X},
    {BreakType::BOMB_X, SoundIds::SOUND_EXPLODE_EIGHT_DIRECTION, EIGHT_DIRECTIONS, EIGHT_RAYS, 10, 3},
    {BreakType::EIGHT_DIRECTION, SoundIds::SOUND_EXPLODE_EIGHT_DIRECTION, EIGHT_DIRECTIONS, EIGHT_RAYS, 8},
    {BreakType::SMALL_BOMB, SoundIds::SOUND_EXPLODE_SMALL_BOMB, SMALL_BOMB, {}, 5, 1},
    {BreakType::BOMB, SoundIds::SOUND_EXPLODE_BOMB, BOMB, {}, 7, 2},
    {BreakType::BIG_BOMB, SoundIds::SOUND_EXPLODE_DOUBLE_BOMB, BIG_BOMB, {}, 13, 3},
    {BreakType::DOUBLE_RAINBOW, SoundIds::SOUND_EXPLODE_DOUBLE_RAINBOW, {}},
    {BreakType::DOUBLE_RAINBOW_BOOST, SoundIds::SOUND_EXPLODE_DOUBLE_RAINBOW_BOOST, {}},
};

void startBeam(ParticleField& field, rt::Point at, const Beam& beam) {
    for (BeamPath path : pathsOf(beam.paths)) {
        for (rt::Point& point : path) point = at + point * CELL;
        ParticleBezierEffectPool::instance().create(
            field, beam.preset, {.period = beam.period, .coords = path, .segment = beam.segment});
    }
}

// A bolt that runs to the edge of the board and passes each piece as it breaks. It leaves a streak of light.
class Ray : public rt::Container {
public:
    void start(rt::Point from, rt::Point direction, const rt::Rect& board, double delay) {
        setPosition(from);
        if (delay > 0)
            after(delay, [this, direction, board] { run(direction, board); });
        else
            run(direction, board);
    }

private:
    static constexpr double FADE_SECONDS = 0.28;

    void run(rt::Point direction, const rt::Rect& board) {
        int cells = 0;
        while (board.contains(position() + direction * (CELL * float(cells + 1)))) ++cells;
        const float length = direction.length() * CELL * (float(cells) + 0.6f);
        const double seconds = EXPLODE_DELAY_DURATION * (cells + 0.6);
        setRotation(direction.angle());

        rt::Image& light = addChild(centredImage("breaker_ray"));
        light.setPivotX(0);
        light.setScaleX(0);
        tween(light, seconds).scaleX(length / light.texture().width()).ease(rt::ease::Linear);
        tween(light, FADE_SECONDS).delay(seconds * 0.7).scaleY(0).alpha(0).ease(rt::ease::QuadIn);

        rt::Image& bolt = addChild(centredImage("breaker_bolt"));
        bolt.alignPivot(0.8f, 0.5f);
        bolt.setScaleX(0.3f);
        tween(bolt, 0.12).scaleX(1);
        tween(bolt, seconds).x(length).ease(rt::ease::Linear).then(removalOf(bolt));
        Singleton::particleEffects().trail(GameView::particleField(), bolt, {"ray_sparkles"});
        after(seconds + FADE_SECONDS, [this] { removeFromParent(); });
    }
};

void fire(const Volley& volley, rt::Point at, GameView& view) {
    const rt::Rect board = areaOf(view.board());
    for (const rt::Point direction : volley.directions) {
        for (int lane = -volley.sideLanes; lane <= volley.sideLanes; ++lane) {
            const rt::Point start = at + rt::Point{-direction.y, direction.x} * (CELL * float(lane));
            if (board.contains(start))
                view.underglow().add<Ray>().start(start, direction, board, volley.delay);
        }
    }
}

rt::Rect stageIn(const rt::DisplayObject& space) {
    return space.globalMatrix().inverted().apply(rt::Rect::of(rt::runtime().stage().size()));
}

}  // namespace

void GameEffectManager::createMatchEffectOnSprite(const GameSprite& sprite, BreakType firstShape,
                                                  rt::Name morphType) {
    if (morphType == "rainbow")
        playSound(SoundIds::SOUND_EXPLODE_RAINBOW, {.multiple = false, .interruptable = true});
    if (morphType == "magnet") transitionPS(sprite);
    // A piece that a magnet has pulled away still breaks at the cell that it came from.
    const rt::Point at = centreOf(sprite.model().cell, sprite.board());
    // A rainbow or magnet that was set off by a swap has lost its own particles. These replace them.
    if (!sprite.model().has(ComponentType::PARTICLE)) {
        if (firstShape == BreakType::RAINBOW) burst(at, {"rainbow_rays"});
        if (firstShape == BreakType::MAGNET || firstShape == BreakType::DOUBLE_MAGNET)
            Singleton::particleEffects().magnetBurstEffect(*_field, at);
    }
    const bool soundsItself =
        firstShape == BreakType::ROW || firstShape == BreakType::COLUMN || firstShape == BreakType::X;
    soundsItself ? showShape(at, firstShape) : createMatchEffect(at, firstShape);
}

void GameEffectManager::createMatchEffect(rt::Point at, BreakType shape) {
    if (const Recipe* recipe = std::ranges::find(RECIPES, shape, &Recipe::shape);
        _view && recipe != std::end(RECIPES))
        playSound(recipe->sound);
    showShape(at, shape);
}

void GameEffectManager::showShape(rt::Point at, BreakType shape) {
    const rt::Ref<GameView> view = _view.lock();
    if (!view) return;
    if (shape == BreakType::BOMB_X) burst(at, {"PowerUpBomb_Loop_bright_01"});
    if (shape == BreakType::DOUBLE_RAINBOW) doubleRainbowHiFive();
    if (shape == BreakType::DOUBLE_RAINBOW_BOOST) doubleRainbowLeap();

    const Recipe* recipe = std::ranges::find(RECIPES, shape, &Recipe::shape);
    if (recipe == std::end(RECIPES)) return;
    for (const Beam& beam : recipe->beams) startBeam(*_field, at, beam);
    for (const Volley& volley : recipe->volleys) fire(volley, at, *view);
    if (recipe->jolt > 0) view->jolt(recipe->jolt);
    if (recipe->blastCells > 0) view->shockwave(at, recipe->blastCells);
}

void GameEffectManager::powerupFlash(rt::Point at) {
    rt::Image& flash = effectLayer().addChild(centredImage("circleWhite", at));
    const double seconds = 0.3 * Singleton::gameConfig().ANIMATION_SPEED;
    flash.setScale(0);
    tween(flash, seconds).scale(4);
    tween(flash, seconds / 2).delay(seconds / 2).alpha(0).then(removalOf(flash));
    burst(at, {"powerup_ring", "powerup_sparks"});
}

// Rasko and Bibbo rush in from both sides and clink their glasses.
void GameEffectManager::doubleRainbowHiFive() {
    const rt::Rect stage = stageIn(*_field);
    const auto rushIn = [&](std::string_view texture, rt::Point glass, float fromX) {
        rt::Image& friendImage =
            effectLayer().addChild(centredImage(texture, {fromX, stage.center().y + 150}));
        friendImage.setPivot(glass);
        friendImage.setScale(0.5f);
        tween(friendImage, doubleRainbowTransitionTime).position(stage.center()).ease(rt::ease::Linear);
        tween(friendImage, doubleRainbowFadeTime)
            .delay(doubleRainbowTransitionTime)
            .alpha(0)
            .ease(rt::ease::CubicIn)
            .then(removalOf(friendImage));
    };
    rushIn("rainbowHiFiveRasko", {40, 190}, stage.right());
    rushIn("rainbowHiFiveBibbo", {660, 190}, stage.x);
    burst(stage.center(),
          {"rainbowDouble1", "rainbowDouble2", "rainbowDoubleSpark", "rainbowDoubleParticles"},
          doubleRainbowTransitionTime);
}

void GameEffectManager::doubleRainbowLeap() {
    constexpr double HALF_LEAP = 0.75;
    const auto config = BootstrapConfig::getGameConfig();
    if (_doubleRainbowLock || !config) return;
    _doubleRainbowLock = true;
    after(config->doubleRainbowAnimationLockDelay, [this] { _doubleRainbowLock = false; });

    const rt::Rect stage = stageIn(*_field);
    const rt::Point top = stage.center();
    rt::Image& orlo = effectLayer().addChild(centredImage("doubleRainbowOrlo"));
    orlo.setScale(stage.height / 3 / orlo.height());
    const rt::Point start{stage.x - orlo.width() / 2, top.y + 0.333f * stage.height};
    const rt::Point end{stage.right() + orlo.width() / 2, start.y};
    burst({stage.x - 100, start.y - orlo.height() / 2}, {"drpWater"});
    orlo.setPosition(start);
    orlo.setRotation(-1);
    tween(orlo, 2 * HALF_LEAP).x(end.x).rotation(1).ease(rt::ease::Linear).then(removalOf(orlo));
    tween(orlo, HALF_LEAP).y(top.y).ease(rt::ease::CubicOut).repeat(1).yoyo();

    const rt::Point arc[] = {start, {top.x, 2 * top.y - start.y}, end};
    ParticleBezierEffectPool::instance().createMulti(*_field, {"drpTrail1", "drpTrail2"},
                                                     {.period = 2 * HALF_LEAP, .coords = arc, .segment = 0});
    burst(top, {"drpBeam", "drpFlare", "drpGlow", "drpRing1", "drpRing2", "drpParticles1", "drpParticles2"},
          0.45);
}

}  // namespace game
