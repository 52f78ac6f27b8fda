#include "server/services/Contest.h"

#include "data/Random.h"
#include "server/services/Copies.h"
#include "server/services/Profiles.h"

#include <cmath>

namespace server {
namespace {

constexpr Milliseconds DAY = 86'400'000;
constexpr int PORTRAITS = 24, HIGHEST_SCORE = 100'000'000;

std::uint64_t hashOf(std::string_view text) {
    std::uint64_t hash = 14695981039346656037u;
    for (const char letter : text) hash = (hash ^ std::uint8_t(letter)) * 1099511628211u;
    return hash;
}

// ---- announced contests ----

// owner: the event. {dayNumber, startTime, endTime, row}
constexpr Table ANNOUNCED{"announced"};

void announce(Call& call, const Calendar::Event& event) {
    const Value told = Value::object({{"dayNumber", event.dayNumber},
                                      {"startTime", event.startTime},
                                      {"endTime", event.endTime},
                                      {"row", event.row}});
    if (call[ANNOUNCED].get(event.id) != told) call[ANNOUNCED].put(event.id, told);
}

std::optional<Calendar::Event> announced(Call& call, std::string_view id) {
    const Value told = call[ANNOUNCED].get(id);
    if (!told.isObject()) return {};
    return Calendar::Event{std::string(id), told["dayNumber"].toInt(), told["startTime"].toInt64(),
                           told["endTime"].toInt64(), told["row"]};
}

// ---- which contests concern a caller ----

std::string scoreFieldOf(const Calendar::Event& event) {
    return event.row["contest"]["score"].toString("collectionScore");
}

// True if there may be a prize for the caller. The score of a player who was offline may be unknown to us. So
// for two months it is enough that the copy of their state shows the event.
bool mayOweTheCaller(Call& call, const Calendar::Event& event, const Value& played) {
    if (event.by() == "boards" && !event.row["entry"].has("rewards")) return false;
    const Value seat = call[Contest::SEATS].get(event.id, call.player());
    if (seat["ackedAt"].toInt64() >= event.endTime) return false;
    const Value& record = played[event.id];
    const int score =
        std::max({seat["score"].toInt(), seat["reported"].toInt(), record[scoreFieldOf(event)].toInt()});
    return score > event.row["contest"]["from"].toInt() ||
           (record.isObject() && call.now < event.endTime + 60 * DAY);
}

// Removes a prize that is dated in the future: the server's clock was ahead when the caller got this prize.
// Otherwise the prize would look valid once that date has passed.
void forgetAnEndToCome(Call& call, const std::string& id) {
    Value seat = call[Contest::SEATS].get(id, call.player());
    if (forgetAnEarlierEnd(seat, call.now, 0)) call[Contest::SEATS].put(id, call.player(), seat);
}

// For two days after its end an event is sent even to players without a seat, in case we lost their seats.
bool concernsTheCaller(Call& call, const Calendar::Event& event, const Value& played) {
    if (call.now < event.endTime) return event.startTime < call.now + DAY;
    const Value seat = call[Contest::SEATS].get(event.id, call.player());
    if (seat.isObject()) return seat["ackedAt"].toInt64() < event.endTime;
    return call.now < event.endTime + 2 * DAY || mayOweTheCaller(call, event, played);
}

}  // namespace

int scoreIn(const Value& reported) {
    return reported.toDouble() > 0 ? int(std::min<double>(reported.toDouble(), HIGHEST_SCORE)) : 0;
}

bool forgetAnEarlierEnd(Value& seat, Milliseconds now, Milliseconds end) {
    const Milliseconds last = std::max(seat["fixedAt"].toInt64(), seat["ackedAt"].toInt64());
    if (last >= end && last <= now) return false;
    bool hasForgotten = false;
    for (const char* mark : {"reward", "fixedAt", "ackedAt"}) hasForgotten |= seat.remove(mark);
    return hasForgotten;
}

// ---- the contest ----

// Returns a running event as the calendar has it, since it may have been prolonged. After its end, or if the
// calendar no longer has it, returns the event as it was last announced to a game.
std::optional<Contest> Contest::find(Call& call, std::string_view by, std::string_view id) {
    const auto isMeant = [&](const Calendar::Event& event) {
        return event.id == id && event.by() == by && event.row.has("contest");
    };
    std::optional<Calendar::Event> found;
    for (const auto* events :
         {&Calendar::eventsAt(call.content, call.now), &Calendar::contestsBefore(call.content, call.now)})
        if (const auto listed = std::ranges::find_if(*events, isMeant); !found && listed != events->end())
            found = *listed;
    if (!found || call.now >= found->endTime)
        if (const auto told = announced(call, id); told && isMeant(*told)) found = told;
    return found ? std::optional(Contest{*found}) : std::nullopt;
}

Value Contest::list(Call& call, std::string_view by) {
    const Value played = call[STATES].get(call.player())["events"];
    Value listed = Value::object();
    const auto add = [&](const Calendar::Event& event) {
        const std::string expression =
            std::string("events[\"").append(event.id).append("\"].").append(scoreFieldOf(event));
        listed.set(event.id, event.entry().set("clientExpr", expression));
    };

    std::set<std::string_view> scheduled;
    const auto addThose = [&](const std::vector<Calendar::Event>& events, auto isWanted) {
        for (const Calendar::Event& event : events) {
            scheduled.insert(event.id);
            if (event.by() != by || !event.row.has("contest") || !isWanted(call, event, played)) continue;
            if (call.now < event.endTime) {
                announce(call, event);
                forgetAnEndToCome(call, event.id);
            }
            add(find(call, by, event.id)->event);
        }
    };
    addThose(Calendar::contestsBefore(call.content, call.now), mayOweTheCaller);
    addThose(Calendar::eventsAt(call.content, call.now), concernsTheCaller);

    for (const auto& [id, record] : played.members()) {
        const auto told = scheduled.contains(id) ? std::nullopt : announced(call, id);
        if (!told || told->by() != by) continue;
        if (call.now < told->startTime) continue;  // it was played while the clock was ahead
        const bool isInside = call.now < told->endTime && call[SEATS].get(id, call.player()).isObject();
        if (isInside || mayOweTheCaller(call, *told, played)) add(*told);
        if (!isInside) continue;
        // The calendar may have moved this event, and given it a new id. Then only the old id is listed, or a
        // win would count twice.
        for (const Calendar::Event& moved : Calendar::eventsAt(call.content, call.now))
            if (moved.row["theme"] == told->row["theme"] && call.now < moved.endTime &&
                moved.startTime < told->endTime)
                listed.remove(moved.id);
    }
    return listed;
}

int Contest::roundAt(Milliseconds time) const {
    int round = 0;
    while (round + 1 < rounds() && endOf(round) <= time) ++round;
    return round;
}

Value Contest::rewardsFor(std::string_view table, int rank) const {
    Value rewards = Value::array();
    for (const Value& row : event.row["entry"][table].elements()) {
        const int to = row["to"].toInt(-1);
        if (rank < row["from"].toInt() || (to != -1 && rank >= to)) continue;
        for (const Value& reward : row["rewards"].elements()) rewards.add(reward);
    }
    return rewards;
}

// ---- participants ----

std::string Entrant::idOf(Call& call, const std::string& player) {
    const std::string social = call.profileOf(player)["socialId"].toString();
    return !social.empty() ? social : player == call.player() ? call.clientId() : Call::aliasOf(player);
}

std::string Entrant::nameOf(Call& call, const std::string& player) {
    return call[PROFILES].get(player)["n"].toString();
}

Entrant Entrant::ofPlayer(Call& call, const std::string& player, int initialVal, int currentVal) {
    const Value profile = call[PROFILES].get(player);
    return {idOf(call, player), initialVal, currentVal,
            Value::object().set("name", profile["n"]).set("image", profile["i"]).set("data", profile["d"]),
            Call::aliasOf(player)};
}

Value Entrant::toValue() const {
    return Value::object(
        {{"id", id}, {"initialVal", initialVal}, {"currentVal", currentVal}, {"display", display}});
}

// The townsfolk play in sessions, one at some point in each period of a few hours. The first one is early, so
// that a new list does not show only zeros for long.
int Townsperson::scoreAt(Milliseconds time) const {
    constexpr Milliseconds STRETCH = DAY / 8;
    const int sittings = int(std::clamp<Milliseconds>((to - from) / STRETCH, 4, 64));
    rt::Random random(hashOf(group) + std::uint64_t(seat) * 7919);
    double played = 0, all = 0;
    for (int sitting = 0; sitting < sittings; ++sitting) {
        const double share = (sitting + random.uniform() * (sitting == 0 ? 0.2 : 1)) / sittings;
        const double length = 0.5 + random.uniform();
        all += length;
        if (double(time - from) >= share * double(to - from)) played += length;
    }
    const double goal = par * (0.2 + (seats > 1 ? double(seat) / (seats - 1) : 0.5));
    return int(std::lround(goal * played / all));
}

Entrant Townsperson::at(Call& call, Milliseconds time, const Names& ofPlayers) const {
    const Value& names = call.content.document("townsfolk")["names"];
    const std::size_t count = std::max<std::size_t>(names.size(), 1);
    const auto number = std::size_t(team * seats + seat);
    const std::size_t name = (hashOf(meeting) % count + number) % count, namesake = number / count;
    std::string called = names[name].toString("Neighbour");
    if (namesake > 0 || ofPlayers.contains(called))
        called.append({' ', char('A' + (name + namesake * 5) % 26), '.'});
    const std::string portrait =
        std::string("profile_").append(std::to_string((name + namesake * 7) % PORTRAITS + 1));
    const std::string id = std::string("BOT_").append(group).append("_").append(std::to_string(seat));
    return {id, 0, scoreAt(time), Value::object({{"name", called}, {"asset", portrait}}), "townsfolk" + id};
}

}  // namespace server
