#include "features/diorama/progression/DioramaDEVController.h"

#include "runtime/clock/TimeSource.h"

#include <algorithm>

namespace game {

using rt::Value;

void DioramaDEVController::resetAllDioramas() {
    _persistence.setDioramas(Value::object());
    _persistence.setStickers(Value::object());
    DioramaRecord::forgetPayments();
}

void DioramaDEVController::resetCurrentDiorama() {
    const std::vector<Diorama>& dioramas = _model->dioramas();
    const auto current = std::ranges::find(dioramas, false, &Diorama::swapped);
    reset(current == dioramas.end() ? dioramas.back() : *current);
}

void DioramaDEVController::goToDiorama(int id) {
    id = std::max(std::min(id, _maxSnapshotAvailable), 1);
    for (int earlier = 1; earlier < id; ++earlier)
        if (_persistence.getDioramas().has(std::to_string(earlier)))
            complete(_model->getDioramaById(earlier));
    reset(_model->getDioramaById(id));
    _persistence.setLatestDioramaAvailable(id - 1);
}

void DioramaDEVController::reset(const Diorama& diorama) {
    const Value record = Value::object({{"state", Diorama::DIORAMA_STATE_INCOMPLETE}});
    _persistence.setDioramas(_persistence.getDioramas().set(std::to_string(diorama.id()), record));

    Value stickers = _persistence.getStickers();
    for (const std::string& sticker : diorama.getAllStickersIds()) stickers.remove(sticker);
    _persistence.setStickers(stickers);
    DioramaRecord::setPaid(diorama.id(), false);
}

void DioramaDEVController::complete(const Diorama& diorama) {
    const rt::Milliseconds now = rt::now();
    const Value record = Value::object({{"claimedAt", now},
                                        {"unlockedAt", now},
                                        {"state", Diorama::DIORAMA_STATE_COMPLETE},
                                        {"swapped", true}});
    _persistence.setDioramas(_persistence.getDioramas().set(std::to_string(diorama.id()), record));

    Value stickers = _persistence.getStickers();
    for (const std::string& sticker : diorama.getAllStickersIds())
        stickers.set(sticker, Value::object({{"claimedAt", stickers[sticker]["claimedAt"].toInt64(now)},
                                             {"unlockAnimation", true}}));
    _persistence.setStickers(stickers);
}

}  // namespace game
