#include "features/level/keepplaying/DBAdditionPersistence.h"

#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {

DBAdditionPersistence& DBAdditionPersistence::getInstance() {
    return Singleton::service<DBAdditionPersistence>();
}

void DBAdditionPersistence::build() {
    Object::build();
    _handle = Singleton::gs().persistence().registerObject(*this);
}

int DBAdditionPersistence::getThreshold(int levelId, std::string_view type) const {
    return _record[type.empty() ? MAIN_MAP_TYPE : type][std::string(PREFIX) + std::to_string(levelId)]
        .toInt();
}

void DBAdditionPersistence::addThreshold(int levelId, std::string_view type) {
    store(type.empty() ? MAIN_MAP_TYPE : type,
          rt::Value::object(
              {{std::string(PREFIX) + std::to_string(levelId), getThreshold(levelId, type) + 1}}));
}

void DBAdditionPersistence::store(std::string_view member, rt::Value value) {
    _record.set(member, std::move(value));
    _handle.persist();
}

void DBAdditionPersistence::recover(std::string_view, int, const rt::Value& blob) {
    _record = blob.isObject() ? blob : rt::Value::object();
}

}  // namespace game
