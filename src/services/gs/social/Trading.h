#pragma once
#include "services/gs/core/APIError.h"
#include "services/gs/net/AsyncOpManager.h"

namespace game::gs {

// The board on which players offer things for others to claim. The response to a call updates the values
// below, but only if the call was given a callback.
class DefaultTrading : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.trading.Trading";
    static constexpr std::size_t ITEM_ID_LENGTH = 12;
    using Id = const std::string&;
    using Success = std::function<void(const rt::Value& answer)>;
    using Fail = std::function<void(const APIError&)>;

    explicit DefaultTrading(AsyncOpManager& operations) : _operations(operations) {}

    // The caller chooses the id. Throws std::invalid_argument if its length is wrong.
    void putItem(Id itemId, Id itemTypeId, Success = {}, Fail = {});
    void claimItem(Id itemId, Success = {}, Fail = {});
    void claimPrize(Success = {}, Fail = {});
    void cancelItem(Id itemId, Success = {}, Fail = {});
    void getItems(const std::vector<std::string>& friendIds, Success = {}, Fail = {});
    void getPostCount(Success = {}, Fail = {});

    double postCount() const { return _state["postCount"].toDouble(); }
    double lastClaimedPrizeDate() const { return _state["lastClaimedPrizeDate"].toDouble(); }
    const rt::Value& friendItems() const { return _state["friendItems"]; }
    const rt::Value& randomItems() const { return _state["randomItems"]; }
    const rt::Value& missedClaimsItems() const { return _state["missedClaimsItems"]; }
    double claimableItems() const { return _state["claimableItems"].toDouble(); }  // claims left for today
    double nextClaimableItemsReset() const { return _state["nextClaimableItemsReset"].toDouble(); }
    double maxDailyClaims() const { return _state["maxDailyClaims"].toDouble(); }
    double maxItemClaims() const { return _state["maxItemClaims"].toDouble(); }

private:
    void run(const std::string& operation, rt::Value params, Success, Fail);
    void keep(const rt::Value& answer);

    AsyncOpManager& _operations;
    rt::Value _state = rt::Value::object();
};
using Trading = DefaultTrading;

}  // namespace game::gs
