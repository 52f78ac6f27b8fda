// What the popups that show a prize have in common.
#pragma once
#include <string>

namespace rt {
class DisplayObject;
class Scope;
}  // namespace rt

namespace game {
class ParticleField;
struct RewardDef;
}  // namespace game

namespace game::Celebration {

constexpr float DIMMING = 0.9f;

void begin(ParticleField&);  // a fanfare, a burst over the plinth and a shower of confetti

// Rocks an object to and fro for as long as the scope lasts, at most `seconds`.
void wiggle(rt::Scope&, rt::DisplayObject&, double seconds, float angle, int cycles);
void rockWaitingPack(rt::Scope&, rt::DisplayObject& pack);

// Coins and gems come as a heap that grows with their number.
std::string largeIconOf(const RewardDef&);

}  // namespace game::Celebration
