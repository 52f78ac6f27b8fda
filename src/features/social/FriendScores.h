// STAND-IN
#pragma once
#include "runtime/core/Object.h"
#include "runtime/paint/Texture.h"

namespace game {

struct HighScoreEntry {
    std::string id = "-1", name = "unknown";
    std::optional<int> score;
    std::string photoUrl, asset;  // a picture of the game's own goes first
    bool vip = false;
};

// No friend has played any level, and nobody has a picture.
class FriendScores : public rt::Object {
public:
    static constexpr rt::Name NAME = "FriendScores";

    // With their names; the answer may come at once or later.
    void getFriendsScoresByLevel(int /*level*/, rt::Function<void(std::vector<HighScoreEntry>)> answer) {
        answer(scores);
    }
    HighScoreEntry me() const { return {}; }  // as the network that the player has signed in to knows them
    void loadPicture(const HighScoreEntry&, rt::Function<void(rt::Texture)>) {}

    std::vector<HighScoreEntry> scores;  // for a test
};

}  // namespace game
