#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// When the moves run low, the mascot pops in at the corner of the stage and makes the booster bar sparkle.
class LemurElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "LemurElement";
    LemurElement() : UIBuilderUIElement(NAME, "lemur") {}

    void tryToComeOut(int movesLeft);

private:
    void build() override;
    void comeOut();
    void shake();
    void leave();
    static void startShine();

    bool _shinePending = false;
};

}  // namespace game
