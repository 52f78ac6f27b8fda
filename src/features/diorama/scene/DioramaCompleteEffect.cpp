#include "features/diorama/scene/DioramaCompleteEffect.h"

#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "ui/DisplayUtils.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/images/Parallax.h"

namespace game {
namespace {

using DisplayUtils::combineRGB;

constexpr rt::Color TINTS[] = {combineRGB(241, 90, 36), combineRGB(252, 238, 33), combineRGB(255, 29, 37),
                               combineRGB(0, 255, 0)};
constexpr float STRIP_SPEED = 1000, LINE_SPEED = 3000;
constexpr double CONFETTI_SECONDS = 6;

}  // namespace

void DioramaCompleteEffect::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("maskLayout", _maskLayout);
    b.need("line", _line);
    b.need("title", _title);
}

void DioramaCompleteEffect::build() {
    UIBuilderUIElement::build();
    _opening = _maskLayout->clipRect().value_or(rt::Rect()).size();
    for (const auto& child : std::vector(_maskLayout->children())) {
        const auto image = child.as<rt::Image>();
        if (!image || image->name() != "parallax") continue;
        _strips.push_back(&_maskLayout->add<Parallax>(*image, _opening.width));
        _strips.back()->setPosition(image->position());
    }
    turnLine(1);
    everyFrame([this](double seconds) { move(float(seconds)); });
}

void DioramaCompleteEffect::setTitle(const std::string& title) {
    _title->setText(title);
}

void DioramaCompleteEffect::move(float seconds) {
    for (Parallax* strip : _strips) {
        strip->setX(strip->x() + STRIP_SPEED * seconds);
        strip->checkBounds();
    }
    _line->setY(_line->y() + LINE_SPEED * seconds * _direction);
    if (_direction > 0 && _line->y() >= _opening.height + _line->height())
        turnLine(-1);
    else if (_direction < 0 && _line->y() <= -_line->height())
        turnLine(1);
}

void DioramaCompleteEffect::turnLine(float direction) {
    _direction = direction;
    _line->setX(direction < 0 ? _opening.width : 0);
    _line->setTint(TINTS[_tint++ % std::size(TINTS)]);
}

DioramaCompletedScreenEffect::DioramaCompletedScreenEffect()
    : BaseParticleEffect(CONFETTI_SECONDS,
                         {"pathYellowGlow", "pathBluePurple", "pathBlueGlow", "pathOrangeGlow", "pathRedGlow",
                          "cloningMachingParticle", "particle_blue", "particle_green", "particle_white",
                          "particle_red", "particle_yellow", "confetti", "confetti2", "confetti3",
                          "confetti4", "confetti5"}) {}

void DioramaCompletedScreenEffect::createParticles() {
    BaseParticleEffect::createParticles();
    Singleton::particleEffects().confettiEffect(field());
}

}  // namespace game
