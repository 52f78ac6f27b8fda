#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// The player's truck, as the streak, the season and a subscription choose it, with the player at the wheel.
class MapAvatar : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "MapAvatar";
    MapAvatar() : UIBuilderUIElement(NAME, "trucks", Scaling::ToParent) {}

    static int getWinStreakTruckId();              // the goals that are reached; -1 for the usual truck
    static std::string getParticleTruckTexture();  // of the truck that drives across a level

private:
    void build() override;
    void showDriver(rt::Image&);
};

}  // namespace game
