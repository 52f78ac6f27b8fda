#pragma once

#include "runtime/navigation/StackScreenNavigator.h"

namespace game {

// Looks at the definitions of the pieces and changes them for this run: the documents, then the pieces, then
// one piece. The next level that is loaded plays by them.
class ConfigsScreen : public rt::Screen {
private:
    void initialize() override;
    void layout(rt::Size) override;
    void showGameObjects();

    rt::StackScreenNavigator* _stack = nullptr;
};

}  // namespace game
