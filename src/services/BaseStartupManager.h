#pragma once
#include "runtime/core/EventDispatcher.h"

#include <deque>

namespace game {

// A task that sends COMPLETE when it is done, which may be before `execute` returns.
class ICommand : public rt::EventDispatcher {
public:
    virtual rt::Name className() const = 0;  // for the analytics
    virtual void execute() = 0;
};

// Runs its tasks one after the other, and sends COMPLETE when none is left.
class BaseStartupManager : public rt::EventDispatcher {
public:
    virtual void start();  // starts the next task, even if the current one is still running

protected:
    void addCommand(rt::Ref<ICommand> command) { _pending.push_back(std::move(command)); }

private:
    std::deque<rt::Ref<ICommand>> _pending;
    rt::Ref<ICommand> _running;
    rt::Scope _waiting{*this};
};

}  // namespace game
