#pragma once
#include <string>
#include <string_view>

namespace game::SocialUtil {

// Sizes of pictures on the social network. `photoUrl` ignores them, and always asks for the square picture.
constexpr std::string_view NORMAL = "normal", SMALL = "small", SQUARE = "square", LARGE = "large";

// The address of a player's picture. It holds no secret, so other players may see it.
std::string photoUrl(std::string_view id, std::string_view size = SQUARE);

// Check each address that another player's game sends: a foreign server would learn who looks at the picture.
bool isOnOurServer(std::string_view url);

}  // namespace game::SocialUtil
