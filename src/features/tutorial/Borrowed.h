#pragma once

#include "runtime/display/Container.h"

namespace game {

// Shows an object of the screen above the dimming. The object keeps its own position and size, and this
// container has the matrix of the object's old parent, so nothing seems to move, even after a resize. The
// object returns to its old parent when `putBack` is called or this container is destroyed.
class Borrowed : public rt::Container {
public:
    enum class Return { ToItsIndex, OnTop };

    static rt::DisplayObject* find(std::string_view name);  // anywhere on the stage
    Borrowed(rt::DisplayObject& object, std::string_view nameSuffix, Return);

    rt::DisplayObject& object() const { return *_object; }
    bool isHomeless() const { return !_home || !_home.get()->stage(); }  // its screen or popup has gone
    void follow();
    void putBack();

private:
    void build() override;
    void ending() override { putBack(); }

    rt::Ref<rt::DisplayObject> _object;
    rt::Weak<rt::Container> _home;
    std::string _ownName;
    int _index;
    bool _wasVisible, _wasTouchable;
};

// A hand that taps at a point again and again.
class TutorialHand : public rt::Container {
public:
    struct Data {
        float scale = -1;  // negative: mirrored
        std::optional<float> scaleY;
        float offsetX = 0, offsetY = 0;  // from the target's pivot to the hand's middle
    };

    TutorialHand(Data data, rt::DisplayObject& target) : _data(data), _target(target) {}

private:
    void build() override;
    void follow();

    Data _data;
    rt::Weak<rt::DisplayObject> _target;
};

}  // namespace game
