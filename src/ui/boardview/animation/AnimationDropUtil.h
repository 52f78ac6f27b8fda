// How long pieces take to move. Distances are in cells.
#pragma once

namespace game {

namespace AnimationConfig {
inline constexpr double BLOCK_MOVE_SPEED = 8;  // cells a second
inline constexpr double BLOCK_MOVE_SLOWER_SPEED = 5;
inline constexpr double BLOCK_TERMINAL_SPEED = 14;
inline constexpr double GRAVITY = 50;  // cells per second squared
}  // namespace AnimationConfig

enum class DropEase { DEFAULT, DROP_ACC, DROP_LINEAR, DROP_SLOWER_SPEED };

namespace AnimationDropUtil {

double getDropAccTime(double distance);  // for a fall that starts from rest
double getDropLinearTime(double distance);
double getTimeByEase(double distance, DropEase);

double distanceFallen(double seconds);                // by a fall that starts from rest
double dropAccEase(double seconds, double duration);  // the share of the distance that is covered

}  // namespace AnimationDropUtil
}  // namespace game
