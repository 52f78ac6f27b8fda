#pragma once
#include "board/definitions/LevelRequirementDef.h"
#include "ui/cast/customers/ObjectiveView.h"

namespace game {

class SpeechBubble;

// The messages for a customer's state machine, in addition to the shared FSMMessage.
namespace CustomerMessage {
inline constexpr rt::Name DRINK = "drink";
inline constexpr rt::Name HAPPY = "happy";
inline constexpr rt::Name NERVOUS = "nervous";
inline constexpr rt::Name LOSE = "lose";
inline constexpr rt::Name IDLE = "idle";
}  // namespace CustomerMessage

// A customer at the counter. He walks in, shows his order, drinks when 30, 60 and 100 per cent of it have
// landed in his glass, and walks out. His origin is level with the counter's top edge.
class CustomerView : public ObjectiveView {
public:
    static constexpr rt::Message<> POINTS_AT_ORDER{"customerPointsAtOrder"};  // on arrival, and when touched
    static constexpr rt::Name REACT_DRINK = "drink";
    static constexpr int TAPS_TO_RESPOND = 2;
    static constexpr rt::Size SIZE{150, 200};
    enum DrinkStage { SOBER, DIZZY_1, DIZZY_2, COMPLETE };

    // The layers have the same coordinates as the view's parent.
    struct Place {
        int slot = 0;
        rt::Point enter, stop;
        rt::Weak<rt::Container> frontLayer, topLayer;
    };

    CustomerView(const LevelRequirementDef& goal, int number, rt::Name armature,
                 rt::Name className = "CustomerView");

    void reserve(Place place) { _place = std::move(place); }
    virtual void activate();  // the customer walks in
    virtual void react(rt::Name trigger);
    void animateObjectCollected(const GameObjectDef* piece) override;
    virtual void takeBack(int collected);  // sets how many pieces he still has after a move was undone
    void expectLastPieces() { _orderIsOnItsWay = true; }  // he waits for all of them before he drinks again
    void leaveDisappointed();                             // the order stays on the counter, unfilled
    void leave() override;

    bool isActive() const { return armature(); }
    bool hasArrived() const override { return _arrived; }
    bool canCollect() const override { return _arrived && !_glassAway.active(); }
    bool isComplete() const { return _dizzyState == COMPLETE; }
    int collected() const { return _baseGoal.current; }  // pieces that have landed; the rules may count more
    rt::Point getObjectiveGlobalPoint(const GameObjectDef* piece) const override;
    rt::Point getWaitingGlobalPoint() const override;
    rt::Rect boundsUnder(const rt::Matrix&) const override;

    // For the state machine
    void playAnimation(rt::Name state, double fadeInTime = rt::Playback::OWN) override;
    void sortToBack();
    void takeFreshGlass();
    void catchUp();  // while he waits: repeats messages that the state machine ignored before

protected:
    ~CustomerView() override;

    virtual std::unique_ptr<StateMachine> buildMachine();
    virtual rt::Name completionMessage() const { return CustomerMessage::DRINK; }
    virtual void bringGlass(rt::Container& layer);
    virtual void fillGlass();
    virtual void customerEnterComplete();
    virtual void complete();

    double baseWalkSeconds() const;
    static void playSound(rt::Name);
    void countLanding();
    bool reachesNextStage();  // if so, also advances to that stage
    void showGlassFilledTo(double ratio);
    void noteMood(rt::Name trigger);

    LevelRequirementDef _baseGoal;
    int _dizzyState = SOBER;
    Place _place;
    rt::Point _positionPoint;  // where pieces land
    double _topViewTweenDelay = 0;
    rt::Ref<rt::Armature> _glass;
    rt::Ref<SpeechBubble> _bubble;

private:
    void ending() override { removeParts(); }
    void createFrontPart(double walkSeconds);
    void handleTouch();
    void handleFrameEvent(rt::Name label);
    void handleSound(rt::Name label);
    void takeGlassAway();
    void slideBackIn(rt::DisplayObject&, float homeX);
    void fadeIn(rt::DisplayObject&, double delay);
    void removeParts();
    int collectedAtStage(int stage) const;  // pieces needed to reach that stage

    int _orderNum;
    int _glassStage = SOBER;  // the stage for which the glass on the counter was brought
    int _tapCounter = 0;
    bool _arrived = false, _orderIsOnItsWay = false, _disappointed = false, _voicePending = false;
    std::string _lastLooped;
    rt::Ref<rt::Armature> _topArmature;
    rt::Handle _glassAway;
    rt::Scope _walking{*this};
};

}  // namespace game
