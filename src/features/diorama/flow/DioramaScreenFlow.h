// Coming home
//
// A second after the page comes into view, its steps run one after the other. Most have nothing to do and
// finish at once. A finished step sends its name on the bus. Any other object may send a step's name too: the
// flow then continues after that step, wherever it was, even if it had ended. So a newly placed sticker only
// sends STICKER_PLACED; the steps after that one complete a full diorama, show the next and give the rewards.
//
// No step can leave the player on a locked screen. Waits for popups end when none is left, however they
// closed; the StepRunner skips a step that does not report within its time limit; a step that the flow has
// left stops waiting; and the end of the flow releases all input locks.
#pragma once

#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "runtime/core/EventDispatcher.h"
#include "services/bus/DioramaNotifications.h"

namespace game {

class StepRunner;

using FlowReport = rt::Message<std::string_view>;  // names the finished step; each form has its own message

class IDioramaFlowState : public rt::Object {
public:
    std::string_view name() const { return _name; }
    virtual void execute() = 0;
    virtual void continueWithFlow() { report(_name); }
    void dispose() { _waiting.end(); }  // called when the flow moves on: stops waiting

    virtual bool locksInput() const { return false; }   // during the step, except while a popup is open
    virtual bool hasTimeLimit() const { return true; }  // false if it may wait for a campaign or a tutorial
    virtual bool comesFirst() const { return false; }   // true: taps are blocked even before the flow starts

protected:
    explicit IDioramaFlowState(std::string_view name,
                               FlowReport report = NotificationType::DIORAMA_SCREEN_FLOW_UPDATE)
        : _name(name), _report(report) {}

    void report(std::string_view stepName);
    void waitWhile(bool (*condition)(), rt::Action then);  // calls `then` at once if the condition is false
    void afterPopups(rt::Action then) { waitWhile(&anyPopup, std::move(then)); }
    void continueAfterPopups() {
        afterPopups([this] { continueWithFlow(); });
    }
    static bool anyPopup();
    static void releaseHub();

    rt::Scope _waiting{*this};

private:
    std::string_view _name;
    FlowReport _report;
};

// Does nothing; its name marks a place in the order.
class EmptyState : public IDioramaFlowState {
public:
    explicit EmptyState(std::string_view stateName) : IDioramaFlowState(stateName) {}
    void execute() override { continueWithFlow(); }
};

class DioramaScreenFlow : public rt::Object {
public:
    static constexpr double FLOW_DELAY = 1;
    using States = std::vector<rt::Ref<IDioramaFlowState>>;

    explicit DioramaScreenFlow(States inOrder,
                               FlowReport report = NotificationType::DIORAMA_SCREEN_FLOW_UPDATE)
        : _states(std::move(inOrder)), _report(report) {}

    void onEnable();
    void onDisable() { _starting.end(); }   // cancels a start that is still pending
    std::string_view currentState() const;  // empty while the flow does not run

private:
    void build() override;
    void start();
    void run(IDioramaFlowState&);
    void end();

    States _states;
    FlowReport _report;
    rt::Ref<StepRunner> _runner;
    rt::Scope _starting{*this};
};

}  // namespace game
