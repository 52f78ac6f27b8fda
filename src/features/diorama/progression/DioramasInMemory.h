#pragma once

#include "features/diorama/progression/Diorama.h"

namespace game {

class IDioramaProgressionPersistence;

// Every diorama that the player may reach, read from the save. The constructor also rewrites the save in the
// star form's own format, which migrates progress of the timed form.
class DioramasInMemory : public rt::Object {
public:
    DioramasInMemory(Config<DioramaProgressionConfigVO>, int maxSnapshotAvailable,
                     IDioramaProgressionPersistence&);

    std::vector<Diorama>& dioramas() { return _dioramas; }  // never grows: pointers stay valid
    Diorama& getDioramaById(int id);
    const DioramaProgressionConfigVO& dioramaConfig() const { return *_dioramaConfig; }

private:
    Config<DioramaProgressionConfigVO> _dioramaConfig;
    std::vector<Diorama> _dioramas;
};

}  // namespace game
