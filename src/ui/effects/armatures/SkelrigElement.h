#pragma once
#include "runtime/rig/Armature.h"

namespace game {

// Shows one armature by name, as soon as it can be built:
//
//     auto& orlo = add<SkelrigElement>("orlo", nullptr, SkelrigElement::Load::Yes);
//     orlo.seekAndPlay("idle");
//
// The element repeats the armature's messages, so listen to the element: `on(orlo, rt::COMPLETE, ...)`.
class SkelrigElement : public rt::Container {
public:
    enum class Load { No, Yes };  // No: the caller queues and loads the armature

    explicit SkelrigElement(std::string_view skeletonName, rt::Ref<rt::DisplayObject> placeholder = nullptr,
                            Load = Load::No);

    // If the armature does not exist yet, playback starts as soon as it does.
    void seekAndPlay(rt::Name state, rt::Playback = {});
    double getTimeScale() const { return _armature ? _armature->timeScale() : -1; }
    void setTimeScale(double);
    rt::Armature* display() const { return _armature.get(); }  // null until it is built

protected:
    void build() override;

private:
    void init(Load);
    void buildArmature();

    rt::Name _skeletonName;
    Load _load;
    rt::Ref<rt::DisplayObject> _placeholder;
    rt::Ref<rt::Armature> _armature;
    int _attemptsLeft = 5;
    std::optional<std::pair<rt::Name, rt::Playback>> _firstState;
};

}  // namespace game
