#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/controls/Group.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

struct EventDef;
struct EventGoalDef;

// The celebration of a goal of a live event: a chest rises and opens, and its rewards float above it. They
// have already been granted. Only one chest, or one title for a completed event, is shown at a time; if
// another goal follows at once, only its rewards are shown. `durationScaleFactor` scales all times.
class RewardScreenEffect : public rt::Object {
public:
    static constexpr rt::Name NAME = "RewardScreenEffect";
    static constexpr std::string_view GAS_CHEST_GOLD = "GAS_CHEST_GOLD", GAS_CHEST_WOOD = "GAS_CHEST_WOOD";
    static constexpr std::string_view EVENT_COMPLETE = "EVENT_COMPLETE";

    static void executeRewardOverlay(std::string_view key, double durationScaleFactor = 1);
    // The goal id "COMPLETE" means the whole event.
    static void startReward(const EventDef&, std::string_view goalID, const EventGoalDef* = nullptr,
                            double durationScaleFactor = 1);
    static rt::DisplayObject* darken();  // the dimming layer; null if the screen is not dimmed

private:
    static RewardScreenEffect& instance();
    double scaled(double seconds) const { return seconds * _factor; }
    void reveal(const Rewards&, bool isLastGoal, double durationScaleFactor);
    // Loads the pictures of the components among the rewards; see collections/ComponentsOfEvents.cpp.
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
    rt::Weak<rt::Container> _scene;  // of the current effect
    rt::Scope _dimming{*this};
};

// The transparent popup with the rewards from the chest. It blocks touches.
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
    // Adds the row for the component's collection; see collections/ComponentsOfEvents.cpp.
    rt::DisplayObject& addRowOf(std::string_view component);
    void onRewardLeft();

    Rewards _rewards;
    double _factor;
    int _stillShown = 0;
    rt::Group* _layoutGroup = nullptr;
};

}  // namespace game
