#include "runtime/touch/DragDropManager.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace rt {

DragDropManager& DragDropManager::current() {
    return runtime().get<DragDropManager>();
}

void DragDropManager::startDrag(DisplayObject& source, const Touch& touch, Drag drag,
                                Ref<DisplayObject> picture, Point offset) {
    if (isDragging()) finish(false);
    _drag = std::move(drag);
    _offset = offset;
    _source = source;
    picture->setTouchable(false);
    _picture = runtime().stage().addChild(picture);
    _dragging.on(runtime().stage(), TOUCH, [this, finger = touch.id](const Touch& moved) {
        if (moved.id != finger) return;
        moveTo(moved.global);
        if (moved.phase == TouchPhase::Ended) finish(!moved.cancelled);
    });
    _dragging.everyFrame([this](double) { moveTo(_drag.global); });  // a list may scroll under a still finger
    moveTo(touch.global);
}

void DragDropManager::moveTo(Point global) {
    _drag.global = global;
    _picture.with([&](DisplayObject& picture) { picture.setPosition(global + _offset); });
    const Ref<DisplayObject> target = targetAt(global), before = std::exchange(_target, target).lock();
    if (before && before != target) before->send(DRAG_EXIT, _drag);
    if (target) target->send(DRAG_MOVE, _drag);
}

Ref<DisplayObject> DragDropManager::targetAt(Point global) {
    for (DisplayObject* object = runtime().stage().hitTest(global); object; object = object->parent()) {
        if (object == _target.get()) return _target.lock();
        Event event{DRAG_ENTER.name, &_drag, &Event::TYPE<Drag>, object};
        object->dispatch(event);
        if (event.stopped) return Ref<DisplayObject>(object);
    }
    return nullptr;
}

void DragDropManager::finish(bool drops) {
    _dragging.end();
    std::exchange(_picture, nullptr).with([](DisplayObject& picture) { picture.dispose(); });
    std::exchange(_target, nullptr).with([&](DisplayObject& target) {
        target.send(drops ? DRAG_DROP : DRAG_EXIT, _drag);
    });
    std::exchange(_source, nullptr).with([&](DisplayObject& source) { source.send(DRAG_COMPLETE, _drag); });
}

}  // namespace rt
