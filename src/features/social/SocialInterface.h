#pragma once
#include "features/social/data/SocialDataManager.h"
#include "features/social/network/ISocialLibrary.h"

namespace game {

// Chooses the network that knows the player: the one that they signed in to, or else the game services.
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
