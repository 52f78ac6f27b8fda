// The player has 20 of each booster, all toys, and all stickers but one. Whatever they win then, they must
// get everything that the popups promise.
#include "../features/diorama/AtHome.h"
#include "board/boosters/BoosterType.h"
#include "data/StringUtil.h"
#include "features/album/StickerManager.h"
#include "features/collections/CollectibleManager.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardPopup.h"
#include "services/player/User.h"
#include "support/Collections.h"
#include "support/Homecomings.h"
#include "support/Player.h"
#include "support/Quests.h"
#include "ui/popups/NamedPopups.h"

#include <gmock/gmock.h>

using namespace game;

namespace test {
static void PrintTo(const Win& win, std::ostream* out) {
    *out << win.name;
}
}  // namespace test

namespace {

using Counts = std::map<std::string, double>;

void ownEverything(int boosters) {
    for (const rt::Name name : BoosterType::PRE_GAME_BOOSTERS)
        Singleton::user().adjustBooster(User::PREGAME_BOOSTER, name, boosters);
    for (const rt::Name name : BoosterType::MID_GAME_BOOSTERS)
        Singleton::user().adjustBooster(User::BOOSTER, name, boosters);
    for (const auto& [id, component] : Singleton::collectibleManager().components()) test::obtain({id});
    for (StickerDef* sticker : Singleton::stickerManager().getStickersDefs())
        if (sticker->id() != "sticker_cake") sticker->awardSticker(3);
}

// These popups show what has just been given. Other popups list possible prizes.
constexpr std::string_view OF_PRIZES[] = {
    "DioramaChestRewardPopup", "EocLevelCompletedPopup", "EventEndRewardsPopup",
    "FakeClaimPopup",          "HeistEndWinPopup",       "NarrativeCompleteRewardsPopup",
    "PendingRewardPopup",      "PostGameRevampPopup",    "RewardPopup",
    "RewardScreenOverlay",     "RewardsPopup",           "TapAnywhereRewardPopup"};

constexpr std::string_view GOODS[] = {Rewarder::REWARD_CURRENCY,        Rewarder::REWARD_BOOSTER,
                                      Rewarder::REWARD_PREGAME_BOOSTER, Rewarder::REWARD_COLLECTION_STICKER,
                                      Rewarder::REWARD_COMPONENT,       Rewarder::REWARD_STICKER_PACK};

// Records the largest amount of each thing that any popup promises.
void read(BaseUIBuilderPopup& popup, Counts& promised) {
    if (!std::ranges::count(OF_PRIZES, popup.name())) return;
    Counts here;
    const auto add = [&here](const RewardDef& prize) {
        if (std::ranges::count(GOODS, prize.type))
            here[prize.isPack() ? "sticker" : prize.name] += prize.isPack() ? 1 : prize.amount;
    };
    if (const auto* single = dynamic_cast<SingleRewardPopup*>(&popup)) add(single->providedReward());
    const std::function<void(const rt::Container&)> look = [&](const rt::Container& part) {
        if (const auto* prize = dynamic_cast<const RewardElement*>(&part)) add(prize->reward());
        for (const auto& child : part.children())  // includes prizes that have not faded in yet
            if (const auto* container = dynamic_cast<const rt::Container*>(&*child)) look(*container);
    };
    look(popup);
    for (const auto& [name, count] : here) promised[name] = std::max(promised[name], count);
}

// A line is "earned-coins(quest_reward, currency, 50, 90, 140, coins)", with the balance before and after.
void book(const std::string& line, Counts& got) {
    const std::vector<std::string_view> parts = rt::StringUtil::split(line, ',');
    if (parts.size() != 6) return;
    const auto number = [&](int part) { return rt::Value(rt::StringUtil::trim(parts[part])).toDouble(); };
    const bool isASticker = parts[1] == " collection_sticker";
    std::string name(rt::StringUtil::trim(parts[5].substr(0, parts[5].find(')'))));
    got[isASticker ? "sticker" : name] += number(4) - number(3);
}

constexpr std::string_view ROOM_FOR_ONE = "tug, with room for one";

struct FullPockets : testing::TestWithParam<test::Win> {};

TEST_P(FullPockets, get_what_is_read) {
    Counts promised, got;
    test::Win win = GetParam();
    win.preparation = [prepare = win.preparation](test::Player& game) {
        if (prepare) prepare(game);
        ownEverything(GetParam().name == ROOM_FOR_ONE ? 19 : 20);
    };
    win.reads = [&promised](BaseUIBuilderPopup& popup) { read(popup, promised); };
    const rt::LogListener audit([&](rt::LogLevel, std::string_view logger, std::string_view line) {
        if (logger == "audit.earn") book(std::string(line), got);
    });
    // The player comes back after the event's end, and so gets its final prizes, too.
    const std::vector<test::Return> afterItsEnd{test::returns("after the end").front()};
    EXPECT_THAT(test::losses(win, afterItsEnd, "at home"), testing::IsEmpty());
    EXPECT_FALSE(promised.empty());
    for (const auto& [name, count] : promised) EXPECT_GE(got[name], count) << name;
}

constexpr const char* TOWN = "nextLevelButton";

std::vector<test::Win> everyKindOfPrize() {
    constexpr std::string_view PAY_NOTHING_YET[] = {"carts", "harvest", "pie",    "showboat",
                                                    "party", "cup",     "firefly"};
    std::vector<test::Win> all = test::wins();
    std::erase_if(all,
                  [&](const test::Win& win) { return std::ranges::count(PAY_NOTHING_YET, win.name) > 0; });
    all.push_back(*std::ranges::find(all, std::string_view("tug"), &test::Win::name));
    // The player has room for one more booster, which the prize fills. Its popup opens after that, and must
    // not show the coins that a player without room would get instead.
    all.back().name = ROOM_FOR_ONE.data();
    all.push_back(
        {.name = "daily wheel", .firstDay = 1, .lastDay = 1, .door = TOWN, .deed = [](test::Player& game) {
             test::makeTheWheelDue();
             NamedPopups::queue("DailyWheelPopup");
             game.press("DailyWheelPopup/spinButton");
             game.wait(3);
         }});
    all.push_back(
        {.name = "free box", .firstDay = 1, .lastDay = 1, .door = TOWN, .deed = [](test::Player& game) {
             game.press("storeTab");
             game.press("free_box/purchaseButton");
             game.waitToSee("TapAnywhereRewardPopup");
         }});
    all.push_back(
        {.name = "star chest", .firstDay = 1, .lastDay = 1, .door = TOWN, .deed = [](test::Player& game) {
             test::diorama::progressTo(6, 10, 47);
             test::comeHome(game);
             game.press("ChestProgressionButton/claimButton");
         }});
    return all;
}

INSTANTIATE_TEST_SUITE_P(, FullPockets, testing::ValuesIn(everyKindOfPrize()), [](const auto& row) {
    std::string name = row.param.name;
    std::erase_if(name, [](char letter) { return !std::isalnum(letter); });
    return name;
});

}  // namespace
