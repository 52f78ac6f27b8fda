#include "ui/effects/EffectManager.h"

#include "runtime/Runtime.h"
#include "runtime/display/Container.h"
#include "runtime/display/Image.h"
#include "runtime/display/Quad.h"
#include "runtime/text/TextField.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {
namespace {

using rt::Point;
using rt::Property;
using rt::Timeline;
using rt::Tween;
namespace ease = rt::ease;

constexpr rt::Ease SPRINGY = ease::elastic(rt::Ease::Mode::Out, 1.2f, 0.6f);

Point times(Point scale, Point factor) {
    return {scale.x * factor.x, scale.y * factor.y};
}

Tween& thenScale(Timeline& steps, rt::DisplayObject& target, Point scale, double seconds) {
    return steps.append(target, seconds).scale(scale.x, scale.y);
}

Tween& thenGoAndReturn(Timeline& steps, rt::DisplayObject& target, Point home, Point away, double seconds) {
    steps.append(target, seconds / 2).position(away);
    return steps.append(target, seconds / 2).position(home);
}

float shakeOffset(float intensity) {
    rt::Random& random = rt::runtime().random();
    const float distance = std::round(float(random.uniform()) * std::trunc(intensity));
    return random.chance(0.5) ? distance : -distance;
}

// The scale that the target reaches in its next bounce. `share` is 1 in the first bounce and falls after
// that. If `bounce` is below 1 on either axis, it is multiplied by `share`, so the target gets smaller each
// time. If `bounce` differs from `final` on one axis only, the other axis keeps its scale.
Point bounceScale(Point bounce, Point final, float share) {
    const float factor = bounce.x < 1 || bounce.y < 1 ? share : 1;
    if (bounce.x == final.x) return {bounce.x, bounce.y * factor};
    if (bounce.y == final.y) return {bounce.x * factor, bounce.y};
    return bounce * factor;
}

}  // namespace

EffectManager& EffectManager::instance() {
    return Singleton::servicesManager().getService<EffectManager>();
}

void EffectManager::fadeAlpha(Target& target, float from, float to, double seconds, Done done) {
    target.setAlpha(from);
    tween(target, seconds).alpha(to).ease(ease::CubicIn).then(std::move(done));
}

void EffectManager::flashTarget(Target& target, float intensity, double seconds, rt::Color color, Done done) {
    const auto flash = rt::make<rt::Quad>(target.width(), target.height(), color);
    flash->alignPivot();
    flash->setPosition(target.position());
    flash->setTouchable(false);
    if (target.parent()) target.parent()->addChild(flash);
    fadeAlpha(*flash, intensity, 0, seconds);

    // The timer belongs to the manager, because a flash without a parent is destroyed at the end of this
    // function.
    after(seconds, [flash = rt::Weak(*flash), target = rt::Weak(target), done = std::move(done)] {
        if (target && done) done();
        flash.with([](rt::Quad& quad) { quad.dispose(); });
    });
}

// ---- moves ----

void EffectManager::moveFromTo(Target& target, Point from, Point to, double seconds, Done done) {
    target.setPosition(from);
    moveTo(target, to, seconds, std::move(done));
}

void EffectManager::moveTo(Target& target, Point to, double seconds, Done done) {
    tween(target, seconds).position(to).then(std::move(done));
}

void EffectManager::moveFromToWithBounce(Target& target, Point from, Point to, Point bounce, double seconds,
                                         Done done) {
    target.setPosition(from);
    Timeline& steps = timeline();
    steps.append(target, seconds * 2 / 3).position(bounce);
    steps.append(target, seconds / 3).position(to).then(std::move(done));
}

void EffectManager::moveAndReturn(Target& target, Point home, Point away, double seconds, Done done) {
    thenGoAndReturn(timeline(), target, home, away, seconds).then(std::move(done));
}

Tween& EffectManager::softCurve(Target& target, std::vector<Point> points, double seconds) {
    points.insert(points.begin(), target.position());
    return tween(target, seconds).along(rt::Path::soft(points)).ease(ease::QuadInOut);
}

void EffectManager::softCurvedAnimation(Target& target, std::vector<Point> points, double seconds,
                                        Done done) {
    softCurve(target, std::move(points), seconds).then(std::move(done));
}

void EffectManager::softCurvedAnimationWithRotation(Target& target, std::vector<Point> points, float degrees,
                                                    double seconds, Done done) {
    softCurve(target, std::move(points), seconds).turning(rt::radians(degrees)).then(std::move(done));
}

