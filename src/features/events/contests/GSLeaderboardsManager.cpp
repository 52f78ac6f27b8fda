#include "features/events/contests/GSLeaderboardsManager.h"

#include "features/events/contests/Contests.h"
#include "runtime/clock/TimeSource.h"
#include "services/gs/GS.h"
#include "services/gs/contests/LeaderboardManager.h"

namespace game {

using rt::Value;

std::vector<std::string> GSLeaderboardsManager::ids() const {
    std::vector<std::string> ids;
    for (const auto& [id, board] : _registry) ids.push_back(id);
    return ids;
}

void GSLeaderboardsManager::handOut(const Value& entries, std::string_view needed, const Hearer& hear) const {
    for (const auto& [id, entry] : entries.members()) {
        const auto found = _registry.find(id);
        if (const rt::Ref<ILeaderboard> board = found == _registry.end() ? nullptr : found->second.lock())
            entry.has(needed) ? hear(*board, entry) : board->onFail(entry);
    }
}

// Returns a callback that gives each board its part of the response, and then unregisters all boards.
auto GSLeaderboardsManager::finishing(std::string_view needed, Hearer hear) {
    return guarded([this, needed, hear](const Value& answer) {
        handOut(answer["result"], needed, hear);
        unRegistryAll();
    });
}

void GSLeaderboardsManager::fetchMultipleTopUsers(int size, int offset) {
    const rt::Milliseconds now = rt::sinceStart();
    if (_registry.empty() || (_lastFetch && now < *_lastFetch + 1000) || !Singleton::gs().isInitialized())
        return;
    _lastFetch = now;
    const auto onAnswer = [this](const Value& answer) {
        bool isBehind = false;
        handOut(answer["leaderboards"], "user", [&isBehind](ILeaderboard& board, const Value& entry) {
            isBehind |= board.onFetchTopUsersSuccess(entry);
        });
        if (isBehind) updateUserLeaderboards();
    };
    Contests::boardsClient().fetchMultipleTopUsers(ids(), std::max(size, 0), std::max(offset, 0),
                                                   guarded(onAnswer),
                                                   guarded([this](const APIError&) { unRegistryAll(); }));
}

void GSLeaderboardsManager::updateUserLeaderboards() {
    if (_registry.empty()) return;
    Contests::boardsClient().updateUserLeaderboards(ids(),
                                                    finishing("user", &ILeaderboard::onUpdateUserSuccess),
                                                    guarded([this](const APIError&) { unRegistryAll(); }));
}

void GSLeaderboardsManager::getLeaderboards() {
    Contests::boardsClient().getLeaderboards(finishing("users", &ILeaderboard::onGetLeaderboardSuccess),
                                             guarded([this](const APIError&) { unRegistryAll(); }));
}

void GSLeaderboardsManager::fetchMultipleUsers(const std::vector<std::string>& userIds) {
    if (_registry.empty() || userIds.empty()) return;
    Contests::boardsClient().fetchMultipleUsers(ids(), userIds,
                                                finishing("users", &ILeaderboard::onFetchUsersSuccess),
                                                guarded([this](const APIError&) { unRegistryAll(); }));
}

}  // namespace game
