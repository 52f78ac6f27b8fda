#include "app/editor/screen/LevelList.h"

#include "app/editor/model/EditorBoard.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Shape.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/developer/FormPopup.h"

namespace game {
namespace {

using LevelRow = LevelListDragDropItemRenderer;

constexpr rt::Color BG_COLOR_UNSELECTED = 0x222222, BG_COLOR_SELECTED = 0x222288;
constexpr rt::Color HIGHLIGHT_COLOR = 0xffff00, DRAG_COLOR = 0x00ff00, SELECTED_RIM = 0xffd23a;
constexpr float MARGIN = 5, CORNER = 12, HANDLE_WIDTH = 75, HIGHLIGHT_HEIGHT = 4;
constexpr float LIST_SCROLL_DETECT_HEIGHT = 30, SCROLL_SIZE = 25;
constexpr std::int64_t SCROLL_TIME_MS_SLOW = 75, SCROLL_TIME_MS_FAST = 25;

}  // namespace

LevelList::LevelList()
    : VirtualList(
          LevelRow::HEIGHT, [this] { return rt::make<LevelRow>(*this); },
          [this](rt::Control& row, int index) {
              const int id = _shown[std::size_t(index)];
              const LevelDef* level = BootstrapConfig::getLevelDictionary().find(id);
              static_cast<LevelRow&>(row).show(id, level ? level->name() : "", id == _selected);
          }) {}

void LevelList::showLevels(std::string_view searchText) {
    _shown.clear();
    for (const auto& [id, level] : BootstrapConfig::getLevelDictionary().levels())
        if (level.name().find(searchText) != std::string::npos) _shown.push_back(id);
    setCount(int(_shown.size()));
}

int LevelList::getItemIndex(int levelId) const {
    return int(std::ranges::find(_shown, levelId) - _shown.begin());
}

void LevelList::select(std::optional<int> levelId) {
    _selected = levelId;
    refresh();
    if (levelId && getItemIndex(*levelId) < count()) scrollIntoView(getItemIndex(*levelId));
}

void LevelList::moveItem(int levelId, int besideId, bool behind) {
    if (std::erase(_shown, levelId) == 0) return;
    _shown.insert(_shown.begin() + getItemIndex(besideId) + behind, levelId);
    refresh();
}

// ---- a row ----

void LevelRow::build() {
    Control::build();
    _background = &add<rt::Shape>();
    _label = &addChild(makeCaption(""));
    _topHighlight = &add<rt::Quad>(1, HIGHLIGHT_HEIGHT, HIGHLIGHT_COLOR);
    _bottomHighlight = &add<rt::Quad>(1, HIGHLIGHT_HEIGHT, HIGHLIGHT_COLOR);
    hideHighlights();
    _handle = &add<rt::Quad>(HANDLE_WIDTH, HEIGHT);
    _handle->setName("handle");
    _handle->setAlpha(0);

    on(*_handle, rt::TOUCH,
       [this](const rt::Touch& touch, rt::Event& event) { onHandleTouch(touch, event); });
    on(*_handle, rt::TAPPED, [](const rt::Touch&, rt::Event& event) { event.stop(); });
    on(*this, rt::DRAG_ENTER, [](const rt::Drag& drag, rt::Event& event) {
        if (drag.format == LIST_ITEM_DRAG) event.stop();
    });
    on(*this, rt::DRAG_MOVE, [this](const rt::Drag& drag) { onDragMove(drag); });
    on(*this, rt::DRAG_EXIT, [this] { hideHighlights(); });
    on(*this, rt::DRAG_DROP, [this](const rt::Drag& drag) { onDrop(drag); });
    on(*this, rt::DRAG_COMPLETE, [this] { _scrollTimer.cancel(); });
}

void LevelRow::show(int levelId, std::string_view name, bool selected) {
    setName(std::string("level ").append(std::to_string(levelId)));
    _levelId = levelId;
    _selected = selected;
    _label->setText(name);
    invalidate();
}

void LevelRow::arrange(rt::Size box) {
    const rt::Rect inside = rt::Rect::of(box).inflated(-MARGIN / 2);
    _background->clear();
    if (_selected) _background->addRect(inside, {SELECTED_RIM}, CORNER);
    _background->addRect(inside.inflated(_selected ? -3 : 0),
                         {_selected ? BG_COLOR_SELECTED : BG_COLOR_UNSELECTED, _selected ? 1 : 0.3f}, CORNER);
    for (const float line : {-10.f, -1.5f, 7.f})
        _background->addRect({box.width - HANDLE_WIDTH * 0.7f, box.height / 2 + line, 26, 3},
                             {rt::WHITE, 0.3f}, 1.5f);
    stretch(*_label, rt::Rect::between(4 * MARGIN, MARGIN, box.width - HANDLE_WIDTH, box.height - MARGIN));
    stretch(*_topHighlight, {0, 0, box.width, HIGHLIGHT_HEIGHT});
    stretch(*_bottomHighlight, {0, box.height - HIGHLIGHT_HEIGHT, box.width, HIGHLIGHT_HEIGHT});
    _handle->setX(box.width - HANDLE_WIDTH);
}

// Until the drag has begun the list must not receive the touch, or it would scroll.
void LevelRow::onHandleTouch(const rt::Touch& touch, rt::Event& event) {
    if (rt::DragDropManager::current().isDragging()) return scrollAtEdges(touch.global.y);
    if (touch.phase == rt::TouchPhase::Hover) return;
    event.stop();
    if (std::exchange(_tracking, touch.phase == rt::TouchPhase::Began) &&
        touch.phase == rt::TouchPhase::Moved)
        startDrag(touch);
}

void LevelRow::startDrag(const rt::Touch& touch) {
    const auto picture = rt::make<rt::Container>();
    picture->add<rt::Quad>(width() - HANDLE_WIDTH, HEIGHT, DRAG_COLOR).setAlpha(0.25f);
    stretch(picture->addChild(makeCaption(_label->text())), _label->bounds());
    rt::DragDropManager::current().startDrag(*this, touch, {std::string(LIST_ITEM_DRAG), _levelId}, picture,
                                             {HANDLE_WIDTH - _label->width(), 0});
}

void LevelRow::scrollAtEdges(float stageY) {
    const rt::Rect list = _owner.globalBounds();
    const float inside = std::min(stageY - list.y, list.bottom() - stageY);
    if (inside >= LIST_SCROLL_DETECT_HEIGHT) return _scrollTimer.cancel();
    const std::pair scrolling{stageY < list.center().y ? -SCROLL_SIZE : SCROLL_SIZE,
                              inside < 0 ? SCROLL_TIME_MS_FAST : SCROLL_TIME_MS_SLOW};
    if (std::exchange(_scrolling, scrolling) == scrolling && _scrollTimer.active()) return;
    _scrollTimer.cancel();
    scrollStep(scrolling.first, scrolling.second);
    _scrollTimer = everyMs(scrolling.second, [this] { scrollStep(_scrolling.first, _scrolling.second); });
}

void LevelRow::scrollStep(float way, std::int64_t milliseconds) {
    _owner.scrollTo(_owner.scrollPosition() + rt::Point{0, way}, double(milliseconds) / 1000);
}

void LevelRow::onDragMove(const rt::Drag& drag) {
    const bool isOther = drag.data != _levelId, isAbove = globalToLocal(drag.global).y < HEIGHT / 2;
    _topHighlight->setVisible(isOther && isAbove);
    _bottomHighlight->setVisible(isOther && !isAbove);
}

void LevelRow::onDrop(const rt::Drag& drag) {
    const bool behind = _bottomHighlight->visible();
    hideHighlights();
    if (drag.data == _levelId) return;
    _owner.moveItem(drag.data.toInt(), _levelId, behind);
    bubble(EditorBoardEventType::REORDER);
}

void LevelRow::hideHighlights() {
    _topHighlight->setVisible(false);
    _bottomHighlight->setVisible(false);
}

}  // namespace game
