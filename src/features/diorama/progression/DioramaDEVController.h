#pragma once

#include "features/diorama/progression/DioramaPersistence.h"
#include "features/diorama/progression/DioramasInMemory.h"

namespace game {

// Moves a developer through the dioramas. It only changes the save, which home reads when it is next built.
class DioramaDEVController : public rt::Object {
public:
    DioramaDEVController(IDioramaProgressionPersistence& persistence, rt::Ref<DioramasInMemory> model,
                         int maxSnapshotAvailable)
        : _persistence(persistence), _model(std::move(model)), _maxSnapshotAvailable(maxSnapshotAvailable) {}

    int getUserStars() const { return _persistence.getUserStars(); }
    void setUserStars(int amount) { _persistence.setUserStars(amount); }
    void resetAllDioramas();
    void resetCurrentDiorama();
    void goToDiorama(int id);  // completes all earlier dioramas, and empties this one
    void goToLastDiorama() { goToDiorama(_maxSnapshotAvailable); }

private:
    void reset(const Diorama&);
    void complete(const Diorama&);

    IDioramaProgressionPersistence& _persistence;
    rt::Ref<DioramasInMemory> _model;
    int _maxSnapshotAvailable;
};

}  // namespace game
