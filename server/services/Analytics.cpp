// The collector: it keeps the latest of what the games report about themselves.
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "server/Service.h"

#include <charconv>

namespace server {
namespace {

constexpr Table REPORTS{"analytics"};
constexpr int ROWS_KEPT = 10'000;
constexpr std::string_view VALUES = "json_val=", EVENT = "event_cd=";

std::string decoded(std::string_view text) {
    std::string plain;
    for (std::size_t at = 0; at < text.size(); ++at) {
        unsigned char byte = text[at] == '+' ? ' ' : text[at];
        const char* digits = text.data() + at + 1;
        if (byte == '%' && at + 2 < text.size() &&
            std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2)
            at += 2;
        plain += char(byte);
    }
    return plain;
}

Value formOf(const Call& call) {
    const std::string body = call.body();
    const auto fields = rt::StringUtil::split(body, '&');
    if (fields.size() > std::size_t(ROWS_KEPT)) throw Rejection{413, "too many fields"};
    Value form = Value::object();
    for (const std::string_view field : fields)
        if (const std::size_t equals = field.find('='); equals != field.npos)
            form.set(decoded(field.substr(0, equals)), decoded(field.substr(equals + 1)));
    return form;
}

// What arrives twice is kept once.
Response keep(Call& call, const Value& rows) {
    for (const Value& row : rows.elements()) call[REPORTS].put("", rt::md5(rt::toJson(row)), row);
    call[REPORTS].keepLatest("", ROWS_KEPT);
    return Response::json(Value::object({{"status", "ok"}}));
}

const Route SETTINGS{"GET", "analytics/get_server.php", [](Call&) {
                         return Response::json(Value().set({"data", "max_hooks_cache"}, 20));
                     }};

// "events[session][number]" is "event_cd=ID&json_val={...}"; "sessions[session]" has no id.
const Route QUEUE{
    "POST", "analytics/process_queue.php", [](Call& call) {
        const Value form = formOf(call);
        Value rows;
        for (const auto& [place, field] : form.members()) {
            const std::string_view text = field.text();
            const std::size_t values = text.find(VALUES);
            if (values == text.npos) throw Rejection{400, "a record has no values"};
            const bool isEvent = text.starts_with(EVENT) && values > EVENT.size();
            rows.add(Value::object(
                {{"event", isEvent ? text.substr(EVENT.size(), values - EVENT.size() - 1) : "session"},
                 {"place", place},
                 {"values", text.substr(values + VALUES.size())}}));
        }
        return keep(call, rows);
    }};

const Route PURCHASE{"POST", "analytics/*/record_transaction.php", [](Call& call) {
                         return keep(call,
                                     Value::array({Value::object({{"event", "transaction"},
                                                                  {"place", call.pathParts[0]},
                                                                  {"values", rt::toJson(formOf(call))}})}));
                     }};

const Command SHOW{"analytics", [](Call& call, Words) {
                       const Value rows = call[REPORTS].all("");
                       std::string lines;
                       for (const auto& [key, row] : rows.members())
                           lines += row["event"].toString() + " " + row["values"].toString() + "\n";
                       return lines;
                   }};

}  // namespace
}  // namespace server
