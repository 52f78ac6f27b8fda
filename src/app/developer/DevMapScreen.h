// STAND-IN
#pragma once
#include "board/definitions/LevelDef.h"
#include "runtime/controls/Label.h"
#include "runtime/controls/List.h"
#include "runtime/navigation/Screen.h"

namespace game {

// Every level in a list; the chosen one as a picture, to be looked at or played.
class DevMapScreen : public rt::Screen {
private:
    void initialize() override;
    void layout(rt::Size) override;
    const LevelDef* chosenLevel() const;
    void playChosenLevel();

    rt::List* _list = nullptr;
    rt::Label* _facts = nullptr;
    rt::Control* _playButton = nullptr;
    rt::Container* _picture = nullptr;
};

}  // namespace game
