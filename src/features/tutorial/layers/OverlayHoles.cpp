#include "features/tutorial/layers/OverlayHoles.h"

#include "board/session/GameController.h"
#include "features/tutorial/layers/OverlayType.h"
#include "features/tutorial/layers/StageTargets.h"
#include "features/tutorial/layers/UINarrationManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/DisplayObjectLocatorUtil.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/BuildConfig.h"
#include "services/Singleton.h"
#include "ui/boardview/AbstractGameView.h"
#include "ui/boardview/BoardGeometry.h"

namespace game {
namespace {

using hole::Rectangle;
using rt::Rect, rt::Value;
using StageTargets::boxAtOriginOf, StageTargets::named;
using Type = OverlayType;

constexpr float PORTAL_HEIGHT = 40;

const Board& board() {
    return Singleton::gameController().board();
}

const GameObject* pieceAt(const Value& position) {
    const std::optional<Cell> cell = Cell::parse(position.text());
    return cell ? board().getObject(*cell) : nullptr;
}

bool holds(const Value& list, const Value& entry) {
    return std::ranges::count(list.elements(), entry) > 0;
}

Rect moved(Rect area, rt::Point by) {
    return {area.x + by.x, area.y + by.y, area.width, area.height};
}

Rectangle manualHole(const Value& placement, bool clickable) {
    const auto box = rt::make<rt::Quad>(placement["width"].toFloat(), placement["height"].toFloat());
    UINarrationManager::position(*box, placement);
    const Rect area{box->x(), box->y(), box->width(), box->height()};
    return Rectangle(area.inflated(placement["margin"].toFloat()), clickable);
}

// The object itself if it is an image, or else the first image in it, as for a button.
const rt::Image* faceOf(const rt::DisplayObject& object) {
    if (const auto* image = dynamic_cast<const rt::Image*>(&object)) return image;
    if (const auto* container = dynamic_cast<const rt::Container*>(&object))
        for (const auto& child : container->children())
            if (const rt::Image* face = faceOf(*child)) return face;
    return nullptr;
}

std::optional<hole::Hole> imageHoleOf(std::string_view name) {
    const rt::DisplayObject* object = named(name);
    const rt::Image* face = object ? faceOf(*object) : nullptr;
    if (!face) return {};
    const auto image = rt::make<rt::Image>(face->texture());
    image->setPosition(face->localToGlobal());
    image->movePivot(image->localBounds().center());
    return image;
}

}  // namespace

// ---- what is uncovered ----

void OverlayHoles::populateBoardObjects(const List& cords, const List& nc, const List& hand) {
    for (const Value& position : cords.elements()) {
        const std::optional<Cell> cell = Cell::parse(position.text());
        if (const GameObject* piece = pieceAt(position))
            _entries.push_back(
                {.kind = Kind::Piece, .clickable = !holds(nc, position), .piece = piece->id()});
        else if (cell && options.highlight)
            _entries.push_back({.kind = Kind::EmptyCell, .cell = *cell});
    }
    for (const Value& position : hand.elements())
        if (const GameObject* piece = pieceAt(position)) _handPieces.push_back(piece->id());
    if (options.useGlow) _glowCells = cords;
}

void OverlayHoles::populateBoosters(const List& boosters, const List& nc, const List& hand) {
    for (std::size_t i = 0; i < boosters.size(); ++i) {
        _entries.push_back({Kind::Booster, !holds(nc, boosters[i]), boosters[i].toString()});
        if (i < hand.size()) _boosterHands.push_back(hand[i].toString());
    }
}

void OverlayHoles::populateCombinedObjects(const List& cords, const List& nc, const List& hand) {
    List cells, boosters;
    for (const Value& entry : cords.elements())
        (entry.text().find("boost") == std::string_view::npos ? cells : boosters).add(entry);
    populateBoardObjects(cells, nc, hand);
    populateBoosters(boosters, nc, hand);
}

void OverlayHoles::populateCustomer(const List& data) {
    if (data.size() != 1) return;
    _entries.push_back({.kind = Kind::Customer, .name = "customer_" + std::to_string(data[0].toInt())});
}

void OverlayHoles::populateButtons(const Value& param) {
    for (const Value& name : param["objects"].elements())
        _entries.push_back({.kind = Kind::Named,
                            .clickable = !holds(param["not_clickable"], name),
                            .name = name.toString(),
                            .half = param["half"].toBool()});
}

void OverlayHoles::populatePortals() {
    for (const auto& [name, kind] : {std::pair(Type::PORTAL_INLET, Kind::PortalInlet),
                                     std::pair(Type::PORTAL_OUTLET, Kind::PortalOutlet)})
        for (const rt::DisplayObject* object :
             rt::DisplayObjectLocatorUtil::findChildrenByName(nullptr, name))
            if (const auto* portal = dynamic_cast<const GameSprite*>(object))
                _entries.push_back({.kind = kind, .cell = portal->model().cell});
}

void OverlayHoles::populateManualHole(const Value& data) {
    _entries.push_back(
        {.kind = Kind::Manual, .clickable = !data["not_clickable"].toBool(), .placement = data});
}

void OverlayHoles::populateSettingsHole() {
    populateManualHole(Value::object({{"position", "bottomRight"}, {"width", 100}, {"height", 100}}));
}

void OverlayHoles::clear() {
    _entries.clear();
    _handPieces.clear();
    _boosterHands.clear();
    _glowCells = {};
    options.type.clear();
}

bool OverlayHoles::isOpen(Cell cell) const {
    return std::ranges::any_of(_entries, [cell](const Entry& entry) {
        const GameObject* piece = entry.kind == Kind::Piece ? board().find(entry.piece) : nullptr;
        return piece && entry.clickable && piece->cell() == cell;
    });
}

std::vector<Cell> OverlayHoles::handCells() const {
    std::vector<Cell> cells;
    for (const ObjectId id : _handPieces)
        if (const GameObject* piece = board().find(id)) cells.push_back(piece->cell());
    return cells;
}

std::vector<std::string> OverlayHoles::missingTargets() const {
    std::vector<std::string> names;
    for (const Entry& entry : _entries) {
        const rt::DisplayObject* object = named(entry.name);
        if (!entry.name.empty() && (!object || !StageTargets::isInSight(*object)))
            names.push_back(entry.name);
    }
    return names;
}

// ---- the holes on the stage ----

hole::Holes OverlayHoles::generateHoles(Boosters boosters) const {
    hole::Holes holes;
    for (const Entry& entry : _entries) {
        if (entry.kind == Kind::Booster && boosters == Boosters::Ignored) continue;
        if (const auto hole = holeOf(entry)) holes.push_back(*hole);
    }
    if (const auto hole = holeOfTheScreen()) holes.push_back(*hole);

    if (!Singleton::buildConfig().LEVEL_MAP_DEV_MODE_BUTTON ||
        std::ranges::count(_entries, Kind::Named, &Entry::kind) == 0)
        return holes;
    if (const rt::DisplayObject* button = named("dev_map_button"); button && button->visible())
        holes.push_back(Rectangle(boxAtOriginOf(*button).inflated(5), options.highlight));
    return holes;
}

std::optional<Rectangle> OverlayHoles::holeOf(const Entry& entry) const {
    if (entry.kind == Kind::Manual) return manualHole(entry.placement, entry.clickable);
    if (entry.name.empty()) return holeOverBoard(entry);

    const rt::DisplayObject* object = named(entry.name);
    if (!object || !StageTargets::isInSight(*object)) return {};
    Rect box = boxAtOriginOf(*object);
    if (entry.kind == Kind::Booster) return Rectangle(object->globalBounds().inflated(6), entry.clickable);
    if (entry.kind == Kind::Customer)
        return Rectangle({box.x - box.width / 2 - 40, box.y - box.height, box.width, box.height + 80},
                         options.highlight);

    box = moved(Rect::of(box.size()), StageTargets::anchorOf(*object, options.shift));
    if (entry.half) box = moved(box, {-box.width / 2, -box.height / 2});
    return Rectangle(box.inflated(5), entry.clickable, !options.highlight);
}

std::optional<Rectangle> OverlayHoles::holeOverBoard(const Entry& entry) const {
    const AbstractGameView* view = StageTargets::boardView();
    if (!view) return {};
    Cell cell = entry.cell;
    Rect area{0, 0, CELL, CELL};
    if (entry.kind == Kind::PortalInlet) area = {0, CELL, CELL, PORTAL_HEIGHT};
    if (entry.kind == Kind::PortalOutlet) area = {0, -PORTAL_HEIGHT, CELL, PORTAL_HEIGHT};
    if (entry.kind == Kind::Piece) {
        const GameObject* piece = board().find(entry.piece);
        if (!piece) return {};
        using namespace GameObjectType;
        cell = piece->cell();
        if (piece->type() == MAGNET || piece->type() == RAINBOW || piece->type() == DOUBLE_RAINBOW)
            area = moved(area, {5.5f, -5});
    }
    return Rectangle(StageTargets::cellToStage(*view, cell).apply(area), entry.clickable,
                     !options.highlight || entry.kind == Kind::EmptyCell);
}

std::optional<hole::Hole> OverlayHoles::holeOfTheScreen() const {
    const auto around = [](std::string_view name, rt::Point margin, bool clickable,
                           rt::Point shift = {}) -> std::optional<hole::Hole> {
        const rt::DisplayObject* object = named(name);
        if (!object) return {};
        const Rect box = moved(object->globalBounds(), shift - margin);
        return Rectangle({box.x, box.y, box.width + 2 * margin.x, box.height + 2 * margin.y}, clickable);
    };
    const std::string& type = options.type;
    if (type == Type::SCORE_ELEMENT) return imageHoleOf("score_element_background");
    if (type == Type::LEVEL_START_POPUP) return imageHoleOf("play_level_button");
    if (type == Type::LEVEL_COMPLETE_POPUP) return imageHoleOf("level_complete_button_left");
    if (type == Type::BOSS_METER) return around("bossMeter", {15, 10}, options.highlight);
    if (type == Type::ROUND_BELL) return around("_bellImage", {5, 5}, options.highlight);
    if (type == Type::SPEECH_BUBBLE_1) return around("speechBubble_1", {20, 20}, true, options.shift);
    if (type == Type::SPEECH_BUBBLE_2)
        return around("speechBubble_2", {20, 20}, options.highlight, options.shift);

    const rt::DisplayObject* counter = type == Type::ABOVE_COUNTER ? named("qz_counter") : nullptr;
    if (!counter) return {};
    return Rectangle({0, 0, rt::runtime().stage().stageWidth(), counter->localToGlobal().y + 16},
                     options.highlight);
}

}  // namespace game
