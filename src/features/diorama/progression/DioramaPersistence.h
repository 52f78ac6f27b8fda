// What the star form saves
//
// Three records, each kept on the device and mirrored member by member into the feature record "Diorama",
// which the player's other devices share.
//
// The timestamp "dioramaLastSavedTime" decides which copy of the progress is valid. The timed form sets it to
// 0, and another device moves it forward; in both cases this device's copy is out of date and is dropped.
#pragma once

#include "features/diorama/DioramaTypes.h"
#include "services/gs/state/Persistence.h"

namespace game {

class IDioramaProgressionPersistence {
public:
    // The getters return copies: pass a changed one to the setter to save it. A setter ignores null.
    virtual rt::Value getDioramas() const = 0;
    virtual void setDioramas(const rt::Value& byId) = 0;
    virtual rt::Value getStickers() const = 0;
    virtual void setStickers(const rt::Value& byId) = 0;
    virtual void setCurrentDiorama(int dioramaId) = 0;
    virtual int getUserStars() const = 0;
    virtual void setUserStars(int) = 0;
    virtual int getLatestDioramaAvailable() const = 0;
    virtual void setLatestDioramaAvailable(int dioramaId) = 0;
    virtual std::vector<RewardDef> getPendingRewards() const = 0;
    virtual void setPendingRewards(const std::vector<RewardDef>&) = 0;

protected:
    ~IDioramaProgressionPersistence() = default;
};

class IDioramaChestPersistence {
public:
    virtual int getLastChestTier() const = 0;
    virtual void setLastChestTier(int) = 0;
    virtual int getUserStars() const = 0;
    virtual void setUserStars(int) = 0;

protected:
    ~IDioramaChestPersistence() = default;
};

class IDioramaTutorialPersistence {
public:
    virtual std::string getUserType() const = 0;  // empty until it is decided
    virtual void setUserType(std::string_view) = 0;
    virtual std::string getCurrentTutorialStep() const = 0;  // empty before the first step
    virtual void setTutorialStep(std::string_view) = 0;
    virtual bool getDLCTutorialSeen() const = 0;
    virtual void setDLCTutorialSeen(bool) = 0;

protected:
    ~IDioramaTutorialPersistence() = default;
};

// The base of the three records: one value, saved on the device.
class DioramaDeviceRecord : public rt::Object, protected Persistable {
protected:
    void registerRecord();               // loads it, if the device has one
    virtual void readFeatureData() = 0;  // also called after the backend's copy has been merged
    void save();
    rt::Value persist(std::string_view) override { return _record; }

    rt::Value _record;

private:
    PersistenceHandle _handle;
};

class DioramaProgressionPersistence : public DioramaDeviceRecord, public IDioramaProgressionPersistence {
public:
    static constexpr rt::Name NAME = "DioramaProgressionPersistence";
    static DioramaProgressionPersistence& getInstance();

    rt::Value getDioramas() const override;
    void setDioramas(const rt::Value& byId) override;
    rt::Value getStickers() const override;
    void setStickers(const rt::Value& byId) override;
    void setCurrentDiorama(int dioramaId) override;
    int getUserStars() const override;
    void setUserStars(int) override;
    int getLatestDioramaAvailable() const override { return _record["latestDioramaAvailable"].toInt(); }
    void setLatestDioramaAvailable(int dioramaId) override;
    std::vector<RewardDef> getPendingRewards() const override { return DioramaRecord::pendingRewards(); }
    void setPendingRewards(const std::vector<RewardDef>& rewards) override {
        DioramaRecord::setPendingRewards(rewards);
    }

private:
    void build() override;
    std::string_view defaultKey() const override;
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    void readFeatureData() override;
    void stamp();
};

// The feature record alone decides the tier; the device's copy follows it.
class DioramaChestPersistence : public DioramaDeviceRecord, public IDioramaChestPersistence {
public:
    static constexpr rt::Name NAME = "DioramaChestPersistence";
    static DioramaChestPersistence& getInstance();

    int getLastChestTier() const override;
    void setLastChestTier(int) override;
    int getUserStars() const override;
    void setUserStars(int) override;

private:
    void build() override;
    std::string_view defaultKey() const override;
    void recover(std::string_view, int, const rt::Value&) override {}
    void readFeatureData() override;
};

class DioramaTutorialPersistence : public DioramaDeviceRecord, public IDioramaTutorialPersistence {
public:
    static constexpr rt::Name NAME = "DioramaTutorialPersistence";
    static DioramaTutorialPersistence& getInstance();

    std::string getUserType() const override { return _record["userType"].toString(); }
    void setUserType(std::string_view type) override { setMirrored("userType", type); }
    std::string getCurrentTutorialStep() const override { return _record["currentTutorialStep"].toString(); }
    void setTutorialStep(std::string_view) override;
    bool getDLCTutorialSeen() const override { return _record["dlcTutorialSeen"].toBool(); }
    void setDLCTutorialSeen(bool) override;

private:
    void build() override;
    std::string_view defaultKey() const override;
    void recover(std::string_view, int, const rt::Value& blob) override { _record = blob; }
    void readFeatureData() override;
    void setMirrored(std::string_view member, std::string_view text);
};

}  // namespace game
