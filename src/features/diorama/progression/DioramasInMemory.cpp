#include "features/diorama/progression/DioramasInMemory.h"

#include "features/diorama/progression/DioramaPersistence.h"

#include <algorithm>

namespace game {

DioramasInMemory::DioramasInMemory(Config<DioramaProgressionConfigVO> config, int maxSnapshotAvailable,
                                   IDioramaProgressionPersistence& persistence)
    : _dioramaConfig(std::move(config)) {
    const rt::Value records = persistence.getDioramas(), stickers = persistence.getStickers();
    rt::Value snapshot = rt::Value::object();
    for (const DioramaProgressionDef& def : _dioramaConfig->dioramas) {
        const std::string key = std::to_string(def.id);
        if (records[key]["claimedAt"].toInt64() != 0 && !DioramaRecord::wasPaid(def.id))
            DioramaRecord::setPaid(def.id);
        if (def.id > maxSnapshotAvailable) continue;
        snapshot.set(key, _dioramas.emplace_back(def, records[key], stickers).toRecord());
    }
    persistence.setDioramas(snapshot);
}

Diorama& DioramasInMemory::getDioramaById(int id) {
    const auto found = std::ranges::find(_dioramas, id, &Diorama::id);
    if (found == _dioramas.end()) throw DioramaError("Diorama with Id: " + std::to_string(id) + " not found");
    return *found;
}

}  // namespace game
