#include "ui/boardview/sprites/SpanningSprites.h"

#include "board/pieces/components/CollectionTargetComponent.h"
#include "board/pieces/managers/ObjectSpinnerManager.h"
#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "ui/boardview/BoardGeometry.h"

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

}  // namespace

// A long one is drawn upright, and laid on its side where it is wide.
void CollectTargetSprite::setSprite(rt::Container& into) const {
    const GameObject* target = board().find(model().id);
    const Cell size = target ? CollectionTargetComponent::sizeOf(*target) : Cell{1, 1};
    rt::Image& image = addPicture(into, size.x == size.y ? model().textureName() : namedTexture("rectangle"));
    spanCells(image, size);
    if (size.x <= size.y) return;
    image.setSize(float(size.y) * CELL, float(size.x) * CELL);
    image.setRotation(QUARTER_TURN);
}

void Blocker2x2Sprite::setSprite(rt::Container& into) const {
    constexpr int MOST_STATES = 3;
    if (model().data.asInt() <= 0) return;
    const int state = std::clamp(model().layerCount - 1, 0, MOST_STATES);
    spanCells(addPicture(into, model().definition->textureName(state)), {2, 2});
}

void ColorPieSprite::setSprite(rt::Container& into) const {
    MatchSprite::setSprite(into);
    for (const Color color : ColorConfig::MATCH_COLORS)
        if (model().variant >> int(color) & 1) addPicture(into, namedTexture(rt::Name::of(nameOf(color))));
}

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
}

void ObjectSpinnerSprite::showWork() {
    rt::DisplayObject* turntable = find("turntable");
    turntable->setRotation(-0.12f * turntable->scaleX());
    tween(*turntable, 0.5).rotation(0).ease(rt::ease::ElasticOut);
}

void ThinWallSprite::setSprite(rt::Container& into) const {
    const GameObject* wall = board().find(model().id);
    if (!wall || (wall->is(GameObjectType::VINE_PATH) && !inEditor())) return;
    for (const Direction side : SIDES) {
        if (!wall->hasWallOn(side)) continue;
        const Cell step = Cell{}.towards(side);
        rt::Image& railing = addPicture(into, model().definition->textureName(0), CELL);
        railing.setPosition(CELL_CENTRE + rt::Point{float(step.x), float(-step.y)} * HALF_CELL);
        railing.setRotation(step.x == 0 ? 0 : QUARTER_TURN);
    }
}

// The drawings come in from the left; the bent one leaves at the bottom.
void DirectionalGameObjectSprite::setSprite(rt::Container& into) const {
    const Direction leaving = directionNamed(model().data.asName()), arriving = arrivingDirection(leaving);
    const bool bent = arriving != leaving;
    rt::Image& image = addPicture(into, bent ? namedTexture("corner") : model().textureName(), CELL);
    image.setRotation(angleOf(arriving));
    if (bent && turnedClockwise(arriving) != leaving) image.setScaleY(-image.scaleY());
}

Direction DirectionalGameObjectSprite::arrivingDirection(Direction leaving) const {
    for (const Direction arriving :
         {leaving, turnedClockwise(leaving), getOpposite(turnedClockwise(leaving))}) {
        const GameObject* before =
            board().getObject(model().cell.towards(getOpposite(arriving)), TRACK_LAYER);
        if (before && before->is(model().type()) && directionOf(before) == arriving) return arriving;
    }
    return leaving;
}

void WrapSprite::setSprite(rt::Container& into) const {
    const Direction direction = directionOf(board().getObject(model().cell, TRACK_LAYER));
    addPicture(into, model().textureName(), CELL).setRotation(angleOf(direction));
}

// In the drawings a head is joined at its top, a tail at its bottom, a body left and right or left and below.
void SnailSprite::setSprite(rt::Container& into) const {
    const auto joined = [this](Direction side) { return (model().variant & bitOf(side)) != 0; };
    const auto draw = [&](rt::Name texture, Direction drawnAt, Direction joinedAt) {
        addPicture(into, texture, CELL).setRotation(angleOf(joinedAt) - angleOf(drawnAt));
    };
    const rt::Name plain = model().definition->textureName(0);
    const auto first = std::ranges::find_if(SIDES, joined);
    if (first == SIDES.end()) return draw(namedTexture("single"), Direction::N, Direction::N);
    if (model().type() == GameObjectType::SNAIL_HEAD) return draw(plain, Direction::N, *first);
    if (model().type() == GameObjectType::SNAIL_TAIL) return draw(plain, Direction::S, *first);
    for (const Direction side : SIDES)
        if (joined(side) && joined(turnedClockwise(side)))
            return draw(model().definition->textureName(2), Direction::S, side);
    draw(plain, Direction::W, *first);
}

}  // namespace game
