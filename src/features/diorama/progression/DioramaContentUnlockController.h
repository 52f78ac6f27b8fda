#pragma once

#include "features/diorama/progression/DioramasInMemory.h"

namespace game {

// Decides whether to announce new dioramas: only once, when the player has few dioramas left to complete.
class DioramaContentUnlockController : public rt::Object {
public:
    DioramaContentUnlockController(rt::Ref<DioramasInMemory> model,
                                   IDioramaProgressionPersistence& persistence, int maxSnapshotAvailable,
                                   int prevSnapshotNewContent, const Diorama& current)
        : _model(std::move(model)), _persistence(persistence), _maxSnapshotAvailable(maxSnapshotAvailable),
          _prevSnapshotNewContent(prevSnapshotNewContent), _current(current) {}

    bool shouldShowNewContent() const;
    void saveNewContentSeen();
    std::string getLastDioramaBackgroundAsset() const;

private:
    rt::Ref<DioramasInMemory> _model;
    IDioramaProgressionPersistence& _persistence;
    int _maxSnapshotAvailable, _prevSnapshotNewContent;
    const Diorama& _current;  // the current diorama when the hub was built
};

}  // namespace game
