// The functions of the player's profile that need the events.
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserCleanUp.h"
#include "services/player/UserData.h"

namespace game {

using namespace UserData;

namespace {

// Everything that the last clean-up has deleted from the player's state. It stays on the device until the
// next clean-up.
constexpr std::string_view FORGOTTEN = "forgottenEvents";

const SavedMembers CLEAN_UP{"features.Misc", {{DM_USER_STATE_EVENTS_LAST_FIX, Take::Further, When::Done}}};

void keepWhatIsGoneSince(const rt::Value& before) {
    rt::Value forgotten = rt::Value::object();
    for (const std::string_view part : {"events", "claims"})
        for (const auto& [key, value] : before[part].members())
            if (!Singleton::gs().state()[part].has(key)) forgotten.set({part, key}, value);
    Singleton::gs().persist(FORGOTTEN, 0, forgotten);
}

}  // namespace

std::string User::activeKeyEvent() {
    const EventDef* event = Singleton::eventManager().runningKeyEvent();
    return event ? event->id : "";
}

void User::resetLootPoolProgress() {
    for (const EventDef& event : Singleton::eventManager().getActiveEvents())
        if (event.winstreak && !event.winstreak->rewardPoolID.empty())
            setLootPoolProgress(event.winstreak->rewardPoolID, 1);
}

void UserCleanUp::clearUnusedEventProgress(User& user) {
    if (!Singleton::gameConfig().CLEAR_EVENTS_USER_STATE) return;
    Singleton::eventRewardManager().settleAll();
    const rt::Value before = Singleton::gs().state();
    const rt::Value records = user.eventsMapper.getRootObject();
    rt::Value kept = rt::Value::object();
    for (const auto& [id, record] : records.members()) {
        const EventDef* event = Singleton::eventManager().getConfiguredEvent(id);
        const bool owesPrizes = !record["prizes"].empty();
        // Without its record, a trail that was completed early would start again.
        const bool isInItsTime = event && EventClock::now() < event->startTime + event->intervalTime;
        const bool isAwaited =
            event && !record["shownCompleted"].toBool() &&
            (!event->standings() || event->tookPart());  // a contest is only kept if the player took part
        if (!owesPrizes && !isInItsTime && !isAwaited) continue;
        kept.set(id, record);
        if (event && event->secondaryCollection) kept.set(id + "_2", records[id + "_2"]);
    }
    if (!kept.empty()) user.eventsMapper.setRootObject(kept);
    Singleton::rewardGeneralSystem().forgetClaims([](std::string_view key) {
        const std::string_view event = EventRewardManager::eventOfClaim(key);
        return !event.empty() && !Singleton::eventManager().getConfiguredEvent(event);
    });
    keepWhatIsGoneSince(before);
    user.setFeatureData(F_MISC, DM_USER_STATE_EVENTS_LAST_FIX, rt::now());
}

void UserCleanUp::takeBackIfItWasEarly() {
    GS& gs = Singleton::gs();
    const double lastTime = gs.state()["features"][F_MISC][DM_USER_STATE_EVENTS_LAST_FIX].toDouble();
    if (lastTime <= double(rt::now())) return;
    const rt::Value forgotten = gs.recover(FORGOTTEN);
    for (const auto& [part, entries] : forgotten.members())
        for (const auto& [key, value] : entries.members())
            if (!gs.state()[part].has(key)) gs.edit({part, key}, value);
    gs.persist(FORGOTTEN, 0, rt::Value::object());
}

void UserCleanUp::runIfDue() {
    constexpr double THIRTY_DAYS = 2'592'000'000;
    User& user = Singleton::user();
    const double lastTime = user.getFeatureData(F_MISC, DM_USER_STATE_EVENTS_LAST_FIX).toDouble();
    const bool isRecent = double(rt::now()) - lastTime <= THIRTY_DAYS;
    if (!isRecent && Singleton::networkAvailable() && Singleton::eventManager().gsChecks())
        clearUnusedEventProgress(user);
}

}  // namespace game
