// STAND-IN
#pragma once
#include "ui/popups/GenericPopup.h"

namespace game {

// How a level that a tool played has ended; its button leads back to the tool.
class EditorLevelEndPopup : public GenericPopup {
public:
    EditorLevelEndPopup(std::string_view title, std::string_view body)
        : GenericPopup(title, body, "", [] { bus().send(NotificationType::EXIT_GAME); }) {}
};

}  // namespace game
