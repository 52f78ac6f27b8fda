#include "features/diorama/progression/Diorama.h"

#include "runtime/clock/TimeSource.h"

#include <algorithm>

namespace game {

using rt::Value;

Diorama::Diorama(DioramaProgressionDef def, const Value& record, const Value& savedStickers)
    : claimedAt(record["claimedAt"].toInt64()), seen(record["seen"].toBool()), _def(std::move(def)) {
    for (const DioramaStickerDef& sticker : _def.stickers) {
        const Value& saved = savedStickers[sticker.id];
        _claimedStickers.set(sticker.id, saved.isObject() && !saved.empty() ? saved : nullptr);
    }
    const double shareLeft =
        double(getStickersLeft().size()) / double(std::max<std::size_t>(_def.stickers.size(), 1));
    _ratio = record["ratio"].toDouble(shareLeft);
    if (!hasAllStickers()) return;

    const bool ranOutComplete = record["state"].text() == TIMED_DIORAMA_STATE_COMPLETE;
    if (ranOutComplete && !record.has("claimedAt")) claimedAt = rt::now();
    if (!ranOutComplete && !record["swapped"].toBool() && record["state"].text() != DIORAMA_STATE_COMPLETE)
        return;
    state = DIORAMA_STATE_COMPLETE;
    swapped = true;
    unlockedAt = record["unlockedAt"].toInt64();
}

Value Diorama::toRecord() const {
    return Value::object({{"state", state},
                          {"swapped", swapped},
                          {"claimedAt", claimedAt},
                          {"seen", seen},
                          {"ratio", _ratio}})
        .set("unlockedAt", rt::writeRecord(unlockedAt));
}

const DioramaStickerDef* Diorama::firstLocked() const {
    for (const DioramaStickerDef& sticker : _def.stickers)
        if (!isUnlocked(sticker.id)) return &sticker;
    return nullptr;
}

const DioramaStickerDef* Diorama::firstUnplaced() const {
    for (const DioramaStickerDef& sticker : _def.stickers)
        if (isUnlocked(sticker.id) && !isPlaced(sticker.id)) return &sticker;
    return nullptr;
}

void Diorama::requireUnlocked(std::string_view stickerId) const {
    if (!isUnlocked(stickerId)) throw DioramaError("Call unlockSticker()");
}

bool Diorama::canUnlockSticker(int stars) const {
    const DioramaStickerDef* next = firstLocked();
    return next && stars >= next->stickerPackCost;
}

Diorama::Unlocked Diorama::unlockSticker(int stars) {
    if (!canUnlockSticker(stars)) throw DioramaError("Call canUnlockSticker()");
    const Unlocked unlocked{firstLocked()->id,
                            Value::object({{"claimedAt", rt::now()}, {"unlockAnimation", false}})};
    _claimedStickers.set(unlocked.id, unlocked.sticker);
    return unlocked;
}

Value Diorama::markStickerAsPlaced(std::string_view stickerId) {
    requireUnlocked(stickerId);
    const Value placed =
        Value::object({{"claimedAt", _claimedStickers[stickerId]["claimedAt"]}, {"unlockAnimation", true}});
    _claimedStickers.set(stickerId, placed);
    return placed;
}

const DioramaStickerDef& Diorama::getStickerDef(std::string_view stickerId) const {
    const auto found = std::ranges::find(_def.stickers, stickerId, &DioramaStickerDef::id);
    if (found == _def.stickers.end()) throw DioramaError("Sticker doesn't exist");
    return *found;
}

std::vector<RewardDef> Diorama::getStickerRewards(std::string_view stickerId) const {
    requireUnlocked(stickerId);
    return getStickerDef(stickerId).rewards;
}

std::vector<std::string> Diorama::getUnlockedStickers() const {
    std::vector<std::string> ids = getAllStickersIds();
    std::erase_if(ids, [this](const std::string& sticker) { return !isUnlocked(sticker); });
    return ids;
}

std::vector<std::string> Diorama::getStickersLeft() const {
    std::vector<std::string> ids = getAllStickersIds();
    std::erase_if(ids, [this](const std::string& sticker) { return isPlaced(sticker); });
    return ids;
}

std::string Diorama::getNextStickersUnplaced() const {
    if (!firstUnplaced()) throw DioramaError("No unplaced stickers");
    return firstUnplaced()->id;
}

std::string Diorama::getNextStickerToUnlock() const {
    if (const DioramaStickerDef* next = firstLocked()) return next->id;
    return _def.stickers.empty() ? "" : _def.stickers.back().id;
}

int Diorama::getStarsToUnlockNextSticker() const {
    return _def.stickers.empty() ? 0 : getStickerDef(getNextStickerToUnlock()).stickerPackCost;
}

std::vector<RewardDef> Diorama::getRewards() const {
    std::vector<RewardDef> rewards = _def.rewards;
    for (RewardDef& reward : rewards) {
        if (!reward.considerRatio) continue;
        reward.amount =
            std::min(std::max(std::floor(reward.amount * _ratio), double(reward.minAmount)), reward.amount);
    }
    return rewards;
}

}  // namespace game
