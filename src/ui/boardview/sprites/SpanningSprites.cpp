#include "ui/boardview/sprites/SpanningSprites.h"

#include "board/pieces/components/CollectionTargetComponent.h"
#include "board/pieces/managers/ObjectSpinnerManager.h"
#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/SlicedImages.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

constexpr float QUARTER_TURN = rt::PI / 2;
constexpr int TRACK_LAYER = GameObjectType::getLayerIdFromType(GameObjectType::CONVEYOR_BELT);

void spanCells(rt::Image& image, Cell size) {
    image.setSize(float(size.x) * CELL, float(size.y) * CELL);
    image.setPosition(float(size.x) * HALF_CELL, float(size.y) * HALF_CELL);
}

Direction directionOf(const GameObject* track) {
    return track ? directionNamed(track->data().asName()) : Direction::NONE;
}

Direction turnedClockwise(Direction side) {
    using enum Direction;
    return side == N ? E : side == E ? S : side == S ? W : N;
}

// The picture is an upright bar, so it is turned for the top and the bottom of the cell.
void placeOnSide(rt::Image& bar, PieceData side) {
    const Cell step = Cell{}.towards(directionNamed(side.asName()));
    bar.alignPivot();
    bar.setPosition(CELL_CENTRE + rt::Point{float(step.x), float(-step.y)} * HALF_CELL);
    bar.setRotation(step.x == 0 ? QUARTER_TURN : 0);
}

}  // namespace

// ---- buried things ----

Cell CollectTargetSprite::size() const {
    const Cell size = CollectionTargetComponent::sizeOf(model().data);
    return {std::max(size.x, 1), std::max(size.y, 1)};
}

std::string CollectTargetSprite::shapeSuffix() const {
    const int cells = size().x * size().y, root = int(std::lround(std::sqrt(cells)));
    return root * root == cells ? "_square" : "_rectangle";
}

// A suitcase (COLLECT_TARGET) has a drawing for each shape. In levels whose first customer is Quillon,
// `modeSkin` is 1, and suitcases have another set of drawings.
std::string CollectTargetSprite::getTextureNameFromData() const {
    if (model().type() != GameObjectType::COLLECT_TARGET) return model().textureName().text();
    return (board().modeSkin == 1 ? "target_gut" : "target") + shapeSuffix();
}

// Long targets are drawn upright. For a wide one the drawing is rotated.
rt::Image& CollectTargetSprite::createImage(rt::Container& into, std::string_view textureName) const {
    rt::Image& image = addPicture(into, textureName);
    spanCells(image, size());
    if (size().x <= size().y) return image;
    image.setSize(float(size().y) * CELL, float(size().x) * CELL);
    image.setRotation(QUARTER_TURN);
    return image;
}

void CollectTargetSprite::setSprite(rt::Container& into) const {
    createImage(into, getTextureNameFromData());
}

bool CollectTargetSprite::drawFront(rt::Container& into) const {
    auto& shimmer = into.add<rt::Container>();
    setSprite(shimmer);
    shimmer.setAlpha(0.28f);
    into.add<rt::NineSlice>(Singleton::assetManager().getTexture("buried_outline"))
        .setSize(float(size().x) * CELL, float(size().y) * CELL);
    return true;
}

void CollectTargetSprite::startIdling(rt::Container& pictures) {
    if (board().modeSkin != 1) return;
    rt::DisplayObject& image = pictures.childAt(0);
    tween(image, randomBetween(0.5f, 1))
        .delay(randomBetween(0, 3))
        .scale(image.scaleX() * 0.98f, image.scaleY() * 0.98f)
        .ease(rt::ease::Linear)
        .endless()
        .yoyo();
}

