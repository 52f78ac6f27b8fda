// The arrival steps that both forms share; most of them only start another feature's popups or tutorials.
#pragma once

#include "features/diorama/flow/DioramaScreenFlow.h"
#include "features/hub/badges/BadgesOrder.h"

#include <set>

namespace game {

class BadgesContainer;
class DioramaFlyingAnimations;
class MainMapLevelButton;

class DioramaLevelWinState : public IDioramaFlowState {
public:
    static constexpr double START_DELAY = 0.6;

    DioramaLevelWinState(MainMapLevelButton& levelButton, DioramaFlyingAnimations& stars, FlowReport report)
        : IDioramaFlowState(DioramaAnimationOrder::WIN_LEVEL_ANIMATION, report), _levelButton(levelButton),
          _stars(stars) {}
    void execute() override;
    bool locksInput() const override { return true; }

private:
    MainMapLevelButton& _levelButton;
    DioramaFlyingAnimations& _stars;
};

class PendingPurchasesState : public IDioramaFlowState {
public:
    explicit PendingPurchasesState(FlowReport report)
        : IDioramaFlowState(DioramaAnimationOrder::PENDING_PURCHASE, report) {}
    void execute() override;

private:
    int _delivered = 0;
};

// Also runs outside the arrival, when a link brings the game back from the background.
class DeepLinkState : public IDioramaFlowState {
public:
    explicit DeepLinkState(FlowReport report) : IDioramaFlowState(DioramaAnimationOrder::DEEP_LINK, report) {}
    void execute() override;
    void continueWithFlowAfterDeepLink() { report(DioramaAnimationOrder::POPUPS); }

private:
    void build() override;

    bool _fromBackground = false;
};

class CascadeSalesState : public IDioramaFlowState {
public:
    explicit CascadeSalesState(FlowReport report)
        : IDioramaFlowState(DioramaAnimationOrder::CASCADE_SALES, report) {}
    void execute() override;

private:
    bool _executed = false;
};

class RaceEventState : public IDioramaFlowState {
public:
    explicit RaceEventState(FlowReport report)
        : IDioramaFlowState(DioramaAnimationOrder::RACE_EVENT, report) {}
    void execute() override;

private:
    bool _executed = false;
};

class PopupFlowState : public IDioramaFlowState {
public:
    explicit PopupFlowState(FlowReport report) : IDioramaFlowState(DioramaAnimationOrder::POPUPS, report) {}
    void execute() override;

private:
    bool _popupFlowMade = false;
};

class CRMState : public IDioramaFlowState {
public:
    explicit CRMState(rt::Value promoPlace)
        : IDioramaFlowState(DioramaAnimationOrder::CRM), _promoPlace(std::move(promoPlace)) {}
    void execute() override;
    bool hasTimeLimit() const override { return false; }

private:
    void build() override;

    rt::Value _promoPlace;  // {xPromoPoint, xPromoScale}
};

// Two columns of badges, under the featured event if there is one. On the first arrival after the game's
// start this step adds the badges; at later arrivals they are there at once, and only new badges slide in.
class BadgesState : public IDioramaFlowState {
public:
    explicit BadgesState(FlowReport);
    void postInit(rt::Container& parent);
    void setRoom(const rt::Rect& topBar, rt::Rect room);
    void execute() override;
    bool hasTimeLimit() const override { return false; }
    static bool badgesLoaded();

private:
    void addBadgesToContainers();
    void fillFreePlaces();
    void letATapEndTheWait();

    rt::Ref<BadgesScheduler> _scheduler = rt::make<BadgesScheduler>();
    BadgesOrder _order;
    std::array<BadgesContainer*, 2> _columns{};
    std::vector<rt::Ref<IBadge>> _badges;
    std::set<std::string, std::less<>> _shownBefore;  // the ids shown at the last arrival
    rt::DisplayObject* _featuredPanel = nullptr;
    bool _stateExecuted = false;
};

class TutorialManagerStep : public IDioramaFlowState {
public:
    explicit TutorialManagerStep(FlowReport report)
        : IDioramaFlowState(DioramaAnimationOrder::OLD_TUTORIALS, report) {}
    void execute() override;
    bool hasTimeLimit() const override { return false; }

private:
    void teach();
};

}  // namespace game
