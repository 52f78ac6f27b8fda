#include "features/diorama/timed/AlbumDioramaControllerWithSingleton.h"

#include "features/diorama/timed/DioramaManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"

#include <algorithm>

namespace game {
namespace {

using Album = AlbumDioramaControllerWithSingleton;

DioramaManager& manager() {
    return Singleton::dioramaManager();
}

rt::Value entryOf(int id) {
    return manager().getUnlockedDioramas()[std::to_string(id)];
}

}  // namespace

const IDioramaDef* Album::getDioramaDef(int id) const {
    return manager().getDioramaById(id);
}

std::vector<int> Album::getDioramasIds() const {
    std::vector<int> ids;
    for (const DioramaDef* def : manager().getDioramas(DioramaManager::Among::Active))
        if (entryOf(def->id).isObject() && def->id <= manager().currentDioramaId()) ids.push_back(def->id);
    return ids;
}

bool Album::isDioramaCompleted(int id) const {
    const DioramaDef* def = manager().getDioramaById(id);
    return def && (def->state->endedWithAllStickers() || manager().isDioramaClaimed(*def));
}

rt::Milliseconds Album::getDioramaCompletedDate(int id) const {
    const rt::Value onDevice = manager().getLocalPersistence()[std::to_string(id)];
    return entryOf(id)["claimedAt"].toInt64(onDevice["claimedAt"].toInt64(rt::now()));
}

bool Album::wasDioramaSeen(int id) const {
    return entryOf(id)["seen"].toBool();
}

void Album::markDioramaAsSeen(int id) {
    manager().markDioramaAsSeen(id);
}

std::vector<std::string> Album::getUnlockedStickers(int id) const {
    const DioramaDef* def = manager().getDioramaById(id);
    std::vector<std::string> ids = def ? def->stickers : std::vector<std::string>();
    std::erase_if(ids, [owned = manager().getUnlockedStickers()](const std::string& sticker) {
        return !owned.has(sticker);
    });
    return ids;
}

bool Album::hasNewCompletedDiorama() const {
    const rt::Value dioramas = manager().getUnlockedDioramas();
    return std::ranges::any_of(dioramas.members(), [](const rt::Value::Member& entry) {
        return entry.value["claimedAt"].toInt64() != 0 && !entry.value["seen"].toBool();
    });
}

std::vector<RewardDef> Album::getDioramaRewards(int id) const {
    const DioramaDef* def = manager().getDioramaById(id);
    return def ? def->getRewards() : Rewards();
}

}  // namespace game
