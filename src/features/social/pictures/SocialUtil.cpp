#include "features/social/pictures/SocialUtil.h"

#include "runtime/net/Http.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {

constexpr std::string_view NOBODY = "2";

std::string SocialUtil::photoUrl(std::string_view id, std::string_view) {
    return Singleton::gameConfig().descriptor["socialGraphUrl"].toString() +
           rt::urlEncode(id.empty() ? NOBODY : id) + "/picture?type=" + std::string(SQUARE) +
           "&breaking_change=profile_picture";
}

bool SocialUtil::isOnOurServer(std::string_view url) {
    const std::string_view network = Singleton::gameConfig().descriptor["socialGraphUrl"].text();
    return url.starts_with(GS::HOME) || (!network.empty() && url.starts_with(network));
}

}  // namespace game
