#include "ui/boardview/sprites/GameSprite.h"

#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "runtime/paint/ColorMatrix.h"
#include "runtime/paint/Painter.h"
#include "services/Singleton.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/animation/AnimationManager.h"
#include "ui/boardview/sprites/ModifierView.h"
#include "ui/boardview/sprites/TransMachineSprite.h"
#include "ui/boardview/sprites/components/FrameReelComponent.h"
#include "ui/boardview/sprites/components/ParticleComponent.h"

namespace game {
namespace {

constexpr rt::Point FOOT{HALF_CELL, CELL};  // the point that stays fixed when a piece squashes or wobbles
constexpr float LANDING_WOBBLE = 0.17444f;
constexpr float SQUASH = 0.12f;
constexpr ComponentMask VIEW_COMPONENTS = ~(bitOf(ComponentType::VIEW_TEXT) - 1);

bool looksTheSame(const PieceLook& a, const PieceLook& b) {
    const auto looks = [](const PieceLook& p) {
        return std::tuple(p.definition, p.color, p.layerCount, p.variant, p.facing, p.convertedPiece);
    };
    return looks(a) == looks(b);
}

}  // namespace

GameSprite::GameSprite(const PieceLook& model, const Board& board) : _model(model), _board(board) {}

void GameSprite::build() {
    Container::build();
    setName(_model.type());
    setPivot(CELL_CENTRE);
    _spriteContainer = &add<rt::Container>();
    _spriteContainer->setPivot(FOOT);
    _spriteContainer->setPosition(FOOT);
    _pictures = &_spriteContainer->add<rt::Container>();
    _pictures->setPivot(CELL_CENTRE);
    _pictures->setPosition(CELL_CENTRE);
    followComponents();
    refreshSprite();
    setMod(ModifierType::NONE);
    setMolecule();
    resetPosition();
    addFront();
}

void GameSprite::ending() {
    _components.clear();
    if (_front) _front->removeFromParent();
    Container::ending();
}

// Honey covers the foot of the fruit that sits in it, so the front of the honey is drawn in a higher layer.
bool GameSprite::drawFront(rt::Container& into) const {
    const rt::Name texture = _model.definition->textures["front"].asName();
    if (!texture.empty()) addPicture(into, texture);
    return !texture.empty();
}

// Returns 0 while the fruit has a cage or another modifier, which the front part would cover.
float GameSprite::frontAlpha() const {
    const GameObject* above = _board.getObject(_model.cell);
    return above && above->hasModifier() ? 0 : 1;
}

void GameSprite::addFront() {
    if (boardLayer() >= Layer::PIECES) return;
    const auto front = rt::make<rt::Container>();
    if (!drawFront(*front)) return;
    _front = front;
    const auto keepUp = [this](double) {
        _front->setMatrix(matrix() * _spriteContainer->matrix());
        _front->setAlpha(visible() ? alpha() * frontAlpha() : 0);
    };
    keepUp(0);
    everyFrame(keepUp);
}

// ---- components ----

ViewComponent* GameSprite::findComponent(ComponentType type) const {
    const auto found =
        std::ranges::find_if(_components, [type](const auto& each) { return each->type() == type; });
    return found == _components.end() ? nullptr : found->get();
}

template <class Visit> void GameSprite::forEachActiveComponent(Visit visit) {
    for (const auto& component : _components)
        if (component->active()) visit(*component);
}

void GameSprite::followComponents() {
    std::erase_if(_components, [this](const auto& component) { return !_model.has(component->type()); });
    for (ComponentMask mask = _model.components & VIEW_COMPONENTS; mask; mask &= mask - 1) {
        const auto type = ComponentType(std::countr_zero(mask));
        const bool isNew = !findComponent(type);
        ViewComponent& component =
            isNew ? *_components.emplace_back(ViewComponent::create(type, *this)) : *findComponent(type);
        component.setActive(_model.activeComponents & bitOf(type));
        if (!isNew || !_inPlay) continue;
        component.initView();
        component.enterPlay();
    }
}

rt::Container& GameSprite::ornaments() {
    if (_ornaments) return *_ornaments;
    const int above = &_spriteContainer->childAt(0) == _pictures ? 1 : 2;
    _ornaments = &_spriteContainer->addChildAt(rt::make<rt::Container>(), above);
    _ornaments->setName(ORNAMENT);
    return *_ornaments;
}

// ---- what happens to the piece ----

void GameSprite::enterPlay() {
    if (std::exchange(_inPlay, true)) return;
    forEachActiveComponent([](ViewComponent& component) { component.enterPlay(); });
}

void GameSprite::takeHit(const happened::Hit& hit) {
    const int explodeCount = std::max(hit.piece.explodeCount, _model.explodeCount + 1);
    if (hit.gone) {
        _model.components = hit.piece.components;
        _model.activeComponents = hit.piece.activeComponents;
        followComponents();
    } else {
        changeTo(hit.piece);
    }
    explodeComponents(explodeCount);
}

void GameSprite::explodeComponents(int explodeCount) {
    _latestHit = explodeCount;
    forEachActiveComponent([explodeCount](ViewComponent& component) { component.explode(explodeCount); });
}

void GameSprite::showDebris() {
    auto* particles = component<ParticleComponent>(ComponentType::PARTICLE);
    if (particles && particles->active()) particles->burstForHit(_latestHit);
}

double GameSprite::act(happened::Acted::Kind kind) {
    using enum happened::Acted::Kind;
    if (kind == FeelsBlast) forEachActiveComponent([](ViewComponent& component) { component.onExplode(); });
    if (kind == SeesMoveEnd) forEachActiveComponent([](ViewComponent& component) { component.postMoveFX(); });
    return 0;
}

// ---- drawing ----

void GameSprite::update(const PieceLook& model) {
    const PieceLook before = std::exchange(_model, model);
    if (before.components != model.components || before.activeComponents != model.activeComponents)
        followComponents();
    if (before.modifier != ModifierType::NONE || model.modifier != ModifierType::NONE)
        setMod(before.modifier);
    if (before.moleculeState != model.moleculeState) setMolecule();
    if (!looksTheSame(before, model)) refreshSprite();
    changedFrom(before);
}

void GameSprite::changeTo(const PieceLook& model) {
    PieceLook inPlace = model;
    inPlace.cell = _model.cell;
    update(inPlace);
}

void GameSprite::refreshSprite() {
    _pictures->removeChildren();
    setSprite(*_pictures);
    if (!inEditor()) startIdling(*_pictures);
    forEachActiveComponent([](ViewComponent& component) { component.initView(); });
}

void GameSprite::resetPosition() {
    setPosition(centreOf(_model.cell, _board));
}

void GameSprite::standAtItsMiddle() {
    const rt::Rect drawn = _pictures->localBounds();
    if (std::max(drawn.width, drawn.height) < 1.5f * CELL) return;
    setPosition(position() + drawn.center() - pivot());
    setPivot(drawn.center());
}

rt::Ref<rt::Container> GameSprite::cloneSprite() const {
    auto copy = rt::make<rt::Container>();
    const rt::Ref<ModifierView> modifier = ModifierView::createView(_model);
    if (modifier && modifier->background()) copy->addChild(modifier->background());
    setSprite(*copy);
    if (const auto* reels = component<FrameReelComponent>(ComponentType::FRAME_REEL)) reels->cloneView(*copy);
    if (modifier) copy->addChild(modifier);
    if (_model.moleculeState > 0) copy->add<TransMachineMoleculeElement>().updateSprite(_model.moleculeState);
    copy->setPivot(CELL_CENTRE);
    return copy;
}

void GameSprite::setMod(ModifierType before) {
    if (auto* particles = component<ParticleComponent>(ComponentType::PARTICLE))
        particles->setVisibility(_model.modifier != ModifierType::CRYO_CHAMBER || _model.modifierOpen);
    if (_model.modifier == before) {
        if (_modifier) _modifier->show(_model);
        return;
    }
    if (_modifier && _modifier->background()) _modifier->background()->removeFromParent();
    if (_modifier) std::exchange(_modifier, nullptr)->removeFromParent();
    const rt::Ref<ModifierView> view = ModifierView::createView(_model);
    if (!view) return;
    if (view->background()) _spriteContainer->addChildAt(view->background(), 0);
    _modifier = &_spriteContainer->addChildAt(view, _spriteContainer->numChildren() - (_molecule ? 1 : 0));
    if (_inPlay) _modifier->arrive();
}

void GameSprite::setMolecule() {
    if (_molecule) std::exchange(_molecule, nullptr)->removeFromParent();
    if (_model.moleculeState <= 0) return;
    _molecule = &_spriteContainer->add<TransMachineMoleculeElement>();
    _molecule->updateSprite(_model.moleculeState);
    if (_inPlay) flinch();
}

void GameSprite::addTokenToSprite(std::string_view textureName) {
    rt::Image& token = addChild(centredImage(textureName));
    token.setScale(0.25f);
    token.setPosition(CELL - token.width() / 2.5f, CELL - token.height() / 2.5f);
}

bool GameSprite::inEditor() const {
    return _board.options().editor;
}

std::string GameSprite::linkNumber() const {
    return _model.data.given() ? std::to_string(_model.data.asInt()) : "";
}

rt::Name GameSprite::namedTexture(rt::Name key) const {
    return _model.definition->textures[key].asName(_model.textureName());
}

rt::Image& GameSprite::addPicture(rt::Container& into, std::string_view textureName, float side) {
    rt::Image& image = into.addChild(centredImage(textureName, CELL_CENTRE));
    image.setSize(side, side);
    return image;
}

void GameSprite::greyInEditor(rt::DisplayObject& picture) const {
    if (!inEditor() || !_model.definition->isColored) return;
    const auto grey = rt::ColorMatrix::saturation(-1);
    if (_model.color == Color::ANY) picture.setColorMatrix(grey);
    if (isRandom(_model.color)) picture.setColorMatrix(rt::ColorMatrix::brightness(-0.25f) * grey);
}

void GameSprite::tintInEditor(rt::DisplayObject& picture, float amount) const {
    if (inEditor() && isMatchColor(_model.color))
        picture.setColorMatrix(rt::ColorMatrix::tint(ColorConfig::name2Color(_model.color), amount));
}

// ---- journeys ----

rt::Tween& GameSprite::travel(double seconds) {
    _journey.end();
    return _journey.tween(seconds);
}

void GameSprite::arrive() {
    _journey.end();
    _throughCells = false;
    _hiddenIn.reset();
    resetPosition();
}

void GameSprite::showThroughCells(std::optional<Cell> hiddenIn) {
    _throughCells = true;
    _hiddenIn = hiddenIn;
}

// Next to a hole, the sprite is drawn once for each playable cell that it overlaps, clipped to that cell. So
// pieces appear from behind the frame without a mask, wherever the board is and whatever is behind it.
void GameSprite::draw(rt::Painter& painter, const rt::Matrix& toScreen, rt::Look look) {
    if (!_throughCells) return Container::draw(painter, toScreen, look);
    const rt::Point reach{HALF_CELL - 1, HALF_CELL - 1};
    const Cell first = cellAt(position() - reach, _board), last = cellAt(position() + reach, _board);
    FixedList<Cell, 4> open;
    for (int x = first.x; x <= last.x; ++x)
        for (int y = last.y; y <= first.y; ++y)
            if (isPlayable({x, y}, _board) && Cell{x, y} != _hiddenIn) open.push_back({x, y});
    if (open.size() == (last.x - first.x + 1) * (first.y - last.y + 1))
        return Container::draw(painter, toScreen, look);

    const rt::Matrix boardToScreen = toScreen * matrix().inverted();
    for (const Cell cell : open) {
        painter.pushClip(boardToScreen.apply(areaOf(cell, _board)));
        Container::draw(painter, toScreen, look);
        painter.popClip();
    }
}

// ---- small motions ----

void GameSprite::standStill() {
    _motion.end();
    _spriteContainer->setPosition(FOOT);
    _spriteContainer->setScale(1);
    _spriteContainer->setRotation(0);
}

void GameSprite::shake(float rotationOffset, int sign) {
    if (sign == 0) sign = randomBetween(-1, 1) < 0 ? -1 : 1;
    _spriteContainer->setRotation(float(sign) * rotationOffset);
    _motion.tween(*_spriteContainer, 1).rotation(0).ease(rt::ease::elastic(rt::ease::Out, 2, 0.2f));
}

void GameSprite::land() {
    standStill();
    shake(LANDING_WOBBLE);
    rt::Timeline& squash = _motion.timeline();
    squash.append(*_spriteContainer, 0.05).scale(1 + SQUASH, 1 - SQUASH);
    squash.append(*_spriteContainer, 0.07).scale(1 - SQUASH / 3, 1 + SQUASH / 3).ease(rt::ease::SineInOut);
    squash.append(*_spriteContainer, 0.08).scale(1).ease(rt::ease::SineInOut);
}

void GameSprite::failmove(rt::Point target) {
    standStill();
    const rt::Point nudged = FOOT + (target - position()) * Singleton::animationManager().MOVE_FAIL_THRESHOLD;
    _motion.tween(*_spriteContainer, 0.3).position(nudged).ease(rt::ease::CubicOut).repeat(1).yoyo();
}

void GameSprite::wiggle(rt::Point offset) {
    standStill();
    _motion.tween(*_spriteContainer, 0.25).position(FOOT + offset).ease(rt::ease::SineInOut).repeat(3).yoyo();
}

void GameSprite::passBy(float scale, double seconds) {
    standStill();
    _motion.tween(*_spriteContainer, seconds / 2).scale(scale).repeat(1).yoyo();
}

// Only the pictures move, so a fall that begins meanwhile does not end the recoil.
void GameSprite::recoil(rt::Point offset, double delay) {
    tween(*_pictures, 0.07).delay(delay).position(CELL_CENTRE + offset).then([this] {
        tween(*_pictures, 0.3).position(CELL_CENTRE).ease(rt::ease::BackOut);
    });
}

void GameSprite::flinch() {
    standStill();
    shake(0.1f);
    _spriteContainer->setScale(1.12f, 0.9f);
    _motion.tween(*_spriteContainer, 0.4).scale(1).ease(rt::ease::ElasticOut);
}

void GameSprite::tremble() {
    standStill();
    rt::Timeline& trembling = _motion.timeline();
    for (int shakes = 1; shakes < 15; ++shakes)
        trembling.append(*_spriteContainer, 0.1)
            .position(FOOT + rt::Point{randomBetween(-2, 2), randomBetween(-2, 2)});
    trembling.append(*_spriteContainer, 0.1).position(FOOT);
}

void GameSprite::setPressed(bool pressed) {
    if (pressed) standStill();
    _motion.tween(*_spriteContainer, pressed ? 0.08 : 0.2)
        .scale(pressed ? 1.1f : 1, pressed ? 0.93f : 1)
        .ease(pressed ? rt::ease::CubicOut : rt::ease::BackOut);
}

}  // namespace game
