#pragma once
#include "runtime/navigation/Header.h"
#include "runtime/navigation/Screen.h"

namespace game {

// A page with nothing but its title.
class FellowMainScreen : public rt::Screen {
public:
    explicit FellowMainScreen(std::string_view title = "Fellow") : _header(add<rt::Header>(title)) {}

private:
    void layout(rt::Size box) override { _header.setWidth(box.width); }

    rt::Header& _header;
};

}  // namespace game
