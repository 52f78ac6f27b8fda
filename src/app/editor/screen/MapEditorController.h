#pragma once

#include "app/editor/screen/EditorGameView.h"

namespace game {

class GestureManager;
struct GestureEvent;

// Paints with its brush wherever the board is tapped or a drag enters a cell.
class MapEditorController : public rt::Object {
public:
    explicit MapEditorController(rt::Container& container);

    EditorBoard& board() const { return *_board; }
    EditorGameView& view() const { return *_view; }
    bool fillBoard(EditorBoard::Pattern);  // false if the brush cannot fill

    Brush brush;

protected:
    ~MapEditorController() override;

private:
    void build() override;
    bool canPaint() const;
    void onDrag(const GestureEvent&);
    void dragTo(rt::Point global);

    rt::Ref<EditorBoard> _board;
    rt::Ref<EditorGameView> _view;
    rt::Ref<GestureManager> _gestures;
    std::optional<Cell> _previousDragCell;
    std::optional<rt::Point> _previousDragPoint;
};

}  // namespace game
