#include "ui/boardview/sprites/AnimatedSprites.h"

#include "runtime/clock/Tween.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

constexpr float AURA_SIDE = 86;

rt::FrameClip& addLoop(rt::Container& into, std::string_view prefix, float fps, rt::Point at) {
    rt::FrameClip& clip = into.addChild(clipOf(prefix, fps));
    clip.setName(GameSprite::ORNAMENT);
    clip.alignPivot();
    clip.setPosition(at);
    return clip;
}

// Overshoots and settles, in two quadratic curves of equal duration.
float honeyAppear(float progress) {
    const auto curve = [](float t, float from, float control, float to) {
        return (1 - t) * (1 - t) * from + 2 * t * (1 - t) * control + t * t * to;
    };
    return progress < 0.5f ? curve(2 * progress, 0, 0.752f, 1.002f)
                           : curve(2 * progress - 1, 1.002f, 1.252f, 1);
}

}  // namespace

// ---- the double rainbow ----

void DoubleRainbowBoostSprite::setSprite(rt::Container& into) const {
    addPicture(into, "special_aura", AURA_SIDE);
    addLoop(into, "double_rainbow_0", 10, CELL_CENTRE);
}

void DoubleRainbowBoostSprite::startIdling(rt::Container& pictures) {
    auto& mainClip = static_cast<rt::FrameClip&>(pictures.childAt(1));
    mainClip.play();
    addTilt(mainClip, 0, 1.5);
    addRings(pictures);
    changedFrom(model());
}

void DoubleRainbowBoostSprite::changedFrom(const PieceLook&) {
    setRingsVisibility(model().modifier != ModifierType::CRYO_CHAMBER);
}

void DoubleRainbowBoostSprite::setRingsVisibility(bool visible) {
    _rings.with([visible](rt::Container& rings) { rings.setVisible(visible); });
}

void DoubleRainbowBoostSprite::addRings(rt::Container& into) {
    constexpr std::pair<float, double> RINGS[]{{0, 0}, {rt::PI / 4, 0.1}, {3 * rt::PI / 4, 0.2}};
    auto& holder = into.add<rt::Container>();
    holder.setPosition(CELL_CENTRE);
    for (const auto& [rotation, loopDelay] : RINGS) {
        rt::FrameClip& ring = addLoop(holder, "drpSingleOrbit000", 10, {});
        ring.setScale(2);
        ring.setRotation(rotation);
        ring.setLoopDelay(loopDelay);
        ring.play();
    }
    addSquash(holder, 1);
    _rings = holder;
}

void DoubleRainbowBoostSprite::addSquash(rt::DisplayObject& image, double startTime, double duration,
                                         float smallScale, float largeScale) {
    const float scale = image.scaleX();
    image.setScale(scale * largeScale, scale * smallScale);
    tween(image, duration)
        .scale(scale * smallScale, scale * largeScale)
        .ease(rt::ease::SineInOut)
        .endless()
        .yoyo()
        .startAt(startTime);
}

void DoubleRainbowBoostSprite::addTilt(rt::DisplayObject& image, double startTime, double duration,
                                       float fromRot, float toRot) {
    image.setRotation(fromRot);
    tween(image, duration).rotation(toRot).ease(rt::ease::SineInOut).endless().yoyo().startAt(startTime);
}

// ---- the swapper ----

void PieceSwapperSprite::setSprite(rt::Container& into) const {
    addPicture(into, model().data.asInt() % 2 != 0 ? model().textureName() : namedTexture("other"), CELL);
}

void PieceSwapperSprite::startIdling(rt::Container& pictures) {
    rt::Image& spiral = addPicture(pictures, "piece_swapper_spiral", CELL);
    spiral.setName(ORNAMENT);
    tween(spiral, 3).rotation(2 * rt::PI).ease(rt::ease::Linear).endless();
    rt::FrameClip& particles = addLoop(pictures, "spaceSwapperParticles", 30, CELL_CENTRE);
    particles.setScale(4);
    particles.play();
}

// ---- the splasher ----

double SplasherSprite::act(happened::Acted::Kind kind) {
    constexpr float REACH = 2.75f;
    if (kind == happened::Acted::Squashes) return squash();
    if (kind != happened::Acted::Trembles) return MatchSprite::act(kind);
    _trembling.tween(pictures(), 0.1)
        .delay(0.1)
        .position(CELL_CENTRE + rt::Point{randomBetween(-REACH, REACH), randomBetween(-REACH, REACH)})
        .ease(rt::ease::ExpoInOut)
        .endless();
    return 0;
}

// The splasher is back at full size at the end, because it may stay: a cage may have taken the hit.
double SplasherSprite::squash() {
    constexpr double DOWN = 0.075, UP = 0.06;
    _trembling.end();
    pictures().setPosition(CELL_CENTRE);
    rt::Timeline& squashing = timeline();
    squashing.append(pictures(), DOWN).scale(0.3f);
    squashing.append(pictures(), UP).scale(1.45f);
    squashing.append(pictures(), 0.2).scale(1);
    return DOWN + UP;
}

// ---- creep ----

void AppearSprite::enterPlay() {
    MatchSprite::enterPlay();
    if (!rt::ease::named("honeyAppear")) rt::ease::add("honeyAppear", rt::ease::custom(honeyAppear));
    pictures().setScale(0.1f);
    tween(pictures(), DURATION).delay(DELAY).scale(1).ease(*rt::ease::named("honeyAppear"));
}

// ---- a picture for each count of hits ----

bool TweenImageSprite::setProperty(rt::Name key, PieceData value) {
    if (key != rt::Name("effects")) return true;
    if (!value.isRecord()) return false;
    _effects = value;
    refreshSprite();
    return true;
}

rt::Name TweenImageSprite::effectTexture() const {
    return _effects[rt::Name::of(std::to_string(model().explodeCount))].asName();
}

void TweenImageSprite::setSprite(rt::Container& into) const {
    MatchSprite::setSprite(into);
    if (const rt::Name texture = effectTexture(); !texture.empty())
        into.addChild(centredImage(texture, CELL_CENTRE));
}

void TweenImageSprite::startIdling(rt::Container& pictures) {
    if (!effectTexture().empty()) animate(pictures.childAt(pictures.numChildren() - 1));
}

void TweenImageFloatingSprite::animate(rt::DisplayObject& effect) {
    tween(effect, 1).y(effect.y() - 6).ease(rt::ease::Linear).endless().yoyo();
}

void TweenImageAlphaSprite::animate(rt::DisplayObject& effect) {
    effect.setAlpha(0);
    tween(effect, 1).alpha(1).endless().yoyo();
}

}  // namespace game
