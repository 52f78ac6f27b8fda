#pragma once
#include "board/objectives/Interlude.h"
#include "board/objectives/orders/OrderFulfillmentManager.h"
#include "board/objectives/runner/Hideouts.h"

namespace game {

// What the rules tell the runner on screen.
class IKRZDView {
public:
    static constexpr rt::Name RUN_WITH = "run_with", IDLE = "idle", LOSE = "lose";

    virtual void triggerMessage(rt::Name) = 0;
    virtual bool setEnterBoardReady(bool ready = true) = 0;  // returns whether the runner sets out now
    virtual void setBucketTelegraph(int moveCount) = 0;
    virtual void showReveal() = 0;
    virtual void dismiss() = 0;  // the view must not call the manager any more

protected:
    ~IKRZDView() = default;
};

// A runner hides under grease, again and again. KRZDManager.cpp explains the rules.
class KRZDManager : public OrderFulfillmentManager {
public:
    explicit KRZDManager(Board&);
    ~KRZDManager() override { reset(); }

    void init() override;
    void reset() override;
    Recollection remember() override;
    double calculateGoalsRemainingRatio() override;
    Counts goalDetails() const override;

    GameObject* getSkidderRef() const;
    void floodBoard(const LevelRequirementDef&);
    void addNewSkidder();
    void revealSkidder();

    // ---- called by the runner on screen; a game without a view needs none of these calls ----
    void setView(IKRZDView* view) { _view = view; }
    void onRunnerLanded() { _interlude.carryOutDeed(); }
    void allowTouchInput() { _interlude.finishActing(); }

private:
    int getCustomerLimit() const override;
    bool countsMoves() const override;
    void updateGoalValues(Customer&, GameObject&) override;
    void makeAllActiveCustomersReact(rt::Name reaction) const override;
    void onBoardReset() override { _interlude.forget(); }
    void onTimePassed(double seconds) override;
    void onSwap() override { ++_swaps; }
    void onFinalizeMove() override;
    void onBoardReady() override { callRunnerBack(); }
    void onKeepPlaying(int extraMoves) override;

    void readSizes();
    std::optional<Hideout> chooseHideout();
    void createNewSkidder(const Hideout&);
    void revealHead(const Hideout&);
    void explodeHead(double time = 0);
    void runAway();
    void callRunnerBack();
    void comeBack();

    Interlude _interlude;
    IKRZDView* _view = nullptr;
    FixedList<Cell, 16> _sizes;
    std::optional<Hideout> _placed, _previous;  // the hideout in the level's file; the latest chosen in play
    const LevelRequirementDef* _goalToFlood = nullptr;
    int _swaps = 0;  // since the last catch or escape
    bool _returnDue = false;
};

}  // namespace game
