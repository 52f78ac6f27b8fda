#include "features/social/identity/GoogleServicesManager.h"

#include "features/social/identity/GoogleAchievementType.h"
#include "features/social/identity/GoogleServicesState.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/GoogleServices.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/worlds/EpisodeDef.h"
#include "services/worlds/UserUtil.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {
namespace {

using rt::Value;

GoogleServices& platform() {
    return Singleton::service<GoogleServices>();
}

void tell(std::string_view title, std::string_view body, rt::Action shown = nullptr) {
    TextManager& texts = Singleton::textManager();
    rt::make<GenericPopup>(texts.getText(title), texts.getText(body))->displayPopUp(std::move(shown));
}

}  // namespace

void GoogleServicesManager::init() {
    _state = rt::make<GoogleServicesState>();
    _isSignedIn = isSignedIn();
    if (canSubmit()) flushQueue();

    on(bus(), NotificationType::USER_LEVEL_UP,
       [this](const NewLevel& reached) { submitScore(LEVEL_PROGRESSION_LEADERBOARD, reached.newLevel - 1); });
    on(bus(), NotificationType::EPISODE_UNLOCKED, [this] { onEpisodeUnlocked(); });
    on(bus(), NotificationType::COMPLETE_GAME, [this] { checkMastery(); });
}

bool GoogleServicesManager::isSignedIn() const {
    return platform().isSignedIn();
}

bool GoogleServicesManager::canSubmit() const {
    return _isSignedIn && Singleton::networkAvailable();
}

void GoogleServicesManager::signIn(AskedBy who) {
    const bool tells = who == AskedBy::Player;
    if (!Singleton::networkAvailable()) {
        if (tells) rt::make<NetworkUnavailablePopup>()->displayPopUp();
        return;
    }
    if (isSignedIn()) {
        if (tells) tell("uhoh_title", "already_connected_gplus_body");
        return;
    }
    platform().signIn(guarded([this](const Value&) {
                          _isSignedIn = true;
                          send(SIGNED_IN);
                          flushQueue();
                      }),
                      guarded([this](const Value&) { send(SIGNED_IN_FAIL); }));
}

void GoogleServicesManager::signOut() {
    platform().signOut();
    tell("success_title", "disconnected_gplus_body", guarded([this] {
             _isSignedIn = false;
             send(SIGNED_OUT);
         }));
}

void GoogleServicesManager::showLeaderboard(std::string_view leaderboardId) {
    platform().showLeaderboard(leaderboardId);
}

void GoogleServicesManager::showAcheivements() {
    platform().showAchievements();
}

// ---- progress ----

void GoogleServicesManager::submitScore(std::string_view leaderboardId, double score) {
    if (!_state) return;
    if (!canSubmit()) return _state->queue(LEADERBOARD, leaderboardId, score);
    platform().submitScore(leaderboardId, score);
}

void GoogleServicesManager::unlockAchievement(std::string_view achievementID) {
    if (!_state) return;
    if (!canSubmit()) return _state->queue(ACHIEVEMENT, achievementID);
    if (achievementID.empty() || _state->hasSubmittedID(achievementID)) return;
    platform().unlockAchievement(achievementID);
    _state->addSubmittedID(achievementID);
}

void GoogleServicesManager::incrementAchievement(std::string_view achievementID, int steps) {
    platform().incrementAchievement(achievementID, steps);
}

// Empties the queue, then sends its entries, the newest first. What still cannot be sent is queued again.
void GoogleServicesManager::flushQueue() {
    if (!_state) return;
    const std::vector<GoogleSubmission> waiting = _state->takeQueue();
    for (auto entry = waiting.rbegin(); entry != waiting.rend(); ++entry)
        entry->type == LEADERBOARD ? submitScore(entry->id, entry->value) : unlockAchievement(entry->id);
}

void GoogleServicesManager::onEpisodeUnlocked() {
    const int episode = UserUtil::getEpisodeNum(Singleton::user().unlockedLevelId());
    const std::string_view achievement = GoogleAchievementType::getEpisodeByID(episode);
    if (!achievement.empty()) unlockAchievement(achievement);
}

// A world is mastered with three stars in each of its levels. The last world cannot be mastered, because it
// still gets new levels.
void GoogleServicesManager::checkMastery() {
    const User& user = Singleton::user();
    const int episode = std::min(UserUtil::getEpisodeNum(RoundRecord::current().mapLevel()),
                                 Singleton::gameConfig().maxEpisodes() - 1);
    const std::string_view achievement = GoogleAchievementType::getMasteryByID(episode);
    const Config<EpisodesConfigVO> worlds = BootstrapConfig::getEpisodeConfig();
    const EpisodeDef* world = worlds->find(episode);
    const auto hasAllStars = [&](const auto& level) { return user.getLevelStars(level.first) >= 3; };
    if (!achievement.empty() && world && std::ranges::all_of(world->levelMap, hasAllStars))
        unlockAchievement(achievement);
}

}  // namespace game
