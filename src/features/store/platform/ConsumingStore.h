#pragma once
#include "features/store/platform/IStore.h"

#include <set>

namespace game {

// A store whose platform keeps a purchase until it is consumed. That is done last, once the goods and the
// transaction's id are on the disk; a purchase that nobody granted stays with the platform.
class ConsumingStore : public IStore {
public:
    void executePendingPurchases() override;

protected:
    explicit ConsumingStore(IStorePersistence* transactions) : _storePersistable(transactions) {}

    void onPaid(const rt::Value& product);  // held if the player has not left the title yet
    void hold(const rt::Value& product);    // until the next arrival at home

    virtual void consume(const rt::Value& product) = 0;
    void onConsumed(const rt::Value& product);  // until then it is tried again, without a word to the player

private:
    bool isGranted(const rt::Value& product) const;
    void fulfil(const rt::Value& product);  // one that was granted before is only consumed
    void consumeInForeground(const std::string& id);

    IStorePersistence* _storePersistable;
    std::vector<rt::Value> _pendingPurchases;
    std::map<std::string, rt::Value> _unconsumed;
    std::set<std::string> _consumed;  // in this run, should the platform name one again
};

}  // namespace game
