#include "runtime/display/DisplayObject.h"

#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "runtime/paint/Painter.h"

namespace rt {

// Allocated only for the few objects that need it.
struct DisplayObject::Effects {
    std::optional<ColorMatrix> colorMatrix;
    Ref<DisplayObject> mask;
};

DisplayObject::DisplayObject() = default;

DisplayObject::~DisplayObject() {
    if (_effects && _effects->mask) _effects->mask->_isMask = false;
}

// ---- place ----

void DisplayObject::alignPivot(float shareX, float shareY) {
    const Rect box = localBounds();
    setPivot({box.x + box.width * shareX, box.y + box.height * shareY});
}

void DisplayObject::movePivot(Point pivot) {
    setPosition(matrix().apply(pivot));
    setPivot(pivot);
}

void DisplayObject::setScale(float scaleX, float scaleY) {
    setScaleX(scaleX);
    setScaleY(scaleY);
}

void DisplayObject::setRotation(float angle) {
    change(_rotation, std::abs(angle) <= PI ? angle : std::remainder(angle, 2 * PI));
}

const Matrix& DisplayObject::matrix() const {
    if (!std::exchange(_matrixStale, false)) return _matrix;
    if (_skewX == 0 && _skewY == 0)
        return _matrix = Matrix::placing(_position, _pivot, _scaleX, _scaleY, _rotation);

    const float turnOfX = _rotation + _skewY, turnOfY = _rotation + _skewX;
    const Matrix linear{_scaleX * std::cos(turnOfX),
                        _scaleX * std::sin(turnOfX),
                        -_scaleY * std::sin(turnOfY),
                        _scaleY * std::cos(turnOfY),
                        _position.x,
                        _position.y};
    return _matrix = linear * Matrix::translation(_pivot * -1);
}

void DisplayObject::setMatrix(const Matrix& m) {
    const float mirrored = m.determinant() < 0 ? -1 : 1;
    _position = {m.tx, m.ty};
    _pivot = {};
    _scaleX = Point{m.a, m.b}.length() * mirrored;
    _scaleY = Point{m.c, m.d}.length();
    _rotation = std::atan2(m.b * mirrored, m.a * mirrored);
    const float skew = std::remainder(std::atan2(-m.c, m.d) - _rotation, 2 * PI);
    _skewX = std::abs(skew) < 1e-4f ? 0 : skew;
    _skewY = 0;
    _matrix = m;
    _matrixStale = false;
}

// ---- size ----

void DisplayObject::setWidth(float wanted) {
    setScaleX(_scaleX < 0 ? -1 : 1);
    if (const float natural = width(); natural > 0) setScaleX(_scaleX * std::max(wanted, 0.f) / natural);
}

void DisplayObject::setHeight(float wanted) {
    setScaleY(_scaleY < 0 ? -1 : 1);
    if (const float natural = height(); natural > 0) setScaleY(_scaleY * std::max(wanted, 0.f) / natural);
}

void DisplayObject::setSize(float width, float height) {
    setWidth(width);
    setHeight(height);
}

Rect DisplayObject::boundsUnder(const Matrix& fromOwnSpace) const {
    return fromOwnSpace.apply(ownBounds());
}

Matrix DisplayObject::globalMatrix() const {
    return _parent ? _parent->globalMatrix() * matrix() : matrix();
}

Matrix DisplayObject::matrixTo(const DisplayObject& space) const {
    // Goes up only to the common ancestor. An object above it may have a scale of 0, and then its matrix has
    // no inverse.
    Matrix up;
    const DisplayObject* shared = this;
    for (; shared && !space.isWithin(*shared); shared = shared->_parent) up = shared->matrix() * up;
    Matrix down;
    for (const DisplayObject* object = &space; object != shared; object = object->_parent)
        down = object->matrix() * down;
    return down.inverted() * up;
}

// ---- look ----

void DisplayObject::setColorMatrix(const ColorMatrix& matrix) {
    if (!_effects) _effects = std::make_unique<Effects>();
    _effects->colorMatrix = matrix;
}

void DisplayObject::setMask(Ref<DisplayObject> mask) {
    require(!mask || !isWithin(*mask), "an object cannot be masked by itself or by an ancestor");
    if (!_effects) _effects = std::make_unique<Effects>();
    if (_effects->mask) _effects->mask->_isMask = false;
    if (mask) mask->_isMask = true;
    _effects->mask = std::move(mask);
}

void DisplayObject::paint(Painter& painter, const Matrix& parentToScreen, Look outer) {
    if (!_visible || _alpha <= 0 || _isMask) return;
    const Matrix toScreen = parentToScreen * matrix();
    const Look look = outer * Look{_alpha, _tint, _blend};
    if (_effects)
        paintWithEffects(painter, toScreen, look);
    else
        draw(painter, toScreen, look);
}

void DisplayObject::paintWithEffects(Painter& painter, const Matrix& toScreen, Look look) {
    const auto& [colorMatrix, mask] = *_effects;
    if (mask) {
        painter.beginMask();
        mask->draw(painter, toScreen * (mask->_parent ? mask->matrixTo(*this) : mask->matrix()),
                   {mask->_alpha});
        painter.applyMask();
    }
    if (colorMatrix) painter.pushColorMatrix(*colorMatrix);
    draw(painter, toScreen, look);
    if (colorMatrix) painter.popColorMatrix();
    if (mask) painter.endMask();
}

// ---- touch and tree ----

DisplayObject* DisplayObject::hitTest(Point local) {
    return ownBounds().contains(local) ? this : nullptr;
}

DisplayObject& DisplayObject::root() {
    return _parent ? _parent->root() : *this;
}

Stage* DisplayObject::stage() const {
    return dynamic_cast<Stage*>(&const_cast<DisplayObject*>(this)->root());
}

bool DisplayObject::isWithin(const DisplayObject& ancestor) const {
    return this == &ancestor || (_parent && _parent->isWithin(ancestor));
}

Ref<DisplayObject> DisplayObject::removeFromParent() {
    return _parent ? _parent->removeChild(*this) : Ref<DisplayObject>(this);
}

void DisplayObject::dispose() {
    const Ref<DisplayObject> self = removeFromParent();
    visitTree([](DisplayObject& object) {
        object.endScopes();
        stopTweens(object);
    });
}

void DisplayObject::visitTree(void (*visit)(DisplayObject&)) {
    visit(*this);
}

bool DisplayObject::bubbleUp(Event event) {
    // The ancestors are collected first, because a listener may change the tree.
    std::vector<Ref<DisplayObject>> chain;
    for (DisplayObject* object = this; object; object = object->_parent) chain.emplace_back(object);
    for (std::size_t i = 0; i < chain.size() && !event.stopped; ++i) chain[i]->dispatch(event);
    return event.stopped;
}

}  // namespace rt
