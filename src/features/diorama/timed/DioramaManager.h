#pragma once

#include "features/diorama/timed/DioramaDef.h"
#include "services/ServicesManager.h"
#include "services/gs/state/Persistence.h"

#include <deque>

namespace game {

class StickersPack;
class StickersPackRewardsPool;

// This device's copy of what is saved for each diorama. It only adds what the player's record lacks, because
// that record may come from another device, on which the player is further ahead.
class DioramaUnlockedPersistence final : private Persistable {
public:
    DioramaUnlockedPersistence();

    void persistUnlockedDioramas(const rt::Value&);
    const rt::Value& getPersistedDioramas() const { return _dioramas; }

private:
    std::string_view defaultKey() const override {
        return "com.fernlight.match.controller.DioramaUnlockedPersistence";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return _dioramas; }

    rt::Value _dioramas;
    PersistenceHandle _handle;
};

// Runs the timed form: which diorama is at home and which comes next, which stickers are owned and placed,
// and the pack that is on sale. While the star form is on, it sets nothing up and writes nothing.
class DioramaManager : public IService {
public:
    static constexpr rt::Name NAME = "DioramaManager";
    enum class Among { All, Active };             // active: enabled, and not waiting for its start
    enum class Judged { ByState, OnlyStickers };  // by state, a diorama is also complete when its time is up
    using Ids = std::vector<std::string>;

    DioramaManager();
    void injectDependencies(ServicesManager&) override;
    int getDioramaFTUELevel() const { return DioramaConfigVO::get()->ftueLevel; }
    void setFtueShown(bool shown) { DioramaRecord::set(DioramaRecord::FTUE_SHOWN, shown); }

    // ---- dioramas ----
    std::vector<DioramaDef*> getDioramas(Among = Among::All);
    DioramaDef* getDioramaById(int id);
    int currentDioramaId();
    void setCurrentDioramaId(int id);  // ignored unless that diorama is active
    DioramaDef* currentDiorama() { return getDioramaById(currentDioramaId()); }
    DioramaDef* nextDiorama(Among = Among::Active);
    bool isDioramaDownloaded(const DioramaDef&);
    bool isDioramaComplete(const DioramaDef&, Judged = Judged::ByState) const;
    bool isDioramaClaimed(const DioramaDef&) const;
    void unlockDiorama(const DioramaDef&);
    Rewards claimDioramaRewards(const DioramaDef&);  // returns what was granted; empty the second time
    void markDioramaAsSeen(int dioramaId);
    rt::Value getUnlockedDioramas() const { return DioramaRecord::get(DioramaRecord::DIORAMAS); }
    rt::Value getLocalPersistence() const {
        return _persistence ? _persistence->getPersistedDioramas() : rt::Value();
    }

    // ---- stickers ----
    const Ids& getAllStickersIds() const { return _allStickersIds; }
    rt::Value getUnlockedStickers() const;
    Ids getUnclaimedStickers(const DioramaDef&) const;  // not owned yet
    Ids getUnShowedStickers(const DioramaDef&) const;   // owned, but not placed
    void unlockSticker(std::string_view stickerId);
    void unlockStickers(const Ids&);
    void markStickerAsPlaced(std::string_view stickerId);

    // ---- the pack ----
    bool isMysteryPack();
    StickersPack& getStickersPack();
    StickersPackRewardsPool& getStickersPackRewardsPool();

    // ---- for developers ----
    void lockSticker(std::string_view stickerId);
    void clearAllUnlockedDioramas() { DioramaRecord::set(DioramaRecord::DIORAMAS, rt::Value::object()); }
    void clearAllUnlockedStickers() { DioramaRecord::set(DioramaRecord::STICKERS, rt::Value::object()); }
    void resetAllDioramaProgress();
    enum class States { Stay, Reset };
    void applyTimetable(States);  // the developer's timetable, if one is saved on this device

protected:
    ~DioramaManager() override;

private:
    void takeOverFromStarForm();
    void readDioramas();
    void onStateReplaced();

    std::deque<DioramaDef> _dioramas;
    Ids _allStickersIds;
    std::set<int> _dioramasDownloaded;
    std::optional<DioramaUnlockedPersistence> _persistence;
    std::unique_ptr<StickersPack> _stickersPack;
    std::unique_ptr<StickersPackRewardsPool> _stickersPackRewardsPool;
};

}  // namespace game