// The arrows are rotated with the drawing, so a wide target needs the arrows for the other direction.
void RocketPopSprite::setSprite(rt::Container& into) const {
    CollectTargetSprite::setSprite(into);
    for (const PieceData direction : model().data["direction"].items()) {
        BreakType shape = breakTypeNamed(direction.asName());
        const bool isLine = shape == BreakType::ROW || shape == BreakType::COLUMN;
        if (isLine && size().x > size().y)
            shape = shape == BreakType::ROW ? BreakType::COLUMN : BreakType::ROW;
        if (isLine || shape == BreakType::X)
            createImage(into, "target" + shapeSuffix() + '_' + nameOf(shape).text());
    }
}

// If there is no drawing for this size, the drawing for one cell is stretched.
void KRZDSprite::setSprite(rt::Container& into) const {
    const std::string plain(model().textureName()), ofSize = plain + model().data.asName().text();
    const bool isDrawn = bool(Singleton::assetManager().getTexture(ofSize, IfMissing::Nothing));
    spanCells(addPicture(into, isDrawn ? ofSize : plain), size());
}

// ---- the spinner ----

void ObjectSpinnerSprite::setSprite(rt::Container& into) const {
    const int size = ObjectSpinnerManager::sizeOf(model().data);
    const float half = float(size) * HALF_CELL;
    auto& turntable = into.add<rt::Container>();
    turntable.setName("turntable");
    turntable.setPosition(half, half);
    if (!ObjectSpinnerManager::turnsClockwise(model().data)) turntable.setScaleX(-1);

    for (int side = 0; side < 4; ++side) {
        auto& quarter = turntable.add<rt::Container>();
        quarter.setRotation(float(side) * QUARTER_TURN);
        for (int ring = 0; ring < size / 2; ++ring)
            for (int along = ring; along < size - 1 - ring; ++along)
                addPicture(quarter, namedTexture(along == ring ? rt::Name("corner") : rt::Name("segment")),
                           CELL)
                    .setPosition(rt::Point{float(along), float(ring)} * CELL + CELL_CENTRE -
                                 rt::Point{half, half});
    }
    if (size % 2 != 0) addPicture(turntable, model().textureName(), CELL).setPosition({});
    const auto addToHub = [&](std::string_view texture) -> rt::Image& {
        rt::Image& image = turntable.addChild(centredImage(texture));
        image.setName(texture);
        return image;
    };
    addToHub("spinner").setSize(2 * half, 2 * half);
    addToHub("spinner_off");
    addToHub("spinner_on").setVisible(false);
}

// An anticlockwise turntable needs no other angle: setSprite mirrors it, which also reverses its rotation.
void ObjectSpinnerSprite::spin() {
    setLight(true);
    tween(*find("spinner"), 0.3).delay(0.1).by(rt::Property::Rotation, QUARTER_TURN);
    after(0.5, [this] { resetLight(); });
}

void ObjectSpinnerSprite::setLight(bool on) {
    find("spinner_on")->setVisible(on);
    find("spinner_off")->setVisible(!on);
}

// ---- on the edges ----

void ThinWallSprite::setSprite(rt::Container& into) const {
    for (const PieceData side : model().data.items())
        placeOnSide(addPicture(into, model().textureName(), CELL), side);
}

void VineSprite::setSprite(rt::Container& into) const {
    const bool grown = model().type() == GameObjectType::VINE;
    if (!grown && !inEditor()) return;
    for (const PieceData side : model().data["direction"].items()) {
        rt::FrameClip& clip = into.addChild(clipOf("vine_00", 30));
        clip.setLoop(false);
        clip.setCurrentFrame(clip.numFrames() - 1);
        clip.setAlpha(grown ? 1 : 0.7f);
        placeOnSide(clip, side);
        tintInEditor(clip, model().color == Color::YELLOW ? 0.9f : 0.8f);
    }
}

void VineSprite::startIdling(rt::Container& pictures) {
    for (const auto& child : pictures.children()) {
        auto& clip = static_cast<rt::FrameClip&>(*child);
        clip.stop();
        clip.play();
    }
}

