// The high rollers' event: its start popup, its prizes, and what a player loses by giving up a level.
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/CollectorFlowManager.h"
#include "features/events/contests/views/LeaderboardPopups.h"
#include "features/events/contests/views/RankPrizePopups.h"
#include "features/events/popups/EventIntroPopup.h"
#include "features/level/keepplaying/legacy/AreYouSurePopup.h"
#include "features/promotions/CriteriaManager.h"
#include "features/rewards/RewardElement.h"
#include "runtime/Runtime.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"

namespace game {
namespace {

class HighRollersIntroPopup : public EventIntroPopup {
public:
    static constexpr rt::Name NAME = "HighRollersIntroPopup";
    explicit HighRollersIntroPopup(const EventDef& event)
        : EventIntroPopup(event,
                          {.defaultLayout = "high_rollers_event_home_screen_popup", .popupName = NAME}) {}

private:
    void init() override {
        EventIntroPopup::init();
        if (auto* banked = _sprite->find<rt::TextField>("banked"))
            banked->setText(rt::numberToText(_event.progress().count));
        buttonEvent("buttonLeaderboard", [this] {
            hasExpired() ? closePopUp() : rt::make<PvpLeaderboardPopup>(_event)->displayPopUp();
        });
    }

    void onDisplayPopUpTweenComplete(rt::Action shown) override {
        EventIntroPopup::onDisplayPopUpTweenComplete(std::move(shown));
        Singleton::eventRewardManager().showMilestones(_event);
    }

    void onPlay() override {
        if (hasExpired()) return closePopUp();
        const rt::Ref<HighRollersIntroPopup> self(this);
        bus().send(NotificationType::FORCE_CLOSE_POPUPS);
        Singleton::eventManager().collectorFlowManager(_event).playFlow();
        closePopUp();
    }
};

class HighRollersCheckRewardsPopup : public ContestRewardsPopup {
public:
    static constexpr rt::Name NAME = "HighRollersCheckRewardsPopup";
    explicit HighRollersCheckRewardsPopup(const EventDef& event)
        : ContestRewardsPopup(event, "high_rollers_event_check_rewards_popup", NAME) {}
};

// Shows the pot, and what would be left after a loss: one chip. If the pot has no more than that, the player
// risks nothing, so the popup shows what the pot would be after a win.
void showThePot(const rt::Container& layout, const EventDef* event) {
    if (!event || !event->pointCollector) return;
    const int pot = event->pointCollector->totalPoints;
    const auto write = [&layout](std::string_view name, const std::string& text) {
        if (auto* field = layout.find<rt::TextField>(name)) field->setText(text);
    };
    write("collectedChips", std::to_string(pot));
    write("currentChipsAmount", amountText(pot));
    write("nextChipAmount", amountText(pot == 1 ? event->pointCollector->pointsMultiplier : 1));
    if (pot > 1) return;
    write("adviceText", Singleton::textManager().getText("event_highrollers_levellosedesc_2"));
    write("conditionText", Singleton::textManager().getText("event_gas_prize_tag_level"));
    if (auto* arrow = layout.find<rt::Image>("arrow")) RewardElement::showIcon(*arrow, "arrow_green");
}

class HighRollersAreYouSurePopup : public AreYouSurePopup {
public:
    static constexpr rt::Name NAME = "HighRollersAreYouSurePopup";
    HighRollersAreYouSurePopup(const EventDef& event, int levelId)
        : AreYouSurePopup(levelId, event.id, layoutFor(event, levelId), NAME) {}

private:
    static std::string layoutFor(const EventDef& event, int levelId) {
        const User& user = Singleton::user();
        const bool starsAreAtStake =
            Singleton::criteriaManager().isValidCriteria("features", "firstTryWin").toBool() &&
            user.getLevelValue("statsFirstWinAttempt", levelId) == 0 &&
            user.getLevelValue("statsAttempts", levelId) < 3;
        return starsAreAtStake ? "first_try_high_rollers_are_you_sure_popup"
                               : event.layoutOf("areyousure", "high_rollers_event_are_you_sure_popup");
    }

    void init() override {
        AreYouSurePopup::init();
        showThePot(*_sprite, event());
        if (rt::DisplayObject* resume = _sprite->find("resume_button")) resume->setVisible(false);
    }
};

class HighRollersQuitPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "HighRollersQuitPopup";
    HighRollersQuitPopup(const EventDef& event, std::function<void()> yesFunction)
        : EventPopup(NAME, "high_rollers_event_are_you_sure_popup", event, BackKey::Closes),
          _yes(std::move(yesFunction)) {}

private:
    void bind(rt::Binder& b) override {
        EventPopup::bind(b);
        b.need("continue_button", _offer[0]);
        b.maybe("ads_button", _offer[1]);
        b.maybe("payAmount", _offer[2]);
        b.maybe("ads_lives", _offer[3]);
    }

    void init() override {
        EventPopup::init();
        showThePot(*_sprite, &_event);
        for (rt::DisplayObject* moreMoves : _offer)
            if (moreMoves) moreMoves->setVisible(false);
        if (!_yes) _yes = [] { rt::runtime().quit(); };
        buttonEvent("resume_button", [this] { closePopUp(); });
        buttonEvent("giveup_button", [this] { closeThen(_yes); });
        exitWhenItExpires();
    }

    std::function<void()> _yes;
    std::array<rt::DisplayObject*, 4> _offer{};
};

using Made = rt::Ref<BaseUIBuilderPopup>;
const PopupClasses::Entry ENTRIES[] = {
    {HighRollersIntroPopup::NAME, EventPopup::named<HighRollersIntroPopup>},
    {HighRollersCheckRewardsPopup::NAME, EventPopup::named<HighRollersCheckRewardsPopup>},
    {HighRollersAreYouSurePopup::NAME,
     [](const PopupContext& context) -> Made {
         const EventDef* event = EventPopup::eventOf(context);
         return event ? rt::make<HighRollersAreYouSurePopup>(*event, context.levelId) : nullptr;
     }},
    {HighRollersQuitPopup::NAME, [](const PopupContext& context) -> Made {
         const EventDef* event = EventPopup::eventOf(context);
         return event ? rt::make<HighRollersQuitPopup>(*event, context.onConfirm) : nullptr;
     }}};

}  // namespace
}  // namespace game
