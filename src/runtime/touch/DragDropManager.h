#pragma once

#include "runtime/touch/Touch.h"

namespace rt {

struct Drag {
    std::string format;
    Value data;
    Point global;  // the finger's position
};

// Bubbles from the object under the finger. The object that stops this message accepts the drag.
inline constexpr Message<Drag> DRAG_ENTER{"dragEnter"};
// Sent to the object that has accepted the drag.
inline constexpr Message<Drag> DRAG_MOVE{"dragMove"};
inline constexpr Message<Drag> DRAG_EXIT{"dragExit"};
inline constexpr Message<Drag> DRAG_DROP{"dragDrop"};
// Sent to the source at the end of every drag, even if no object has accepted it.
inline constexpr Message<Drag> DRAG_COMPLETE{"dragComplete"};

// Carries a picture and some data under a finger, from a source to whatever takes them. One drag at a time.
class DragDropManager : public Object {
public:
    static DragDropManager& current();

    void startDrag(DisplayObject& source, const Touch&, Drag, Ref<DisplayObject> picture, Point offset);
    bool isDragging() const { return bool(_picture); }

private:
    void moveTo(Point global);
    Ref<DisplayObject> targetAt(Point global);
    void finish(bool drops);

    Drag _drag;
    Point _offset;
    Weak<DisplayObject> _source, _target, _picture;
    Scope _dragging{*this};
};

}  // namespace rt
