#include "features/promotions/CriteriaManager.h"

#include "features/collections/boxes/LastComponentPopup.h"

namespace game {

Config<CriteriaObjectsConfigVO> CriteriaObjectsConfigVO::get() {
    return BootstrapConfig::getConfig<CriteriaObjectsConfigVO>(ConfigsNames::CRITERIA_OBJECTS_CONFIG);
}

const rt::FieldList& CriteriaObjectsConfigVO::fields() {
    static const rt::FieldList list{{"active", &CriteriaObjectsConfigVO::active},
                                    {"criteriaObjects", &CriteriaObjectsConfigVO::criteriaObjects}};
    return list;
}

CriteriaManager& Singleton::criteriaManager() {
    return service<CriteriaManager>();
}

void CriteriaManager::read(const CriteriaObjectsConfigVO& config) {
    _active = config.active;
    _criteriaObjects.clear();
    for (const Text type :
         {CriteriaTypes::OFFERS, CriteriaTypes::SESSION_FLOW, CriteriaTypes::FEATURES, CriteriaTypes::ADS}) {
        Objects& objects = _criteriaObjects[std::string(type)];
        for (const auto& [key, definition] : config.criteriaObjects[type].members())
            if (key != "active") objects.emplace(key, definition);
    }
}

const CriteriaObject* CriteriaManager::find(Text objectType, Text objectKey) const {
    const auto objects = _criteriaObjects.find(objectType);
    if (objects == _criteriaObjects.end()) return nullptr;
    const auto found = objects->second.find(objectKey);
    return found == objects->second.end() ? nullptr : &found->second;
}

rt::Value CriteriaManager::isValidCriteria(Text objectType, Text objectKey) const {
    const CriteriaObject* object = find(objectType, objectKey);
    return _active && object ? object->validateCriteriaAndReturnExtraData() : nullptr;
}

rt::Value LastComponentPopup::isDue() {
    return Singleton::criteriaManager().isValidCriteria(CriteriaTypes::OFFERS, CriteriaTypes::LAST_COMPONENT);
}

}  // namespace game
