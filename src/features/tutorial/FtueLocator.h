// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

class BaseUIBuilderPopup;
struct LevelDef;

// No level has a card.
class FtueLocator : public rt::Object {
public:
    static constexpr rt::Name NAME = "FtueLocator";
    // The card that introduces something new in this level; closing it sends "startGameSliderEndCallback".
    rt::Ref<BaseUIBuilderPopup> getFTUE(const LevelDef&) { return nullptr; }
};

}  // namespace game
