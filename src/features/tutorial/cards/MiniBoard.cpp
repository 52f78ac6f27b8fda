#include "features/tutorial/cards/MiniBoard.h"

#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/texts/FontsManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/TilesBuilder.h"

namespace game {
namespace {

constexpr float FRUIT_SIDE = 62;
constexpr float LAUNCH_HEIGHT = 170;  // above the board: launched pictures fly towards the card's title

struct Fruit {
    std::string_view color, clip;
};
constexpr Fruit FRUITS[] = {{"red", "matchRed"},       {"blue", "matchBlue"},     {"green", "matchGreen"},
                            {"orange", "matchOrange"}, {"purple", "matchViolet"}, {"yellow", "matchYellow"}};

const Fruit* fruitNamed(std::string_view color) {
    const Fruit* found = std::ranges::find(FRUITS, color, &Fruit::color);
    return found == std::end(FRUITS) ? nullptr : found;
}

std::map<std::string_view, CardScenes::Scene>& scenes() {
    static std::map<std::string_view, CardScenes::Scene> registered;
    return registered;
}

}  // namespace

CardScenes::CardScenes(std::initializer_list<std::pair<const std::string_view, Scene>> more) {
    scenes().insert(more);
}

CardScenes::Scene CardScenes::of(std::string_view cardName) {
    return scenes().at(cardName);
}

void MiniBoard::build() {
    Container::build();
    setName("miniBoard");
    setTouchable(false);
    addChild(TilesBuilder(_size).buildTiles());
    _floor = &add<rt::Container>();
    _floor->setClipRect(area());
    _pictures = &add<rt::Container>();
    _field = &add<ParticleField>();
    _field->run(ParticleField::BOARD);  // the pace for which the particles of boards are designed
    _effects = &add<rt::Container>();
}

rt::Point MiniBoard::centreOf(Cell cell) {
    return rt::Point{float(cell.x), float(cell.y)} * CELL + CELL_CENTRE;
}

rt::Rect MiniBoard::area() const {
    return {0, 0, float(_size.x) * CELL, float(_size.y) * CELL};
}

// ---- pictures ----

rt::Image& MiniBoard::piece(Text texture) {
    auto& image = keep<rt::Image>();
    redraw(image, texture);
    return image;
}

MiniBoard::Pieces MiniBoard::pieces(Text texture, int count) {
    Pieces made;
    while (std::ssize(made) < count) made.push_back(&piece(texture));
    return made;
}

rt::FrameClip& MiniBoard::clip(Text prefix, float fps) {
    auto& made = keep<rt::FrameClip>(Singleton::assetManager().getTextures(prefix), fps);
    made.setLoop(false);
    centerPivot(made);
    return made;
}

void MiniBoard::redraw(rt::Image& image, Text texture) {
    image.setTexture(Singleton::assetManager().getTexture(texture));
    if (fruitNamed(texture)) image.setBox({FRUIT_SIDE, FRUIT_SIDE});
    centerPivot(image);
}

void MiniBoard::redraw(const Pieces& pieces, Text texture) {
    for (rt::Image* piece : pieces) redraw(*piece, texture);
}

void MiniBoard::initPiece(rt::DisplayObject& piece, Cell cell, Shown shown) {
    rt::stopTweens(piece);
    if (!piece.parent()) _pictures->addChild(piece);
    piece.setPosition(centreOf(cell));
    piece.setScale(1);
    piece.setRotation(0);
    piece.setAlpha(shown == Shown::Faded ? 0 : 1);
    piece.setVisible(shown != Shown::No);
}

void MiniBoard::initPieces(const Pieces& pieces, Cells cells, Shown shown) {
    rt::require(pieces.size() == cells.size(), "a scene needs a cell for each piece");
    for (std::size_t i = 0; i < pieces.size(); ++i) initPiece(*pieces[i], cells.begin()[i], shown);
}

void MiniBoard::initBlock(const Pieces& pieces, Cell topLeft, Shown shown) {
    for (int i = 0; i < std::ssize(pieces); ++i) initPiece(*pieces[i], topLeft + Cell{i % 3, i / 3}, shown);
}

void MiniBoard::initExplosion(rt::FrameClip& clip, Cell cell, Shown shown) {
    _effects->addChild(clip);
    initPiece(clip, cell, shown);
    clip.setSize(CELL, CELL);
}

void MiniBoard::hidePieces(const Pieces& pieces) {
    for (rt::Image* piece : pieces) hidePiece(*piece);
}

void MiniBoard::showPieces(const Pieces& pieces) {
    for (rt::Image* piece : pieces) showPiece(*piece);
}

// ---- moves ----

rt::Tween& MiniBoard::move(rt::DisplayObject& piece, Cell by) {
    return tween(piece, _transitionSpeed).position(piece.position() + centreOf(by) - CELL_CENTRE);
}

rt::Tween& MiniBoard::swap(rt::DisplayObject& first, rt::DisplayObject& second) {
    tween(first, _transitionSpeed).position(second.position());
    return tween(second, _transitionSpeed).position(first.position());
}

rt::Tween& MiniBoard::fall(const Pieces& pieces, int rows) {
    rt::Tween* last = nullptr;
    for (rt::Image* piece : pieces) last = &move(*piece, {0, rows}).alpha(1);
    return *last;
}

rt::Tween& MiniBoard::launch(rt::DisplayObject& piece, const rt::DisplayObject& from, Cell to,
                             double seconds) {
    showPiece(piece);
    piece.setPosition(from.position());
    tween(piece, seconds / 2).scale(1.75f);
    tween(piece, seconds / 2).delay(seconds / 2).scale(1);
    const rt::Point above{area().center().x, -LAUNCH_HEIGHT};
    return tween(piece, seconds).along(rt::Path::bezier({from.position(), above, centreOf(to)}));
}

rt::Until MiniBoard::revealAnimation(rt::FrameClip& clip) {
    showPiece(clip);
    clip.stop();
    clip.play();
    return {scope(), clip, rt::COMPLETE};
}

void MiniBoard::removeAnimation(rt::FrameClip& clip) {
    clip.stop();
    clip.removeFromParent();
}

// ---- effects ----

void MiniBoard::match(const Pieces& pieces, Text color) {
    hidePieces(pieces);
    for (const rt::Image* piece : pieces) explodePiece(*piece, color);
}

// Only fruit has a splash of juice.
void MiniBoard::explodePiece(const rt::DisplayObject& piece, Text color) {
    playParticles(piece, {rt::Name::of(std::string("matchBurst_").append(color))});
    if (const Fruit* fruit = fruitNamed(color)) playOnce(fruit->clip, 24, piece.position(), 2);
}

void MiniBoard::playParticles(rt::Point at, PresetKeys keys, double delay) {
    Singleton::particleEffects().executePresetEffects(*_field, at, keys, delay);
}

void MiniBoard::addEmitter(rt::Name key, rt::Point at) {
    const rt::Ref<ParticleEmitter> emitter = Singleton::particleEffects().getPresetEmitter(key);
    if (!emitter) return;
    emitter->jumpTo(at);
    _field->addEmitter(emitter);
    _emitters[key] = emitter;
}

void MiniBoard::addEmitters(PresetKeys keys, rt::Point at) {
    for (const rt::Name key : keys) addEmitter(key, at);
}

void MiniBoard::removeEmitter(rt::Name key) {
    if (const auto added = _emitters.extract(key)) _field->removeEmitter(*added.mapped());
}

void MiniBoard::removeEmitters(PresetKeys keys) {
    for (const rt::Name key : keys) removeEmitter(key);
}

rt::FrameClip& MiniBoard::playOnce(Text prefix, float fps, rt::Point at, float scale) {
    rt::FrameClip& clip = _effects->addChild(clipOf(prefix, fps));
    centerPivot(clip);
    clip.setPosition(at);
    clip.setScale(scale);
    clip.setLoop(false);
    clip.play();
    once(clip, rt::COMPLETE, removalOf(clip));
    return clip;
}

void MiniBoard::showDoubled(const rt::DisplayObject& piece) {
    const rt::TextFormat format{.font = FontsManager::getFontNameByLanguage(Fonts::rizuz_header),
                                .size = 55,
                                .outlines = {{0x2a1050, 5.5f}}};
    auto& text = _effects->add<rt::TextField>(200.f, 200.f, "x2", format);
    centerPivot(text);
    text.setPosition(piece.position());
    text.setScale(0.25f);
    tween(text, 0.75).scale(1).ease(rt::ease::BackOut);
    tween(text, 0.25).delay(0.75).alpha(0).y(text.y() - CELL).then(removalOf(text));
}

}  // namespace game
