#pragma once
#include "features/events/cascade/CascadeSalesConfig.h"
#include "ui/developer/BasePopupDev.h"

namespace game {

// Moves a developer to any step of the sale, and its end to any moment. A popup of the sale that is open
// keeps what it has read.
class CascadeSalesToolsPopup : public BasePopupDev {
public:
    explicit CascadeSalesToolsPopup(const CascadeSalesInstanceVO&);

private:
    void build() override;

    const CascadeSalesInstanceVO _instance;
};

}  // namespace game
