#include "features/events/cascade/CascadeSalesPersistence.h"

#include "features/events/activation/Providers.h"
#include "features/events/cascade/CascadeSalesTracking.h"
#include "services/player/SavedMembers.h"
#include "services/player/UserData.h"

namespace game {

static constexpr UserFeatureWrapper PROFILE{UserData::F_CASCADE_SALES};
static const SavedMembers MEMBERS{
    "features.CascadeSales",
    {{"CascadeSalesEvent", Take::Further}, {"CascadeSalesEvent.pendingPurchase", Take::ThisDevice}}};

const rt::FieldList& CascadeSalesPersistence::Record::fields() {
    static const rt::FieldList list{{"eventId", &Record::eventId},
                                    {"currentSale", &Record::currentSale},
                                    {"currentCycle", &Record::currentCycle},
                                    {"pendingPurchase", &Record::pendingPurchase},
                                    {"shown", &Record::shown}};
    return list;
}

CascadeSalesPersistence& CascadeSalesPersistence::getInstance() {
    return Singleton::service<CascadeSalesPersistence>();
}

void CascadeSalesPersistence::recoverData(const CascadeSalesInstanceVO& instance) {
    _eventInited = true;
    const std::optional<Record> known = stored();
    if (known && known->eventId == instance.id) return;
    saveData({.eventId = instance.id});
    CascadeSalesTracking(instance).trackStart();
}

void CascadeSalesPersistence::setCurrentSale(int sale) {
    set(&Record::currentSale, sale);
}

void CascadeSalesPersistence::setCurrentCycle(int cycle) {
    set(&Record::currentCycle, cycle);
}

void CascadeSalesPersistence::setPendingPurchase(std::string_view sku) {
    set(&Record::pendingPurchase, std::string(sku));
}

void CascadeSalesPersistence::setEventShown(bool shown) {
    set(&Record::shown, shown);
}

std::optional<CascadeSalesPersistence::Record> CascadeSalesPersistence::stored() {
    const rt::Value kept = PROFILE.getFeatureData(UserData::DM_CASCADE_SALES_EVENT);
    return kept.isObject() ? std::optional(rt::readRecord<Record>(kept)) : std::nullopt;
}

void CascadeSalesPersistence::saveData(const Record& record) {
    PROFILE.setFeatureData(UserData::DM_CASCADE_SALES_EVENT, rt::writeRecord(record));
}

}  // namespace game
