#pragma once

#include "app/editor/model/EditorBoard.h"
#include "ui/boardview/AbstractGameView.h"

#include <set>

namespace game {

// The editor's board, with the game's own sprites and with numbers beside it. Holes can be touched, too.
class EditorGameView : public AbstractGameView {
public:
    explicit EditorGameView(EditorBoard& board) : AbstractGameView(board.board()), _editorBoard(&board) {}

    void redraw();
    void onLayerVisibleChange(int layer, bool);  // only for the objects that are there now

    rt::DisplayObject* hitTest(rt::Point local) override;

private:
    void build() override;
    void ending() override;
    void drawCoordinates();
    void drawHoles();
    template <class Visit> void forEachCell(Visit) const;

    rt::Ref<EditorBoard> _editorBoard;
    std::set<int> _hiddenSerials;
};

}  // namespace game
