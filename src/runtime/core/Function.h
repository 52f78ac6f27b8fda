#pragma once
#include <cstddef>
#include <type_traits>
#include <utility>

namespace rt {

// Like std::function, but move-only, so it can hold a callback that owns a Reply. It also compiles faster.
template <class Signature> class Function;

template <class R, class... Args> class Function<R(Args...)> {
public:
    Function() = default;
    Function(std::nullptr_t) {}
    template <class F>
    requires(!std::is_same_v<F, Function> && std::is_invocable_r_v<R, F&, Args...>) Function(F f)
        : _callable(new F(std::move(f))), _call([](void* callable, Args... args) -> R {
              return static_cast<R>((*static_cast<F*>(callable))(std::forward<Args>(args)...));
          }),
          _destroy([](void* callable) { delete static_cast<F*>(callable); }) {}
    Function(Function&& other) noexcept { swap(other); }
    Function& operator=(Function other) noexcept {
        swap(other);
        return *this;
    }
    ~Function() {
        if (_callable) _destroy(_callable);
    }

    explicit operator bool() const { return _callable; }
    R operator()(Args... args) const { return _call(_callable, std::forward<Args>(args)...); }

private:
    void swap(Function& other) {
        std::swap(_callable, other._callable);
        std::swap(_call, other._call);
        std::swap(_destroy, other._destroy);
    }

    void* _callable = nullptr;
    R (*_call)(void*, Args...) = nullptr;
    void (*_destroy)(void*) = nullptr;
};

using Action = Function<void()>;

}  // namespace rt
