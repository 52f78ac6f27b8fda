#pragma once

#include "runtime/controls/VirtualList.h"
#include "runtime/touch/DragDropManager.h"

namespace rt {
class Label;
class Quad;
class Shape;
}  // namespace rt

namespace game {

// The levels whose name contains a text, sorted by number. It receives REORDER when a row has been dragged to
// another place; `shown` then has the new order.
class LevelList : public rt::VirtualList {
public:
    LevelList();

    void showLevels(std::string_view searchText);
    const std::vector<int>& shown() const { return _shown; }
    void select(std::optional<int> levelId);  // also scrolls to it
    void moveItem(int levelId, int besideId, bool behind);

private:
    int getItemIndex(int levelId) const;

    std::vector<int> _shown;
    std::optional<int> _selected;
};

// A level's name, and at the right end a handle to drag it by.
class LevelListDragDropItemRenderer : public rt::Control {
public:
    static constexpr std::string_view LIST_ITEM_DRAG = "LIST_ITEM_DRAG";
    static constexpr float HEIGHT = 65;

    explicit LevelListDragDropItemRenderer(LevelList& owner) : _owner(owner) {}
    void show(int levelId, std::string_view name, bool selected);

    rt::DisplayObject* hitTest(rt::Point local) override { return hitWholeBox(local); }

private:
    void build() override;
    void arrange(rt::Size) override;
    void onHandleTouch(const rt::Touch&, rt::Event&);
    void startDrag(const rt::Touch&);
    void scrollAtEdges(float stageY);
    void scrollStep(float way, std::int64_t milliseconds);
    void onDragMove(const rt::Drag&);
    void onDrop(const rt::Drag&);
    void hideHighlights();

    LevelList& _owner;
    int _levelId = 0;
    bool _selected = false, _tracking = false;
    rt::Shape* _background = nullptr;
    rt::Label* _label = nullptr;
    rt::Quad *_topHighlight = nullptr, *_bottomHighlight = nullptr, *_handle = nullptr;
    std::pair<float, std::int64_t> _scrolling;  // pixels a step, and milliseconds between two steps
    rt::Handle _scrollTimer;
};

}  // namespace game
