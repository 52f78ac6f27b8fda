#include "services/player/LocalPersist.h"

#include "data/Log.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"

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
    try {
        return rt::readRecord<LocalData>(Singleton::gs().recover(KEY));
    } catch (const rt::LoadError& error) {
        rt::getLogger("LocalPersist").warn("The device's record starts afresh: %s", error.what());
        Singleton::gs().persist(KEY, 0, rt::writeRecord(LocalData()));
        return {};
    }
}

void LocalPersist::setLocalData(const LocalData& data) {
    Singleton::gs().persist(KEY, 0, rt::writeRecord(data));
}

}  // namespace game