void EffectManager::moveToCurved(Target& target, Point from, Point to, float curve, Axis axis, double seconds,
                                 Done done) {
    const bool horizontal = axis == Axis::Horizontal;
    const Property travelled = horizontal ? Property::X : Property::Y;
    const Property bulging = horizontal ? Property::Y : Property::X;
    target.setPosition(from);

    Timeline& steps = timeline();
    steps.append(target, seconds / 2).by(bulging, curve);
    steps.append(target, seconds / 2).to(bulging, horizontal ? to.y : to.x);
    steps.at(0, target, seconds)
        .to(travelled, horizontal ? to.x : to.y)
        .ease(ease::CubicInOut)
        .then(std::move(done));
}

void EffectManager::jumpAndBounce(Target& target, Point offset, int bounces, float resistance, double seconds,
                                  Done done) {
    if (bounces < 1) return;
    const Point home = target.position();
    const double slot = seconds / (bounces + 1);

    Timeline& steps = timeline();
    Tween* last = &thenGoAndReturn(steps, target, home, home + offset, slot * bounces);
    for (int bounce = 0; bounce < bounces; ++bounce) {
        offset = offset * (1 / resistance);
        last = &thenGoAndReturn(steps, target, home, home + offset, slot);
    }
    last->then(std::move(done));
}

void EffectManager::shakeMoveSimple(Target& target, float intensity, double seconds, Done done) {
    shakeMoveMultiple(target, intensity, 1, seconds, std::move(done));
}

void EffectManager::shakeMoveMultiple(Target& target, float intensity, int count, double seconds, Done done) {
    if (count < 1) return;
    const Point home = target.position();

    Timeline& steps = timeline();
    Tween* last = nullptr;
    for (int shake = 0; shake < count; ++shake) {
        const Point offset{shakeOffset(intensity), shakeOffset(intensity)};
        last = &thenGoAndReturn(steps, target, home, home + offset, seconds / count);
    }
    last->then(std::move(done));
}

// ---- turns ----

void EffectManager::shakeRotation(Target& target, float intensity, double seconds, int repeat, Done done) {
    const float start = target.rotation();
    Timeline& steps = timeline();
    steps.append(target, seconds / 2).rotation(start + intensity);
    if (repeat == WITHOUT_END) {
        steps.append(target, seconds / 2)
            .rotation(start - intensity)
            .then([this, intensity, seconds, start, weak = rt::Weak(target)] {
                Timeline& swings = timeline().endless();
                swings.append(*weak.get(), seconds / 2).rotation(start + intensity);
                swings.append(*weak.get(), seconds / 2).rotation(start - intensity);
            });
        return;
    }
    for (int swing = 0; swing < repeat; ++swing) {
        steps.append(target, seconds / 2).rotation(start - intensity);
        steps.append(target, seconds / 2).rotation(start + intensity);
    }
    steps.append(target, seconds / 2).rotation(start).then(std::move(done));
}

void EffectManager::rotateAndBackToOriginalRotation(Target& target, float rotation, double seconds,
                                                    Done done) {
    Timeline& steps = timeline();
    steps.append(target, seconds / 2).rotation(rotation);
    steps.append(target, seconds / 2).rotation(target.rotation()).then(std::move(done));
}

void EffectManager::rotate(Target& target, float rotation, float velocity, Repeat repeat, double seconds,
                           Done done) {
    if (rotation == 0) return;
    Tween& turn =
        tween(target, seconds).rotation(rotation * velocity).ease(ease::Linear).then(std::move(done));
    if (repeat == Repeat::WithoutEnd) turn.endless();
}

// ---- scales ----

void EffectManager::scaleFromTo(Target& target, Point from, Point to, double seconds, Done done) {
    target.setScale(from.x, from.y);
    tween(target, seconds).scale(to.x, to.y).then(std::move(done));
}

void EffectManager::scaleAndBackToOriginalScale(Target& target, Point base, Point factor, double seconds,
                                                Done done) {
    if (base.x < 1 && base.y < 1) base = {1, 1};
    Timeline& steps = timeline();
    thenScale(steps, target, times(base, factor), seconds / 2);
    thenScale(steps, target, base, seconds / 2).then(std::move(done));
}

void EffectManager::showUpScale(Target& target, Point from, Point to, Point factor, double seconds,
                                Done done) {
    target.setScale(from.x, from.y);
    Timeline& steps = timeline();
    thenScale(steps, target, times(to, factor), seconds * 4 / 5);
    thenScale(steps, target, to, seconds / 5).ease(ease::CubicOut).then(std::move(done));
}

