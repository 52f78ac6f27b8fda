// Flows: steps that run one after the other
//
//     _flow = rt::make<StepRunner>("arrival", guarded([this] { release(); }));
//     _flow->add({.name = "stars", .run = guarded([this](StepRunner::Done done) { flyStars(done); })});
//     _flow->start();
//
// A step reports by calling its `Done`, within `run` or later. Only the first report of the current step
// counts: a second one, or one from a step that the flow has left, does nothing. The flow owns the input lock
// and a time limit for each step, so that no step can leave the player in front of a dead screen: a step that
// throws, or that does not report in time, is logged and skipped. While a popup is up it is the player's
// turn: the lock is lifted and the step's clock stands still. Dropping the runner ends the flow and its lock.
#pragma once
#include "runtime/core/Object.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

class StepRunner : public rt::Object {
public:
    using Done = std::function<void()>;
    enum class Input { Free, Locked };
    static constexpr double USUAL_TIME_LIMIT = 12, NO_TIME_LIMIT = 0;  // seconds

    struct Step {
        std::string name;
        rt::Function<void(Done)> run;
        Input input = Input::Free;
        double timeLimit = USUAL_TIME_LIMIT;  // NO_TIME_LIMIT if it waits for the player without a popup
    };

    explicit StepRunner(std::string flowName, rt::Action ended = nullptr)
        : _flowName(std::move(flowName)), _ended(std::move(ended)) {}

    void add(Step step) { _steps.push_back(std::move(step)); }  // only while the flow is not running

    // These work at any time, also after the end; calling them never starts the current step a second time.
    void start() { goTo(0); }
    void continueAfter(std::string_view stepName);  // naming the last step, or an unknown one, ends the flow
    void stop();                                    // does not call `ended`

    bool running() const { return _current.has_value(); }
    std::string_view currentStep() const;  // empty while it does not run

private:
    void goTo(std::size_t index);
    void watchStep(double seconds);

    std::string _flowName;
    rt::Action _ended;
    std::vector<Step> _steps;
    std::optional<std::size_t> _current;
    double _secondsInStep = 0;
    rt::Handle _lock;
    rt::Scope _step{*this};
};

}  // namespace game
