#pragma once
#include "runtime/controls/Group.h"

namespace rt {

struct Touch;

inline constexpr Message<> SCROLL{"scroll"};

// Shows a part of a group that may be larger. The group follows a finger or the wheel, glides on when it is
// thrown, and springs back from beyond its ends. A button inside loses its press once the finger drags, and
// ignores a finger that stops the moving list.
class ScrollContainer : public Control {
public:
    explicit ScrollContainer(Arrangement arrangement = {}) : _content(&add<Group>(arrangement)) {}

    Group& content() { return *_content; }  // children go here

    struct Options {
        bool horizontal = true, vertical = true;  // directions in which it scrolls if the content is larger
        bool elasticEdges = true;
        bool scrollBar = true;
        bool byHand = true;  // false: neither a finger nor the wheel moves it
    };
    void setOptions(Options);

    Point scrollPosition() const { return _position; }
    Point maxScrollPosition();
    void scrollTo(Point, double seconds = 0);

    DisplayObject* hitTest(Point local) override { return hitWholeBox(local); }

protected:
    void build() override;
    Size measure() override { return _content->contentSize(givenWidth()); }
    void arrange(Size) override;

private:
    void halt();
    bool isRunning() const;
    void onTouch(const Touch&);
    void drag(const Touch&);
    void glide(double seconds);
    void show(Point position);
    void placeBar();
    Point clamped(Point) const;
    Point alongFreeAxes(Point) const;

    Group* _content;
    DisplayObject* _bar = nullptr;
    Options _options;
    Point _position, _max, _velocity;
    std::optional<Point> _destination;  // set while it scrolls there by itself
    Point _grabbedAt, _grabbedPosition;
    double _lastMoveAt = 0;
    enum class Finger { Away, Resting, Dragging } _finger = Finger::Away;
    Scope _motion{*this};
};

}  // namespace rt
