#include "features/loading/LoadingOverlay.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {

void LoadingOverlay::setLoadingWheel(float scale, rt::Container& parent) {
    removeChildren();
    auto& dim = add<rt::Quad>(rt::runtime().stage().stageWidth() / scale, parent.height(), 0x000000);
    dim.setAlpha(0.6f);

    _wheel = &add<rt::Image>(Singleton::assetManager().getTexture("spinning_wheel_icon_hard"));
    _wheel->alignPivot();
    _wheel->setPosition(dim.bounds().center());
    setVisible(false);
    parent.addChild(*this);
}

void LoadingOverlay::showLoadingWheel() {
    if (!_wheel) return;
    setVisible(true);
    tween(*_wheel, 1).from(rt::Property::Rotation, -rt::PI).rotation(rt::PI).ease(rt::ease::Linear).endless();
}

void LoadingOverlay::hideLoadingWheel() {
    if (_wheel) rt::stopTweens(*_wheel);
    setVisible(false);
}

}  // namespace game
