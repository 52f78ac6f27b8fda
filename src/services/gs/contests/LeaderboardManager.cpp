#include "services/gs/contests/LeaderboardManager.h"

namespace game::gs {
namespace {

using rt::Value;

const Injectable<AsyncOpLeaderboardManager, AsyncOpManager, SystemServices, Backend, StateManager,
                 Configuration, Parser>
    CLASS{"com.vantor.gs.leaderboard.AsyncOpLeaderboardManager"};

Value about(const std::string& board) {
    return Value::object({{"leaderboardId", board}});
}

Value about(const std::vector<std::string>& boards) {
    return Value::object({{"leaderboardsIds", rt::writeRecord(boards)}});
}

}  // namespace

AsyncOpHelper LeaderboardManager::helper(Success success, Failure failure) {
    static constexpr NamedError ERRORS[] = {
        {"InvalidLeaderboardError", "Invalid Leaderboard"},
        {"NotStartedError", "Leaderboard has not started yet"},
        {"OverError", "Leaderboard has already finished"},
        {"NotRewardTimeError", "Leaderboard has not reached reward time"},
        {"NotCalculatedError", "Reward has not been calculated"},
        {"AlreadyAckedError", "Reward has already been acked"},
        {"ServerScoreMissingError", "Server score cannot be determined"},
        {"ScoreMismatchError", "Client and server score differ by too much"},
        {"NotOverError", "Leaderboard has not finished"}};
    return {_operations, std::move(success), std::move(failure), _system,
            [](const AsyncOpError& refusal) { return errorAmong(ERRORS, refusal); }};
}

Value LeaderboardManager::calculateScore(Id leaderboardId) const {
    const Value score = scoreOf("leaderboard", leaderboardId);
    return score.isAbsent() ? nullptr : score;
}

void LeaderboardManager::getLeaderboards(Success success, Failure failure) {
    fetchList(helper(success, failure), "ldrbd.getBoards", "leaderboards");
}

void LeaderboardManager::fetchTopUsers(Id board, double size, double offset, Success success,
                                       Failure failure) {
    helper(success, failure).asyncOp("ldrbd.fetchTop", about(board).set("size", size).set("offset", offset));
}

void LeaderboardManager::fetchMultipleTopUsers(Ids boards, double size, double offset, Success success,
                                               Failure failure) {
    helper(success, failure).asyncOp("ldrbd.fetchTop", about(boards).set("size", size).set("offset", offset));
}

void LeaderboardManager::fetchUsers(Id board, Ids ids, Success success, Failure failure) {
    helper(success, failure).asyncOp("ldrbd.fetch", about(board).set("ids", rt::writeRecord(ids)));
}

void LeaderboardManager::fetchMultipleUsers(Ids boards, Ids ids, Success success, Failure failure) {
    helper(success, failure).asyncOp("ldrbd.fetch", about(boards).set("ids", rt::writeRecord(ids)));
}

void LeaderboardManager::updateUser(Id board, Success success, Failure failure) {
    helper(success, failure).asyncOp("ldrbd.update", about(board).set("score", calculateScore(board)));
}

void LeaderboardManager::updateUserLeaderboards(Ids boards, Success success, Failure failure) {
    Value scores = Value::object();
    for (const std::string& board : boards) scores.set(board, calculateScore(board));
    helper(success, failure).asyncOp("ldrbd.update", about(boards).set("scores", scores));
}

void LeaderboardManager::getReward(Id board, Success success, Failure failure) {
    helper(success, failure).asyncOp("ldrbd.getReward", about(board));
}

void LeaderboardManager::ackReward(Id board, Success success, Failure failure) {
    helper(success, failure).asyncOp("ldrbd.ackReward", about(board));
}

}  // namespace game::gs
