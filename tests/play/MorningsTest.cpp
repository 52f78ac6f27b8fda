// A window that stays open for days. bench/mornings has the whole comparison.
#include "support/Mornings.h"

#include <gmock/gmock.h>

namespace test {
namespace {

// New York, because a feature that wrongly begins its day at midnight UTC is noticed there.
TEST(Mornings, at_a_window_that_stayed_open_are_those_of_a_fresh_start) {
    const Mornings life{.utcOffsetMinutes = -300, .days = 6};
    const Stay afresh = live(life, {Night::Closed});
    const Stay open = live(life, {Night::OnAPage, Night::AtHome, Night::Minimised, Night::InAPopup});
    EXPECT_THAT(differences(afresh, open), testing::IsEmpty());
}

}  // namespace
}  // namespace test
