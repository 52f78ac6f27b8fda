#include "features/notifications/LocalNotificationDef.h"

#include "runtime/Runtime.h"

namespace game {
namespace {

std::size_t randomPlaceIn(const std::vector<std::string>& list) {
    return std::size_t(rt::runtime().random().next() % list.size());
}

LocalNotificationDef copyOf(LocalNotificationDef def, std::size_t number) {
    def.textTitle = def.textTitles[number];
    def.textBody = def.textBodies[number];
    def.schedule_time = def.scheduleTimes[number];
    def.quantity = int(number | 1);  // two on each of the days 1, 3, 5, ...
    return def;
}

}  // namespace

const rt::FieldList& LocalNotificationDef::fields() {
    using D = LocalNotificationDef;
    static const rt::FieldList list{{"active", &D::active},
                                    {"type", &D::type},
                                    {"id", &D::id},
                                    {"numericId", &D::numericId},
                                    {"eventType", &D::eventType},
                                    {"textTitle", &D::textTitle},
                                    {"textBody", &D::textBody},
                                    {"textTitles", &D::textTitles},
                                    {"textBodies", &D::textBodies},
                                    {"schedule_time", &D::schedule_time},
                                    {"scheduleTimes", &D::scheduleTimes},
                                    {"quantity", &D::quantity},
                                    {"level", &D::level},
                                    {"roundEndMaxLimit", &D::roundEndMaxLimit},
                                    {"roundEndMinLimit", &D::roundEndMinLimit},
                                    {"remaining_stars", &D::remaining_stars},
                                    {"smallImage", &D::smallImage},
                                    {"bigImage", &D::bigImage},
                                    {"smallImages", &D::smallImages},
                                    {"bigImages", &D::bigImages},
                                    {"reward", &D::reward},
                                    {"volume", &D::volume},
                                    {"restrictions", &D::restrictions}};
    return list;
}

void LocalNotificationDef::scheduleTime() {
    schedule_time = Reminder::forType(*this).scheduler->scheduleTime(quantity);
    std::size_t place = 0;
    if (!smallImages.empty()) smallImage = smallImages[place = randomPlaceIn(smallImages)];
    if (!bigImages.empty())
        bigImage = bigImages[bigImages.size() == smallImages.size() ? place : randomPlaceIn(bigImages)];
}

Config<LocalNotificationConfigVO> LocalNotificationConfigVO::get() {
    return BootstrapConfig::getConfig<LocalNotificationConfigVO>(ConfigsNames::LOCAL_NOTIFICATION_CONFIG);
}

void fromValue(const rt::Value& document, LocalNotificationConfigVO& config) {
    for (const auto& [key, entry] : document["notifications"].members()) {
        const auto def = rt::readRecord<LocalNotificationDef>(entry);
        const auto copies = std::size_t(std::max(0, entry["quantity"].toInt()));
        if (!def.active) continue;
        if (copies > std::min({def.textTitles.size(), def.textBodies.size(), def.scheduleTimes.size()}))
            throw rt::LoadError("notifications: " + key + ": its lists are shorter than its quantity");
        if (copies == 0) config.notifications[key] = def;
        for (std::size_t number = 0; number < copies; ++number)
            config.notifications[key + std::to_string(number)] = copyOf(def, number);
    }
}

}  // namespace game
