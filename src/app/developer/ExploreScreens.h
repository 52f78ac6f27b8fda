// Two pages that lead only to each other, as a pattern for developers' new screens. No tab opens them.
#pragma once
#include "runtime/navigation/Screen.h"

namespace rt {
class Group;
class Header;
}  // namespace rt

namespace game {

class ExploreScreen : public rt::Screen {
protected:
    void initialize() override;
    void layout(rt::Size) override;

    rt::Header* _header = nullptr;
    rt::Group* _buttons = nullptr;
};

// Choosing a world sends COMPLETE.
class ExploreMainScreen : public ExploreScreen {
private:
    void initialize() override;
};

// "Back" sends COMPLETE.
class ExploreSubScreen : public ExploreScreen {
private:
    void initialize() override;
};

}  // namespace game
