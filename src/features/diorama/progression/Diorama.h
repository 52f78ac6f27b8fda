#pragma once

#include "features/diorama/progression/DioramaProgressionConfigVO.h"
#include "runtime/clock/TimeSource.h"

namespace game {

// Thrown for a call in the wrong order, or for an unknown id.
struct DioramaError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// What a scene needs to draw a diorama.
class IDioramaView {
public:
    virtual std::string layout() const = 0;
    // Sticker id -> null while it is locked, else {claimedAt, unlockAnimation}; in the order of buying.
    virtual rt::Value claimedStickers() const = 0;

protected:
    ~IDioramaView() = default;
};

// One scene of the star form and how far the player has come with it. A sticker is locked, then unlocked (the
// player is looking at it), then placed. Nothing here saves or spends: that is the DioramaController's work.
class Diorama final : public IDioramaView {
public:
    static constexpr std::string_view DIORAMA_STATE_COMPLETE = "completed";
    static constexpr std::string_view DIORAMA_STATE_INCOMPLETE = "incomplete";
    static constexpr std::string_view TIMED_DIORAMA_STATE_COMPLETE = "timeUpComplete";

    Diorama(DioramaProgressionDef, const rt::Value& record, const rt::Value& savedStickers);

    int id() const { return _def.id; }
    const DioramaProgressionDef& dioramaDef() const { return _def; }
    std::string layout() const override { return _def.layout; }
    rt::Value claimedStickers() const override { return _claimedStickers; }
    std::string dioramaBackgroundAsset() const { return _def.dioramaBackgroundAsset(); }
    rt::Value toRecord() const;

    // ---- its stickers; lists are in the order of buying ----
    struct Unlocked {
        std::string id;
        rt::Value sticker;
    };
    bool canUnlockSticker(int stars) const;
    Unlocked unlockSticker(int stars);
    rt::Value markStickerAsPlaced(std::string_view stickerId);
    bool hasSticker(std::string_view stickerId) const { return _claimedStickers.has(stickerId); }
    const DioramaStickerDef& getStickerDef(std::string_view stickerId) const;
    std::vector<RewardDef> getStickerRewards(std::string_view stickerId) const;
    std::vector<std::string> getAllStickersIds() const { return _def.stickersIds(); }
    std::vector<std::string> getUnlockedStickers() const;
    std::vector<std::string> getStickersLeft() const;  // not placed yet
    bool hasUnlockedSticker() const { return !getUnlockedStickers().empty(); }
    bool hasAllStickers() const { return !firstLocked(); }
    bool hasUnplacedSticker() const { return firstUnplaced(); }
    std::string getNextStickersUnplaced() const;
    std::string getNextStickerToUnlock() const;  // the last sticker once all are unlocked
    int getStarsToUnlockNextSticker() const;

    // ---- as a whole ----
    bool isCompleted() const { return state == DIORAMA_STATE_COMPLETE; }
    // The share of its stickers that were still missing when the player came from the timed form; for all
    // other players, 1. Some rewards are multiplied by it.
    double ratio() const { return _ratio; }
    std::vector<RewardDef> getRewards() const;

    std::string state{DIORAMA_STATE_INCOMPLETE};
    std::optional<rt::Milliseconds> unlockedAt;
    rt::Milliseconds claimedAt = 0;
    bool seen = false;     // the player has seen it in the album
    bool swapped = false;  // home already shows the next diorama

private:
    bool isUnlocked(std::string_view stickerId) const { return !_claimedStickers[stickerId].empty(); }
    bool isPlaced(std::string_view stickerId) const {
        return _claimedStickers[stickerId]["unlockAnimation"].toBool();
    }
    void requireUnlocked(std::string_view stickerId) const;
    const DioramaStickerDef* firstLocked() const;
    const DioramaStickerDef* firstUnplaced() const;

    DioramaProgressionDef _def;
    rt::Value _claimedStickers = rt::Value::object();
    double _ratio = 1;
};

}  // namespace game
