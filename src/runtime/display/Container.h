#pragma once
#include "runtime/display/DisplayObject.h"

#include <functional>
#include <vector>

namespace rt {

// Holds children, and draws them in order, the last on top. Only the children can be touched, not the gaps
// between them.
class Container : public DisplayObject {
public:
    // `auto& star = add<Image>(texture);` makes a child and puts it on top.
    template <class T, class... Args> T& add(Args&&... args) {
        return addChild(make<T>(std::forward<Args>(args)...));
    }
    // These take a child from its old parent. An index past the end means on top.
    template <class T> T& addChild(Ref<T> child) { return addChildAt(std::move(child), numChildren()); }
    template <class T> T& addChildAt(Ref<T> child, int index) {
        insert(*child, index);
        return *child;
    }
    void addChild(DisplayObject& child) { insert(child, numChildren()); }
    void addChildAt(DisplayObject& child, int index) { insert(child, index); }
    void adoptInPlace(DisplayObject& child);  // adds it on top, without moving it on screen

    // A removed child is destroyed unless a Ref still holds it.
    Ref<DisplayObject> removeChild(DisplayObject&);
    void removeChildren();

    int numChildren() const { return int(_children.size()); }
    // Loop over a copy if children may be added or removed meanwhile.
    const std::vector<Ref<DisplayObject>>& children() const { return _children; }
    DisplayObject& childAt(int index) const;
    int indexOf(const DisplayObject&) const;  // -1 if it is not a child
    void setChildIndex(DisplayObject&, int index);
    using Order = std::function<bool(const DisplayObject& below, const DisplayObject& above)>;
    void sortChildren(const Order&);  // stably

    // Null if no child has that name, or if it is not a T.
    template <class T = DisplayObject> T* childByName(std::string_view name) const {
        return dynamic_cast<T*>(findChild(name));
    }
    template <class T = DisplayObject> T* find(std::string_view name) const {  // depth first
        return dynamic_cast<T*>(findDescendant(name));
    }

    // Clips drawing, touches and bounds to a rectangle in the container's own space.
    const std::optional<Rect>& clipRect() const { return _clipRect; }
    void setClipRect(std::optional<Rect> rect) { _clipRect = rect; }
    // A touch on any child counts as a touch on the container itself.
    void setTouchGroup(bool group) { _touchGroup = group; }

    Rect boundsUnder(const Matrix&) const override;  // the bounds of its visible children
    DisplayObject* hitTest(Point local) override;

protected:
    ~Container() override;
    void draw(Painter&, const Matrix& toScreen, Look) override;
    virtual void childrenChanged() {}  // after one was added, removed or moved

private:
    void insert(DisplayObject&, int index);
    Ref<DisplayObject> detach(DisplayObject&);
    DisplayObject* findChild(std::string_view name) const;
    DisplayObject* findDescendant(std::string_view name) const;
    void visitTree(void (*visit)(DisplayObject&)) override;

    std::vector<Ref<DisplayObject>> _children;
    std::optional<Rect> _clipRect;
    bool _touchGroup = false;
};

}  // namespace rt
