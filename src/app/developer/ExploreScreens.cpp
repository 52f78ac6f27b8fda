#include "app/developer/ExploreScreens.h"

#include "runtime/controls/Button.h"
#include "runtime/navigation/Header.h"

namespace game {

namespace {
constexpr int WORLDS = 4;
constexpr float GAP = 20;
}  // namespace

void ExploreScreen::initialize() {
    _header = &add<rt::Header>("Explore");
    _buttons = &add<rt::Group>(rt::Arrangement{.kind = rt::Arrangement::Vertical, .gap = GAP});
}

void ExploreScreen::layout(rt::Size box) {
    _header->setWidth(box.width);
    _buttons->setPosition((box.width - _buttons->width()) / 2, _header->height() + GAP);
}

void ExploreMainScreen::initialize() {
    ExploreScreen::initialize();
    for (int world = 1; world <= WORLDS; ++world)
        tap(&_buttons->add<rt::Button>("World " + std::to_string(world)), [this] { send(rt::COMPLETE); });
}

void ExploreSubScreen::initialize() {
    ExploreScreen::initialize();
    tap(&_header->leftItems().add<rt::Button>("Back"), [this] { send(rt::COMPLETE); });
    for (int part = 1; part <= WORLDS; ++part) _buttons->add<rt::Button>("World 1-" + std::to_string(part));
}

}  // namespace game
