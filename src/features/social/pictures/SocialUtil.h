#pragma once
#include <string>
#include <string_view>

namespace game::SocialUtil {

// The sizes of the network's pictures. It always sends the square one, whichever is requested.
constexpr std::string_view NORMAL = "normal", SMALL = "small", SQUARE = "square", LARGE = "large";

// The address of a player's picture, without anything secret in it.
std::string photoUrl(std::string_view id, std::string_view size = SQUARE);

// Other players' games choose these addresses, and a foreign server would learn who looks at the picture.
bool isOnOurServer(std::string_view url);

}  // namespace game::SocialUtil
