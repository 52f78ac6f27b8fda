#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/level/MatchStarter.h"
#include "features/level/config/LevelFlowConfigs.h"
#include "features/level/screen/LevelEndRouting.h"
#include "features/level/screen/Scoreboard.h"
#include "features/rewards/Rewards.h"
#include "services/SessionFlagsVO.h"
#include "services/player/LifeManager.h"
#include "support/Services.h"

using namespace game;
using rt::parseJson;

namespace {

const auto KEY_MAP = rt::readRecord<EventMiniMapDef>(rt::Value::object({{"currency", "key"}}));
const EventMiniMapDef LIFE_MAP{};

TEST(Scoreboard, the_meter_reaches_each_star_at_its_score) {
    const std::pair<int, float> readings[] = {{0, 1.53f},   {500, 1.265f}, {1000, 1}, {1500, 0.8f},
                                              {2000, 0.6f}, {2500, 0.3f},  {3000, 0}, {9000, 0}};
    for (const auto& [score, angle] : readings)
        EXPECT_NEAR(Scoreboard::meterAngle(score, std::array{1000, 2000, 3000}), angle, 1e-4) << score;
    EXPECT_EQ(Scoreboard::meterAngle(0, std::array{0, 0, 0}), 0);
}

TEST(LevelEnd, a_loss_leads_where_the_event_wants_it) {
    using enum LevelEndRouting::LossRoute;
    const EventDef keyMap{.type = "LTM", .minimap = KEY_MAP}, lifeMap{.type = "LTM", .minimap = LIFE_MAP};
    const EventDef points{.type = "CPE"}, teams{.type = "TVT"}, streak{.type = "WSE"};
    const std::pair<LevelEndRouting::Loss, LevelEndRouting::LossRoute> cases[] = {
        {{false, false, nullptr}, Home},
        {{true, false, nullptr}, LevelFailedPopup},
        {{false, false, &streak}, LevelFailedPopup},
        {{false, true, &teams}, LevelFailedPopup},
        {{true, true, &keyMap}, RelockPopup},
        {{false, true, &keyMap}, RelockPopup},
        {{true, true, &lifeMap}, LevelFailedPopup},
        {{false, true, &lifeMap}, EventMap},
        {{false, true, &points}, LeavePointsFlow},
    };
    for (const auto& entry : cases)
        EXPECT_EQ(LevelEndRouting::routeOf(entry.first), entry.second) << &entry - cases;
}

TEST(LevelStart, the_popup_fits_the_event) {
    struct Case {
        std::vector<EventDef> events;
        std::string flow;
        bool firstTry;
        std::string popup;
    };
    const EventDef streak{
        .id = "s", .type = "WSE", .popups = parseJson(R"({"prelevel": {"class": "StreakPopup"}})")};
    const EventDef keyMap{.id = "m", .type = "LTM", .minimap = KEY_MAP};
    const Case cases[] = {
        {{}, "", true, "PregameRevampPopup"},
        {{}, "", false, "RegularPlayLevelPopup"},
        {{keyMap, streak}, "", false, "StreakPopup"},
        {{keyMap, streak}, "", true, "PregameRevampPopup"},
        {{keyMap, streak}, "m", true, "MiniMapEventPlayLevelPopup"},
        {{{.id = "t", .type = "TVT", .tvt = EventTvtModule{}}}, "t", true, "TeamVsTeamPlayLevelPopup"},
        {{{.id = "p", .type = "CPE"}}, "p", true, "RegularPlayLevelPopup"},
    };
    for (const Case& entry : cases) {
        test::Services services;
        Singleton::bootstrapConfig().store("FirstTryWinConfig",
                                           rt::Value::object({{"enabled", entry.firstTry}}));
        for (const EventDef& event : entry.events) Singleton::eventManager().activate(event);
        Singleton::sessionFlags().minimapCurrentFlow = entry.flow;
        EXPECT_EQ(MatchStarter::choosePregamePopup({}, MatchStarter::getActiveEvent()), entry.popup)
            << &entry - cases;
    }
}

TEST(LevelFlowConfigs, extra_moves_climb_with_the_fails) {
    const DBAdditionConfigVO ladder{{{1, 3}, {2, 5}, {4, 8}}};
    for (const auto& [fails, moves] : {std::pair{0, 0}, {1, 3}, {3, 5}, {9, 8}})
        EXPECT_EQ(ladder.movesFor(fails), moves);
}

TEST(LevelFlowConfigs, an_empty_text_leaves_a_setting_of_the_hard_days_as_it_is) {
    test::Services game;
    Singleton::bootstrapConfig().store("EveryoneHardConfig",
                                       parseJson(R"({"enabled": true, "levels_to_exclude": "",
        "stages": [{"moves_by_level": {"3": 2}}]})"));
    const auto config = EveryoneHardConfigVO::get();
    EXPECT_TRUE(config->enabled);
    ASSERT_EQ(config->stages.size(), 1u);
    EXPECT_EQ(config->stages[0].moves_by_level, (std::map<int, int>{{3, 2}}));
}

TEST(LevelFlowConfigs, the_advert_pays_by_weight_and_falls_back_to_the_common_list) {
    test::Services services;
    Singleton::lifeManager().setMaxNumLife(5);  // room for hearts
    auto config = rt::readRecord<PostGameVideoAdConfigVO>(parseJson(R"({
        "common": [{"type": "coins", "weight": 9, "amount": [2, 4]}, {"type": "lives", "weight": 1, "amount": 5}],
        "BnB": [{"type": "unheard of", "weight": 1, "amount": 1}]})"));
    std::map<double, int> byAmount;
    for (int i = 0; i < 1000; ++i) ++byAmount[config.getReward(i % 2 ? "BnB" : "WeekendLeague")->amount];
    EXPECT_EQ(byAmount.size(), 4u);
    for (const auto& [amount, share] : {std::pair{2, 300}, {3, 300}, {4, 300}, {5, 100}})
        EXPECT_NEAR(byAmount[amount], share, 50) << amount;

    config.TeamVsTeam = {{"coins", 1, 77}};
    EXPECT_EQ(config.getReward("TeamVsTeam")->amount, 77);

    config.common = config.BnB;
    EXPECT_FALSE(config.getReward());
}

}  // namespace
