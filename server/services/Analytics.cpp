// The collector of reports: it keeps the latest ones that the games have sent.
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "server/Service.h"

namespace server {
namespace {

constexpr Table REPORTS{"analytics"};
constexpr int ROWS_KEPT = 10'000;
constexpr std::size_t ROWS_TOGETHER = 100;  // no game sends more; a longer list would delay other requests
constexpr std::size_t LONGEST_KEPT = 4000;  // no game sends such long texts, but strangers could
constexpr std::string_view VALUES = "json_val=", EVENT = "event_cd=";

// A row that arrives twice is kept once.
Response keep(Call& call, const Value& rows, std::string_view device) {
    const std::string sender = upTo(Call::NAME, device);
    for (const Value& row : rows.elements()) {
        Value kept = row;
        kept.set("device", sender);
        for (const auto& [name, text] : row.members()) kept.set(name, upTo(LONGEST_KEPT, text.text()));
        call[REPORTS].put("", rt::md5(rt::toJson(kept)), kept);
    }
    call[REPORTS].keepAbout(ROWS_KEPT);
    return Response::json(Value::object({{"status", "ok"}}));
}

const Route SETTINGS{"GET", "analytics/get_server.php", [](Call&) {
                         return Response::json(Value().set({"data", "max_hooks_cache"}, 20));
                     }};

// The form has a field for each event, events[SESSION][NUMBER] = "event_cd=ID&json_val={...}", or one for a
// session, sessions[SESSION] = "json_val={...}".
const Route QUEUE{
    "POST", "analytics/process_queue.php", [](Call& call) {
        const Value form = call.bodyAsForm();
        Value rows;
        for (const auto& [place, field] : form.members()) {
            if (rows.size() == ROWS_TOGETHER) break;
            const std::string_view text = field.text();
            const std::size_t values = text.find(VALUES);
            if (values == text.npos) throw Rejection{400, "a record has no values"};
            const bool isEvent = text.starts_with(EVENT) && values > EVENT.size();
            rows.add(Value::object(
                {{"event", isEvent ? text.substr(EVENT.size(), values - EVENT.size() - 1) : "session"},
                 {"place", place},
                 {"values", text.substr(values + VALUES.size())}}));
        }
        const auto device = call.request.query.find("user_cd");
        return keep(call, rows, device == call.request.query.end() ? "" : device->second);
    }};

const Route PURCHASE{"POST", "analytics/*/record_transaction.php", [](Call& call) {
                         const Value purchase = call.bodyAsForm();
                         return keep(call,
                                     Value::array({Value::object({{"event", "transaction"},
                                                                  {"place", call.pathParts[0]},
                                                                  {"values", rt::toJson(purchase)}})}),
                                     purchase["judi"].text());  // the device's id, "user_cd" in other reports
                     }};

// Returns {device: the player's id}. Every report names the device, but only one in each session also
// contains the player's id.
Value playersIn(const Value& rows) {
    Value players = Value::object();
    for (const auto& [key, row] : rows.members())
        if (row["event"] == "SESSION_DATA" && !row["device"].text().empty())
            players.set(row["device"].text(),
                        rt::tryParseJson(row["values"].text()).value_or(Value())["backend_id"]);
    return players;
}

// One line for each row, without control characters: the rows may come from anyone.
const Command SHOW{"analytics", [](Call& call, Words) {
                       const Value rows = call[REPORTS].ofAll(), players = playersIn(rows);
                       std::string lines;
                       for (const auto& [key, row] : rows.members()) {
                           std::string line = players[row["device"].text()].toString("somebody") + " " +
                                              row["event"].toString() + " " + row["values"].toString();
                           std::ranges::replace_if(
                               line, [](char c) { return std::iscntrl(std::uint8_t(c)); }, ' ');
                           lines += line + "\n";
                       }
                       return lines;
                   }};

}  // namespace
}  // namespace server
