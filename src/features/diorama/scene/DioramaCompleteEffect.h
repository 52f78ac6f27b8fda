#pragma once

#include "ui/UIBuilderUIElement.h"
#include "ui/effects/particles/BaseParticleEffect.h"

namespace game {

class Parallax;

// The frame around a finished scene: streaks run through it, and a line of light bounces up and down.
class DioramaCompleteEffect : public UIBuilderUIElement {
public:
    DioramaCompleteEffect()
        : UIBuilderUIElement("DioramaCompleteEffect", "diorama_complete_effect", Scaling::ToParent) {}

    void setTitle(const std::string&);
    rt::Size opening() const { return _opening; }

private:
    void bind(rt::Binder&) override;
    void build() override;
    void move(float seconds);
    void turnLine(float direction);

    rt::Container *_maskLayout = nullptr, *_line = nullptr;
    rt::TextField* _title = nullptr;
    std::vector<Parallax*> _strips;
    rt::Size _opening;
    float _direction = 1;
    std::size_t _tint = 0;
};

// Confetti over the whole stage.
class DioramaCompletedScreenEffect : public BaseParticleEffect {
public:
    DioramaCompletedScreenEffect();

private:
    void createParticles() override;
};

}  // namespace game
