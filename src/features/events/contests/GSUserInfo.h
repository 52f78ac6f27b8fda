// The participants of a contest, as the server describes them and as the device keeps them.
#pragma once
#include "data/Record.h"

namespace game {

// It comes from other players' devices, so a name is cut to its length and a picture must be on our server.
struct GSUserDisplay {
    static constexpr std::size_t LONGEST_NAME = 20;

    std::string name, imageUrl;
    std::string asset;          // a townsperson's portrait
    rt::Value data;             // {subscriptionEndTime, selectedAvatar, boostEndTimes: by event}
    bool isNameMadeUp = false;  // by the device, for a nameless player or an invented rival

    static GSUserDisplay from(const rt::Value&);
    rt::Value toJSONObject() const;
};

struct GSUserInfo {
    std::string id;
    int currentVal = 0, initialVal = 0;
    int rank = 0;  // the winner's is 0
    GSUserDisplay display;
    int joinPosition = 0, secondaryScore = 0;
    std::string origin;  // the event whose list it is from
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
    GSUsers users;                                                   // the best first
    int disqualifyUsersAmount = 0, dangerDisqualifyUsersAmount = 0;  // the ranks at which those zones begin

    void setDisqualifyUsers(int eliminated, int inDanger);  // how many, from the bottom

    static GSGroupData from(const rt::Value&, std::string_view eventId);
    rt::Value toJSONObject() const;
    static const rt::FieldList& fields();
};

namespace GSUtils {

GSUsers readUsers(const rt::Value& listOrMap, std::string_view origin);  // in the order given
rt::Value usersById(const GSUsers&);

enum class Who { Everybody, Bots, Players };
double getScoreFromUsers(const GSUsers&, Who = Who::Everybody);
double getAverageParticipantsForGroup(const GSUsers&, Who = Who::Players);  // their share, 0 to 1

// The editions of a repeating event that have begun and not yet expired: {<id>_<start>: {startTime, endTime}}
rt::Value repeatLogic(std::string_view eventID, double startTime, double endTimeOffset,
                      double expiredTimeOffset, double interval);

}  // namespace GSUtils
}  // namespace game
