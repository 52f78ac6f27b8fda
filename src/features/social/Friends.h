// STAND-IN
// There are no avatars to win.
#pragma once
#include "runtime/core/Object.h"

namespace game {

struct LevelDef;

class AvatarsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "AvatarsManager";
    std::vector<std::string> avatars;  // their ids; a test switches the feature on by naming some
    bool enabled() const { return !avatars.empty(); }
    void onLevelWin(const LevelDef&) {}
    void checkUnlockedAvatars(bool /*silently*/) {}

    enum class Bought { No, Yes };
    bool canUnlock(std::string_view avatarId) const {  // it exists, is on, and is still locked
        return std::ranges::count(avatars, avatarId) > 0 && !unlocked.contains(std::string(avatarId));
    }
    void claimAvatarReward(std::string_view avatarId, Bought how = Bought::No) {
        if (canUnlock(avatarId)) unlocked.emplace(avatarId, how);
    }
    int unlockedCount() const { return int(unlocked.size()); }
    std::map<std::string, Bought> unlocked;  // for a test
    std::string selectedId() const { return enabled() ? avatars.front() : ""; }
    std::string getAvatarAssetIdFromAvatarIdString(std::string_view avatarId) const {
        return std::string(avatarId);
    }
};

}  // namespace game
