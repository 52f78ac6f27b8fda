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

    void onPaid(const rt::Value& product);  // holds it if the player has not left the title yet
    void hold(const rt::Value& product);    // until the next arrival at home

    virtual void consume(const rt::Value& product) = 0;
    void onConsumed(const rt::Value& product);  // until it is called, consuming is retried silently

private:
    bool isGranted(const rt::Value& product) const;
    void fulfil(const rt::Value& product);  // if it was granted before, only consumes it
    void consumeInForeground(const std::string& id);

    IStorePersistence* _storePersistable;
    std::vector<rt::Value> _pendingPurchases;
    std::map<std::string, rt::Value> _unconsumed;
    std::set<std::string> _consumed;  // in this run, in case the platform reports a purchase again
};

}  // namespace game
