#pragma once

#include "runtime/navigation/StackScreenNavigator.h"

namespace game {

// Edits the definitions of the pieces. The first page lists the documents, the second the pieces, and the
// third edits one piece. Levels that are loaded afterwards use the changes, until the game ends.
class ConfigsScreen : public rt::Screen {
private:
    void initialize() override;
    void layout(rt::Size) override;
    void showGameObjects();

    rt::StackScreenNavigator* _stack = nullptr;
};

}  // namespace game
