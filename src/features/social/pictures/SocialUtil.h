#pragma once
#include <string>
#include <string_view>

namespace game::SocialUtil {

// The sizes of the network's pictures. The network sends the square picture, whichever size is requested.
constexpr std::string_view NORMAL = "normal", SMALL = "small", SQUARE = "square", LARGE = "large";

// The address of a player's picture, without anything secret in it.
std::string photoUrl(std::string_view id, std::string_view size = SQUARE);

// Check each address that another player's game sends: a foreign server would learn who looks at the picture.
bool isOnOurServer(std::string_view url);

}  // namespace game::SocialUtil
