#include "runtime/core/Object.h"

#include "data/Log.h"

namespace rt {
namespace {

constexpr Logger LOG = getLogger("Runtime");

long live = 0;
Function<void(const char*)> errorHandler;

}  // namespace

long liveObjects() {
    return live;
}

void onUncaughtError(Function<void(const char*)> handler) {
    errorHandler = std::move(handler);
}

void reportUncaught(const std::exception& error) {
    static bool reporting = false;
    LOG.error("Uncaught error: %s", error.what());
    if (reporting || !errorHandler) return;
    reporting = true;
    errorHandler(error.what());
    reporting = false;
}

// ---- Object ----

Object::Object() {
    ++live;
}

Object::~Object() {
    --live;
    if (!_weak) return;
    _weak->object = nullptr;
    letGo(_weak);
}

void Object::endScopes() {
    for (Scope* scope = &_scope; scope; scope = scope->_next) scope->end();
}

void Object::finish() {
    _dying = true;
    _refs = 1;  // if `ending` makes and drops a Ref, the count must not reach 0 again
    if (_weak) _weak->object = nullptr;
    endScopes();
    try {
        ending();
    } catch (const std::exception& error) {
        reportUncaught(error);
    }
    endScopes();
    if (_refs == 1)
        delete this;
    else
        LOG.error("An object was held again while it ended; it is left behind");
}

Object::WeakCell* Object::holdWeakly() {
    if (!_weak) _weak = new WeakCell{_dying ? nullptr : this, 1};
    ++_weak->holders;
    return _weak;
}

void Object::letGo(WeakCell* cell) {
    if (--cell->holders == 0) delete cell;
}

// ---- Scope ----

Scope::Scope(Object& owner) : _owner(owner) {
    if (this != &owner._scope) _next = std::exchange(owner._scope._next, this);
}

Scope::~Scope() {
    end();
    for (Scope* scope = &_owner._scope; scope; scope = scope->_next)
        if (scope->_next == this) scope->_next = _next;
}

void Scope::end() {
    const Ref<Object> owner(&_owner);  // a Reply that is dropped here may release the owner's last Ref
    while (_first) _first->end();
}

Handle Scope::token() {
    if (!_token.active()) _token = add<Registration>();
    return _token;
}

// ---- Registration ----

Registration::Registration(Scope& scope) : _owner(&scope._owner), _next(scope._first), _link(&scope._first) {
    if (_next) _next->_link = &_next;
    scope._first = this;
}

void Registration::end() {
    if (ended()) return;
    *_link = _next;
    if (_next) _next->_link = _link;
    _link = nullptr;
    if (!_running) letGo();
    release();
}

void Registration::release() {
    if (--_holders == 0) delete this;
}

void Registration::run(void (*call)(void*), void* callback) {
    if (ended() || _owner->_dying) return;
    const Ref<Object> owner(_owner);
    const Handle self(*this);
    ++_running;
    try {
        call(callback);
    } catch (const std::exception& error) {
        reportUncaught(error);
    }
    if (--_running == 0 && ended()) letGo();
}

}  // namespace rt
