#pragma once
#include "data/Record.h"
#include "runtime/core/Object.h"
#include "services/config/BootstrapConfig.h"

namespace game {

class BaseUIBuilderPopup;

struct FTUEConfigVO {
    struct Entry {
        std::string ftue;  // the card's name
        rt::Value args, showAlways;
        static const rt::FieldList& fields();
    };
    std::map<int, Entry> levels;

    static Config<FTUEConfigVO> get();
    static const rt::FieldList& fields();
};

namespace FtueLocator {

enum class Mode { FirstTime, HowToPlay };

// The card that introduces what is new in this level, if it is due. Nothing is built until it is shown. One
// for the first time sends "startGameSliderEndCallback" when it is done.
rt::Ref<BaseUIBuilderPopup> getFTUE(int levelId, Mode = Mode::FirstTime);

}  // namespace FtueLocator
}  // namespace game
