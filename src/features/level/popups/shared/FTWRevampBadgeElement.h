#pragma once
#include "features/level/popups/shared/RevampElement.h"

namespace game {

// The medal for a first or a second try. Before a level it is simply shown; after a win it waits for
// "startBadgeAnimation", is stamped onto the popup and sends "startBounceRewards".
class FTWRevampBadgeElement : public RevampElement {
public:
    static constexpr rt::Name NAME = "FTWRevampBadgeElement";

    enum class Try { First, Second };
    enum class Entrance { None, Stamped };
    FTWRevampBadgeElement(Try attempt, Entrance entrance)
        : RevampElement(NAME, "firsttrywin_improvements_badges"), _try(attempt), _entrance(entrance) {}

    void animate();

private:
    void bind(rt::Binder&) override;
    void build() override;
    rt::Container& badge() const { return *(_try == Try::First ? _badge1stTry : _badge2ndTry); }
    void fadeIn(std::string_view name, double seconds, double delay);
    void stamp(std::string_view name, float restingScale, double delay);

    Try _try;
    Entrance _entrance;
    rt::Container* _badge1stTry = nullptr;
    rt::Container* _badge2ndTry = nullptr;
};

}  // namespace game
