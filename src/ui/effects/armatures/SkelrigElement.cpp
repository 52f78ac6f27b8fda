#include "ui/effects/armatures/SkelrigElement.h"

#include "runtime/layout/LayoutElement.h"
#include "services/Singleton.h"
#include "services/assets/BaseAssetLoader.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"

namespace game {
namespace {

constexpr double SECONDS_BETWEEN_ATTEMPTS = 1;

// In a layout: {"cls": "SkelrigElement", "rig": "orlo", "state": "idle"}
rt::Ref<rt::DisplayObject> fromLayout(rt::LayoutElement& element) {
    auto figure =
        rt::make<SkelrigElement>(element.take("rig").toString(), nullptr, SkelrigElement::Load::Yes);
    figure->seekAndPlay(rt::Name::of(element.take("state").toString("idle")));
    return figure;
}

const rt::LayoutClasses::Entry ENTRY{"SkelrigElement", fromLayout};

}  // namespace

SkelrigElement::SkelrigElement(std::string_view skeletonName, rt::Ref<rt::DisplayObject> placeholder,
                               Load load)
    : _skeletonName(rt::Name::of(skeletonName)), _load(load), _placeholder(std::move(placeholder)) {}

void SkelrigElement::build() {
    Container::build();
    if (_placeholder) addChild(_placeholder);
    if (_load == Load::No) return init(Load::No);

    Singleton::skeletonAnimationManager().queueSkeletons({_skeletonName});
    Singleton::assetLoader().loadScenes(_skeletonName, guarded([this] { init(Load::Yes); }), LoadDelay::None);
}

void SkelrigElement::init(Load load) {
    if (load == Load::Yes) Singleton::skeletonAnimationManager().processLoadedSkeletons();
    if (_attemptsLeft == 0) return;
    --_attemptsLeft;
    buildArmature();
}

void SkelrigElement::buildArmature() {
    _armature = Singleton::skeletonAnimationManager().createArmature(_skeletonName);
    if (!_armature) {
        after(SECONDS_BETWEEN_ATTEMPTS, [this] { init(Load::Yes); });
        return;
    }
    if (_placeholder) std::exchange(_placeholder, nullptr)->dispose();
    addChild(_armature);
    on(*_armature, rt::COMPLETE, [this] { send(rt::COMPLETE); });
    on(*_armature, rt::ANIMATION_FRAME_EVENT,
       [this](const rt::Name& label) { send(rt::ANIMATION_FRAME_EVENT, label); });
    if (_firstState) _armature->gotoAndPlay(_firstState->first, _firstState->second);
}

void SkelrigElement::seekAndPlay(rt::Name state, rt::Playback playback) {
    if (_armature)
        _armature->gotoAndPlay(state, playback);
    else
        _firstState = {state, playback};
}

void SkelrigElement::setTimeScale(double scale) {
    if (_armature) _armature->setTimeScale(scale);
}

}  // namespace game
