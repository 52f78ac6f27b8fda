#pragma once
#include "features/social/data/SocialDataManager.h"
#include "features/social/network/ISocialLibrary.h"

namespace game {

// The identity of a player who has not signed in to any network: the game services give them a name and a
// picture once they have come far enough.
class VantorIdentityManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "VantorIdentityManager";
    static VantorIdentityManager& instance();

    void init();
    void startup();  // does nothing before the required level, or if it has already run
    bool connected() const;

    std::string displayName() const;
    std::string displayImage() const;
    std::string userId() const;

    void refresh(SocialRefresh = {});
    void getFriends(ISocialLibrary::Callback success,
                    ISocialLibrary::Callback failure);  // always fails: the game services know no friends

private:
    void checkForDefault();

    bool _isStarted = false;
};

}  // namespace game
