#pragma once
#include "features/social/data/SocialDataManager.h"
#include "features/social/network/ISocialLibrary.h"

namespace game {

// Passes requests to the social network if the player is signed in there, or else to the game services.
class SocialInterface : public rt::Object {
public:
    static constexpr rt::Name NAME = "SocialInterface";

    void init();
    bool isFacebookConnected() const;
    bool isVantorIdentityConnected() const;
    bool isSocialConnected() const { return isFacebookConnected() || isVantorIdentityConnected(); }

    void refresh(SocialRefresh = {});
    void getFriends(ISocialLibrary::Callback success, ISocialLibrary::Callback failure);
};

}  // namespace game
