#pragma once
#include "services/ServicesManager.h"

namespace game {

// The callbacks of one leaderboard. Each gets this board's entry of a response. If the entry lacks the
// requested data, the request has failed, and the entry may have a "message".
class ILeaderboard : public rt::Object {
public:
    using Entry = const rt::Value&;

    virtual const std::string& leaderboardId() const = 0;
    virtual void onGetLeaderboardSuccess(Entry) = 0;
    virtual bool onFetchTopUsersSuccess(Entry) = 0;  // returns true if the server's score is out of date
    virtual void onFetchUsersSuccess(Entry) {}
    virtual void onUpdateUserSuccess(Entry) = 0;
    virtual void onFail(Entry) = 0;
};

// Requests the data of all registered leaderboards together.
class GSLeaderboardsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "GSLeaderboardsManager";
    static GSLeaderboardsManager& instance() { return Singleton::service<GSLeaderboardsManager>(); }

    void registryLeaderboard(ILeaderboard& board) { _registry.emplace(board.leaderboardId(), board); }
    void unRegistryLeaderboard(const ILeaderboard& board) { _registry.erase(board.leaderboardId()); }
    void unRegistryAll() { _registry.clear(); }

    // Also sends new scores. Calls within a second of the last request are ignored.
    void fetchMultipleTopUsers(int size = 100, int offset = 0);
    void updateUserLeaderboards();
    void getLeaderboards();
    void fetchMultipleUsers(const std::vector<std::string>& userIds);

private:
    using Hearer = std::function<void(ILeaderboard&, const rt::Value&)>;
    std::vector<std::string> ids() const;
    void handOut(const rt::Value& entries, std::string_view needed, const Hearer&) const;
    auto finishing(std::string_view needed, Hearer);

    std::map<std::string, rt::Weak<ILeaderboard>> _registry;
    std::optional<std::int64_t> _lastFetch;  // milliseconds since the start
};

}  // namespace game