// ---- tracks ----

void DirectionalGameObjectSprite::setSprite(rt::Container& into) const {
    addStretch(into, "");
}

// In the drawings, pieces enter from the left. In the bent drawing, they leave at the bottom.
rt::Image& DirectionalGameObjectSprite::addStretch(rt::Container& into, std::string_view suffix) const {
    const Direction leaving = directionNamed(model().data.asName()), fed = fedFrom(model().cell);
    const Direction arriving = fed == Direction::NONE ? leaving : fed;
    const bool bent = arriving != leaving;
    const rt::Name texture = bent ? namedTexture("corner") : model().textureName();
    rt::Image& image = addPicture(into, std::string(texture).append(suffix), CELL);
    image.setRotation(angleOf(arriving));
    if (bent && turnedClockwise(arriving) != leaving) image.setScaleY(-image.scaleY());
    return image;
}

void DirectionalGameObjectSprite::startIdling(rt::Container& pictures) {
    if (model().type() != GameObjectType::PATH_CHASE) return;
    rt::Image& glow = addStretch(pictures, "_glow");
    glow.setName(ORNAMENT);
    glow.setAlpha(0);
    tween(glow, 0.6).delay(0.1 * tilesUpstream()).alpha(1).ease(rt::ease::Linear).endless().yoyo();
}

// If several tiles lead into this one, the tile straight behind it has priority, then the left or upper one.
Direction DirectionalGameObjectSprite::fedFrom(Cell cell) const {
    using enum Direction;
    const Direction leaving = directionOf(board().getObject(cell, TRACK_LAYER));
    const bool upright = leaving == N || leaving == S;
    for (const Direction arriving : {leaving, upright ? E : S, upright ? W : N}) {
        const GameObject* before = board().getObject(cell.towards(getOpposite(arriving)), TRACK_LAYER);
        if (before && before->is(model().type()) && directionOf(before) == arriving) return arriving;
    }
    return NONE;
}

int DirectionalGameObjectSprite::tilesUpstream() const {
    int tiles = 0;
    for (Cell cell = model().cell; tiles < MAX_CELLS && fedFrom(cell) != Direction::NONE; ++tiles)
        cell = cell.towards(getOpposite(fedFrom(cell)));
    return tiles;
}

void WrapSprite::setSprite(rt::Container& into) const {
    const Direction direction = directionOf(board().getObject(model().cell, TRACK_LAYER));
    addPicture(into, model().textureName(), CELL).setRotation(angleOf(direction));
}

// ---- the snail ----

// The head looks down in the drawings.
void SnailHeadSprite::setSprite(rt::Container& into) const {
    rt::Image& head =
        addPicture(into, model().variant ? model().definition->textureName(0) : namedTexture("single"), CELL);
    if (model().facing != Direction::NONE) head.setRotation(angleOf(model().facing) - angleOf(Direction::S));
}

// In the drawings, the tail is joined at its bottom, and the body at its left and right, or left and bottom.
void SnailBodySprite::setSprite(rt::Container& into) const {
    const auto joined = [this](Direction side) { return (model().variant & bitOf(side)) != 0; };
    const auto draw = [&](rt::Name texture, Direction drawnAt, Direction joinedAt) {
        addPicture(into, texture, CELL).setRotation(angleOf(joinedAt) - angleOf(drawnAt));
    };
    const rt::Name plain = model().definition->textureName(0);
    const auto first = std::ranges::find_if(SIDES, joined);
    if (first == SIDES.end()) return draw(plain, Direction::N, Direction::N);
    if (model().type() == GameObjectType::SNAIL_TAIL) return draw(plain, Direction::S, *first);
    for (const Direction side : SIDES)
        if (joined(side) && joined(turnedClockwise(side)))
            return draw(model().definition->textureName(2), Direction::S, side);
    draw(plain, Direction::W, *first);
}

}  // namespace game
