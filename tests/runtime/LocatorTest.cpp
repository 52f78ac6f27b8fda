#include "runtime/display/DisplayObjectLocatorUtil.h"
#include "support/Ground.h"

#include <gmock/gmock.h>

using namespace rt::DisplayObjectLocatorUtil;

TEST(Locator, finds_a_container_before_what_it_holds_and_that_before_the_next_one) {
    test::Ground ground;
    auto& first = ground.stage().add<rt::Container>();
    auto& last = ground.stage().add<rt::Container>();
    auto& inner = first.add<rt::Container>();
    for (rt::Container* portal : {&first, &last, &inner}) portal->setName("portal");

    EXPECT_THAT(findChildrenByName(nullptr, "portal"), testing::ElementsAre(&first, &inner, &last));
    EXPECT_EQ(findChildByName(nullptr, "portal"), &first);
    EXPECT_EQ(findChildByName(&last, "portal"), nullptr);
}
