#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/controls/Group.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

struct EventDef;
struct EventGoalDef;

// A goal of a live event is celebrated over the whole screen: a chest rises and springs open, and its rewards
// float above it. They have been granted before. One chest or title runs at a time; another that is asked for
// meanwhile is dropped. `durationScaleFactor` stretches all times.
class RewardScreenEffect : public rt::Object {
public:
    static constexpr rt::Name NAME = "RewardScreenEffect";
    static constexpr std::string_view GAS_CHEST_GOLD = "GAS_CHEST_GOLD", GAS_CHEST_WOOD = "GAS_CHEST_WOOD";
    static constexpr std::string_view EVENT_COMPLETE = "EVENT_COMPLETE";

    static void executeRewardOverlay(std::string_view key, double durationScaleFactor = 1);
    // The goal "COMPLETE" is the whole event.
    static void startReward(const EventDef&, std::string_view goalID, const EventGoalDef* = nullptr,
                            double durationScaleFactor = 1);
    static rt::DisplayObject* darken();  // the dimming layer; none while the screen is not dimmed

private:
    static RewardScreenEffect& instance();
    double scaled(double seconds) const { return seconds * _factor; }
    void reveal(const Rewards&, bool isLastGoal, double durationScaleFactor);
    // Of the components among them; see collections/ComponentsOfEvents.cpp.
    void loadPicturesOf(Rewards, std::function<void()> loaded);
    void gasRewardChestWooden() { runChest("woodenChest"); }
    void gasRewardChestGold() { runChest("goldChest"); }
    void runChest(const std::string& art);
    void shake(rt::DisplayObject& chest);
    void eventComplete();
    void dim(double holdSeconds);
    rt::Container& addScene(double seconds);

    double _factor = 1;
    rt::Weak<rt::DisplayObject> _darken;
    rt::Weak<rt::Container> _scene;  // of the running effect
    rt::Scope _dimming{*this};
};

// The clear popup that holds the rewards of a reveal, and keeps touches away meanwhile.
class RewardScreenOverlay : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "RewardScreenOverlay";
    explicit RewardScreenOverlay(Rewards = {}, double durationScaleFactor = 1);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onExitCallback() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0); }

    void floatUp(rt::DisplayObject& element, int position);
    void fadeAway(rt::DisplayObject& element);
    void dropIntoItsRow(rt::DisplayObject& element, std::string_view component);
    // Of its collection; see collections/ComponentsOfEvents.cpp.
    rt::DisplayObject& addRowOf(std::string_view component);
    void onRewardLeft();

    Rewards _rewards;
    double _factor;
    int _stillShown = 0;
    rt::Group* _layoutGroup = nullptr;
};

}  // namespace game
