#pragma once
#include <string>
#include <string_view>

namespace game::SocialUtil {

// The network's sizes. It serves the square one whatever is asked for.
constexpr std::string_view NORMAL = "normal", SMALL = "small", SQUARE = "square", LARGE = "large";

// Where the network keeps a player's picture, without anything that only the player may know.
std::string photoUrl(std::string_view id, std::string_view size = SQUARE);

// Other players' games say where their pictures are, and any other server would learn who looks at them.
bool isOnOurServer(std::string_view url);

}  // namespace game::SocialUtil
