// The player's friends who play, and how far they have come
//
// The list comes from the network that the player has signed in to, the progress from our server, and both
// stay on the device. Requests for progress use the saved data if possible, so their callbacks may run at
// once.
#pragma once
#include "features/social/data/AbstractSocialObject.h"

namespace game {

struct Friend {
    std::string id, name, photoUrl;
    bool installed = false, vip = false;
    int level = 0;  // set only by the functions that find friends by level

    static const rt::FieldList& fields();
};

struct FriendScore {
    std::string id, name, photoUrl;
    int score = 0;
    bool vip = false;
};

struct FriendsRecord {
    struct Score {
        int score = 0;
        static const rt::FieldList& fields();
    };
    rt::OrderedMap<Friend> friends;  // by their ids
    // Level -> friend's id -> score.
    std::map<std::string, rt::OrderedMap<Score>> scoresByLevel;
    // The level that friends have reached -> their ids, both as keys and as values.
    std::map<std::string, rt::OrderedMap<std::string>> unlockedByLevel;

    static const rt::FieldList& fields();
};

class Friends : public AbstractSocialObject<FriendsRecord> {
public:
    static constexpr rt::Name NAME = "Friends";
    Friends() : AbstractSocialObject("com.fernlight.match.social.data.Friends") {}

    using List = std::vector<Friend>;
    template <class T> using Answer = std::function<void(T)>;

    const rt::OrderedMap<Friend>& getFriends() const { return _data.friends; }
    Friend getFriend(std::string_view id) const;  // if unknown, named "Unknown User" or "Facebook User"
    std::vector<std::string> friendIdsWithApp() const;
    bool isInstalled(std::string_view id) const;  // true if the friend has the game

    void getFriendsOnLevel(int level, Answer<List> answer) {
        getFriendsInLevelRange(level, level, std::move(answer));
    }
    void getFriendsInLevelRange(int first, int last, Answer<List>);
    void getFriendsWithPreviousLevel(int level, Answer<std::optional<Friend>>);  // a friend one level behind
    void getFriendsScoresByLevel(int level, Answer<std::vector<FriendScore>>);

    void populate() override;
    void reset();
    rt::Name className() const override { return NAME; }

private:
    enum class Extent { Brief, Full };

    void takeFriends(const rt::Value&);
    void getFriendsData(Extent, rt::Action then = nullptr);
    void takeProgress(const rt::Value&);
    void takeScores(const std::string& level, const rt::Value&);
    List standingOn(int first, int last) const;
    std::vector<FriendScore> scoresOn(const std::string& level) const;

    bool _waitingForResponse = false;
    std::vector<rt::Action> _waiting;
};

}  // namespace game
