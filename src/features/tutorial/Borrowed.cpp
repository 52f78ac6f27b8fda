#include "features/tutorial/Borrowed.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/FrameClip.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {

rt::DisplayObject* Borrowed::find(std::string_view name) {
    return name.empty() ? nullptr : rt::runtime().stage().find(name);
}

Borrowed::Borrowed(rt::DisplayObject& object, std::string_view nameSuffix, Return place)
    : _object(&object), _home(object.parent()), _ownName(object.name()),
      _index(place == Return::OnTop ? std::numeric_limits<int>::max() : object.parent()->indexOf(object)),
      _wasVisible(object.visible()), _wasTouchable(object.touchable()) {
    object.setName(_ownName + std::string(nameSuffix));
}

void Borrowed::build() {
    Container::build();
    addChild(_object);
    _object->setVisible(true);
    _object->setTouchable(false);
    everyFrame([this](double) { follow(); });
}

void Borrowed::follow() {
    if (_home && parent()) setMatrix(_home.get()->matrixTo(*parent()));
}

void Borrowed::putBack() {
    if (_object->parent() != this || !_home) return;
    _home.get()->addChildAt(*_object, std::min(_index, _home.get()->numChildren()));
    _object->setName(_ownName);
    _object->setTouchable(_wasTouchable);
    // Not setVisible(_wasVisible), because the object's owner may have hidden it meanwhile.
    if (!_wasVisible) _object->setVisible(false);
}

void TutorialHand::build() {
    Container::build();
    setTouchable(false);
    auto& hand = add<rt::FrameClip>(Singleton::assetManager().getTextures("ftue_hand_"), 3.f);
    hand.alignPivot();
    hand.setScale(_data.scale, _data.scaleY.value_or(std::abs(_data.scale)));
    hand.play();
    setVisible(false);
    everyFrame([this](double) { follow(); });
}

void TutorialHand::follow() {
    const auto target = _target.lock();
    setVisible(target && parent());
    if (visible())
        setPosition(target->localTo(*parent(), target->pivot()) + rt::Point{_data.offsetX, _data.offsetY});
}

}  // namespace game
