#include "app/startup/SplashScreen.h"

#include "runtime/clock/Tween.h"
#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/device/PlatformUtil.h"

namespace game {
namespace {

constexpr float GLOW_SCALE = 5;
constexpr float BOB_HEIGHT = 25;
constexpr double BOB_SECONDS = 0.2;
constexpr float TEXT_MARGIN = 48;

rt::Image& addCentered(rt::Container& parent, std::string_view texture) {
    rt::Image& image = parent.add<rt::Image>(Singleton::assetManager().getTexture(texture));
    image.setName(texture);
    image.alignPivot();
    return image;
}

}  // namespace

void SplashScreen::build() {
    Screen::build();
    setName("splash");
    Singleton::assetLoader().loadSceneAtOnce("splash");

    _background = &addCentered(*this, "LoadingScreenBackground");
    _glow = &addCentered(*this, "LoadingScreenGlow");
    _icons = &addCentered(*this, "LoadingScreenIcons");
    _middle = &add<rt::Container>();
    _truck = &addCentered(*_middle, "LoadingTruck");
    addCentered(*_middle, "LoadingText").setY(_truck->height());
    _glow->setScale(GLOW_SCALE);
    if (PlatformUtil::isiOS()) _middle->setAlpha(0);
}

void SplashScreen::layout(rt::Size box) {
    for (const auto& layer : children()) layer->setPosition(rt::Rect::of(box).center());
    _background->setSize(box.width, box.height);
    const rt::Size icons = _icons->texture().size();
    _icons->setScale(std::max(box.width / icons.width, box.height / icons.height));
}

void SplashScreen::startLoadingEffects() {
    if (!PlatformUtil::isiOS()) return bob();

    _glow->setAlpha(0);
    rt::Timeline& pulses = timeline();
    pulses.append(*_glow, 0.1).alpha(1).ease(rt::ease::QuadInOut);
    pulses.append(*_glow, 1.4).alpha(0).ease(rt::ease::QuadInOut);
    pulses.repeat(1).then([this] {
        _middle->setAlpha(1);
        bob();
    });
}

void SplashScreen::bob() {
    tween(*_truck, BOB_SECONDS).y(-BOB_HEIGHT).ease(rt::ease::Linear).yoyo().endless();
}

void StartFailureScreen::layout(rt::Size box) {
    removeChildren();
    const std::string text = "Hollowmere cannot start.\n\n" + _reason;
    add<rt::TextField>(box.width - 2 * TEXT_MARGIN, box.height, text,
                       rt::TextFormat{.font = "_sans", .size = 26})
        .setX(TEXT_MARGIN);
}

}  // namespace game
