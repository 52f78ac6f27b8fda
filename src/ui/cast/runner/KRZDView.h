#pragma once
#include "board/objectives/runner/KRZDManager.h"
#include "ui/cast/customers/Counter.h"
#include "ui/cast/customers/ObjectiveView.h"

namespace game {

class SpeechBubble;

// The runner behind the counter, his little brother in front of it, and a sign with the number of catches
// that are left. The sign shakes when the runner is about to escape. The view tells KRZDManager when the
// runner has landed on the board, and when the player may move again.
class KRZDView : public ObjectiveView, public IKRZDView, private BoardListener {
public:
    static constexpr rt::Name RUN_WITHOUT = "run_without", ENTER = "enter", CHASE1_START = "chase1_start";
    static constexpr rt::Name WIN = "win", RUN_ON_BOARD = "run_on_board";
    static constexpr rt::Message<> SKIDDER_REVEAL{"skidderReveal"};

    // `hidingLayer`: the board's layer with the runner's sprite, invisible until he first lands there.
    KRZDView(rt::Name armatureName, Board&, KRZDManager&, rt::Weak<rt::Container> hidingLayer);

    void addParts(rt::Container& topLayer);  // `topLayer` must share the coordinates of the view's parent
    void triggerMessage(rt::Name) override;
    bool setEnterBoardReady(bool ready = true) override;
    void setEnterAnimReady(bool ready = true);
    void setBucketTelegraph(int moveCount) override;
    rt::Point getObjectiveGlobalPoint(const GameObjectDef*) const override;
    void animateObjectCollected(const GameObjectDef*) override;
    void leave() override;

    // For the state machine
    void playAnimation(rt::Name state, double fadeInTime = rt::Playback::OWN) override;
    void takeCue();
    void allowInput();

protected:
    ~KRZDView() override;

private:
    void build() override;
    void ending() override;
    void showReveal() override;
    void dismiss() override;
    void onMatch(const MatchCombo&) override;

    void catchUp();
    bool rendezvous();
    void handleFrameEvent(rt::Name label);
    void armWatchdog();

    Board& _board;
    KRZDManager* _manager;
    rt::Weak<rt::Container> _hidingLayer;
    rt::Ref<rt::Armature> _front, _glass;
    rt::Ref<SpeechBubble> _bubble;
    rt::Name _cue;  // a chase, an escape or the win that the state machine has not accepted yet
    int _totalGoals = 0, _currentGoals = 0;
    bool _animationReady = false, _boardReady = false;
    bool _onTheBoard = false, _holdsInput = false;
    rt::Scope _watchdog{*this};
};

class KRZDViewFSMBuilder {
public:
    static std::unique_ptr<StateMachine> buildFSM(KRZDView&, std::string_view name);
};

}  // namespace game
