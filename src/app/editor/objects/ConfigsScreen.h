#pragma once

#include "runtime/navigation/StackScreenNavigator.h"

namespace game {

// Shows the definitions of the pieces, and changes them for this run. It leads from the documents to the
// pieces and then to one piece. The next level that is loaded uses the changes.
class ConfigsScreen : public rt::Screen {
private:
    void initialize() override;
    void layout(rt::Size) override;
    void showGameObjects();

    rt::StackScreenNavigator* _stack = nullptr;
};

}  // namespace game
