#include "services/analytics/client/AnalyticsStores.h"

#include "data/StringUtil.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {
namespace {

using rt::Value;

constexpr std::size_t LONGEST_TEXT = 0xffff;

std::string slot(const char* kind, std::size_t number) {
    return kind + ("[" + std::to_string(number) + "]");
}

// An entry is a text with its length in two bytes before it.
std::string entryOf(const std::string& text) {
    return std::string{char(text.size() >> 8), char(text.size())} + text;
}

std::string_view textOf(const Value& entry) {
    return entry.text().substr(std::min<std::size_t>(2, entry.text().size()));
}

std::string lineOf(const Value& record) {
    std::string line;
    for (const auto& [name, value] : record.members()) line += name + "=" + value.toString() + ",";
    return line;
}

// The "hooks" line ends with the record's JSON. The line is split at its commas, which would cut the JSON
// into pieces, so the JSON is read from its own entry.
void readSlots(const Value& entries, std::vector<Value>& records) {
    for (std::size_t n = 0; entries.has(slot("hooks", n)); ++n) {
        Value& record = records.emplace_back();
        for (const std::string_view piece : rt::StringUtil::split(textOf(entries[slot("hooks", n)]), ',')) {
            const std::size_t equals = piece.find('=');
            if (equals != piece.npos && !record.has(piece.substr(0, equals)))
                record.set(piece.substr(0, equals), piece.substr(equals + 1));
        }
        const std::string_view json = textOf(entries[slot("JSON", n)]);
        record.set("JSON", json.empty() ? "{}" : json);
    }
}

}  // namespace

bool AnalyticsSharedObject::isSession(const Value& record) {
    return record.has("sessionType");
}

void AnalyticsSharedObject::open() {
    if (_opened || !Singleton::gsInited()) return;
    _opened = true;
    std::vector<Value> kept;
    const Value entries = Singleton::gs().recover(NAME);
    readSlots(entries, kept);
    if (!entries["migrated"].toBool()) readSlots(Singleton::gs().recover(OLDER_STORE), kept);
    _records.insert(_records.begin(), kept.begin(), kept.end());
}

void AnalyticsSharedObject::add(const Value& record) {
    open();
    const auto ofItsKind = std::ranges::count(_records, isSession(record), isSession);
    if (ofItsKind < MOST_OF_A_KIND && lineOf(record).size() <= LONGEST_TEXT) _records.push_back(record);
}

std::vector<Value> AnalyticsSharedObject::records() {
    open();
    return _opened ? _records : std::vector<Value>();
}

void AnalyticsSharedObject::removeFirst(std::size_t count) {
    _records.erase(_records.begin(), _records.begin() + std::ptrdiff_t(std::min(count, _records.size())));
}

void AnalyticsSharedObject::flush() {
    open();
    if (!_opened) return;
    Value entries = Value::object({{"migrated", true}});
    for (std::size_t n = 0; n < _records.size(); ++n)
        entries.set(slot("hooks", n), entryOf(lineOf(_records[n])))
            .set(slot("JSON", n), entryOf(_records[n]["JSON"].toString()));
    Singleton::gs().persist(NAME, 0, entries);
}

std::string UserIdHelper::originalUserId() const {
    constexpr std::string_view KEY = "userIdHelper";
    GS& store = Singleton::gs();
    std::string first = store.recover(KEY)["userId"].toString();
    if (!first.empty()) return first;

    Value older = store.recover(AnalyticsSharedObject::OLDER_STORE);
    first = older.has("user_id") ? std::string(textOf(older["user_id"])) : userId;
    store.persist(KEY, 0, Value::object({{"userId", first}, {"migrated", true}}));
    if (older.remove("user_id")) store.persist(AnalyticsSharedObject::OLDER_STORE, 0, older);
    return first;
}

}  // namespace game
