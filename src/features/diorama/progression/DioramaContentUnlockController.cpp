#include "features/diorama/progression/DioramaContentUnlockController.h"

#include "features/diorama/progression/DioramaPersistence.h"

namespace game {

bool DioramaContentUnlockController::shouldShowNewContent() const {
    if (_persistence.getLatestDioramaAvailable() >= _maxSnapshotAvailable) return false;
    const std::vector<Diorama>& dioramas = _model->dioramas();
    return &dioramas.back() - &_current <= _prevSnapshotNewContent;
}

void DioramaContentUnlockController::saveNewContentSeen() {
    _persistence.setLatestDioramaAvailable(_maxSnapshotAvailable);
}

std::string DioramaContentUnlockController::getLastDioramaBackgroundAsset() const {
    return _model->getDioramaById(_maxSnapshotAvailable).dioramaBackgroundAsset();
}

}  // namespace game
