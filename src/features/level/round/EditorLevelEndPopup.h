// STAND-IN
#pragma once
#include "ui/popups/GenericPopup.h"

namespace game {

class GameAIController;

// Tells how a tool's games went, and leaves the level. It writes no tables.
class EditorLevelEndPopup : public GenericPopup {
public:
    EditorLevelEndPopup(std::string_view title, std::string_view body, rt::Ref<GameAIController> = nullptr)
        : GenericPopup(title, body, "", [] { bus().send(NotificationType::EXIT_GAME); }) {}
};

}  // namespace game
