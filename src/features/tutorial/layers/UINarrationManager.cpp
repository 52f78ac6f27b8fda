#include "features/tutorial/layers/UINarrationManager.h"

#include "board/session/Board.h"
#include "features/tutorial/layers/NarrationElements.h"
#include "features/tutorial/layers/StageTargets.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/ServicesManager.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/PlatformUtil.h"
#include "ui/boardview/AbstractGameView.h"

namespace game {
namespace {

using rt::Point, rt::Value;

// The share of the free space that each "position" leaves to the left of the object, and above it.
constexpr std::pair<std::string_view, Point> ANCHORS[] = {
    {"topLeft", {0, 0}},       {"topCenter", {0.5f, 0}},       {"topRight", {1, 0}},
    {"middleLeft", {0, 0.5f}}, {"middleCenter", {0.5f, 0.5f}}, {"middleRight", {1, 0.5f}},
    {"bottomLeft", {0, 1}},    {"bottomCenter", {0.5f, 1}},    {"bottomRight", {1, 1}},
};

rt::Stage& stage() {
    return rt::runtime().stage();
}

// The key for the current orientation: "offsetX" becomes "PoffsetX" or "LoffsetX".
std::string oriented(std::string_view key) {
    return std::string(stage().stageHeight() > stage().stageWidth() ? "P" : "L").append(key);
}

Point offsetOf(const Value& data) {
    return Point{data["offsetX"].toFloat(), data["offsetY"].toFloat()} * StageTargets::designScale() +
           Point{data[oriented("offsetX")].toFloat(), data[oriented("offsetY")].toFloat()};
}

std::optional<Point> originOf(std::string_view cellOrName) {
    if (const std::optional<Cell> cell = Cell::parse(cellOrName)) {
        const AbstractGameView* view = StageTargets::boardView();
        if (!view || !view->spriteAt(*cell)) return {};
        return StageTargets::cellToStage(*view, *cell).apply(Point());
    }
    const rt::DisplayObject* object = StageTargets::named(cellOrName);
    return object ? std::optional(object->localToGlobal()) : std::nullopt;
}

void place(rt::DisplayObject& object, const Value& data, rt::Size room) {
    if (const float degrees = data[oriented("rotation")].toFloat(); degrees != 0) {
        object.alignPivot();
        object.setRotation(rt::radians(degrees));
    }
    const Value& written = data["position"];
    const std::string_view where = written.isArray() ? written[written.size() - 1].text() : written.text();
    const auto anchor = std::ranges::find(ANCHORS, where, &std::pair<std::string_view, Point>::first);
    if (anchor != std::end(ANCHORS)) {
        const Point share = anchor->second;
        object.setPosition(share.x * (room.width - object.width()),
                           share.y == 0 ? PlatformUtil::notchHeight()
                                        : share.y * (room.height - object.height()));
    } else if (where == "fixed") {
        object.setPosition(data["x"].toFloat(), data["y"].toFloat());
    } else {
        object.setPosition(originOf(where).value_or(object.position()));
    }
    object.setPosition(object.position() + offsetOf(data));
}

// If only one of "from" and "to" is given, the arrow is placed on that object.
void placeArrow(rt::DisplayObject& arrow, const Value& data) {
    if (!data.has("from") && !data.has("to")) return place(arrow, data, stage().size());
    const rt::DisplayObject* from = StageTargets::named(data[data.has("from") ? "from" : "to"].text());
    const rt::DisplayObject* to = StageTargets::named(data[data.has("to") ? "to" : "from"].text());
    if (!from || !to) return;
    const Point start = from->globalBounds().center(), end = to->globalBounds().center();
    arrow.alignPivot();
    arrow.setPosition(rt::lerp(start, end, 0.5f) + offsetOf(data));
    arrow.setRotation((end - start).angle());
}

template <class Element> rt::Ref<rt::DisplayObject> makeElement(const Value& data) {
    return rt::make<Element>(data);
}

void drop(rt::Ref<rt::DisplayObject>& element) {
    if (element) std::exchange(element, nullptr)->dispose();
}

}  // namespace

UINarrationManager& Singleton::narrationManager() {
    return service<UINarrationManager>();
}

void UINarrationManager::build() {
    using namespace NotificationType;
    Object::build();
    _container = rt::make<UINarrationContainer>();
    GameCommandDispatcher& commands = Singleton::gameCommandDispatcher();
    const auto offer = [&](rt::Name add, rt::Name remove, Factory make, Parent parent) {
        on(commands, GameCommandEvent{add}, [this, make, parent](const GameCommand& command) {
            _records.push_back({make, command.param, parent, nullptr});
        });
        on(commands, GameCommandEvent{remove},
           [this](const GameCommand& command) { this->remove(command.param["id"]); });
    };
    offer(ADD_BALLOON.name, REMOVE_BALLOON.name, makeElement<UIBalloon>, Parent::Container);
    offer(ADD_CHARACTER.name, REMOVE_CHARACTER.name, makeElement<UICharacter>, Parent::Container);
    offer(ADD_BUTTON.name, REMOVE_BUTTON.name, makeElement<UIButton>, Parent::Container);
    offer(ADD_ARROW.name, REMOVE_ARROW.name, makeElement<UIArrow>, Parent::Stage);

    on(commands, GameCommandEvent{SHOW_NARRATION.name}, [this](const GameCommand& command) {
        _containerData = command.param;
        invalidate();
    });
    on(commands, GameCommandEvent{HIDE_NARRATION.name}, [this] {
        reset();
        invalidate();
    });
    on(bus(), SCREEN_INVALIDATED, [this] { invalidate(); });
}

void UINarrationManager::ending() {
    reset();
    _container->dispose();
}

void UINarrationManager::position(rt::DisplayObject& object, const Value& data,
                                  const rt::DisplayObject* container) {
    place(object, data, container ? container->bounds().size() : stage().size());
}

void UINarrationManager::invalidate() {
    _container->removeFromParent();
    for (Record& record : _records) drop(record.element);
    if (_containerData) showContainer();

    // "showNarration" may give the container no size. It is then a single point, and "topCenter" puts the
    // middle of the element's top edge there.
    const bool hasBacking = _container->numChildren() > 0;
    for (Record& record : _records) {
        record.element = record.make(record.data);
        if (record.parent == Parent::Stage) {
            placeArrow(*record.element, record.data);
            stage().addChild(record.element);
        } else {
            place(*record.element, record.data, hasBacking ? _container->bounds().size() : rt::Size());
            _container->addChild(record.element);
        }
    }
}

void UINarrationManager::showContainer() {
    _container->removeChildren();
    _container->setMatrix({});
    const rt::Size size{(*_containerData)["width"].toFloat(), (*_containerData)["height"].toFloat()};
    if (size != rt::Size()) _container->add<rt::Quad>(size.width, size.height).setAlpha(0);
    position(*_container, *_containerData);
    stage().addChild(_container);
}

void UINarrationManager::bringToFront() {
    if (_container->parent()) stage().addChild(_container);
    for (const Record& record : _records)
        if (record.element && record.parent == Parent::Stage) stage().addChild(record.element);
}

void UINarrationManager::remove(const Value& id) {
    std::erase_if(_records, [&](Record& record) {
        if (record.data["id"].toString() != id.toString()) return false;
        drop(record.element);
        return true;
    });
}

void UINarrationManager::reset() {
    for (Record& record : _records) drop(record.element);
    _records.clear();
    _container->removeChildren();
    _containerData.reset();
}

}  // namespace game
