/*
 * Reads and writes the LocalData record through the device records of GS, under one fixed key. The
 * field list names the members that readRecord and writeRecord carry over.
 */
#include "standin/LocalPersist.h"

#include "app/ServicesManager.h"
#include "app/Singleton.h"
#include "standin/GS.h"

namespace game {
namespace {

constexpr std::string_view KEY = "com.fernlight.match.controller.LocalPersistence";

}  // namespace

LocalPersist& Singleton::localPersist() {
    return service<LocalPersist>();
}

const rt::FieldList& LocalData::fields() {
    static const rt::FieldList list{{"particleOptimizer", &LocalData::particleOptimizer},
                                    {"winStreak", &LocalData::winStreak},
                                    {"pendingRewards", &LocalData::pendingRewards}};
    return list;
}

LocalData LocalPersist::localData() const {
    const rt::Value& stored = Singleton::gs().recover(KEY);
    // A record without a particleOptimizer object counts as absent: the caller gets a default
    // LocalData, even if a winStreak was stored.
    return stored["particleOptimizer"].isObject() ? rt::readRecord<LocalData>(stored) : LocalData{};
}

void LocalPersist::setLocalData(const LocalData& data) {
    Singleton::gs().persist(KEY, 0, rt::writeRecord(data));
}

}  // namespace game
