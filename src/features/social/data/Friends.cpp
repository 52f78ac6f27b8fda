#include "features/social/data/Friends.h"

#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/pictures/SocialUtil.h"
#include "runtime/Runtime.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/net/ClassFactory.h"
#include "services/player/OpName.h"
#include "services/worlds/LevelDictionary.h"

namespace game {
namespace {

using rt::Value;

// Answers in the server's place while the debug flag LOCAL_ASYNC_OPS is set. The answer is a copy of the
// request's parameters.
struct LocalOperation : gs::AsyncOp {
    Value execute(const Value& parameters) override { return Value().set("answer", parameters); }
};
std::unique_ptr<gs::AsyncOp> makeLocalOperation() {
    return std::make_unique<LocalOperation>();
}
const gs::OpClasses<gs::AsyncOp>::Entry LOCAL_OPERATIONS[] = {
    {"com.fernlight.match.gs.ops.GetFriendsMapDataOp", &makeLocalOperation},
    {"com.fernlight.match.gs.ops.GetFriendsLevelDataOp", &makeLocalOperation},
    {"com.fernlight.match.gs.ops.SendRequestToFriendsOp", &makeLocalOperation}};

constexpr int FIRST_LEVEL = 2;  // friends below this level are not shown

bool isFacebookConnected() {
    return Singleton::socialInterface().isFacebookConnected();
}

}  // namespace

const rt::FieldList& Friend::fields() {
    static const rt::FieldList list{{"id", &Friend::id},
                                    {"name", &Friend::name},
                                    {"photoUrl", &Friend::photoUrl},
                                    {"installed", &Friend::installed},
                                    {"vip", &Friend::vip}};
    return list;
}

const rt::FieldList& FriendsRecord::Score::fields() {
    static const rt::FieldList list{{"score", &Score::score}};
    return list;
}

const rt::FieldList& FriendsRecord::fields() {
    static const rt::FieldList list{{"friends", &FriendsRecord::friends},
                                    {"scoresByLevel", &FriendsRecord::scoresByLevel},
                                    {"unlockedByLevel", &FriendsRecord::unlockedByLevel}};
    return list;
}

// ---- the list of friends ----

Friend Friends::getFriend(std::string_view id) const {
    if (const Friend* known = _data.friends.find(id)) return *known;
    if (isFacebookConnected())
        return {.id = std::string(id), .name = "Facebook User", .photoUrl = SocialUtil::photoUrl(id)};
    return {.id = std::string(id), .name = "Unknown User"};
}

std::vector<std::string> Friends::friendIdsWithApp() const {
    std::vector<std::string> ids;
    for (const auto& [id, known] : _data.friends)
        if (known.installed) ids.push_back(id);
    return ids;
}

bool Friends::isInstalled(std::string_view id) const {
    return _data.friends.get(id).installed;
}

void Friends::populate() {
    Singleton::socialInterface().getFriends(guarded([this](const Value& answer) {
                                                takeFriends(answer);
                                                getFriendsData(Extent::Full);
                                                send(rt::COMPLETE);
                                            }),
                                            guarded([this](const Value&) { send(rt::COMPLETE); }));
}

// An empty list changes nothing, because the response may be incomplete.
void Friends::takeFriends(const Value& answer) {
    const bool ofTheNetwork = isFacebookConnected();
    const Value& list = ofTheNetwork ? answer : answer["friends"];
    if (!list.isArray() || list.empty()) return;
    _data.friends.clear();
    for (const Value& entry : list.elements()) {
        if (ofTheNetwork && !entry["installed"].toBool()) continue;
        const std::string id = entry["id"].toString();
        _data.friends[id] = {.id = id,
                             .name = entry["name"].toString(),
                             .photoUrl = ofTheNetwork ? SocialUtil::photoUrl(id) : entry["img"].toString(),
                             .installed = true};
    }
}

// Without saving, the old friends would be back after a restart.
void Friends::reset() {
    _data = {};
    store();
}

// ---- the friends' progress ----

// Requests made while one is pending share its response.
void Friends::getFriendsData(Extent extent, rt::Action then) {
    const std::vector<std::string> ids = friendIdsWithApp();
    if (ids.empty() || !Singleton::socialInterface().isSocialConnected()) {
        if (then) then();
        return;
    }
    if (then) _waiting.push_back(std::move(then));
    if (std::exchange(_waitingForResponse, true)) return;
    Value params = Value().set("friends", rt::writeRecord(ids));
    if (extent == Extent::Full) params.set("full", true);
    Singleton::gs().asyncOp(std::string(OpName::GET_FRIENDS_MAP_DATA_OP), params,
                            guarded([this](const Value& answer) {
                                _waitingForResponse = false;
                                takeProgress(answer["r"]["f"]);
                                for (const rt::Action& next : std::exchange(_waiting, {})) next();
                            }));
}

void Friends::takeProgress(const Value& list) {
    if (!list.isArray() || _data.friends.empty()) return;  // the player has signed out
    _data.scoresByLevel.clear();
    _data.unlockedByLevel.clear();
    for (const Value& entry : list.elements()) {
        const std::string id = entry["i"].toString();
        for (const auto& [level, score] : entry["s"].members())
            _data.scoresByLevel[std::string(level)][id].score = score.toInt();
        _data.unlockedByLevel[entry["l"].toString()][id] = id;
        if (Friend* known = _data.friends.find(id)) known->vip = entry["vip"].toBool();
    }
    store();
}

Friends::List Friends::standingOn(int first, int last) const {
    List found;
    for (int level = first; level <= last; ++level) {
        const auto there = _data.unlockedByLevel.find(std::to_string(level));
        if (there == _data.unlockedByLevel.end() || !BootstrapConfig::getLevelDictionary().find(level))
            continue;
        for (const auto& [id, _] : there->second) {
            found.push_back(getFriend(id));
            found.back().level = level;
        }
    }
    return found;
}

void Friends::getFriendsInLevelRange(int first, int last, Answer<List> answer) {
    const bool canSeeThem =
        !isFacebookConnected() || (!_data.friends.empty() && FacebookManager::instance().seesFriends());
    if (!canSeeThem) return answer({});
    first = std::max(first, FIRST_LEVEL);
    if (!_data.unlockedByLevel.empty()) return answer(standingOn(first, last));
    getFriendsData(Extent::Brief, guarded([=, this] { answer(standingOn(first, last)); }));
}

void Friends::getFriendsWithPreviousLevel(int level, Answer<std::optional<Friend>> answer) {
    const auto anyone = [this, previous = level - 1]() -> std::optional<Friend> {
        List there = standingOn(previous, previous);
        std::erase_if(there, [this](const Friend& one) { return !_data.friends.contains(one.id); });
        if (there.empty()) return {};
        return rt::runtime().random().pick(there);
    };
    if (_data.friends.empty() || !Singleton::networkAvailable()) return answer({});
    if (const auto found = anyone()) return answer(found);
    getFriendsData(Extent::Brief, guarded([=, this] { answer(anyone()); }));
}

// ---- scores ----

void Friends::getFriendsScoresByLevel(int level, Answer<std::vector<FriendScore>> answer) {
    const std::string key = std::to_string(level);
    if (_data.scoresByLevel.contains(key)) return answer(scoresOn(key));
    const std::vector<std::string> ids = friendIdsWithApp();
    if (ids.empty() || !Singleton::networkAvailable() || !Singleton::socialInterface().isSocialConnected())
        return answer({});
    Singleton::gs().asyncOp(std::string(OpName::GET_FRIENDS_LEVEL_DATA_OP),
                            Value().set("level", key).set("friends", rt::writeRecord(ids)),
                            guarded([=, this](const Value& reply) {
                                takeScores(key, reply["r"]["friends"]);
                                answer(scoresOn(key));
                            }));
}

void Friends::takeScores(const std::string& level, const Value& list) {
    if (!list.isArray()) return;
    for (const Value& entry : list.elements())
        _data.scoresByLevel[level][entry["id"].toString()].score = entry["score"].toInt();
    store();
}

std::vector<FriendScore> Friends::scoresOn(const std::string& level) const {
    std::vector<FriendScore> scores;
    const auto known = _data.scoresByLevel.find(level);
    if (known == _data.scoresByLevel.end()) return scores;
    for (const auto& [id, entry] : known->second) {
        const Friend who = getFriend(id);
        scores.push_back({id, who.name, who.photoUrl, entry.score, who.vip});
    }
    return scores;
}

}  // namespace game
