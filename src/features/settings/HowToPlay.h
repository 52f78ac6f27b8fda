#pragma once
#include "runtime/core/Object.h"

namespace game {

class BaseUIBuilderPopup;

// Replays the tutorial cards of all levels that the player has reached, one after the other.
class HowToPlay : public rt::Object {
public:
    static constexpr rt::Name NAME = "HowToPlay";
    static HowToPlay& instance();
    static bool hasCards();

    void init();  // starts with the first card
    void onNext();
    void closeAll();

private:
    int _level = 0;  // the level of the current card
    rt::Weak<BaseUIBuilderPopup> _card;
    rt::Scope _replay{*this};
};

}  // namespace game
