#pragma once
#include "services/BaseStartupManager.h"

namespace game {

// Runs queued tasks one after the other. A task that times out counts as done, so that the queue goes on.
class SocialDataQueue : public BaseStartupManager {
public:
    void queue(rt::Ref<ICommand> command) { addCommand(std::move(command)); }
    void start() override {
        _limit.end();
        _limit.after(LONGEST_SECONDS, [this] { start(); });
        BaseStartupManager::start();
    }

private:
    static constexpr double LONGEST_SECONDS = 30;

    void build() override {
        BaseStartupManager::build();
        on(*this, rt::COMPLETE, [this] { _limit.end(); });
    }

    rt::Scope _limit{*this};
};

}  // namespace game
