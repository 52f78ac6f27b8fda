#include "runtime/display/Container.h"

#include "runtime/paint/Painter.h"

namespace rt {
namespace {

// A listener may already have removed the object, or added it again: an outdated message is not sent.
void tellAdded(DisplayObject& object) {
    if (object.hasListener(ADDED_TO_STAGE.name) && object.stage()) object.send(ADDED_TO_STAGE);
}

void tellRemoved(DisplayObject& object) {
    if (object.hasListener(REMOVED_FROM_STAGE.name) && !object.stage()) object.send(REMOVED_FROM_STAGE);
}

}  // namespace

Container::~Container() {
    for (const auto& child : _children) child->_parent = nullptr;
}

void Container::insert(DisplayObject& child, int index) {
    if (child._parent == this) return setChildIndex(child, index);
    require(!isWithin(child), "an object cannot be put inside itself");

    const Ref<DisplayObject> held(&child);
    const bool wasOnStage = child.stage();
    if (child._parent) child._parent->detach(child);
    _children.insert(_children.begin() + std::clamp(index, 0, numChildren()), held);
    child._parent = this;
    childrenChanged();

    if (wasOnStage != bool(stage())) child.visitTree(wasOnStage ? tellRemoved : tellAdded);
}

void Container::adoptInPlace(DisplayObject& child) {
    const Point pivot = child.pivot();
    child.setMatrix(child.matrixTo(*this));
    child.movePivot(pivot);
    addChild(child);
}

Ref<DisplayObject> Container::detach(DisplayObject& child) {
    const int index = indexOf(child);
    require(index >= 0, "only a child can be removed");
    Ref<DisplayObject> removed = std::move(_children[index]);
    _children.erase(_children.begin() + index);
    child._parent = nullptr;
    childrenChanged();
    return removed;
}

Ref<DisplayObject> Container::removeChild(DisplayObject& child) {
    Ref<DisplayObject> removed = detach(child);
    if (stage()) child.visitTree(tellRemoved);
    return removed;
}

void Container::removeChildren() {
    const Ref<Container> self(this);  // a callback of a removed child may release the last Ref
    while (!_children.empty()) removeChild(*_children.back());
}

DisplayObject& Container::childAt(int index) const {
    require(index >= 0 && index < numChildren(), "there is no child at that index");
    return *_children[index];
}

int Container::indexOf(const DisplayObject& child) const {
    for (int i = numChildren() - 1; i >= 0; --i)
        if (_children[i].get() == &child) return i;
    return -1;
}

void Container::setChildIndex(DisplayObject& child, int index) {
    const int from = indexOf(child);
    require(from >= 0, "only a child can be moved");
    Ref<DisplayObject> moved = std::move(_children[from]);
    _children.erase(_children.begin() + from);
    _children.insert(_children.begin() + std::clamp(index, 0, numChildren()), std::move(moved));
    childrenChanged();
}

void Container::sortChildren(const Order& isBelow) {
    std::ranges::stable_sort(_children,
                             [&](const auto& one, const auto& other) { return isBelow(*one, *other); });
    childrenChanged();
}

DisplayObject* Container::findChild(std::string_view name) const {
    for (const auto& child : _children)
        if (child->name() == name) return child.get();
    return nullptr;
}

DisplayObject* Container::findDescendant(std::string_view name) const {
    for (const auto& child : _children) {
        if (child->name() == name) return child.get();
        const auto* container = dynamic_cast<const Container*>(child.get());
        if (DisplayObject* found = container ? container->findDescendant(name) : nullptr) return found;
    }
    return nullptr;
}

void Container::visitTree(void (*visit)(DisplayObject&)) {
    const auto children = _children;
    visit(*this);
    for (const auto& child : children)
        if (child->_parent == this) child->visitTree(visit);
}

Rect Container::boundsUnder(const Matrix& fromOwnSpace) const {
    std::optional<Rect> all;
    for (const auto& child : _children) {
        if (!child->visible() || child->_isMask) continue;
        const Rect box = child->boundsUnder(fromOwnSpace * child->matrix());
        if (box.width > 0 || box.height > 0) all = all ? all->united(box) : box;
    }
    if (!all) return fromOwnSpace.apply(Rect{});
    return _clipRect ? all->intersected(fromOwnSpace.apply(*_clipRect)) : *all;
}

DisplayObject* Container::hitTest(Point local) {
    if (_clipRect && !_clipRect->contains(local)) return nullptr;
    for (int i = numChildren() - 1; i >= 0; --i) {
        DisplayObject& child = *_children[i];
        if (!child.answersTouch() || child.matrix().determinant() == 0) continue;
        if (DisplayObject* hit = child.hitTest(child.matrix().inverted().apply(local)))
            return _touchGroup ? this : hit;
    }
    return nullptr;
}

void Container::draw(Painter& painter, const Matrix& toScreen, Look look) {
    if (_clipRect) painter.pushClip(toScreen.apply(*_clipRect));
    for (const auto& child : _children) child.get()->paint(painter, toScreen, look);
    if (_clipRect) painter.popClip();
}

}  // namespace rt
