#include "features/diorama/progression/AlbumDioramaController.h"

#include "features/diorama/progression/DioramaPersistence.h"
#include "runtime/clock/TimeSource.h"

#include <algorithm>

namespace game {

std::vector<int> AlbumDioramaController::getDioramasIds() const {
    std::vector<int> ids;
    for (const Diorama& each : _model->dioramas()) ids.push_back(each.id());
    return ids;
}

rt::Milliseconds AlbumDioramaController::getDioramaCompletedDate(int id) const {
    return diorama(id).claimedAt != 0 ? diorama(id).claimedAt : rt::now();
}

void AlbumDioramaController::markDioramaAsSeen(int id) {
    const std::string key = std::to_string(id);
    rt::Value records = _persistence.getDioramas();
    if (!records.has(key) || !isDioramaCompleted(id)) return;
    diorama(id).seen = true;
    _persistence.setDioramas(records.set({key, "seen"}, true));
}

bool AlbumDioramaController::hasNewCompletedDiorama() const {
    return std::ranges::any_of(_model->dioramas(),
                               [](const Diorama& each) { return each.isCompleted() && !each.seen; });
}

}  // namespace game
