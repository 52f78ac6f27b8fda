#include "features/quests/daily/DailyLoginCalendarVO.h"

#include "data/Log.h"
#include "data/StringUtil.h"
#include "features/rewards/Rewarder.h"
#include "features/social/avatars/AvatarsConfigVO.h"
#include "services/config/FeaturesConfigVO.h"

#include <algorithm>

namespace game {
namespace {

using rt::Value;

constexpr std::string_view RARITIES[] = {"Common", "Uncommon", "Rare", "Epic"};

std::string lowerCase(std::string_view word) {
    std::string lower;
    for (const unsigned char letter : word) lower += char(std::tolower(letter));
    return lower;
}

// Returns an absent value for a missing document. Some packages of the game lack ComponentsConfig.
Value documentIfPackaged(std::string_view name) {
    return Singleton::bootstrapConfig().stored(name).isObject() ? BootstrapConfig::getConfig(name) : Value();
}

std::optional<RewardDef> resolvePrize(const std::string& prize, double amount) {
    const auto avatars = AvatarsConfigVO::get();
    if (const AvatarDef* avatar = avatars->find(prize))
        return RewardDef{std::string(Rewarder::REWARD_AVATAR), prize, avatar->avatarAsset, 1};

    if (const std::string name = lowerCase(prize);
        BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG).has(name))
        return rewardNamed(name, amount);

    const Value component = documentIfPackaged(ConfigsNames::COMPONENTS_CONFIG)["definitions"][prize];
    if (!component.isObject()) return std::nullopt;
    const std::string_view rarity = component["component_type"].text();
    const std::string icon =
        std::ranges::count(RARITIES, rarity) ? "component_" + lowerCase(rarity) : "component_all";
    return RewardDef{std::string(Rewarder::REWARD_COMPONENT), prize, icon, 1};
}

}  // namespace

DayDef DayDef::from(const Value& row) {
    DayDef day{row["calendarid"].toInt(), row["day"].toInt(), row["weeknumber"].toInt(),
               row["featureid"].toString(), resolvePrize(row["prize"].toString(), row["amount"].toDouble())};
    if (day.rewardDef)
        day.rewardDef->id = rt::StringUtil::replace("c%v0d%v1", day.calendarId, day.dayId);
    else
        rt::getLogger("DailyLogin")
            .warn("Day %d of calendar %d gives nothing: there is no prize \"%s\"", day.dayId, day.calendarId,
                  row["prize"].toString().c_str());
    return day;
}

const rt::FieldList& GenericDailyLoginCalendarConfig::fields() {
    using C = GenericDailyLoginCalendarConfig;
    static const rt::FieldList list{{"enabled", &C::enabled},
                                    {"strategy", &C::strategy},
                                    {"minLevel", &C::minLevel},
                                    {"minTimeAward", &C::minTimeAward},
                                    {"currencyForLost", &C::currencyForLost},
                                    {"amountForLost", &C::amountForLost},
                                    {"specialDay", &C::specialDay}};
    return list;
}

Config<DailyLoginCalendarVO> DailyLoginCalendarVO::get() {
    return BootstrapConfig::getConfig<DailyLoginCalendarVO>(ConfigsNames::DAILY_LOGIN_CALENDAR_CONFIG);
}

const rt::FieldList& DailyLoginCalendarVO::fields() {
    static const rt::FieldList none(std::initializer_list<rt::Field>{});  // the document contains only rows
    return none;
}

void DailyLoginCalendarVO::afterRead(const Value& document) {
    parseCalendars(document["data"]);
    rt::fromValue<GenericDailyLoginCalendarConfig>(BootstrapConfig::getFeaturesConfig()->dailyLogin, *this);
}

void DailyLoginCalendarVO::parseCalendars(const Value& rows) {
    calendars.clear();
    calendarIds.clear();
    for (const Value& row : rows.elements()) {
        DayDef day = DayDef::from(row);
        if (!day.featureId.empty()) continue;
        const auto [calendar, isNew] = calendars.try_emplace(day.calendarId, CalendarDef{day.calendarId});
        if (isNew) calendarIds.push_back(day.calendarId);
        calendar->second.days.push_back(std::move(day));
    }
}

}  // namespace game
