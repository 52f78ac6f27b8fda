#pragma once
#include "runtime/display/Container.h"

namespace game {

// Dims a panel and shows a turning wheel over it while the panel loads.
class LoadingOverlay : public rt::Container {
public:
    void setLoadingWheel(float scale, rt::Container& parent);  // hidden; `scale` is the panel's on the stage
    void showLoadingWheel();
    void hideLoadingWheel();

private:
    rt::DisplayObject* _wheel = nullptr;
};

}  // namespace game
