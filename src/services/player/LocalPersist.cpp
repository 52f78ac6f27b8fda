#include "services/player/LocalPersist.h"

#include "data/Log.h"
#include "services/bus/NotificationType.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"

namespace game {

static const DeviceMoments LATELY{"com.fernlight.match.controller.LocalPersistence",
                                  {{"lastSavedTime", When::Done},
                                   {"interstitialSave.timesSeen.*.*", When::Done},
                                   {"localGet*", When::Noted},
                                   {"debugEvents.*.*", When::Noted},
                                   {"dioramas.startTime", When::Noted}}};

static constexpr double SECONDS_BETWEEN_SAVES = 2;

LocalPersist& Singleton::localPersist() {
    return service<LocalPersist>();
}

const rt::FieldList& LocalData::fields() {
    static const rt::FieldList list{
        {"eventTitle", &LocalData::eventTitle},
        {"subscription_test_purchase", &LocalData::subscription_test_purchase},
        {"aksForIOSNotification", &LocalData::aksForIOSNotification},
        {"connectedToFacebook", &LocalData::connectedToFacebook},
        {"connectedToSIWA", &LocalData::connectedToSIWA},
        {"winStreak", &LocalData::winStreak},
        {"lastSavedTime", &LocalData::lastSavedTime},
        {"dioramaTools", &LocalData::dioramaTools},
        {"onClaimRewardSuccessResponse", &LocalData::onClaimRewardSuccessResponse},
        {"pendingRewards", &LocalData::pendingRewards},
        {"particleOptimizer", &LocalData::particleOptimizer},
        {"badgeSides", &LocalData::badgeSides},
        {"adChances", &LocalData::adChances},
        {"pendingPopups", &LocalData::pendingPopups},
        {"pendingEventRewards", &LocalData::pendingEventRewards},
        {"debugEvents", &LocalData::debugEvents},
        {"localGetEventsResponse", &LocalData::localGetEventsResponse},
        {"localGetGroupResponses", &LocalData::localGetGroupResponses},
        {"localGetLeaderboardsResponse", &LocalData::localGetLeaderboardsResponse},
        {"localFetchTopUsersResponse", &LocalData::localFetchTopUsersResponse},
        {"dlcData", &LocalData::dlcData},
        {"interstitialSave", &LocalData::interstitialSave},
        {"dioramas", &LocalData::dioramas}};
    return list;
}

void LocalPersist::build() {
    IService::build();
    _handle = Singleton::gs().persistence().registerObject(*this);
    for (const auto& leaving : {NotificationType::DEACTIVATE, NotificationType::EXITING})
        on(bus(), leaving, [this] { saveIfChanged(); });
    rest();
}

void LocalPersist::ending() {
    if (_changed) _handle.persist();
}

LocalData LocalPersist::localData() const {
    LocalData copy = _data;
    copy.aksForIOSNotification = Singleton::vantorMobile().deviceInfo().deviceToken.empty();
    return copy;
}

void LocalPersist::edit(const std::function<void(LocalData&)>& change) {
    change(_data);
    _changed = true;
    // In the background there may be no next frame.
    if (Singleton::appInBackground() || !Singleton::appActive()) return saveIfChanged();
    if (!_nextSave.active()) _nextSave = after(0, [this] { saveIfChanged(); });
}

void LocalPersist::setLocalData(const LocalData& data) {
    edit([&](LocalData& held) { held = data; });
}

void LocalPersist::saveIfChanged() {
    if (!std::exchange(_changed, false)) return;
    _handle.persist();
    rest();
}

void LocalPersist::rest() {
    _nextSave.cancel();
    _nextSave = after(SECONDS_BETWEEN_SAVES, [this] { saveIfChanged(); });
}

// Changes that were made before the store was read are newer than its contents.
void LocalPersist::recover(std::string_view, int, const rt::Value& blob) {
    const rt::Value initial = rt::writeRecord(LocalData()), current = rt::writeRecord(_data);
    rt::Value merged = blob;
    for (const auto& [field, value] : current.members())
        if (value != initial[field]) merged.set(field, value);
    try {
        _data = rt::readRecord<LocalData>(merged);
    } catch (const rt::LoadError& error) {
        rt::getLogger("LocalPersist").warn("The device's record starts afresh: %s", error.what());
    }
}

}  // namespace game
