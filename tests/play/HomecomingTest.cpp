// Plays those cases of support/Homecomings.h in which something was once lost. bench/homecomings plays all of
// them.
#include "support/Homecomings.h"

#include <gmock/gmock.h>

namespace {

struct Row {
    std::string_view win, closed, back;
};

struct Homecoming : testing::TestWithParam<Row> {};

TEST_P(Homecoming, brings_all_that_was_won) {
    const auto& [name, closed, back] = GetParam();
    const test::Win& win = *std::ranges::find(test::wins(), name, &test::Win::name);
    EXPECT_THAT(test::losses(win, test::returns(back), closed), testing::IsEmpty());
}

constexpr Row ROWS[] = {{"market", "celebration", "the next morning, and wins first"},
                        {"river", "over LevelCompleted", "45 days later"},
                        {"showboat", "over CollectorWin", "after the end"},
                        {"showboat", "celebration", "at once, and wins first"},
                        {"tug", "celebration", "two weeks later"},
                        {"league", "", "no server till then"},
                        {"cup's race", "at home", "the next morning, with no server till then"},
                        {"party", "celebration", "45 days later"},
                        {"lanterns", "celebration", "at once"}};

INSTANTIATE_TEST_SUITE_P(, Homecoming, testing::ValuesIn(ROWS), [](const auto& row) {
    std::string name = std::string(row.param.win).append("_").append(row.param.back);
    std::ranges::replace_if(
        name, [](char letter) { return !std::isalnum(letter); }, '_');
    return name;
});

}  // namespace
