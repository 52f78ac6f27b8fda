// The common effects of popups that show a prize.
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

void begin(ParticleField&);  // a sound, sparks round the prize and a shower of confetti

// Rocks an object back and forth until the scope ends, but at most for `seconds`.
void wiggle(rt::Scope&, rt::DisplayObject&, double seconds, float angle, int cycles);
void rockWaitingPack(rt::Scope&, rt::DisplayObject& pack);

// Coins and gems are shown as a heap, which grows with the amount.
std::string largeIconOf(const RewardDef&);

}  // namespace game::Celebration
