#include "ui/boardview/sprites/PieceSprites.h"

#include "board/pieces/classes/FloorTiles.h"
#include "board/pieces/classes/SpinachCannonObject.h"
#include "board/pieces/components/RuleComponents.h"
#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/FrameClip.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

constexpr rt::Point SPRING_TOP{HALF_CELL, 0.42f * CELL};

}  // namespace

bool PortalSprite::isInlet() const {
    return model().type() == GameObjectType::PORTAL_INLET;
}

// The funnel is flat, to hide as little fruit as possible. An inlet has it at the bottom of its cell, an
// outlet at the top.
void PortalSprite::setSprite(rt::Container& into) const {
    rt::Image& funnel = addPicture(into, model().textureName());
    funnel.setScaleY(funnel.scaleY() * 0.5f);
    funnel.setY(isInlet() ? CELL + 8 : -6);
}

std::string PortalSprite::editorText() const {
    return linkNumber();
}

rt::Point PortalSprite::editorTextOffset() const {
    return {0, isInlet() ? CELL : -CELL};
}

void SpawnerSprite::setSprite(rt::Container& into) const {
    if (!inEditor()) return;
    rt::Image& arrow = addPicture(into, model().textureName(), HALF_CELL);
    arrow.setY(-HALF_CELL);
    arrow.setAlpha(0.5f);
}

std::string SpawnerSprite::editorText() const {
    return std::string(model().data["name"].asName()).substr(0, 3);
}

rt::Point SpawnerSprite::editorTextOffset() const {
    return {0, -CELL};
}

void ColorChangerSprite::setSprite(rt::Container& into) const {
    greyInEditor(addPicture(into, namedTexture(rt::Name::of(nameOf(model().color)))));
}

void PumpkinSprite::setSprite(rt::Container& into) const {
    tintInEditor(addPicture(into, model().textureName()), 0.8f);
}

void DiscoSquareSprite::setSprite(rt::Container& into) const {
    const bool triggered = DiscoSquareObject::triggered(model());
    const bool odd = (model().cell.x + model().cell.y) % 2 != 0;
    rt::Image& square = addPicture(into, triggered ? "disco_on" : odd ? "disco_off1" : "disco_off2", CELL);
    if (!triggered && odd) square.setTint(0xd8d0f0);
}

void SnailShellSpawnerSprite::setSprite(rt::Container& into) const {
    constexpr float BADGE_SIDE = 34;
    if (board().isHole(model().cell)) return MatchSprite::setSprite(into);
    addPicture(into, model().textureName(), BADGE_SIDE).setPosition(BADGE_SIDE / 2, CELL - BADGE_SIDE / 2);
}

void SpinachCannonSprite::enterPlay() {
    MatchSprite::enterPlay();
    if (SpinachCannonObject::isAboutToFire(model())) telegraph();
}

void SpinachCannonSprite::changedFrom(const PieceLook& before) {
    if (before.variant != model().variant)
        SpinachCannonObject::isAboutToFire(model()) ? telegraph() : stopShake();
}

void SpinachCannonSprite::telegraph() {
    setRotation(-0.07f);
    tween(0.05).rotation(0.07f).ease(rt::ease::SineInOut).endless().yoyo();
}

void SpinachCannonSprite::stopShake() {
    rt::stopTweens(*this, rt::Property::Rotation);
    setRotation(0);
}

std::string SpinachCannonSprite::editorText() const {
    return linkNumber();
}

void SpringTargetSprite::flipVisibility() {
    _lit = !_lit;
    refreshSprite();
}

void SpringTargetSprite::setSprite(rt::Container& into) const {
    MatchSprite::setSprite(into);
    if (_lit) addPicture(into, "spring_target_on");
}

std::string SpringTargetSprite::editorText() const {
    return linkNumber();
}

void SpringSprite::setSprite(rt::Container& into) const {
    MatchSprite::setSprite(into);
    into.addChild(centredImage("spring_top", SPRING_TOP)).setVisible(!_bouncing);
}

// A glow replaces the spring's top while it bounces.
void SpringSprite::springEffect(rt::Weak<SpringTargetSprite> target) {
    if (std::exchange(_bouncing, true)) return;
    const auto flip = [this, target] {
        refreshSprite();
        target.with([](SpringTargetSprite& found) { found.flipVisibility(); });
    };
    flip();
    rt::Image& glow = spriteContainer().addChild(centredImage("spring_top_glow", SPRING_TOP));
    rt::Timeline& bounce = timeline();
    bounce.append(glow, 0.75).scale(1.3f).ease(rt::ease::elastic(rt::ease::Out, 1.2f, 0.2f));
    bounce.append(glow, 0.25).scale(1).ease(rt::ease::steps(3));
    bounce.then([this, flip, removeGlow = removalOf(glow)] {
        _bouncing = false;
        removeGlow();
        flip();
    });
}

std::string SpringSprite::editorText() const {
    return linkNumber();
}

void PathCharacterSprite::showWork() {
    if (rt::Image* fading = _glow.get()) fading->removeFromParent();
    rt::Image& glow = addPicture(*this, "coreGlow", 2 * CELL);
    glow.setTint(0xffe680);
    setChildIndex(glow, 0);
    tween(glow, 2).delay(1).alpha(0).then(removalOf(glow));
    _glow = glow;
}

void ControllableSprite::build() {
    _shownOwner = model().variant;
    GameSprite::build();
}

void ControllableSprite::setSprite(rt::Container& into) const {
    constexpr rt::Name BY_OWNER[] = {"layer_0", "user", "boss"};
    addPicture(into, namedTexture(BY_OWNER[_shownOwner]));
}

void ControllableSprite::showWork() {
    const auto owner = Controller(model().variant);
    if (_shownOwner == model().variant) return;
    if (owner == Controller::Nobody) return showOwner();
    animate(owner == Controller::User ? "user" : "boss");
}

void ControllableSprite::animate(std::string_view controlledBy) {
    _flip.with([](rt::DisplayObject& earlier) { earlier.dispose(); });
    auto& clip =
        add<rt::FrameClip>(Singleton::assetManager().getTextures(std::string(controlledBy) + "Tile_"), 8.f);
    clip.alignPivot();
    clip.setScale(2);
    clip.setPosition(CELL_CENTRE);
    clip.setLoop(false);
    clip.play();
    _flip = clip;
    once(clip, rt::COMPLETE, [this] { showOwner(); });
}

void ControllableSprite::showOwner() {
    _flip.with([](rt::DisplayObject& clip) { clip.dispose(); });
    _shownOwner = model().variant;
    refreshSprite();
}

}  // namespace game
