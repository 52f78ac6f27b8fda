#include "features/events/contests/EventLeaderboard.h"

#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/Contests.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/RewardNotifications.h"
#include "services/gs/GS.h"
#include "services/gs/contests/LeaderboardManager.h"

namespace game {

EventDef* EventLeaderboard::event() const {
    EventDef* event = _isInvalid ? nullptr : Singleton::eventManager().editEvent(_eventId);
    return event && event->leaderboard ? event : nullptr;
}

// ---- the score ----

void EventLeaderboard::fetchTopUsers() {
    if (event()) GSLeaderboardsManager::instance().registryLeaderboard(*this);
}

void EventLeaderboard::updateUser() {
    if (event() && !event()->leaderboard->hasEnded) fetchTopUsers();
}

void EventLeaderboard::readGroupData(Entry data) {
    if (!event()) return;
    event()->leaderboard->readGroupData(data, _eventId);
    if (event()->leaderboard->hasEnded) return getRewards();
    EventRewardManager::takeBackEnding(*event());
    bus().send(NotificationType::GROUP_UPDATED, {_eventId});
}

bool EventLeaderboard::onFetchTopUsersSuccess(Entry entry) {
    readGroupData(entry);
    if (!event() || !event()->leaderboard->user) return false;
    UserEventProgressVO progress = event()->progress();
    const int theirs = event()->leaderboard->user->score();
    const double ours = progress.getScoreForEvent(event()->type);
    if (theirs < ours) return !event()->leaderboard->hasEnded;
    const rt::Value& quest = event()->getQuestObject();
    if (theirs > ours && quest.isObject() && quest["target"] != "winStreak") {
        progress.setScoreForEvent(event()->type, theirs);
        progress.save();
    }
    return false;
}

void EventLeaderboard::onUpdateUserSuccess(Entry entry) {
    readGroupData(entry);
    if (event() && event()->leaderboard->user)
        Singleton::trackingManager().eocUserRank(event()->leaderboard->user->rank,
                                                 event()->leaderboard->user->score());
}

// ---- the prize ----

void EventLeaderboard::getRewards() {
    if (!event() || event()->leaderboard->finalRewards || !Singleton::gs().isInitialized()) return;
    EventLeaderboardModule& board = *event()->leaderboard;
    if (board.fastCalculate && board.knowsThePlayer())
        board.finalRewards = board.getRewardsForRank(board.user->rank);
    if (!std::exchange(_askedForTheReward, true)) sendLastScore();
}

// Requesting the reward makes the server's score final, and that score may lack wins from the time offline.
// So the latest score is sent first. The client can only send scores after it has fetched the server's list.
void EventLeaderboard::sendLastScore() {
    const auto retry =
        guarded([this](const APIError& error) { tryAgain(error, &EventLeaderboard::sendLastScore); });
    const auto send = guarded([this, retry](Entry list) {
        if (!list["leaderboards"].has(_eventId)) return void(_askedForTheReward = false);
        const auto onAnswer = guarded([this](Entry answer) {
            if (event()) event()->leaderboard->readGroupData(answer["result"][_eventId], _eventId);
            requestReward();
        });
        Contests::boardsClient().updateUser(_eventId, onAnswer, retry);
    });
    Contests::boardsClient().getLeaderboards(send, retry);
}

void EventLeaderboard::requestReward() {
    Contests::boardsClient().getReward(
        _eventId, guarded([this](Entry answer) { onGetRewardSuccess(answer); }),
        guarded([this](const APIError& error) { tryAgain(error, &EventLeaderboard::requestReward); }));
}

void EventLeaderboard::onGetRewardSuccess(Entry answer) {
    if (!event() || !answer["reward"].isObject() || answer["reward"].has("ackedAt")) return;
    EventLeaderboardModule& board = *event()->leaderboard;
    board.user = GSUserInfo::from(answer["user"], _eventId);
    if (board.users.empty()) board.users = {*board.user};
    board.finalRewards = validatedRewards(answer["reward"]["rewards"]);
    bus().send(NotificationType::REWARD_CALCULATED, {_eventId});
}

void EventLeaderboard::onPaid(const std::string& goalId) {
    if (!event()) return;
    const EventLeaderboardModule& board = *event()->leaderboard;
    TrackingManager& tracking = Singleton::trackingManager();
    tracking.eocRewardsReceived({.id = goalId, .rewards = board.finalRewards.value_or(Rewards())}, _eventId);
    if (board.user) tracking.eocUserRank(board.user->rank, board.user->score(), true);
    ackReward();
}

void EventLeaderboard::ackReward() {
    Contests::boardsClient().ackReward(
        _eventId, [](Entry) {},
        guarded([this](const APIError& error) { tryAgain(error, &EventLeaderboard::ackReward); }));
}

void EventLeaderboard::tryAgain(const APIError& error, void (EventLeaderboard::*request)()) {
    if (checkInvalid(error.what()) || error.name == "AlreadyAckedError") return;
    afterMs(Contests::pauseAfter(++_failures), [this, request] { (this->*request)(); });
}

bool EventLeaderboard::checkInvalid(std::string_view message) {
    if (message != "Invalid Leaderboard") return false;
    if (EventDef* invalid = event()) {
        invalid->enabled = false;
        invalid->expired = true;
    }
    return _isInvalid = true;
}

}  // namespace game
