// The older planner of the phone's notifications, which is the one in use
//
// Each time the game goes to the background, this class plans the entries of
// "OriginalLocalNotificationConfig" by priority. It leaves out those that would come too close to another
// reminder, or in the coming night. When the player returns, it cancels them all. A reminder may carry a
// gift. If the player opens it, the gift becomes a message in the inbox, and is saved on the device until the
// player claims it.
#pragma once
#include "runtime/clock/TimeSource.h"
#include "services/gs/state/Persistence.h"

#include <map>

namespace game {

struct OriginalLocalNotificationDef {
    static constexpr std::string_view RESTRICTIONS = "restrictions",
                                      TIME_BETWEEN = "timeBetweenNotifications";
    static constexpr std::string_view MIN_TIME = "minLocalTime", MAX_TIME = "maxLocalTime";

    std::string id, type, text;
    std::optional<int> priority;  // lower first; entries without one come last
    int numericId = 0, active = 0, level = 0;
    int volume = 0;                      // how often the reminder may be planned in all; 0: no limit
    rt::Milliseconds schedule_time = 0;  // a delay
    rt::Milliseconds roundEndMaxLimit = 0, roundEndMinLimit = 0;
    rt::Value reward, restrictions;

    static const rt::FieldList& fields();
};

// When each mystery box can next be opened free of charge. Leaves out those that always cost something.
// Defined in collections/MysteryBoxReminder.cpp.
std::vector<rt::Milliseconds> freeBoxTimes();

class NotificationsManager : public rt::EventDispatcher, private Persistable {
public:
    static constexpr rt::Name NAME = "NotificationsManager";
    static constexpr rt::Message<> NOTIFICATIONS_CHANGED{"notifications_changed"};
    static constexpr std::string_view REWARD_TYPE_ID = "99";  // type of a push notification that brings coins

    void coreInit();  // starts to listen for opened notifications
    void init();
    void onAppActivate();
    void onAppDeactivate();
    void processNotifications();

    bool disabled() const { return _disabled; }
    void setDisabled(bool);
    const std::string& source() const { return _source; }  // the event type of the last opened notification

private:
    using Def = OriginalLocalNotificationDef;

    std::string_view defaultKey() const override {
        return "com.fernlight.match.notifications.NotificationsManager";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    bool isRestricted(const Def&) const;
    void onLocalNotification(const rt::Value&);
    void onRemoteNotification(const rt::Value&);
    void receiveGift(const std::string& id, const std::string& giftType, int amount);

    std::vector<Def> _localNotificationData;
    std::map<const Def*, rt::Milliseconds> _planned;  // reminder -> its delay; empty while the game is open
    rt::Value _restrictionDefaults;
    rt::Value _gifts = rt::Value::object();  // message id -> {giftType, amount}
    std::string _source;
    bool _coreInited = false, _inited = false, _disabled = false;
    PersistenceHandle _handle;
};

}  // namespace game
