#pragma once
#include "runtime/controls/Header.h"
#include "runtime/controls/Screen.h"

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
