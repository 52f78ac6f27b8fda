#include "features/hub/badges/BadgesAnimator.h"

#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {
namespace {

using enum rt::Property;
using rt::ease::Linear;

constexpr float SLIDE_DISTANCE = 250;
constexpr float Y_OFFSET = -300;
constexpr rt::Name EXPLODE_KEYS[] = {"postGameStarBeam1",    "postGameStarBeam2", "postGameStarBeam3",
                                     "postGameStarBeam4",    "postGameStarRing1", "postGameStarRing2",
                                     "postGameStarParticles"};
constexpr rt::Name PARTICLE_TEXTURES[] = {
    "endLevelScoreOrange", "starPostGame",         "star_white", "star_yellow_p",
    "radial_white_01",     "radial_white_fade_02", "sparkle1",   "sys_particle_2"};

rt::Tween& scaleFrom(rt::Tween& tween, float start) {
    return tween.from(ScaleX, start).from(ScaleY, start);
}

}  // namespace

// ---- the flying token ----

void BadgeFloatingParticles::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("mainContainer", _mainContainer);
    b.need("burst", _burst);
    b.need("iconImage", _iconImage);
    b.need("amount", _amount);
}

void BadgeFloatingParticles::build() {
    UIBuilderUIElement::build();
    setTouchable(false);
    setY(Y_OFFSET);
    _amount->setText("+" + std::to_string(_gain));
    _iconImage->setTexture(texture(_imageName), rt::Image::Fit::KeepSize);
}

void BadgeFloatingParticles::animate(int direction) {
    rt::Container& token = *_mainContainer;
    token.setPosition(232.22f * float(direction), 576.63f);
    token.setAlpha(0);
    _burst->setAlpha(0);

    rt::Timeline& flight = timeline();
    flight.at(0, token, 0.3).alpha(1).y(367.63f).scale(1.3f).ease(Linear);
    flight.at(0.5, token, 0.4).y(390).ease(Linear);
    after(0.7, [this] { scaleFrom(tween(*_mainContainer, 0.4), 1.15f).scale(1.3f).ease(Linear); });
    flight.at(1.1, token, 0.5).x(0).ease(Linear);
    flight.at(1.1, token, 0.3).y(300).ease(Linear);
    flight.at(1.4, token, 0.3).y(390).ease(Linear);
    flight.at(1.4, token, 0.5).scale(0.2f).ease(rt::ease::ExpoIn);
    flight.at(1.4, token, 0.5).alpha(0).ease(rt::ease::CubicOut);

    flight.at(0.2, *_burst, 0.5).alpha(0.5f).ease(Linear);
    flight.at(1, *_burst, 0.5).alpha(0).ease(Linear);
    tween(*_burst, 5).by(Rotation, 2 * rt::PI).endless();
    after(1.6, [this] { explode(); });
}

void BadgeFloatingParticles::explode() {
    auto& field = _sprite->add<ParticleField>();
    field.setY(-Y_OFFSET);
    field.run(ParticleField::POPUP);
    Singleton::particleEffects().initField(field, PARTICLE_TEXTURES);
    Singleton::particleEffects().executePresetEffects(field, {}, EXPLODE_KEYS);
}

// ---- the badge ----

void BadgesAnimator::inAnimation(rt::DisplayObject& root, int side) {
    if (_leaving) return;
    root.setVisible(true);
    scaleFrom(tween(_badge, 0.75), 1.1f)
        .from(X, -SLIDE_DISTANCE * float(side))
        .x(0)
        .scale(1)
        .ease(rt::ease::back(rt::ease::Out, 2));
    tween(_badge, 1).from(Rotation, -1.5f * float(side)).rotation(0);
    glowOnce();
    if (rt::DisplayObject* starBurst = _badge.find("starBurst")) starBurstAnimation(*starBurst);
}

void BadgesAnimator::outAnimation(int side, rt::Action callback) {
    if (std::exchange(_leaving, true)) return;
    _hurry.end();
    _badge.setTouchable(false);
    tween(_badge, 0.5).from(X, 0).x(-SLIDE_DISTANCE * float(side)).ease(rt::ease::BackIn);
    tween(_badge, 0.25).from(Rotation, -0.25f * float(side)).rotation(0).ease(rt::ease::QuadIn);
    glowOnce();
    if (callback) after(0.5, std::move(callback));
    after(0.7, [this] { _badge.setVisible(false); });
}

void BadgesAnimator::glowOnce() {
    if (rt::DisplayObject* glow = _badge.find("glow_01")) glowAnimation(*glow);
}

