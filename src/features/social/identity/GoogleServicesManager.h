#pragma once
#include "runtime/core/EventDispatcher.h"

namespace game {

class GoogleServicesState;

// The game platform's account on an Android phone. The platform shows the player's progress; scores and
// achievements that could not be sent wait until the player is online and signed in.
class GoogleServicesManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "GoogleServicesManager";
    static constexpr rt::Message<> SIGNED_IN{"signedIn"}, SIGNED_IN_FAIL{"signedInFail"};
    static constexpr rt::Message<> SIGNED_OUT{"signedOut"};
    static constexpr std::string_view LEADERBOARD = "leaderboard", ACHIEVEMENT = "achievement";
    static constexpr std::string_view LEVEL_PROGRESSION_LEADERBOARD = "hollowmere-levels";

    void init();
    bool isInitialized() const { return bool(_state); }
    bool isSignedIn() const;

    enum class AskedBy { Game, Player };  // only a player who asked is told about errors
    void signIn(AskedBy = AskedBy::Game);
    void signOut();

    void showLeaderboard(std::string_view leaderboardId);
    void showAcheivements();
    void submitScore(std::string_view leaderboardId, double score);
    void unlockAchievement(std::string_view achievementID);
    void incrementAchievement(std::string_view achievementID, int steps);
    void flushQueue();

private:
    void onEpisodeUnlocked();
    void checkMastery();
    bool canSubmit() const;

    rt::Ref<GoogleServicesState> _state;  // null until `init`
    bool _isSignedIn = false;
};

}  // namespace game
