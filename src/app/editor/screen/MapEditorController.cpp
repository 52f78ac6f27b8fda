#include "app/editor/screen/MapEditorController.h"

#include "features/level/round/BoardService.h"
#include "ui/boardview/gesture/GestureManager.h"

namespace game {
namespace {

constexpr float DRAG_STEP = 20;  // a quick drag is followed in steps, so that it misses no cell

}  // namespace

MapEditorController::MapEditorController(rt::Container& container)
    : _board(rt::make<EditorBoard>(BoardService::instance().config())),
      _view(&container.add<EditorGameView>(*_board)), _gestures(rt::make<GestureManager>(*_view)) {}

MapEditorController::~MapEditorController() = default;

void MapEditorController::build() {
    _gestures->addGestureRecognizer(rt::make<TapGestureRecognizer>());
    _gestures->addGestureRecognizer(rt::make<DragGestureRecognizer>());
    on(*_gestures, GestureEvent::DRAG, [this](const GestureEvent& drag) { onDrag(drag); });
    on(*_gestures, GestureEvent::TAP, [this](const GestureEvent& tap) {
        // A click usually moves the mouse a little, and that drag has already painted the cell.
        const Cell cell = _view->cellAtGlobal(tap.endPoint);
        if (cell != _previousDragCell && canPaint()) _board->setObject(brush, cell);
    });
    on(*_view, rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase != rt::TouchPhase::Began) return;
        _previousDragCell.reset();
        _previousDragPoint.reset();
    });
}

bool MapEditorController::canPaint() const {
    if (brush.type != "thin_wall" && brush.type != "vine" && brush.type != "vine_path") return true;
    return brush.data.isArray() ? !brush.data.empty() : brush.data.toBool();
}

void MapEditorController::onDrag(const GestureEvent& drag) {
    const rt::Point from = std::exchange(_previousDragPoint, drag.endPoint).value_or(drag.beginPoint);
    const int steps = int((drag.endPoint - from).length() / DRAG_STEP) + 1;
    for (int step = 0; step <= steps; ++step)
        dragTo(rt::lerp(from, drag.endPoint, float(step) / float(steps)));
}

void MapEditorController::dragTo(rt::Point global) {
    const Cell cell = _view->cellAtGlobal(global);
    if (cell == _previousDragCell || !_board->contains(cell) || !canPaint()) return;
    _previousDragCell = cell;
    _board->setObject(brush, cell);
}

bool MapEditorController::fillBoard(EditorBoard::Pattern pattern) {
    return canPaint() && _board->fillBoardWithObjectOrModifier(brush, pattern);
}

}  // namespace game
