#pragma once
#include "runtime/display/Container.h"
#include "runtime/display/Image.h"
#include "ui/boardview/sprites/components/ViewComponent.h"

namespace game {

// {"explode": sound, "explodeList": {hits: sound}, "postMove": {hits: sound}, "spawn": sound}
class SFXComponent : public ViewComponent {
public:
    using ViewComponent::ViewComponent;

    void enterPlay() override;
    void explode(int explodeCount) override;
    void postMoveFX() override;
};

// Makes the piece swell: when a rule adds or activates this component, and with "on_explode" also whenever
// something breaks beside it. {"tween_time": 1, "x_scale": 1, "y_scale": 1, "repeat": -1, "shake": false}
class BulgeEffectComponent : public ViewComponent {
public:
    using ViewComponent::ViewComponent;

    void enterPlay() override;
    void onExplode() override;

private:
    void activeChanged() override { active() ? start() : stop(); }
    void ending() override;
    void start();
    void stop();
    PieceData setting(rt::Name key) const;

    rt::Scope _swelling{*this};
};

// A picture over the piece that flickers now and then. {"asset": texture, "type": "flicker", "delay": 5,
// "delayVar": 1, "offsetX": 0, "offsetY": 0}
class AnimatedEffectComponent : public ViewComponent {
public:
    using ViewComponent::ViewComponent;

    void initView() override;

private:
    void ending() override;
    void awaitFlicker();
    void flicker();

    rt::Ref<rt::Image> _image;
};

// A label over the piece, such as the number that links two portals. {"text": "P", "editor_only": true}
class ViewTextComponent : public ViewComponent {
public:
    using ViewComponent::ViewComponent;

    std::string editorText() const;
    void initView() override;

private:
    void ending() override;

    rt::Ref<rt::DisplayObject> _field;
};

// The record names the sprite's class. Its other keys are settings of that sprite.
namespace SpriteClassComponent {
rt::Name className(const GameObjectDef&);
void initView(GameSprite&);
}  // namespace SpriteClassComponent

}  // namespace game
