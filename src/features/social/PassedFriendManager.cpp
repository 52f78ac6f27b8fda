#include "features/social/PassedFriendManager.h"

#include "features/social/SocialInterface.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"

namespace game {

static Friends& friends() {
    return SocialDataManager::instance().friends();
}

PassedFriendManager& PassedFriendManager::instance() {
    return Singleton::service<PassedFriendManager>();
}

void PassedFriendManager::build() {
    using namespace NotificationType;
    Object::build();
    on(bus(), START_GAME, [this] { onStartGame(); });
    on(bus(), COMPLETE_GAME, [this] { onCompleteGame(); });
    on(bus(), FAIL_GAME, [this] { reset(); });
    on(bus(), UNLOCK_LEVEL, [this](const NewLevel& unlocked) {
        friends().getFriendsWithPreviousLevel(
            unlocked.newLevel > 0 ? unlocked.newLevel : Singleton::user().unlockedLevelId(),
            guarded([this](const std::optional<Friend>& passed) { onUnlockLevelChangeCallback(passed); }));
    });
}

void PassedFriendManager::reset() {
    _passedFriend.reset();
    _currentMode = Mode::None;
}

void PassedFriendManager::onStartGame() {
    if (!Singleton::socialInterface().isSocialConnected()) return;
    reset();
}

// A friend passed on the map replaces one found by score, whichever response comes first.
void PassedFriendManager::onUnlockLevelChangeCallback(const std::optional<Friend>& passed) {
    if (passed) keep({*passed}, Mode::PassedMap, Singleton::user().unlockedLevelId());
}

// The first win of a level passes many friends' scores at once, so it announces none of them.
void PassedFriendManager::onCompleteGame() {
    const RoundRecord round = RoundRecord::current();
    if (round.isNewest) return;
    if (Singleton::user().getLevelScore(round.mapLevel()) <= round.bestScore || _passedFriend) return;
    friends().getFriendsScoresByLevel(round.mapLevel(), guarded([this](std::vector<FriendScore> scores) {
                                          onLevelCompleteCallback(std::move(scores));
                                      }));
}

void PassedFriendManager::onLevelCompleteCallback(std::vector<FriendScore> scores) {
    if (_passedFriend) return;
    std::ranges::stable_sort(scores, std::greater(), &FriendScore::score);
    const RoundRecord round = RoundRecord::current();
    const auto best = std::ranges::find_if(
        scores, [before = round.bestScore, now = Singleton::user().getLevelScore(round.mapLevel())](
                    const FriendScore& theirs) { return theirs.score > before && theirs.score < now; });
    if (best == scores.end()) return;

    Passed passed{friends().getFriend(best->id)};
    passed.score = best->score;
    passed.rank = int(best - scores.begin()) + 2;  // the player is now above this friend
    keep(passed, passed.rank == 2 ? Mode::TopScore : Mode::PassedList, round.mapLevel());
}

void PassedFriendManager::keep(Passed passed, Mode mode, int level) {
    _passedFriend = std::move(passed);
    _currentMode = mode;
    _currentLevel = level;
}

bool PassedFriendManager::friendWasPassed() const {
    return Singleton::socialInterface().isSocialConnected() && _passedFriend;
}

}  // namespace game