void EffectManager::scaleUpWithElastic(Target& target, Point from, Point to, Point factor, double seconds,
                                       Done done) {
    target.setScale(from.x, from.y);
    Timeline& steps = timeline();
    thenScale(steps, target, times(to, factor), seconds / 2);
    thenScale(steps, target, to, seconds / 2).ease(SPRINGY).then(std::move(done));
}

void EffectManager::scaleDownAndBounce(Target& target, Point from, Point to, Point bounce, int bounces,
                                       double seconds, Done done) {
    const double slot = seconds / (std::max(bounces, 0) + 1);
    target.setScale(from.x, from.y);

    Timeline& steps = timeline();
    Tween* last = &thenScale(steps, target, to, slot).ease(ease::ExpoOut);
    for (int left = bounces; bounces > 0 && left >= 0; left -= 2) {
        const bool settles = left <= 1;
        thenScale(steps, target, bounceScale(bounce, to, float(left) / float(bounces)), slot / 2)
            .ease(ease::ExpoOut);
        last = &thenScale(steps, target, to, settles ? slot * 1.5 : slot).ease(ease::ExpoOut);
    }
    last->then(std::move(done));
}

void EffectManager::flipEffect(Target& target, double seconds, Done edgeOn, Done done) {
    Timeline& steps = timeline();
    steps.append(target, seconds / 2).scaleX(0).then(std::move(edgeOn));
    steps.append(target, seconds / 3).scaleX(target.scaleX()).then(std::move(done));
}

// ---- pictures and numbers ----

void EffectManager::transformImageScaleEffect(rt::Image& image, std::string_view newTexture, Point factor,
                                              double seconds, Done done) {
    const float own = image.scaleX();
    Timeline& steps = timeline();
    steps.append(image, seconds / 6).scaleX(own * factor.x);
    steps.append(image, seconds / 3)
        .scaleX(0)
        .then([image = rt::Weak(image), name = std::string(newTexture)] {
            image.get()->setTexture(Singleton::assetManager().getTexture(name), rt::Image::Fit::KeepSize);
        });
    steps.append(image, seconds / 3).scaleX(own * factor.x);
    steps.append(image, seconds / 6).scaleX(own).then(std::move(done));
}

void EffectManager::counterNumber(rt::TextField& field, int endValue, double seconds, Done done) {
    const auto show = [field = rt::Weak(field), endValue](double running) {
        field.get()->setText(std::to_string(std::min(int(running), endValue)));
    };
    tween(field, seconds).count(rt::Value(field.text()).toInt(), endValue, show).then(std::move(done));
}

void EffectManager::animateFireworks(rt::Container& container, rt::Color color, float imageScale,
                                     double seconds, int frames) {
    std::vector<rt::Texture> textures;
    for (int frame = 1; frame <= frames; ++frame)
        textures.push_back(Singleton::assetManager().getTexture("firework_grey" + std::to_string(frame)));
    if (textures.empty()) return;

    auto& image = container.add<rt::Image>(textures.front());
    image.alignPivot();
    image.setScale(imageScale);
    image.setTint(color);
    spriteAnimation(image, textures, seconds);
}

void EffectManager::spriteAnimation(rt::Image& image, const std::vector<rt::Texture>& textures,
                                    double seconds) {
    if (textures.empty()) return;
    const rt::Weak weak(image);
    Timeline& steps = timeline();
    for (const rt::Texture& texture : textures) {
        const auto show = [weak, texture] { weak.get()->setTexture(texture, rt::Image::Fit::KeepSize); };
        steps.append(image, seconds / double(textures.size())).alpha(1).then(show);
    }
    steps.then([weak] { weak.with([](rt::Image& shown) { shown.dispose(); }); });
}

void EffectManager::addAnimationsInTimeLine(const std::vector<TimedTween>& tweens, Done done) {
    if (tweens.empty()) return;
    Timeline& steps = timeline().then(std::move(done));
    for (const TimedTween& timed : tweens) timed.describe(steps.at(timed.start, timed.target, timed.seconds));
}

void EffectManager::killTweens(const std::vector<const rt::Object*>& targets) {
    for (const rt::Object* target : targets)
        if (target) rt::stopTweens(*target);
}

std::vector<rt::Ref<rt::DisplayObject>> EffectManager::getAllChildren(const rt::Container& container) {
    return container.children();
}

}  // namespace game
