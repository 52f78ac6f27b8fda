#include "features/tutorial/awards/SolomirAwardPopup.h"

#include "features/rewards/RewardDef.h"
#include "features/tutorial/awards/AwardMagic.h"
#include "services/ServicesManager.h"
#include "services/bus/TutorialNotifications.h"

namespace game {
namespace {

// A tutorial step waits for "tutorialAwardBoosterClosed", so it is sent even if the popup was closed earlier.
class AwardClock : public rt::Object {
public:
    static constexpr rt::Name NAME = "AwardClock";

    void closeInTime(rt::Weak<BaseUIBuilderPopup> popup) {
        using Magic = AwardMagic;
        after(Magic::REVEALED_AT + Magic::HOLD_SECONDS + Magic::FLIGHT_SECONDS + Magic::FADE_SECONDS,
              [popup] {
                  bus().send(NotificationType::TUTORIAL_AWARD_BOOSTER_CLOSED);
                  popup.with([](BaseUIBuilderPopup& open) { open.closePopUp(); });
              });
    }
};

}  // namespace

void SolomirAwardPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("container", _container);
    b.need("booster", _booster);
    b.need("boosterSolomir", _boosterSolomir);
    b.need("boosterCloud", _boosterCloud);
    b.need("text", _text);
    b.need("amountText", _amountText);
}

void SolomirAwardPopup::postInit() {
    UIBuilderPopup::postInit();
    setTouchable(false);
    _booster->setTexture(AwardMagic::pictureOf(_boosterType), rt::Image::Fit::KeepSize);
    playLayoutTweens();
    Singleton::service<AwardClock>().closeInTime(this);
    _show = play();
    _show.start();
}

rt::Script SolomirAwardPopup::play() {
    rt::Container& scene = *_booster->parent();
    auto& rays = scene.addChildAt(rt::make<ParticleField>(), scene.indexOf(*_booster));
    auto& magic = add<AwardMagic>();
    co_await magic.conjure(rays);
    _text->setText(localized(_boosterType));
    _amountText->setText(amountText(_amount));
    co_await rt::Pause(scope(), AwardMagic::HOLD_SECONDS);

    magic.trail(*_booster);
    const float target = scene.globalToLocal({AwardMagic::flightTargetX(_boosterType), 0}).x;
    tween(*_booster, AwardMagic::FLIGHT_SECONDS).x(target).alpha(0).ease(rt::ease::CubicIn);
}

}  // namespace game
