#pragma once
#include "services/gs/contests/ContestClient.h"

namespace game::gs {

// The client for the server's leaderboards. It saves nothing on the device.
class AsyncOpLeaderboardManager : public ContestClient {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.leaderboard.LeaderboardManager";
    using Id = const std::string&;
    using Ids = const std::vector<std::string>&;
    using ContestClient::ContestClient;

    std::string userId() const { return currentUserId(); }
    void getLeaderboards(Success, Failure);  // the response is {leaderboards}
    void fetchTopUsers(Id leaderboardId, double size, double offset, Success, Failure);
    void fetchMultipleTopUsers(Ids leaderboardsIds, double size, double offset, Success, Failure);
    void fetchUsers(Id leaderboardId, Ids ids, Success, Failure);
    void fetchMultipleUsers(Ids leaderboardsIds, Ids ids, Success, Failure);
    void updateUser(Id leaderboardId, Success, Failure);
    void updateUserLeaderboards(Ids leaderboardsIds, Success, Failure);
    void getReward(Id leaderboardId, Success, Failure);
    void ackReward(Id leaderboardId, Success, Failure);

    void setLeaderboards(rt::Value configs) { _configs = std::move(configs); }
    void setLastConfigRefresh(rt::Milliseconds time) { _lastConfigRefresh = time; }

private:
    AsyncOpHelper helper(Success, Failure);
    rt::Value calculateScore(Id leaderboardId) const;
};
using LeaderboardManager = AsyncOpLeaderboardManager;

}  // namespace game::gs
