/*
 * Reads JSON into plain structs and writes them back, guided by the field list that each struct
 * declares. Two sample structs, one derived from the other, cover single values, optionals, lists,
 * maps and nested records. The tests check the lenient conversion of leaves and the strict refusal
 * of a wrong container.
 */
#include "data/Record.h"

#include "data/Errors.h"
#include "data/formats/Json.h"

#include <gmock/gmock.h>
#include <map>

using namespace rt;

namespace {

struct Prize {
    std::string item = "coins";
    int amount = 1;

    static const FieldList& fields() {
        static const FieldList list{{"item", &Prize::item}, {"amount", &Prize::amount}};
        return list;
    }
};

struct Chest : Prize {
    bool open = false;
    std::int64_t until = 0;
    std::optional<double> odds;
    std::vector<Prize> prizes;
    OrderedMap<std::vector<int>> days;
    std::map<int, Name> titles;
    std::vector<Chest> inner;
    Value extra;
    // Not in the field list, so it is neither read nor written; afterRead fills it once the prizes
    // are there.
    int total = 0;

    void afterRead(const Value&) {
        for (const Prize& prize : prizes) total += prize.amount;
    }

    static const FieldList& fields() {
        // The base's list comes first, which puts item and amount at the front of the output.
        static const FieldList list{Prize::fields(),
                                    {{"open", &Chest::open},
                                     {"until", &Chest::until},
                                     {"odds", &Chest::odds},
                                     {"prizes", &Chest::prizes},
                                     {"days", &Chest::days},
                                     {"titles", &Chest::titles},
                                     {"inner", &Chest::inner},
                                     {"extra", &Chest::extra}}};
        return list;
    }
};

struct Opaque {};
// A container is readable only if its elements are, and these lines check that at compile time.
static_assert(Readable<Chest> && Readable<Value> && Readable<std::vector<std::optional<std::string>>>);
static_assert(!Readable<Opaque> && !Readable<std::vector<Opaque>> && !Readable<int*>);

}  // namespace

TEST(Record, reads_what_it_knows_and_writes_every_field) {
    // Leaves are converted: "12" becomes 12, -12.9 is cut to -12, and "false" is true because it
    // is a text with something in it. A null list reads as an empty one.
    const auto chest = readRecord<Chest>(parseJson(R"({"amount": "12", "open": "false", "unknown": 1,
        "until": 4102444800000, "prizes": [{"amount": -12.9}, {"item": 7}], "days": {"z": [1], "a": null},
        "titles": {"10": "ten", "9": "nine"}})"));

    // The prizes hold -12 and the default of 1.
    EXPECT_EQ(chest.total, -11);
    // The unset odds and extra are left out, and the titles are ordered by number, 9 before 10.
    EXPECT_EQ(toJson(writeRecord(chest)),
              R"({"item":"coins","amount":12,"open":true,"until":4102444800000,)"
              R"("prizes":[{"item":"coins","amount":-12},{"item":"7","amount":1}],)"
              R"("days":{"z":[1],"a":[]},"titles":{"9":"nine","10":"ten"},"inner":[]})");
}

TEST(Record, a_member_of_the_wrong_kind_is_named_with_the_way_to_it) {
    EXPECT_THAT([] { readRecord<Chest>(parseJson(R"({"inner": [{}, {"days": {"monday": 7}}]})")); },
                testing::ThrowsMessage<LoadError>("inner: 1: days: monday: expected a list, found 7"));
}
