// The participants of a contest, as the server sends them and as the device saves them.
#pragma once
#include "data/Record.h"

namespace game {

// The data come from other players' devices, so names are shortened, and pictures must be on our own server.
struct GSUserDisplay {
    static constexpr std::size_t LONGEST_NAME = 20;

    std::string name, imageUrl;
    std::string asset;          // a townsperson's portrait
    rt::Value data;             // {subscriptionEndTime, selectedAvatar, boostEndTimes: by event}
    bool isNameMadeUp = false;  // true if the device has invented the name

    static GSUserDisplay from(const rt::Value&);
    rt::Value toJSONObject() const;
};

struct GSUserInfo {
    std::string id;
    int currentVal = 0, initialVal = 0;
    int rank = 0;  // the winner has 0
    GSUserDisplay display;
    int joinPosition = 0, secondaryScore = 0;
    std::string origin;  // the event to whose list the user belongs
    bool isMe = false;
    bool weekendLeagueDisqualified = false, weekendLeagueInDangerZone = false;

    int score() const { return int(std::int64_t(currentVal) - initialVal); }
    bool isBot() const { return id.find("BOT") != id.npos; }
    bool hasNameOfTheTownsfolk() const { return isBot() || display.isNameMadeUp; }

    static GSUserInfo from(const rt::Value&, std::string_view origin = {});
    rt::Value toJSONObject() const;
};
using GSUsers = std::vector<GSUserInfo>;

inline void fromValue(const rt::Value& data, GSUserInfo& user) {
    user = GSUserInfo::from(data);
}
inline rt::Value toValue(const GSUserInfo& user) {
    return user.toJSONObject();
}

struct GSGroupData {
    std::string id, bandId, timezone;
    double createdAt = 0, updatedAt = 0;
    rt::Value finalRewards = rt::Value::object(), intermediateRewards = rt::Value::object();
    GSUsers users;  // best first
    // Despite their names, these are ranks: the best eliminated rank, and the best rank in danger.
    int disqualifyUsersAmount = 0, dangerDisqualifyUsersAmount = 0;

    void setDisqualifyUsers(int eliminated, int inDanger);  // `inDanger` also counts the eliminated players

    static GSGroupData from(const rt::Value&, std::string_view eventId);
    rt::Value toJSONObject() const;
    static const rt::FieldList& fields();
};

namespace GSUtils {

GSUsers readUsers(const rt::Value& listOrMap, std::string_view origin);  // keeps their order
rt::Value usersById(const GSUsers&);

enum class Who { Everybody, Bots, Players };
double getScoreFromUsers(const GSUsers&, Who = Who::Everybody);
double getAverageParticipantsForGroup(const GSUsers&, Who = Who::Players);  // share of users who are `Who`

// The runs of a repeating event that have started but not expired: {<id>_<start>: {startTime, endTime}}
rt::Value repeatLogic(std::string_view eventID, double startTime, double endTimeOffset,
                      double expiredTimeOffset, double interval);

}  // namespace GSUtils
}  // namespace game
