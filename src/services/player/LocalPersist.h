#pragma once
#include "data/Record.h"
#include "services/ServicesManager.h"
#include "services/gs/state/Persistence.h"

#include <map>
#include <string>

namespace game {

// Data that belong to this device, and are never sent to the backend.
struct LocalData {
    std::string eventTitle;                   // a text key, for the popup of the pending rewards
    bool subscription_test_purchase = false;  // a developer's switch
    bool aksForIOSNotification = false;       // true while the device has no push token
    bool connectedToFacebook = false;
    bool connectedToSIWA = false;
    int winStreak = 0;
    double lastSavedTime = 0;  // ms since 1970: when the player last left the game
    bool dioramaTools = false;
    rt::Value onClaimRewardSuccessResponse = rt::Value::object();
    std::vector<rt::Value> pendingRewards;         // granted, but not shown yet
    std::map<std::string, int> particleOptimizer;  // effect -> the most particles that it has needed
    std::map<std::string, bool> badgeSides;        // badges shown at home; true: on the right side
    rt::Value adChances = rt::Value::object();     // popup -> true if it may offer a video, decided at random
    rt::Value pendingPopups = rt::Value::object();
    rt::Value pendingEventRewards = rt::Value::object();  // event -> {pendingRewards}
    rt::Value debugEvents = rt::Value::object();          // event -> the times that a developer has set

    // The backend's last responses
    rt::Value localGetEventsResponse = rt::Value::object();
    rt::Value localGetGroupResponses = rt::Value::object();
    rt::Value localGetLeaderboardsResponse = rt::Value::object();
    rt::Value localFetchTopUsersResponse = rt::Value::object();

    rt::Value dlcData = rt::Value::object();           // {version, bundlesAlreadyDownloaded}
    rt::Value interstitialSave = rt::Value::object();  // {timesSeen: placement -> times}
    rt::Value dioramas = rt::Value::object();          // set by a developer: {startTime, dioramaActiveTime}

    static const rt::FieldList& fields();
};

// Has the device's record. A change is saved on the next frame, but at the earliest two seconds after the
// last save. When the game goes to the background or ends, it is saved at once.
class LocalPersist : public IService, private Persistable {
public:
    static constexpr rt::Name NAME = "LocalPersist";

    LocalData localData() const;
    void edit(const std::function<void(LocalData&)>& change);
    void setLocalData(const LocalData&);  // replaces all members; to change only some, use `edit`
    void saveIfChanged();

private:
    void build() override;
    void ending() override;

    std::string_view defaultKey() const override { return "com.fernlight.match.controller.LocalPersistence"; }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return rt::writeRecord(_data); }
    void rest();

    LocalData _data;
    bool _changed = false;
    rt::Handle _nextSave;
    PersistenceHandle _handle;
};

}  // namespace game
