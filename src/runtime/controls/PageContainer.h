#pragma once
#include "runtime/display/Container.h"

namespace rt {

struct Touch;

// A scroll sends each of these once, even if it is redirected to another page.
inline constexpr Message<> SCROLL_START{"scrollStart"};
inline constexpr Message<> SCROLL_COMPLETE{"scrollComplete"};

// Shows one page of a row or a column of pages. The pages follow a finger, and always come to rest with one
// of them in place. A button inside loses its press once the finger drags.
class PageContainer : public Container {
public:
    // Vertical pages also turn by the wheel. They are not clipped, so the edges of the neighbours show.
    enum class Direction { Horizontal, Vertical };
    explicit PageContainer(Direction direction = Direction::Horizontal) : _direction(direction) {}

    Container& addPage();  // empty; a horizontal page clips its content
    void removePages();    // a scroll that is under way ends without SCROLL_COMPLETE
    Size pageSize() const { return _pageSize; }
    void setPageSize(Size);

    int pageIndex() const { return _index; }  // the page on show, or the one that a scroll will end on
    void scrollToPage(int index, double seconds = 0);
    void setSwipeEnabled(bool);  // a swipe that is under way springs back

    DisplayObject* hitTest(Point local) override;

protected:
    void build() override;

private:
    void onTouch(const Touch&);
    void drag(const Touch&);
    void release(const Touch&);
    void beginScroll();
    void comeToRest();
    void show(float position);
    int lastIndex() const { return std::max(0, numChildren() - 1); }

    bool isVertical() const { return _direction == Direction::Vertical; }
    float along(Point point) const { return isVertical() ? point.y : point.x; }
    float pageLength() const { return along({_pageSize.width, _pageSize.height}); }

    Direction _direction;
    Size _pageSize;
    int _index = 0;
    float _position = 0, _grabbedPosition = 0;  // in pages
    float _grabbedAt = 0, _velocity = 0;        // _grabbedAt in units, _velocity in pages a second
    double _lastMoveAt = 0;
    enum class Finger { Away, Resting, Dragging } _finger = Finger::Away;
    bool _swipeEnabled = true, _scrolling = false;
    Scope _motion{*this};
};

}  // namespace rt
