#pragma once
#include "services/gs/state/Persistence.h"

namespace game {

class IDBAdditionPersistence {
public:
    // `type` is the type of the event on whose map the level is; empty for the main map.
    virtual int getThreshold(int levelId, std::string_view type) const = 0;
    virtual void addThreshold(int levelId, std::string_view type) = 0;
    virtual int getBuyTier() const = 0;
    virtual void addBuyTier() = 0;
    virtual void resetBuyTier() = 0;

protected:
    ~IDBAdditionPersistence() = default;
};

// Counts how often the moves have run out on a level, and how often the player has bought more since the
// level began. For each map, only the level on which the moves ran out last is remembered.
class DBAdditionPersistence : public rt::Object, public IDBAdditionPersistence, private Persistable {
public:
    static constexpr rt::Name NAME = "DBAdditionPersistence";
    static DBAdditionPersistence& getInstance();

    int getThreshold(int levelId, std::string_view type) const override;
    void addThreshold(int levelId, std::string_view type) override;
    int getBuyTier() const override { return _record[BUY_TIER].toInt(); }
    void addBuyTier() override { store(BUY_TIER, getBuyTier() + 1); }
    void resetBuyTier() override { store(BUY_TIER, 0); }

private:
    static constexpr std::string_view MAIN_MAP_TYPE = "mainMap", PREFIX = "level", BUY_TIER = "buy_tier";

    void build() override;
    void store(std::string_view member, rt::Value);
    std::string_view defaultKey() const override {
        return "com.fernlight.match.features.keepPlayingExtraMoves.persistence.DBAdditionPersistence";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return _record; }

    rt::Value _record = rt::Value::object();
    PersistenceHandle _handle;
};

}  // namespace game
