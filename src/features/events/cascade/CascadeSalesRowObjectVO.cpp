#include "features/events/cascade/CascadeSalesRowObjectVO.h"

#include "features/rewards/RewardGeneralSystem.h"
#include "features/store/StoreManager.h"

namespace game {

const rt::FieldList& CascadeSalesRowObjectVO::fields() {
    using Row = CascadeSalesRowObjectVO;
    static const rt::FieldList list{{"sku", &Row::sku},
                                    {"pricePerUnit", &Row::pricePerUnit},
                                    {"displayName", &Row::displayName},
                                    {"description", &Row::description},
                                    {"asset", &Row::asset}};
    return list;
}

CascadeSalesRowObjectFactory::CascadeSalesRowObjectFactory(const CascadeSalesInstanceVO& instance)
    : _sales(instance.sales), _offers(Singleton::storeManager().cascadeSales()) {}

CascadeSalesRowObjectVO CascadeSalesRowObjectFactory::getElementAt(int index) const {
    const std::string& name = _sales.at(std::size_t(index));
    const rt::Value& offer = _offers[name];
    auto row = rt::readRecord<CascadeSalesRowObjectVO>(offer);
    row.item = Singleton::storeManager().getCascadeSale(name).value_or(CurrencyStoreObject());
    const auto add = [&row](const rt::Value& written) {
        std::optional<RewardDef> goods = RewardDef::fromJSONObject(written).convertToFull();
        if (!row.isPriced())  // replaces gifts that the player cannot receive, but never paid goods
            goods = Singleton::rewardGeneralSystem().validateRewardFromRewardDef(*goods);
        if (goods) row.rewards.push_back(goods->convertToFull());
    };
    for (const rt::Value& written : offer["objects"].elements()) add(written);
    for (const auto& [key, written] : offer["objects"].members()) add(written);
    return row;
}

}  // namespace game
