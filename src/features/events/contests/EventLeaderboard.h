#pragma once
#include "features/events/contests/GSLeaderboardsManager.h"

namespace game {

struct APIError;
struct EventDef;

// The requests about one event's leaderboard. It writes the responses into the event's
// EventLeaderboardModule.
class EventLeaderboard : public ILeaderboard {
public:
    explicit EventLeaderboard(std::string eventId) : _eventId(std::move(eventId)) {}

    void fetchTopUsers();
    void updateUser();
    void getRewards();
    void forgetReward() { _askedForTheReward = false; }
    void onPaid(const std::string& goalId);
    void ackReward();

    const std::string& leaderboardId() const override { return _eventId; }
    void onGetLeaderboardSuccess(Entry entry) override { readGroupData(entry["leaderboards"][_eventId]); }
    bool onFetchTopUsersSuccess(Entry) override;
    void onUpdateUserSuccess(Entry) override;
    void onFail(Entry entry) override { checkInvalid(entry["message"].text()); }

private:
    EventDef* event() const;  // null if it is gone or invalid
    void readGroupData(Entry);
    void sendLastScore();
    void requestReward();
    void onGetRewardSuccess(Entry);
    void tryAgain(const APIError&, void (EventLeaderboard::*request)());
    bool checkInvalid(std::string_view message);

    const std::string _eventId;
    bool _isInvalid = false, _askedForTheReward = false;
    int _failures = 0;
};

}  // namespace game
