#include "features/loading/LoaderMeter.h"

#include "features/store/SubscriptionManager.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/config/ThemeManager.h"

namespace game {
namespace {

constexpr float PICTURE_SCALE = 0.5f;
constexpr float FULLEST = 0.95f;
constexpr double FILL_SECONDS = 2;
constexpr float VAN_WHEELS_Y = 6;
constexpr double VAN_BOB_SECONDS = 0.16;

rt::Ref<rt::Image> picture(const std::string& texture) {
    auto image = rt::make<rt::Image>(Singleton::assetManager().getTexture(texture));
    image->setScale(PICTURE_SCALE);
    return image;
}

}  // namespace

void LoaderMeter::build() {
    Container::build();
    setName("loaderMeter");
    const std::string season =
        Singleton::themeManager().currentSeasonalName() == ThemeManager::HALLOWEEN ? "_halloween" : "";
    const bool isVip = season.empty() && Singleton::subscriptionManager().isSubscriptionActive();

    _background = &addChild(picture("loader_background" + (isVip ? "_vip" : season)));
    auto& window = add<rt::Container>();
    window.addChild(picture("loader_fill" + season));

    const rt::Ref<rt::Image> mask = picture("loader_mask" + season);
    mask->setX(-mask->width());
    window.setMask(mask);
    _mask = mask.get();

    _van = &addChild(picture("loader_van"));
    _van->alignPivot(0.5f, 1);
    _van->setY(VAN_WHEELS_Y);
    tween(*_van, VAN_BOB_SECONDS).y(VAN_WHEELS_Y - 3).yoyo().endless();
}

void LoaderMeter::update(double) {
    if (std::exchange(_filling, true)) return;
    tween(*_mask, FILL_SECONDS).x((FULLEST - 1) * _mask->width()).ease(rt::ease::Linear);
    tween(*_van, FILL_SECONDS).x(FULLEST * _mask->width()).ease(rt::ease::Linear);
}

void LoaderMeter::fillTo(float share) {
    _mask->setX((share - 1) * _mask->width());
    _van->setX(share * _mask->width());
}

rt::Rect LoaderMeter::boundsUnder(const rt::Matrix& fromOwnSpace) const {
    return fromOwnSpace.apply(_background->bounds());
}

}  // namespace game
