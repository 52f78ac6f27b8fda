#pragma once

#include "runtime/navigation/Screen.h"

namespace rt {

// Screens on top of each other: a new one slides in from the right, and slides out again when it sends
// COMPLETE. The screens below stay as they were left.
class StackScreenNavigator : public Control {
public:
    void pushScreen(std::string_view id, Ref<Screen>);
    void popScreen();  // does nothing if only the first screen is left

    Screen* activeScreen() const { return _stack.empty() ? nullptr : _stack.back(); }

protected:
    void arrange(Size) override;

private:
    void slide(Screen& leaving, Screen& coming, float direction, Action then);

    std::vector<Screen*> _stack;
};

}  // namespace rt
