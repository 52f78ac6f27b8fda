#include "features/events/activation/FeaturesActivator.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "support/Services.h"

#include <gmock/gmock.h>

using namespace game;
using enum RequirementResult;

namespace {

struct Answers : IRequirement {
    Answers(RequirementResult result, int& asked) : result(result), asked(asked) {}
    RequirementResult evaluate() const override { return ++asked, result; }
    RequirementResult result;
    int& asked;
};

struct SceneList : IAssetLoaderProvider {
    void load(const std::vector<std::string>& wanted) const override { scenes = wanted; }
    mutable std::vector<std::string> scenes;
};

struct Feature : BaseActivator {
    using BaseActivator::BaseActivator;
    void init() override { ++starts; }
    int starts = 0;
};

}  // namespace

TEST(FeatureActivation, the_first_requirement_that_decides_does_so_for_all) {
    struct Case {
        std::vector<RequirementResult> results;
        bool active;
        int asked;
    };
    for (const Case& c : {Case{{CONTINUE, CONTINUE}, true, 2}, Case{{CONTINUE, FALSE, TRUE}, false, 2},
                          Case{{TRUE, FALSE}, true, 1}, Case{{CONTINUE, CONTINUE, FALSE}, false, 3}}) {
        int asked = 0;
        Requirements requirements;
        for (const RequirementResult result : c.results)
            requirements.push_back(std::make_unique<Answers>(result, asked));
        EXPECT_EQ(rt::make<Feature>(std::move(requirements), nullptr, std::vector<std::string>{})->isActive(),
                  c.active);
        EXPECT_EQ(asked, c.asked);
    }
}

TEST(FeatureActivation, a_loaded_feature_starts_once_when_the_home_page_is_next_ready) {
    const test::Services game;
    const SceneList loader;
    const auto feature =
        rt::make<Feature>(Requirements(), &loader, std::vector<std::string>{"regatta", "boats"});
    bus().send(NotificationType::MAP_READY);
    feature->load();
    EXPECT_THAT(loader.scenes, testing::ElementsAre("regatta", "boats"));
    EXPECT_EQ(feature->starts, 0);
    bus().send(NotificationType::MAP_READY);
    bus().send(NotificationType::MAP_READY);
    EXPECT_EQ(feature->starts, 1);
}
