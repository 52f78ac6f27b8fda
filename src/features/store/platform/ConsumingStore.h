#pragma once
#include "features/store/platform/IStore.h"

#include <map>
#include <set>

namespace game {

// A store whose platform keeps a purchase until it is consumed. We consume it last, once the goods and the
// transaction's id are on the disk. A purchase whose goods were not given stays with the platform.
class ConsumingStore : public IStore {
public:
    void executePendingPurchases() override;

protected:
    explicit ConsumingStore(IStorePersistence* transactions) : _storePersistable(transactions) {}

    void onPaid(const rt::Value& product);  // holds the purchase if the player is still on the title screen
    void hold(const rt::Value& product);    // until the player next arrives at home

    virtual void consume(const rt::Value& product) = 0;
    void onConsumed(const rt::Value& product);  // call it after success; until then, `consume` is tried again

private:
    bool isGranted(const rt::Value& product) const;
    void fulfil(const rt::Value& product);  // if the purchase was granted before, only consumes it
    void consumeInForeground(const std::string& id);

    IStorePersistence* _storePersistable;
    std::vector<rt::Value> _pendingPurchases;
    std::map<std::string, rt::Value> _unconsumed;
    std::set<std::string> _consumed;  // ids. The platform may report a consumed purchase again
};

}  // namespace game
