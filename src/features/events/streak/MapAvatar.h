#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// The player's truck, with the player at the wheel. Its look depends on the streak, season and subscription.
class MapAvatar : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "MapAvatar";
    MapAvatar() : UIBuilderUIElement(NAME, "trucks", Scaling::ToParent) {}

    static int getWinStreakTruckId();              // index in EventWinStreakDef::trucks; -1: the usual truck
    static std::string getParticleTruckTexture();  // for the truck that drives across a level

private:
    void build() override;
    void showDriver(rt::Image&);
};

}  // namespace game
