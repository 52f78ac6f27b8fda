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

// The card that introduces the new element of this level; null if none is due. Its content is built only when
// it is shown. With Mode::FirstTime it sends "startGameSliderEndCallback" when it closes.
rt::Ref<BaseUIBuilderPopup> getFTUE(int levelId, Mode = Mode::FirstTime);

}  // namespace FtueLocator
}  // namespace game
