#pragma once
#include "features/social/data/Friends.h"

namespace game {

// Notices which friend the player has just passed: on the map, or in the scores of a level that was played.
// The friend is kept until the next level starts.
class PassedFriendManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PassedFriendManager";
    static PassedFriendManager& instance();

    enum class Mode { None, PassedList, TopScore, PassedMap };
    struct Passed : Friend {
        int score = 0, rank = 0;
    };

    bool friendWasPassed() const;
    const std::optional<Passed>& passedFriend() const { return _passedFriend; }
    Mode currentMode() const { return _currentMode; }
    int currentLevel() const { return _currentLevel; }  // the level on which the friend was passed
    void reset();

    void onLevelCompleteCallback(std::vector<FriendScore> friends);
    void onUnlockLevelChangeCallback(const std::optional<Friend>&);

protected:
    void build() override;

private:
    void onStartGame();
    void onCompleteGame();
    void keep(Passed, Mode, int level);

    std::optional<Passed> _passedFriend;
    Mode _currentMode = Mode::None;
    int _currentLevel = 0;
};

}  // namespace game
