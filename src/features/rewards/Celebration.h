// What the popups that show a prize have in common.
#pragma once
#include <string>

namespace game {
class ParticleField;
struct RewardDef;
}  // namespace game

namespace game::Celebration {

constexpr float DIMMING = 0.9f;

void begin(ParticleField&);  // a fanfare, a burst over the plinth and a shower of confetti

// Coins and gems come as a heap that grows with their number.
std::string largeIconOf(const RewardDef&);

}  // namespace game::Celebration
