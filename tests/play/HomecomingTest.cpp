// Of the table in support/Homecomings.h, the steps and returns that have lost something before;
// bench/homecomings plays it all.
#include "support/Homecomings.h"

#include <gmock/gmock.h>

namespace {

struct Homecoming : testing::TestWithParam<test::Win> {};

TEST_P(Homecoming, after_the_end_pays_what_was_won_though_nobody_saw_the_celebration) {
    EXPECT_THAT(test::losses(GetParam(), test::returns("after the end"), "celebration"), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(, Homecoming, testing::ValuesIn(test::wins()), [](const auto& row) {
    std::string name = row.param.name;
    std::erase(name, '\'');
    std::ranges::replace(name, ' ', '_');
    return name;
});

}  // namespace
