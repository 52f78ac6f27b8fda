#pragma once
#include <memory>
#include <string>
#include <string_view>

namespace rt {

// A view of bytes that also keeps them in memory. Copies and parts share the bytes, also between threads.
class SharedBytes {
public:
    SharedBytes() = default;
    SharedBytes(std::string bytes) : SharedBytes(std::make_shared<const std::string>(std::move(bytes))) {}
    template <class Holder>  // of any type that converts to std::string_view
    SharedBytes(std::shared_ptr<const Holder> holder) : _view(*holder), _holder(std::move(holder)) {}

    explicit operator bool() const { return bool(_holder); }
    operator std::string_view() const { return _view; }
    std::string_view view() const { return _view; }

    SharedBytes part(std::string_view within) const {
        SharedBytes part = *this;
        part._view = within;
        return part;
    }

private:
    std::string_view _view;
    std::shared_ptr<const void> _holder;
};

}  // namespace rt
