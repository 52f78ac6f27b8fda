#pragma once
#include "runtime/core/EventDispatcher.h"
#include "runtime/display/Geometry.h"

#include <memory>
#include <optional>
#include <string>

namespace rt {

class Container;
class Painter;
class Stage;
struct ColorMatrix;

enum class BlendMode : std::uint8_t { Inherit, Normal, Add, Screen, Erase };

// What an object passes on to its children when it draws them.
struct Look {
    float alpha = 1;
    Color tint = WHITE;
    BlendMode blend = BlendMode::Normal;
};

// Sent to an object and all below it; they do not bubble.
inline constexpr Message<> ADDED_TO_STAGE{"addedToStage"};
inline constexpr Message<> REMOVED_FROM_STAGE{"removedFromStage"};

// Anything in the display tree. A parent owns its children; "global" is the stage's logical space.
class DisplayObject : public EventDispatcher {
public:
    DisplayObject();

    const std::string& name() const { return _name; }
    void setName(std::string_view name) { _name = name; }

    // ---- place: the pivot, a point of the object's own space, lies at x, y of the parent ----
    float x() const { return _position.x; }
    float y() const { return _position.y; }
    Point position() const { return _position; }
    void setX(float x) { change(_position.x, x); }
    void setY(float y) { change(_position.y, y); }
    void setPosition(Point position) { change(_position, position); }
    void setPosition(float x, float y) { setPosition({x, y}); }

    float pivotX() const { return _pivot.x; }
    float pivotY() const { return _pivot.y; }
    Point pivot() const { return _pivot; }
    void setPivotX(float x) { change(_pivot.x, x); }
    void setPivotY(float y) { change(_pivot.y, y); }
    void setPivot(Point pivot) { change(_pivot, pivot); }
    void alignPivot(float shareX = 0.5f, float shareY = 0.5f);  // shares of its bounds; default: the middle
    void movePivot(Point pivot);                                // without a jump on screen

    float scaleX() const { return _scaleX; }
    float scaleY() const { return _scaleY; }
    float scale() const { return _scaleX; }
    void setScaleX(float scale) { change(_scaleX, scale); }
    void setScaleY(float scale) { change(_scaleY, scale); }
    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float scaleX, float scaleY);

    float rotation() const { return _rotation; }  // kept in -pi..pi
    float skewX() const { return _skewX; }
    float skewY() const { return _skewY; }
    void setRotation(float);
    void setSkewX(float skew) { change(_skewX, skew); }
    void setSkewY(float skew) { change(_skewY, skew); }

    const Matrix& matrix() const;   // from its own space to the parent's
    void setMatrix(const Matrix&);  // the pivot becomes 0, 0

    // ---- size: read as the bounds in the parent, written as a scale ----
    // Things with a box of their own (slices, text fields, controls) resize that box instead.
    float width() const { return bounds().width; }
    float height() const { return bounds().height; }
    virtual void setWidth(float);
    virtual void setHeight(float);
    void setSize(float width, float height);

    Rect bounds() const { return boundsUnder(matrix()); }  // in the parent's space
    Rect localBounds() const { return boundsUnder({}); }
    Rect globalBounds() const { return boundsUnder(globalMatrix()); }
    Rect boundsIn(const DisplayObject& space) const { return boundsUnder(matrixTo(space)); }
    virtual Rect boundsUnder(const Matrix& fromOwnSpace) const;

    Matrix globalMatrix() const;
    Matrix matrixTo(const DisplayObject& space) const;
    Point localToGlobal(Point local = {}) const { return globalMatrix().apply(local); }
    Point globalToLocal(Point global) const { return globalMatrix().inverted().apply(global); }
    Point localTo(const DisplayObject& space, Point local = {}) const { return matrixTo(space).apply(local); }

    // ---- look: all of it also applies to the object's children ----
    float alpha() const { return _alpha; }
    void setAlpha(float alpha) { _alpha = alpha > 0 ? std::min(alpha, 1.f) : 0; }
    Color tint() const { return _tint; }  // multiplies the colours
    void setTint(Color tint) { _tint = tint & WHITE; }
    bool visible() const { return _visible; }
    void setVisible(bool visible) { _visible = visible; }
    BlendMode blendMode() const { return _blend; }
    void setBlendMode(BlendMode blend) { _blend = blend; }
    void setColorMatrix(const ColorMatrix&);
    // Shows this object only where the mask has pixels. The mask itself is not drawn. If it has no parent, it
    // is placed in this object's own space.
    void setMask(Ref<DisplayObject>);

    // ---- touch: see runtime/touch/Touch.h ----
    bool touchable() const { return _touchable; }
    void setTouchable(bool touchable) { _touchable = touchable; }
    // What is hit at a point of its own space; the caller has checked that it is visible and touchable.
    virtual DisplayObject* hitTest(Point local);
    bool answersTouch() const { return _visible && _touchable && !_isMask; }
    virtual bool showsHandCursor() const { return false; }  // for this object and all below it

    // ---- tree ----
    Container* parent() const { return _parent; }
    DisplayObject& root();                               // the topmost ancestor, or itself
    Stage* stage() const;                                // null while it is off stage
    bool isWithin(const DisplayObject& ancestor) const;  // or is that object itself
    // The object is destroyed unless a Ref holds it: keep the result to add it again.
    Ref<DisplayObject> removeFromParent();
    // Removes the object, and ends all callbacks and tweens of it and its children, even if a Ref is left.
    void dispose();

    // Sends the message here and then to each ancestor, until a listener stops it. Returns whether one did.
    bool bubble(const Message<>& message) { return bubbleUp(eventOf(message)); }
    template <class T> bool bubble(const Message<T>& message, const std::type_identity_t<T>& payload) {
        return bubbleUp(eventOf(message, payload));
    }

    void paint(Painter&, const Matrix& parentToScreen, Look);

protected:
    ~DisplayObject() override;
    virtual Rect ownBounds() const { return {}; }  // the bounds of what it draws, in its own space
    virtual void draw(Painter&, const Matrix& toScreen, Look) = 0;

private:
    friend class Container;
    struct Effects;

    template <class T> void change(T& field, T value) {
        field = value;
        _matrixStale = true;
    }
    bool bubbleUp(Event);
    void paintWithEffects(Painter&, const Matrix& toScreen, Look);
    virtual void visitTree(void (*visit)(DisplayObject&));

    Container* _parent = nullptr;
    mutable Matrix _matrix;
    Point _position, _pivot;
    float _scaleX = 1, _scaleY = 1, _rotation = 0, _skewX = 0, _skewY = 0, _alpha = 1;
    Color _tint = WHITE;
    BlendMode _blend = BlendMode::Inherit;
    bool _visible = true, _touchable = true, _isMask = false;
    mutable bool _matrixStale = false;
    std::unique_ptr<Effects> _effects;
    std::string _name;
};

}  // namespace rt
