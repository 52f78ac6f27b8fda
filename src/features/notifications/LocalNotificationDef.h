#pragma once
#include "features/notifications/Reminder.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct LocalNotificationDef {
    using Text = std::string_view;
    static constexpr Text RETENTION = "retention", LIFE = "life", MYSTERY_BOX = "mysteryBox";
    static constexpr Text TERRITORY_END = "territoryEnd", TERRITORY_START = "territoryStart";
    static constexpr Text FREE_HEIST_AVAILABLE = "freeHeistAvailable", RACE_EVENT_HURRY = "raceEventHurry";
    static constexpr Text SNAPSHOT_CHANGE = "snapshotChange", SNAPSHOT_DAYS = "snapshotDays",
                          SNAPSHOT_HOURS = "snapshotHours";
    static constexpr Text SNAPSHOT_STARS = "snapshotStars", SNAPSHOT_LEVELS = "snapshotLevels";
    static constexpr Text NARRATIVE_SEASONAL_START = "narrativeSeasonalStart",
                          NARRATIVE_SEASONAL_HURRY = "narrativeSeasonalHurry";
    static constexpr Text NARRATIVE_SEASONAL_END = "narrativeSeasonalEnd";

    int active = 0, numericId = 0, level = 0, volume = 0, remaining_stars = 0;
    std::string type, id, eventType;
    std::string textTitle, textBody;  // text keys
    // In the configuration, a delay, the time before a deadline or an hour of the day, depending on the type.
    // `scheduleTime` turns it into the moment at which the notification shows, since 1970.
    rt::Milliseconds schedule_time = 0;
    rt::Milliseconds roundEndMaxLimit = 0, roundEndMinLimit = 0;
    std::string smallImage, bigImage;
    std::vector<std::string> smallImages, bigImages;
    rt::Value reward, restrictions;

    // An entry with a quantity is copied that many times; each copy has its own title, text and time from the
    // lists below. In a copy, `quantity` is the number of days until it shows.
    int quantity = 1;
    std::vector<std::string> textTitles, textBodies;
    std::vector<rt::Milliseconds> scheduleTimes;

    bool requirementMet() const { return Reminder::forType(*this).requirement->validateRequirement(); }
    void scheduleTime();  // call it once: replaces `schedule_time`, and picks images

    static const rt::FieldList& fields();
};

struct LocalNotificationConfigVO {
    rt::OrderedMap<LocalNotificationDef> notifications;  // active entries, or their copies

    static Config<LocalNotificationConfigVO> get();
    friend void fromValue(const rt::Value&, LocalNotificationConfigVO&);
};

}  // namespace game
