#include "ui/boardview/animation/AnimationDropUtil.h"

#include <cmath>

namespace game::AnimationDropUtil {
namespace {

using namespace AnimationConfig;
constexpr double SECONDS_TO_TERMINAL = BLOCK_TERMINAL_SPEED / GRAVITY;
constexpr double CELLS_TO_TERMINAL = GRAVITY * SECONDS_TO_TERMINAL * SECONDS_TO_TERMINAL / 2;

}  // namespace

double getDropAccTime(double distance) {
    if (distance < CELLS_TO_TERMINAL) return std::sqrt(2 * distance / GRAVITY);
    return SECONDS_TO_TERMINAL + getDropLinearTime(distance - CELLS_TO_TERMINAL);
}

double getDropLinearTime(double distance) {
    return distance / BLOCK_TERMINAL_SPEED;
}

double getTimeByEase(double distance, DropEase ease) {
    switch (ease) {
    case DropEase::DROP_ACC: return getDropAccTime(distance);
    case DropEase::DROP_LINEAR: return getDropLinearTime(distance);
    case DropEase::DROP_SLOWER_SPEED: return distance / BLOCK_MOVE_SLOWER_SPEED;
    case DropEase::DEFAULT: break;
    }
    return distance / BLOCK_MOVE_SPEED;
}

double distanceFallen(double seconds) {
    if (seconds < SECONDS_TO_TERMINAL) return GRAVITY * seconds * seconds / 2;
    return CELLS_TO_TERMINAL + BLOCK_TERMINAL_SPEED * (seconds - SECONDS_TO_TERMINAL);
}

double dropAccEase(double seconds, double duration) {
    return duration > 0 ? distanceFallen(seconds) / distanceFallen(duration) : 1;
}

}  // namespace game::AnimationDropUtil
