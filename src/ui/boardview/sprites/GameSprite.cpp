#include "ui/boardview/sprites/GameSprite.h"

#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "runtime/paint/ColorMatrix.h"
#include "runtime/paint/Painter.h"
#include "runtime/text/TextField.h"
#include "services/texts/FontsManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

constexpr rt::Point FOOT{HALF_CELL, CELL};  // a piece squashes and wobbles about it
constexpr float MOVE_FAIL_THRESHOLD = 0.85f;
constexpr float LANDING_WOBBLE = 0.17444f;
constexpr float SQUASH = 0.12f;

rt::Ref<rt::TextField> label(std::string_view text, rt::Point at, rt::TextFormat format) {
    format.font = FontsManager::getFontNameByLanguage(Fonts::contemp_white_86);
    auto field = rt::make<rt::TextField>(CELL, 30.f, text, std::move(format));
    field->alignPivot();
    field->setPosition(at);
    return field;
}

bool looksTheSame(const PieceLook& a, const PieceLook& b) {
    const auto looks = [](const PieceLook& p) {
        return std::tuple(p.definition, p.color, p.modifier, p.modifierOpen, p.layerCount, p.modifierLayer,
                          p.variant);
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
    if (inEditor()) _textContainer = &add<rt::Container>();
    refreshSprite();
    resetPosition();
    addFront();
}

void GameSprite::ending() {
    if (_front) _front->removeFromParent();
    Container::ending();
}

// Honey runs over the foot of the fruit that sits in it, so that part lives in a higher layer. It keeps off a
// cage, whose number it would hide.
void GameSprite::addFront() {
    const rt::Name texture = _model.definition->textures["front"].asName();
    if (texture.empty()) return;
    _front = rt::make<rt::Container>();
    addPicture(*_front, texture);
    const auto keepUp = [this](double) {
        _front->setMatrix(matrix() * _spriteContainer->matrix());
        const GameObject* above = _board.getObject(_model.cell);
        _front->setAlpha(visible() && !(above && above->hasModifier()) ? alpha() : 0);
    };
    keepUp(0);
    everyFrame(keepUp);
}

// ---- drawing ----

void GameSprite::update(const PieceLook& model) {
    const bool changed = followsTheBoard() || !looksTheSame(model, _model);
    _model = model;
    if (changed) refreshSprite();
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
    setMod(*_pictures);
    setText();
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
    setSprite(*copy);
    setMod(*copy);
    copy->setPivot(CELL_CENTRE);
    return copy;
}

void GameSprite::setMod(rt::Container& into) const {
    if (_model.modifier == ModifierType::NONE) return;
    const GameObjectDef* cover = _board.config().anyDefinitionOf(nameOf(_model.modifier));
    const rt::Name texture = cover ? cover->textureName(_model.modifierOpen ? 1 : 0) : rt::Name();
    if (!texture.empty()) addPicture(into, texture);
    if (_model.modifier == ModifierType::CAGE)
        into.addChild(
            label(std::to_string(_model.modifierLayer), {HALF_CELL, 52}, {.size = 18, .color = 0x5a2a0a}));
}

void GameSprite::setText() {
    if (!_textContainer) return;
    _textContainer->removeChildren();
    if (const std::string text = editorText(); !text.empty())
        _textContainer->addChild(
            label(text, CELL_CENTRE + editorTextOffset(), {.outlines = {{0x2a1050, 2.5f}}}));
}

void GameSprite::addTokenToSprite(std::string_view textureName) {
    rt::Image& token = addChild(centredImage(textureName));
    token.setScale(0.25f);
    token.setPosition(CELL - token.width() / 2.5f, CELL - token.height() / 2.5f);
}

bool GameSprite::inEditor() const {
    return _board.options().editor;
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
    if (!inEditor()) return;
    const auto grey = rt::ColorMatrix::saturation(-1);
    if (_model.color == Color::ANY) picture.setColorMatrix(grey);
    if (isRandom(_model.color)) picture.setColorMatrix(rt::ColorMatrix::brightness(-0.25f) * grey);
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

// Next to a hole it is drawn once for each cell that it reaches into, cut to that cell. So pieces come in
// from behind the frame wherever the board stands and whatever is behind it, and no mask is needed.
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
    const rt::Point nudged = FOOT + (target - position()) * MOVE_FAIL_THRESHOLD;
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

// It moves the pictures alone, so a fall that begins meanwhile does not cut it short.
void GameSprite::recoil(rt::Point offset, double delay) {
    tween(*_pictures, 0.07).delay(delay).position(offset).then([this] {
        tween(*_pictures, 0.3).position({}).ease(rt::ease::BackOut);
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
