#pragma once
#include "features/rewards/RewardElement.h"

namespace rt {
class Group;
class ScrollContainer;
}  // namespace rt

namespace game::HeistBounty {

inline constexpr int TILES_IN_A_ROW = 4;

RewardElement::Options optionsFor(const RewardDef&, std::string_view layout);
void fill(rt::ScrollContainer&);  // shows the loot of the run
RewardElement& addTile(rt::Group&, const RewardDef&, std::string_view layout, float width);
void showFloor(rt::Container&, int floor);  // adds the floor's plate, centred on the origin

}  // namespace game::HeistBounty
