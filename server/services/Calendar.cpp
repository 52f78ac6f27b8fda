#include "server/services/Calendar.h"

#include "data/DataUtils.h"

#include <chrono>
#include <cmath>
#include <ctime>

namespace server::Calendar {
namespace {

constexpr Milliseconds DAY = 86'400'000;
constexpr std::chrono::sys_days FIRST_MONDAY = std::chrono::year(2024) / 1 / 1;
constexpr const char* SETTINGS = "calendarSettings";

// East is positive. The offset changes with summer time, so it is computed for each moment.
Milliseconds utcOffsetAt(Milliseconds time, const Settings& settings) {
    const std::time_t seconds = time / 1000;
    std::tm local{};
    return settings.isInLocalTime && localtime_r(&seconds, &local) ? local.tm_gmtoff * 1000 : 0;
}

int dayNumberAt(Milliseconds time, const Settings& settings) {
    const Milliseconds local = time + utcOffsetAt(time, settings);
    return int(std::floor(double(local) / DAY)) - int(FIRST_MONDAY.time_since_epoch().count());
}

Milliseconds midnightOf(int dayNumber, const Settings& settings) {
    const Milliseconds inUtc = (FIRST_MONDAY.time_since_epoch().count() + dayNumber) * DAY;
    const Milliseconds near = inUtc - utcOffsetAt(inUtc, settings);
    const Milliseconds midnight = inUtc - utcOffsetAt(near, settings);
    return dayNumberAt(midnight, settings) == dayNumber ? midnight
                                                        : near;  // in some zones the clock skips midnight
}

int firstDayOfTheCycle(Milliseconds time, const Settings& settings) {
    const int today = dayNumberAt(time, settings);
    return today - ((today + settings.daysAhead) % DAYS + DAYS) % DAYS;
}

std::string dateOf(int dayNumber) {
    const std::chrono::year_month_day date(FIRST_MONDAY + std::chrono::days(dayNumber));
    return std::to_string(int(date.year()) * 10'000 +
                          int(unsigned(date.month()) * 100 + unsigned(date.day())));
}

std::string idOf(std::string theme, int firstDay) {
    return theme.append("_").append(dateOf(firstDay));
}

Value withTimes(const Value& written, Milliseconds start, Milliseconds end, int day = 0) {
    if (written == "@day") return day;
    if (written == "@start") return start;
    if (written == "@end") return end;
    if (written.text().starts_with('@'))
        return start + std::llround(Value(written.text().substr(1)).toDouble() * DAY);

    Value filled = written;
    for (const auto& [key, member] : written.members()) filled.set(key, withTimes(member, start, end, day));
    for (std::size_t i = 0; const Value& element : written.elements())
        filled.setElement(i++, withTimes(element, start, end, day));
    return filled;
}

// Events of the cycles from the first to the last; the current cycle is 0.
const std::vector<Event>& eventsOf(Content& content, Milliseconds now, const std::string& name, int first,
                                   int last, bool (*isWanted)(const Value& row)) {
    const Settings settings = Settings::of(content);
    const int thisCycle = firstDayOfTheCycle(now, settings);
    return content.derived<std::vector<Event>>(name, std::to_string(thisCycle), [&] {
        std::vector<Event> events;
        for (int cycle = first; cycle <= last; ++cycle) {
            const int monday = thisCycle + cycle * DAYS;
            for (const Value& row : content.document("calendar")["events"].elements()) {
                if (row["allEvents"].toBool(settings.allEvents) != settings.allEvents || !isWanted(row))
                    continue;
                const int day = monday + row["days"][0].toInt() - 1;
                const Milliseconds start = midnightOf(day, settings);
                const Milliseconds end = midnightOf(monday + row["days"][1].toInt(), settings);
                events.push_back(
                    {idOf(row["theme"].toString(), day), day, start, end, withTimes(row, start, end, day)});
            }
        }
        std::ranges::stable_sort(events, {}, &Event::startTime);
        return events;
    });
}

// The game's package contains events for players who are offline. The calendar's own "config" postpones them
// until the events that we send now are over. A game that has not reached a server again by then plays the
// package's events. In this "config", "@start" is the start of the previous fortnight, and "@end" is the end
// of the next one.
const ConfigPart CALENDAR("1 calendar", [](Call& call) {
    const Settings settings = Settings::of(call.content);
    const int first = firstDayOfTheCycle(call.now, settings);
    Value config = withTimes(call.content.document("calendar")["config"], midnightOf(first - DAYS, settings),
                             midnightOf(first + 2 * DAYS, settings));
    if (!config.isObject()) config = Value::object();

    std::set<std::string> announced;
    for (const Event& event : eventsAt(call.content, call.now)) {
        if (event.by() == "events")
            config.set({"EventsConfigLive", "events", "calendar", event.id}, event.entry());
        const Milliseconds gone = event.endTime + event.row["linger"].toInt() * DAY;
        if (event.row.has("config") && call.now < gone &&
            announced.insert(event.row["theme"].toString()).second)
            config = rt::DataUtils::mergeData(event.row["config"], config);
    }
    return config;
});

const Command SHOW("calendar", [](Call& call, Words) {
    std::string lines;
    for (const Event& event : eventsAt(call.content, call.now))
        if (call.now < event.endTime && event.startTime < call.now + DAYS * DAY)
            lines.append(event.startTime <= call.now ? "now  " : "     ").append(event.id).append("\n");
    return lines;
});

}  // namespace

void Settings::makeToday(int day, Milliseconds now) {
    if (day < 1 || day > DAYS) throw std::invalid_argument("the calendar has the days 1 to 14");
    daysAhead = day - 1 - dayNumberAt(now, *this) % DAYS;
}

void Settings::applyTo(Content& content) const {
    content.setDocument(SETTINGS, Value::object({{"allEvents", allEvents},
                                                 {"isInLocalTime", isInLocalTime},
                                                 {"daysAhead", daysAhead}}));
}

Settings Settings::of(Content& content) {
    const Value& kept = content.document(SETTINGS);
    return {kept["allEvents"].toBool(), kept["isInLocalTime"].toBool(), kept["daysAhead"].toInt()};
}

Value Event::entry() const {
    Value entry = row["entry"];
    if (row.has("renewed"))
        entry.set("formerId",
                  idOf(row["theme"].toString(), dayNumber + row["renewed"].toInt() - row["days"][0].toInt()));
    return entry.set("type", row["type"])
        .set("defaultConfigId", row["template"].toString(row["theme"].text()))
        .set("startTime", startTime)
        .set("endTime", endTime);
}

int dayNumberAt(Content& content, Milliseconds now) {
    return dayNumberAt(now, Settings::of(content));
}

const std::vector<Event>& eventsAt(Content& content, Milliseconds now) {
    return eventsOf(content, now, "events", -1, 1, [](const Value&) { return true; });
}

const std::vector<Event>& contestsBefore(Content& content, Milliseconds now) {
    return eventsOf(content, now, "earlierContests", -CYCLES_REMEMBERED, -2,
                    [](const Value& row) { return row.has("contest"); });
}

}  // namespace server::Calendar
