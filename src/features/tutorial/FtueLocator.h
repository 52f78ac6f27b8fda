// STAND-IN
#pragma once
#include "runtime/core/Object.h"

#include <functional>

namespace game {

class BaseUIBuilderPopup;
struct LevelDef;

// No level has a card.
class FtueLocator : public rt::Object {
public:
    static constexpr rt::Name NAME = "FtueLocator";
    enum class Mode { FirstTime, HowToPlay };

    // The card that introduces something new in this level; closing it sends "startGameSliderEndCallback".
    rt::Ref<BaseUIBuilderPopup> getFTUE(const LevelDef& level, Mode = Mode::FirstTime) {
        return cardOf ? cardOf(level) : nullptr;
    }

    std::function<rt::Ref<BaseUIBuilderPopup>(const LevelDef&)> cardOf;  // for a test
};

}  // namespace game
