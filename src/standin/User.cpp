/*
 * Computes the profile's less direct readings and passes all access on to GS, where every write
 * also saves. Paths are lists of keys below the state.
 */
#include "standin/User.h"

#include "app/GameConfig.h"
#include "app/Singleton.h"
#include "standin/GS.h"

namespace game {
namespace {

constexpr int LEVELS_PER_WORLD = 20;

// Feature "f" with member "a.b" gives featureData, f, a, b. The parts are views into the
// arguments, so the path must not outlive them.
std::vector<std::string_view> featurePath(std::string_view feature, std::string_view member) {
    std::vector<std::string_view> path{"featureData", feature};
    for (std::size_t dot; (dot = member.find('.')) != member.npos; member.remove_prefix(dot + 1))
        path.push_back(member.substr(0, dot));
    // Adds what follows the last dot, or the whole member if there is none.
    path.push_back(member);
    return path;
}

}  // namespace

int User::totalStars() const {
    int stars = 0;
    for (const auto& [id, level] : read({"levels"}).members()) stars += level["stars"].toInt();
    return stars;
}

bool User::isUserAtEOC() const {
    // With 3 episodes the last level is 3 * 20 = 60: it must be both unlocked and won with a score
    // above 0.
    return unlockedLevelId() == _maxEpisode * LEVELS_PER_WORLD && getLevelScore(unlockedLevelId()) > 0;
}

rt::Value User::getFeatureData(std::string_view feature, std::string_view member) const {
    return Singleton::gs().state().at(featurePath(feature, member));
}

void User::setFeatureData(std::string_view feature, std::string_view member, rt::Value value) {
    Singleton::gs().edit(featurePath(feature, member), std::move(value));
}

void User::processFBIncentive() {
    // Adds the reward to the balance on every call; whether it is due is for the caller to check.
    const int coins = getCurrencyBalance("coins") + Singleton::gameConfig().FB_INCENTIVE_REWARD_QTY;
    write({"wallet", "coins", "soft"}, coins);
}

const rt::Value& User::read(rt::Value::Keys path) {
    return Singleton::gs().state().at(path);
}

void User::write(rt::Value::Keys path, rt::Value value) {
    Singleton::gs().edit(path, std::move(value));
}

}  // namespace game
