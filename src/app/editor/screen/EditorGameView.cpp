#include "app/editor/screen/EditorGameView.h"

#include "runtime/display/Shape.h"
#include "runtime/text/TextField.h"
#include "ui/boardview/BoardGeometry.h"

namespace game {
namespace {

constexpr rt::Shape::Fill HOLE{rt::WHITE, 0.07f}, BRICK{0xf9505c, 0.3f};
constexpr float ANY_FRUIT_SCALE = 0.55f;  // small, or it would hide what is below it

}  // namespace

void EditorGameView::build() {
    AbstractGameView::build();
    setName("editorBoard");
    on(*_editorBoard, rt::CHANGE, [this] { redraw(); });
}

void EditorGameView::ending() {
    clear();
    AbstractGameView::ending();
}

template <class Visit> void EditorGameView::forEachCell(Visit visit) const {
    for (int x = 0; x < board().width(); ++x)
        for (int y = 0; y < board().height(); ++y) visit(Cell{x, y});
}

void EditorGameView::redraw() {
    clear();
    _editorBoard->preview();
    setVisible(_editorBoard->level());
    if (!visible()) return;
    init();
    drawHoles();
    drawCoordinates();
    for (const auto& [id, sprite] : sprites()) {
        const PieceLook& piece = sprite->model();
        sprite->setVisible(
            !_hiddenSerials.contains(_editorBoard->serialOf(piece.cell, sprite->boardLayer())));
        if (piece.type() == GameObjectType::MATCH_OBJECT && piece.color == Color::ANY)
            sprite->pictures().setScale(ANY_FRUIT_SCALE);
    }
}

void EditorGameView::onLayerVisibleChange(int layer, bool visible) {
    forEachCell([&](Cell cell) {
        const int serial = _editorBoard->serialOf(cell, layer);
        if (visible)
            _hiddenSerials.erase(serial);
        else if (serial != 0)
            _hiddenSerials.insert(serial);
    });
    redraw();
}

// Pieces fall through a hole but not through a brick. In play, both are invisible.
void EditorGameView::drawHoles() {
    auto& holes = coordinateContainer().add<rt::Shape>();
    forEachCell([&](Cell cell) {
        const bool isBrick = _editorBoard->getObject(cell)["type"] == "invisible_brick";
        if (board().isHole(cell))
            holes.addRect(areaOf(cell, board()).inflated(-4), isBrick ? BRICK : HOLE, 10);
    });
}

void EditorGameView::drawCoordinates() {
    const auto write = [this](int number, Cell at) {
        auto& field = coordinateContainer().add<rt::TextField>(CELL, CELL, std::to_string(number),
                                                               rt::TextFormat{.size = 40, .bold = true});
        field.setPosition(areaOf(at, board()).origin());
        field.setAlpha(0.6f);
    };
    for (int column = 0; column < board().width(); ++column) write(column, {column, -1});
    for (int row = 0; row < board().height(); ++row) write(row, {-1, row});
}

rt::DisplayObject* EditorGameView::hitTest(rt::Point local) {
    return areaOf(board()).contains(local) ? this : nullptr;
}

}  // namespace game
