#include "runtime/touch/Input.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace rt {

// ---- fingers ----

void Input::press(Point at, int id) {
    if (const Finger* stuck = fingerWith(id)) finish(id, stuck->touch.global, true);
    const Ref<DisplayObject> target(objectAt(at));
    if (!target) return locked() ? _stage.send(LOCKED_PRESS, at) : void();
    moveHoverTo(at, target.get());

    Finger& finger = _fingers.emplace_back();
    finger.touch = {.id = id, .phase = TouchPhase::Began, .global = at, .previous = at, .start = at};
    finger.beganAt = now();
    bind(finger, *target);

    Touch touch = finger.touch;
    touch.target = target.get();
    target->bubble(TOUCH, touch);
}

void Input::move(Point at, int id) {
    constexpr float TAP_REACH = 16;
    update();
    _pointer = at;
    Finger* finger = fingerWith(id);
    if (!finger) return hover(at, objectAt(at));

    finger->touch.phase = TouchPhase::Moved;
    finger->touch.previous = std::exchange(finger->touch.global, at);
    finger->touch.seconds = now() - finger->beganAt;
    finger->touch.strayed |= (at - finger->touch.start).length() > TAP_REACH;

    const Ref<DisplayObject> receiver = receiverOf(*finger);
    Touch touch = finger->touch;
    touch.target = receiver.get();
    receiver->bubble(TOUCH, touch);
}

void Input::release(Point at, int id) {
    update();
    if (const Finger* finger = fingerWith(id); finger && finger->touch.global != at) move(at, id);
    finish(id, at, false);
}

void Input::finish(int id, Point at, bool cancelled) {
    Finger* found = fingerWith(id);
    if (!found) return;
    const Finger finger = std::move(*found);
    _fingers.erase(_fingers.begin() + (found - _fingers.data()));
    if (!cancelled && !finger.touch.strayed) _lastTap = {at, rt::sinceStart()};

    const Ref<DisplayObject> first = finger.chain.front().lock(), receiver = receiverOf(finger);
    Touch touch = finger.touch;
    touch.phase = TouchPhase::Ended;
    touch.cancelled = cancelled;
    touch.previous = std::exchange(touch.global, at);
    touch.seconds = now() - finger.beganAt;
    if (first && first != receiver) {
        // The touched object has left the stage. If it comes back, it must not still look pressed.
        Touch lost = touch;
        lost.cancelled = true;
        lost.target = first.get();
        first->bubble(TOUCH, lost);
    }
    touch.target = receiver.get();
    receiver->bubble(TOUCH, touch);
    if (!cancelled && !finger.touch.strayed && first == receiver) receiver->bubble(TAPPED, touch);
}

void Input::cancelTouches() {
    while (!_fingers.empty()) finish(_fingers.back().touch.id, _fingers.back().touch.global, true);
}

void Input::capture(int id, DisplayObject& owner) {
    Finger* finger = fingerWith(id);
    if (!finger || finger->chain.front().get() == &owner) return;
    const auto losers = std::exchange(finger->chain, {});
    bind(*finger, owner);
    finger->touch.strayed = true;

    const Ref<DisplayObject> first = losers.front().lock();
    Touch touch = finger->touch;
    touch.phase = TouchPhase::Ended;
    touch.cancelled = true;
    touch.target = first.get();
    for (const auto& loser : losers)
        if (const auto object = loser.lock(); object && !owner.isWithin(*object)) object->send(TOUCH, touch);
}

void Input::leave() {
    _pointer.reset();
    if (_fingers.empty()) hover({}, nullptr);
}

bool Input::pointsAtButton() const {
    for (const DisplayObject* object = _pointer ? objectAt(*_pointer) : nullptr; object;
         object = object->parent())
        if (object->showsHandCursor()) return true;
    return false;
}

void Input::hover(Point at, DisplayObject* under) {
    const Ref<DisplayObject> target(under);
    moveHoverTo(at, under);
    if (target) target->bubble(TOUCH, {.global = at, .previous = at, .start = at, .target = under});
}

void Input::moveHoverTo(Point at, DisplayObject* under) {
    const Ref<DisplayObject> target(under), left = std::exchange(_hovered, under).lock();
    const Touch touch{
        .phase = TouchPhase::Left, .global = at, .previous = at, .start = at, .target = left.get()};
    // Tells each object that the pointer has left it. The ancestors that the pointer is still on are not
    // told.
    for (Ref<DisplayObject> object = left; object && !(target && target->isWithin(*object));
         object = Ref<DisplayObject>(object->parent()))
        object->send(TOUCH, touch);
}

void Input::wheel(Point at, float notches) {
    if (DisplayObject* target = objectAt(at)) target->bubble(WHEEL, notches);
}

DisplayObject* Input::objectAt(Point at) const {
    return locked() ? nullptr : _stage.hitTest(at);
}

Input::Finger* Input::fingerWith(int id) {
    const auto found = std::ranges::find(_fingers, id, [](const Finger& finger) { return finger.touch.id; });
    return found == _fingers.end() ? nullptr : &*found;
}

void Input::bind(Finger& finger, DisplayObject& target) {
    for (DisplayObject* object = &target; object; object = object->parent())
        finger.chain.emplace_back(object);
}

Ref<DisplayObject> Input::receiverOf(const Finger& finger) const {
    for (const auto& object : finger.chain)
        if (object && object.get()->isWithin(_stage)) return object.lock();
    return Ref<DisplayObject>(&_stage);
}

double Input::now() const {
    return double(rt::sinceStart()) / 1000;
}

// ---- keys ----

bool Input::keyDown(KeyPress press) {
    if (press.key == Key::Back && (locked() || press.repeated)) return true;
    return keyReceiver()->bubble(KEY_DOWN, press);
}

void Input::keyUp(KeyPress press) {
    keyReceiver()->bubble(KEY_UP, press);
}

void Input::type(const std::string& text) {
    keyReceiver()->bubble(TEXT_INPUT, text);
}

Ref<DisplayObject> Input::keyReceiver() const {
    return _focus && focus()->isWithin(_stage) ? _focus.lock() : Ref<DisplayObject>(&_stage);
}

// ---- locks ----

Handle Input::lock(Scope& scope) {
    return _locks.emplace_back(scope.add<Registration>());
}

void Input::overruleLocks(Scope& scope) {
    _overruled = scope.add<Registration>();
}

bool Input::locked() const {
    return !_overruled.active() && std::ranges::any_of(_locks, &Handle::active);
}

void Input::update() {
    std::erase_if(_locks, [](const Handle& lock) { return !lock.active(); });
    if (locked()) cancelTouches();
}

Handle Scope::lockInput() {
    return runtime().input().lock(*this);
}

}  // namespace rt
