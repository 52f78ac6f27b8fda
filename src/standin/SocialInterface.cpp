/*
 * Gives the player's social id as text, read afresh from the GS identifiers.
 */
#include "standin/SocialInterface.h"

#include "app/Singleton.h"
#include "standin/GS.h"

namespace game {

std::string SocialInterface::socialId() const {
    return Singleton::gs().getIdentifier("socialId").toString();
}

}  // namespace game
