// The phone says when the next free box is ready.
#include "features/collections/MysteryBoxReminder.h"

#include "data/StringUtil.h"
#include "features/notifications/LocalNotificationDef.h"
#include "features/rewards/LootTable.h"
#include "runtime/Runtime.h"
#include "services/player/User.h"

namespace game {
namespace {

rt::Milliseconds firstFreeBoxTime() {
    const std::vector<rt::Milliseconds> times = freeBoxTimes();
    return times.empty() ? 0 : times.front();
}

class MysteryBoxNotificationRequirement : public LevelNotificationRequirement {
public:
    using LevelNotificationRequirement::LevelNotificationRequirement;
    bool validateRequirement() const override {
        return LevelNotificationRequirement::validateRequirement() &&
               firstFreeBoxTime() > rt::runtime().time().now();
    }
};

class MysteryBoxNotificationScheduler : public INotificationScheduler {
    rt::Milliseconds scheduleTime(int) const override { return firstFreeBoxTime(); }
};

const Reminders::Entry ENTRY{LocalNotificationDef::MYSTERY_BOX, [](const LocalNotificationDef& def) {
                                 return Reminder::of(MysteryBoxNotificationRequirement(def.level),
                                                     MysteryBoxNotificationScheduler());
                             }};

}  // namespace

std::vector<rt::Milliseconds> freeBoxTimes() {
    const User& user = Singleton::user();
    const rt::Value store = LootConfigVO::get()->store;
    std::vector<rt::Value> shelves(store.elements().begin(), store.elements().end());
    for (const auto& [key, shelf] : store.members()) shelves.push_back(shelf);

    std::vector<rt::Milliseconds> times;
    for (const rt::Value& shelf : shelves) {
        if (!shelf["box_id"].toBool() || shelf["give_free"].toDouble() == 0) continue;
        const std::vector<std::string_view> boxes = rt::StringUtil::split(shelf["box_id"].text(), ',');
        std::string_view box =
            boxes[std::size_t(user.getCurrentBoxId(shelf["store_position"].toInt())) % boxes.size()];
        if (box.starts_with(' ')) box.remove_prefix(1);
        times.push_back(rt::Milliseconds(user.getBoxTimer(box, "give_free")));
    }
    return times;
}

}  // namespace game
