// Of the table in support/Homecomings.h, the returns that have lost something before. bench/homecomings has
// all.
#include "support/Homecomings.h"

#include <gmock/gmock.h>

namespace {

struct Homecoming : testing::TestWithParam<test::Win> {};

TEST_P(Homecoming, brings_all_that_was_won_though_the_window_was_closed_in_the_celebration) {
    EXPECT_THAT(test::losses(GetParam(), test::returns("after the end"), "celebration"), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(, Homecoming, testing::ValuesIn(test::wins()), [](const auto& info) {
    std::string name = info.param.name;
    std::erase(name, '\'');
    std::ranges::replace(name, ' ', '_');
    return name;
});

}  // namespace
