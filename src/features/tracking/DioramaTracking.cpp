#include "features/diorama/timed/DioramaManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"

namespace game {

void TrackingManager::dioramaStart(const DioramaDef& diorama) {
    taskStart(Map::object(
        {{"event_id", "snapshot_unlock"}, {"sub_event_id", diorama.id}, {"task_id", "snapshot"}}));
}

void TrackingManager::dioramaProgress(const DioramaDef& diorama, Text stickerPackId) {
    const DioramaManager& dioramas = Singleton::dioramaManager();
    const std::string id = std::to_string(diorama.id);
    const double all = double(diorama.stickers.size()),
                 missing = double(dioramas.getUnclaimedStickers(diorama).size());
    const std::int64_t unlockedAt = dioramas.getUnlockedDioramas()[id]["unlockedAt"].toInt64();
    taskUpdate(Map::object({{"event_id", "snapshot_progress"},
                            {"sub_event_id", (id + "_").append(stickerPackId)},
                            {"task_id", "snapshot"},
                            {"task_req_qty", diorama.starPackCost},
                            {"tot_time", rt::now() - unlockedAt},
                            {"comp_rate", share(all - missing, all)},
                            {"level_cd", levelCd()}}));
}

}  // namespace game
