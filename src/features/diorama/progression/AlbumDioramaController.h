#pragma once

#include "features/diorama/IAlbumDioramaController.h"
#include "features/diorama/progression/DioramasInMemory.h"

namespace game {

// Tells the album about the dioramas of the star form.
class AlbumDioramaController : public IAlbumDioramaController {
public:
    AlbumDioramaController(rt::Ref<DioramasInMemory> model, IDioramaProgressionPersistence& persistence)
        : _model(std::move(model)), _persistence(persistence) {}

    const IDioramaDef* getDioramaDef(int id) const override { return &diorama(id).dioramaDef(); }
    std::vector<int> getDioramasIds() const override;
    bool isDioramaCompleted(int id) const override { return diorama(id).isCompleted(); }
    rt::Milliseconds getDioramaCompletedDate(int id) const override;
    bool wasDioramaSeen(int id) const override { return diorama(id).seen; }
    void markDioramaAsSeen(int id) override;
    std::vector<std::string> getUnlockedStickers(int id) const override {
        return diorama(id).getUnlockedStickers();
    }
    bool hasNewCompletedDiorama() const override;
    std::vector<RewardDef> getDioramaRewards(int id) const override { return diorama(id).getRewards(); }

private:
    Diorama& diorama(int id) const { return _model->getDioramaById(id); }

    rt::Ref<DioramasInMemory> _model;
    IDioramaProgressionPersistence& _persistence;
};

}  // namespace game