void BadgesAnimator::glowAnimation(rt::DisplayObject& glow) {
    scaleFrom(tween(glow, 0.65), 2.25f).scale(1).ease(rt::ease::QuadIn);
}

void BadgesAnimator::starBurstAnimation(rt::DisplayObject& starBurst) {
    starBurst.setAlpha(0);
    rt::Timeline& flash = timeline();
    flash.at(0.5, starBurst, 0.01).alpha(1);
    flash.at(0.51, starBurst, 0.49).alpha(0).ease(rt::ease::QuadIn);
    tween(starBurst, 2).by(Rotation, 2 * rt::PI);
    scaleFrom(tween(starBurst, 2), 1.25f).scale(0.5f).ease(rt::ease::QuadIn);
    tween(starBurst, 0.5).scale(0.5f).delay(1);
}

void BadgesAnimator::hurryAnimation(rt::DisplayObject& redTimer, bool wiggleEnabled) {
    constexpr double REST = 4, HALF_PULSE = 0.3;
    redTimer.setVisible(true);
    redTimer.setAlpha(0);
    rt::Timeline& pulse = _hurry.timeline().wait(REST);
    if (wiggleEnabled)
        pulse.call([this] { wiggle(_badge, {.duration = 0.24, .rotation = 0.21f, .pauseTime = 0}); });
    pulse.append(redTimer, HALF_PULSE).alpha(1).ease(Linear);
    pulse.alongside(_badge, HALF_PULSE).scale(1.25f).ease(Linear);
    pulse.append(redTimer, HALF_PULSE).alpha(0).ease(Linear);
    pulse.alongside(_badge, HALF_PULSE).scale(1).ease(Linear);
    pulse.endless();
}

void BadgesAnimator::wiggle(rt::DisplayObject& part, const Wiggle& how) {
    const double shake = how.duration / how.repeatLoop;
    rt::Timeline& loop = timeline();
    for (int done = 0; done < how.shakes; ++done) {
        loop.append(part, shake / 4).rotation(how.rotation).ease(Linear);
        loop.append(part, shake / 2).rotation(-how.rotation).ease(Linear);
        loop.append(part, shake / 4).rotation(0).ease(Linear);
    }
    loop.wait(std::max(0.0, how.pauseTime - shake * (how.shakes - 1))).repeat(how.repeatLoop - 1);
}

void BadgesAnimator::specialParticles(rt::Container& specialBackBurst, rt::Container& specialParticlesAnim) {
    struct Sparkle {
        std::string_view name;
        double delay;
        float y;
    };
    constexpr Sparkle SPARKLES[] = {{"sparkle_1", 0, 10}, {"sparkle_2", 0.65, 5}, {"sparkle_3", 1.1, -55}};
    const auto shimmer = [this](rt::DisplayObject& part, double delay) {
        tween(part, 1).from(Alpha, 0).alpha(1).ease(Linear).delay(delay).yoyo().endless();
    };

    specialParticlesAnim.setVisible(true);
    for (const auto& [name, delay, y] : SPARKLES) {
        rt::DisplayObject* sparkle = specialParticlesAnim.childByName(name);
        if (!sparkle) continue;
        shimmer(*sparkle, delay);
        tween(*sparkle, 2).y(y).delay(delay).endless();
    }
    specialBackBurst.setVisible(true);
    for (int index = 0; index < specialBackBurst.numChildren(); ++index)
        if (auto* decor =
                specialBackBurst.childByName("collection_store_image_decor_" + std::to_string(index)))
            shimmer(*decor, index * 0.25);
}

void BadgesAnimator::floatingParticles(int side, rt::Container& container, std::string_view imageName,
                                       int amount) {
    if (_disposed) return;
    auto& gain = container.add<BadgeFloatingParticles>(imageName, amount);
    gain.animate(side);
    _floatingParticles.push_back(gain);
}

// Ends a slide or a pulse, and puts the badge back in its place. A badge that is leaving is not stopped.
void BadgesAnimator::stopBadgeAnimation() {
    _hurry.end();
    if (_leaving) return;
    rt::stopTweens(_badge);
    _badge.setX(0);
    _badge.setScale(1);
    _badge.setRotation(0);
}

void BadgesAnimator::dispose() {
    _disposed = true;
    for (const auto& gain : std::exchange(_floatingParticles, {}))
        gain.with([](rt::DisplayObject& shown) { shown.dispose(); });
    if (_leaving) _badge.setVisible(false);
    endScopes();
}

}  // namespace game
