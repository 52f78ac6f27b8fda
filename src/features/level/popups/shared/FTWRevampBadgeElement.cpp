#include "features/level/popups/shared/FTWRevampBadgeElement.h"

#include "services/bus/RewardNotifications.h"
#include "services/sound/Sounds.h"

namespace game {

namespace {
constexpr float STAMP_SCALE = 2.5f;
constexpr double TEXT_AT = 0.6, SOUND_AT = 0.63;
}  // namespace

void FTWRevampBadgeElement::bind(rt::Binder& b) {
    RevampElement::bind(b);
    b.need("badge1stTry", _badge1stTry);
    b.need("badge2ndTry", _badge2ndTry);
}

void FTWRevampBadgeElement::build() {
    RevampElement::build();
    _badge1stTry->setVisible(_try == Try::First);
    _badge2ndTry->setVisible(_try == Try::Second);
    if (_entrance == Entrance::None) return;
    setVisible(false);
    once(bus(), NotificationType::START_BADGE_ANIMATION, [this] { animate(); });
}

void FTWRevampBadgeElement::animate() {
    after(TEXT_AT, [] { bus().send(NotificationType::START_BOUNCE_REWARDS); });
    after(SOUND_AT, [] { playSound(Sounds::SOUND_BOSS_PUNCH_01); });
    setVisible(true);

    fadeIn("baseSprite", 0.2, 0.1);
    stamp("baseImage", 1.3027f, 0);
    fadeIn("textParentContainer", 0.1, TEXT_AT);
    stamp("textContainer", 1.1617f, TEXT_AT);
    fadeIn("glows", 0.8, 0.8);
    auto& fullLight = part(badge(), "fullLight");
    fullLight.setAlpha(1);
    tween(fullLight, 2).alpha(0).delay(1.3).ease(rt::ease::Linear);
}

void FTWRevampBadgeElement::fadeIn(std::string_view name, double seconds, double delay) {
    tween(part(badge(), name), seconds).from(rt::Property::Alpha, 0).delay(delay);
}

void FTWRevampBadgeElement::stamp(std::string_view name, float restingScale, double delay) {
    auto& stamped = part(badge(), name);
    stamped.setScale(STAMP_SCALE);
    tween(stamped, 0.3).scale(restingScale).delay(delay).ease(rt::ease::Linear);
}

}  // namespace game
