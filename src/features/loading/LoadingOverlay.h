#pragma once
#include "runtime/display/Container.h"

namespace game {

// Dims a panel and shows a turning wheel over it while the panel loads.
class LoadingOverlay : public rt::Container {
public:
    void setLoadingWheel(float scale, rt::Container& parent);  // hidden at first; `scale` is the panel's
    void showLoadingWheel();
    void hideLoadingWheel();

private:
    rt::DisplayObject* _wheel = nullptr;
};

}  // namespace game
