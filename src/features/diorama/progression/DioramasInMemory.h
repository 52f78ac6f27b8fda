#pragma once

#include "features/diorama/progression/Diorama.h"

namespace game {

class IDioramaProgressionPersistence;

// Every diorama that the player may reach, read from the save. Making it writes the save back in the star
// form's own shape, which is how progress of the timed form is taken over.
class DioramasInMemory : public rt::Object {
public:
    DioramasInMemory(Config<DioramaProgressionConfigVO>, int maxSnapshotAvailable,
                     IDioramaProgressionPersistence&);

    std::vector<Diorama>& dioramas() { return _dioramas; }  // the list never changes
    Diorama& getDioramaById(int id);
    const DioramaProgressionConfigVO& dioramaConfig() const { return *_dioramaConfig; }

private:
    Config<DioramaProgressionConfigVO> _dioramaConfig;
    std::vector<Diorama> _dioramas;
};

}  // namespace game
