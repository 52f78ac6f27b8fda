#pragma once
#include "features/events/cascade/CascadeSalesConfig.h"
#include "ui/developer/BasePopupDev.h"

namespace game {

// Lets a developer go to any step of the sale, and change when it ends. An open popup of the sale does not
// change.
class CascadeSalesToolsPopup : public BasePopupDev {
public:
    explicit CascadeSalesToolsPopup(const CascadeSalesInstanceVO&);

private:
    void build() override;

    const CascadeSalesInstanceVO _instance;
};

}  // namespace game
