#pragma once
#include "features/social/avatars/AvatarsConfigVO.h"

namespace game {

struct GSUserInfo;
struct LevelDef;

// The faces that players show each other: which ones this player has won, and which one is worn.
class AvatarsManager : public IService {
public:
    static constexpr rt::Name NAME = "AvatarsManager";
    static constexpr std::string_view DEFAULT_PORTRAIT = "fb_portrait_orlo";
    using Text = std::string_view;

    void injectDependencies(ServicesManager&) override;
    bool enabled() const;

    // ---- winning avatars ----
    enum class Bought { No, Yes };
    enum class From { Play, Tutorial };
    bool canUnlock(Text avatarId) const;  // true if the avatar exists and is still locked
    void claimAvatarReward(Text avatarId, Bought = Bought::No);
    void checkUnlockedAvatars(From = From::Play);  // gives the avatars whose goals are reached
    void onLevelWin(const LevelDef&);
    std::optional<AvatarDef> getLastUnlockedAvatar();  // returns each avatar only once

    static bool isUnlocked(const AvatarDef&);
    int unlockedCount() const;
    double percentAvatarsUnlocked() const;  // 0 to 1

    // ---- wearing avatars ----
    int selectedIndex() const;
    void setSelectedIndex(int id);  // other players will see this avatar
    void equipAvatar(const AvatarDef&);
    std::string selectedId() const;  // empty if the worn avatar is not in the list

    std::string getAvatarAssetIdFromAvatarIdString(Text avatarId) const;  // returns an unknown id unchanged
    std::string selectedPortrait() const { return portraitAt(selectedIndex()); }
    // Returns a texture's name. If that texture does not exist, show the user's photo instead. Defined in
    // events/contests/views/LeaderboardItems.cpp.
    std::string portraitOf(const GSUserInfo&) const;

private:
    void unlockAvatar(const AvatarDef&, Bought, From);
    static void setSeen(const AvatarDef&);
    std::string portraitAt(int id) const;

    std::optional<AvatarDef> _lastUnlocked;
};

}  // namespace game
