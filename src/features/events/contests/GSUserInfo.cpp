#include "features/events/contests/GSUserInfo.h"

#include "features/social/pictures/SocialUtil.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {
namespace {

using rt::Value;

// Shortens a name to its maximum length, on one line, without splitting a UTF-8 character.
std::string presentable(std::string_view name) {
    std::string shown;
    std::size_t letters = 0;
    for (const char byte : name.substr(0, 4 * GSUserDisplay::LONGEST_NAME)) {
        if ((byte & 0xc0) != 0x80 && ++letters > GSUserDisplay::LONGEST_NAME) break;
        shown.push_back(std::uint8_t(byte) < ' ' ? ' ' : byte);
    }
    return shown;
}

bool counts(const GSUserInfo& user, GSUtils::Who who) {
    return who == GSUtils::Who::Everybody || user.isBot() == (who == GSUtils::Who::Bots);
}

}  // namespace

GSUserDisplay GSUserDisplay::from(const Value& data) {
    const std::string_view address = data[data.has("image") ? "image" : "img"].text();
    return {presentable(data["name"].text()), std::string(SocialUtil::isOnOurServer(address) ? address : ""),
            data["asset"].toString(), data["data"].isObject() ? data["data"] : Value::object(),
            data["isNameMadeUp"].toBool()};
}

Value GSUserDisplay::toJSONObject() const {
    return Value::object(
               {{"img", imageUrl}, {"name", name}, {"asset", asset}, {"isNameMadeUp", isNameMadeUp}})
        .set("data", data);
}

GSUserInfo GSUserInfo::from(const Value& data, std::string_view origin) {
    GSUserInfo user{.id = data["id"].toString(),
                    .currentVal = data["currentVal"].toInt(data["score"].toInt()),
                    .initialVal = data["initialVal"].toInt(),
                    .rank = data["rank"].toInt(),
                    .display = GSUserDisplay::from(data["display"]),
                    .joinPosition = data["joinPosition"].toInt(),
                    .secondaryScore = data["secondaryScore"].toInt(),
                    .origin = data["origin"].toString(origin),
                    .isMe = data["isMe"].toBool(),
                    .weekendLeagueDisqualified = data["weekendLeagueDisqualified"].toBool(),
                    .weekendLeagueInDangerZone = data["weekendLeagueInDangerZone"].toBool()};
    const std::string clientId = Singleton::gs().clientId(), socialId = Singleton::gs().socialId();
    if (!clientId.empty() || !socialId.empty())
        user.isMe = !user.id.empty() && (user.id == clientId || user.id == socialId);
    return user;
}

Value GSUserInfo::toJSONObject() const {
    return Value::object({{"score", score()},
                          {"currentVal", currentVal},
                          {"initialVal", initialVal},
                          {"rank", rank},
                          {"id", id},
                          {"display", display.toJSONObject()},
                          {"isMe", isMe},
                          {"origin", origin}});
}

// ---- a group ----

GSGroupData GSGroupData::from(const Value& data, std::string_view eventId) {
    auto group = rt::readRecord<GSGroupData>(data);
    group.users = GSUtils::readUsers(data["users"], eventId);
    std::ranges::stable_sort(group.users, std::greater(), &GSUserInfo::score);  // ties stay in order
    for (int rank = 0; GSUserInfo & user : group.users) user.rank = rank++;
    return group;
}

Value GSGroupData::toJSONObject() const {
    return rt::writeRecord(*this).set("users", GSUtils::usersById(users));
}

void GSGroupData::setDisqualifyUsers(int eliminated, int inDanger) {
    disqualifyUsersAmount = int(users.size()) - eliminated;
    dangerDisqualifyUsersAmount = int(users.size()) - inDanger;
    for (GSUserInfo& user : users) {
        user.weekendLeagueDisqualified = user.rank >= disqualifyUsersAmount;
        user.weekendLeagueInDangerZone = user.rank >= dangerDisqualifyUsersAmount;
    }
}

const rt::FieldList& GSGroupData::fields() {
    using R = GSGroupData;
    static const rt::FieldList list{{"id", &R::id},
                                    {"bandId", &R::bandId},
                                    {"createdAt", &R::createdAt},
                                    {"updatedAt", &R::updatedAt},
                                    {"finalRewards", &R::finalRewards},
                                    {"intermediateRewards", &R::intermediateRewards},
                                    {"timezone", &R::timezone}};
    return list;
}

// ---- lists ----

GSUsers GSUtils::readUsers(const Value& listOrMap, std::string_view origin) {
    GSUsers users;
    for (const Value& user : listOrMap.elements()) users.push_back(GSUserInfo::from(user, origin));
    for (const auto& [id, user] : listOrMap.members())
        users.push_back(GSUserInfo::from(user.has("id") ? user : Value(user).set("id", id), origin));
    return users;
}

Value GSUtils::usersById(const GSUsers& users) {
    Value byId = Value::object();
    for (const GSUserInfo& user : users) byId.set(user.id, user.toJSONObject());
    return byId;
}

double GSUtils::getScoreFromUsers(const GSUsers& users, Who who) {
    double sum = 0;
    for (const GSUserInfo& user : users) sum += counts(user, who) ? user.score() : 0;
    return sum;
}

double GSUtils::getAverageParticipantsForGroup(const GSUsers& users, Who who) {
    const auto count =
        std::ranges::count_if(users, [who](const GSUserInfo& user) { return counts(user, who); });
    return users.empty() ? 0 : double(count) / double(users.size());
}

Value GSUtils::repeatLogic(std::string_view eventID, double startTime, double endTimeOffset,
                           double expiredTimeOffset, double interval) {
    const auto now = double(rt::now());
    const bool repeats = interval >= 1;
    const double over =
        repeats ? std::max(std::ceil((now - expiredTimeOffset - startTime) / interval), 0.0) : 0;
    Value editions = Value::object();
    for (double start = startTime + over * interval; start <= now && start + expiredTimeOffset >= now;
         start += interval) {
        editions.set(std::string(eventID).append("_").append(rt::numberToText(start)),
                     Value::object({{"startTime", start}, {"endTime", start + endTimeOffset}}));
        if (!repeats) break;
    }
    return editions;
}

}  // namespace game
