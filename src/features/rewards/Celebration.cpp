#include "features/rewards/Celebration.h"

#include "features/rewards/RewardDef.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "services/sound/SoundIds.h"
#include "services/sound/SoundNotification.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game::Celebration {
namespace {

constexpr double ARRIVAL = 0.3;  // seconds until the prize is in its place

struct Heap {
    std::string_view currency;
    int atLeast;
    const char* picture;
};

constexpr Heap HEAPS[] = {{"coins", 100, "coins_3"}, {"coins", 25, "coins_2"},  {"coins", 2, "coins_1"},
                          {"uranium", 50, "gems_3"}, {"uranium", 20, "gems_2"}, {"uranium", 2, "gems_1"}};

}  // namespace

void begin(ParticleField& field) {
    ParticleEffects& effects = Singleton::particleEffects();
    effects.executePresetEffects(field, {320, 500},
                                 {"postGameStarGlow", "reward_sparks", "reward_confetti_red",
                                  "reward_confetti_yellow", "reward_confetti_blue"},
                                 ARRIVAL);
    effects.activatePresetLineEffects(
        field, {0, -20}, {640, -20},
        {"confettiRainRed", "confettiRainGreen", "confettiRainBlue", "confettiRainYellow"});
    bus().send(SoundNotification::MESSAGE, {SoundIds::SOUND_STAR_LEVELCOMPLETE_SPARKLE.text(), ARRIVAL});
}

void wiggle(rt::Scope& scope, rt::DisplayObject& object, double seconds, float angle, int cycles) {
    const double quarter = seconds / cycles / 4;
    rt::Timeline& cycle = scope.timeline();
    cycle.append(object, quarter).rotation(angle).ease(rt::ease::Linear);
    cycle.append(object, 2 * quarter).rotation(-angle).ease(rt::ease::Linear);
    cycle.append(object, quarter).rotation(0).ease(rt::ease::Linear);
    cycle.repeat(cycles - 1);
}

void rockWaitingPack(rt::Scope& scope, rt::DisplayObject& pack) {
    wiggle(scope, pack, 8, 0.15f, 30);
}

std::string largeIconOf(const RewardDef& reward) {
    for (const Heap& heap : HEAPS)
        if (reward.name == heap.currency && reward.amount >= heap.atLeast) return heap.picture;
    return reward.asset;
}

}  // namespace game::Celebration
