#pragma once
#include "ui/ContainerButton.h"

namespace game {

// Visible while there is no network; a tap explains what that means. In a layout: {"style": "offlineSign",
// "at": [90, 120]}
class OfflineSign : public ContainerButton {
private:
    void build() override;
    void show(bool offline);
};

}  // namespace game
