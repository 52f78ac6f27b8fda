#pragma once
#include "ui/ContainerButton.h"

namespace game {

// Pops up while the network is away; a tap says what that means. In a layout its children are its face:
// {"style": "offlineSign", "at": [90, 120]}
class OfflineSign : public ContainerButton {
private:
    void build() override;
    void show(bool offline);
};

}  // namespace game
