#pragma once
#include "features/events/cascade/CascadeSalesConfig.h"
#include "features/rewards/RewardDef.h"
#include "features/store/AbstractStoreObject.h"

namespace game {

// One offer: what its row shows and sells.
struct CascadeSalesRowObjectVO {
    std::string sku;
    double pricePerUnit = 0;
    std::string displayName, description, asset;
    Rewards rewards;           // as the player would receive them now
    CurrencyStoreObject item;  // what the store sells; empty for a gift

    bool isPriced() const { return pricePerUnit > 0; }  // false for a gift
    static const rt::FieldList& fields();
};

class CascadeSalesRowObjectFactory {
public:
    explicit CascadeSalesRowObjectFactory(const CascadeSalesInstanceVO&);

    int getElementsAmount() const { return int(_sales.size()); }
    CascadeSalesRowObjectVO getElementAt(int index) const;

private:
    std::vector<std::string> _sales;
    rt::Value _offers;
};

}  // namespace game
