#include "features/navigation/Afterimage.h"

#include "features/loading/LoadingGameScreen.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "runtime/paint/RenderTexture.h"

namespace game {
namespace {

constexpr double DISSOLVE_SECONDS = 0.3;
constexpr float MOST_PIXELS = 750'000;  // the afterimage shares the texture memory with both screens

}  // namespace

void Afterimage::leave() {
    rt::Stage& stage = rt::runtime().stage();
    const float area = stage.stageWidth() * stage.stageHeight();
    rt::RenderTexture still(stage.size(), std::min(stage.pixelsPerUnit(), std::sqrt(MOST_PIXELS / area)));
    still.draw(stage);
    stage.add<Afterimage>(still.texture());
}

void Afterimage::build() {
    Image::build();
    setName("afterimage");
    setTouchable(false);
    on(rt::runtime().stage(), rt::RESIZE, [this] { dispose(); });
    _waiting = everyFrame([this](double) {
        if (!LoadingGameScreen::instance()) dissolve();
    });
}

void Afterimage::dissolve() {
    _waiting.cancel();
    tween(DISSOLVE_SECONDS).alpha(0).ease(rt::ease::SineInOut).then([this] { dispose(); });
}

}  // namespace game
