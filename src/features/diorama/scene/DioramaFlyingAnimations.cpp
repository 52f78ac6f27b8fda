#include "features/diorama/scene/DioramaFlyingAnimations.h"

#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/bus/DioramaNotifications.h"
#include "services/player/User.h"
#include "services/sound/SoundNotification.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {
namespace {

constexpr double DURATION = 0.75, STAGGER = 0.2 * DURATION;
constexpr float STAR_WIDTH = 70;
constexpr rt::Name BURST[] = {"postGameStarBeam1",    "postGameStarBeam2", "postGameStarBeam3",
                              "postGameStarBeam4",    "postGameStarRing1", "postGameStarRing2",
                              "postGameStarParticles"};
constexpr rt::Name TEXTURES[] = {
    "endLevelScoreOrange", "starPostGame",         "star_white", "star_yellow_p",
    "radial_white_01",     "radial_white_fade_02", "sparkle1",   "sys_particle_2"};

}  // namespace

void DioramaFlyingAnimations::build() {
    Container::build();
    setTouchable(false);
    _start.parent()->addChildAt(*this, _start.parent()->indexOf(_start));
}

void DioramaFlyingAnimations::makeAnimations() {
    Singleton::particleEffects().initField(_field, TEXTURES);
    SoundNotification::play("hm_sfx_star_gameplay_01");

    const int stars = std::exchange(Singleton::user().lastLevelEarnedStars, 0);
    const rt::Size window = rt::runtime().stage().size();
    const float row = std::min(window.width, window.height);  // keeps the stars together in a wide window
    for (int i = 0; i < stars; ++i)
        fly({(window.width - row) / 2 + row / float(stars + 1) * float(i + 1), window.height * 3 / 5},
            STAGGER * i);

    after(3.5 * DURATION + STAGGER * std::max(stars - 1, 0), [] {
        bus().send(NotificationType::DIORAMA_ANIMATION_COMPLETE, DioramaAnimationOrder::WIN_LEVEL_ANIMATION);
        bus().send(NotificationType::DIORAMA_SCREEN_FLOW_UPDATE, DioramaAnimationOrder::WIN_LEVEL_ANIMATION);
    });
}

void DioramaFlyingAnimations::fly(rt::Point rest, double delay) {
    auto& star = add<rt::Image>(Singleton::assetManager().getTexture("popup_star"));
    const float scale = STAR_WIDTH / star.width();
    star.alignPivot();
    star.setPosition(_start.bounds().center());
    star.setScale(0.1f);
    star.setAlpha(0.5f);
    tween(star, DURATION)
        .delay(delay)
        .along(rt::Path::through({star.position(), {rest.x, rest.y * 5 / 6}, rest}))
        .by(rt::Property::Rotation, 2 * rt::PI)
        .scale(2 * scale)
        .alpha(1);

    const rt::Ref<ParticleEmitter> trail = Singleton::particleEffects().getPresetEmitter("boosterTrail");
    if (trail) {
        _field.addEmitter(trail);
        trail->follow(star);
    }
    after(1.75 * DURATION + delay, [this, flying = rt::Weak<rt::Image>(star), rest, scale] {
        tween(*flying.get(), DURATION)
            .ease(rt::ease::QuadIn)
            .along(rt::Path::through({rest, {0.9f * rest.x, 1.1f * rest.y}, _destination()}))
            .by(rt::Property::Rotation, 2 * rt::PI)
            .scale(scale)
            .then([this, flying] { land(*flying.lock()); });
    });
}

void DioramaFlyingAnimations::land(rt::DisplayObject& star) {
    Singleton::particleEffects().executePresetEffects(_field, star.position(), BURST);
    star.dispose();
    bus().send(NotificationType::STAR_ANIMATION_COMPLETE);
    const bool first = rt::runtime().random().chance(0.5);
    bus().send(SoundNotification::MESSAGE,
               {.soundName = first ? "hm_sfx_star_levelcomplete_01" : "hm_sfx_star_levelcomplete_02",
                .soundInterruptable = true});
}

}  // namespace game
