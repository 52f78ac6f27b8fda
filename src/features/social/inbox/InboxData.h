#pragma once
#include "features/social/inbox/AbstractMessage.h"
#include "services/BaseStartupManager.h"

namespace game {

using Messages = std::vector<rt::Ref<AbstractMessage>>;

// A source of letters. Each object fetches once, then sends COMPLETE.
class AbstractInboxData : public ICommand {
public:
    void execute() final { populate(); }
    const Messages& data() const { return _data; }

protected:
    virtual void populate() = 0;
    Messages _data;
};

class LocalInboxData : public AbstractInboxData {
public:
    rt::Name className() const override { return "LocalInboxData"; }

private:
    void populate() override;
};

class SocialInboxData : public AbstractInboxData {
public:
    rt::Name className() const override { return "SocialInboxData"; }

private:
    void populate() override;
};

// Runs its tasks side by side, and sends COMPLETE when the last of them is done.
class InboxDataAsyncQueue : public rt::EventDispatcher {
public:
    void queue(rt::Ref<ICommand> command) { _commands.push_back(std::move(command)); }
    void start();

private:
    std::vector<rt::Ref<ICommand>> _commands;
    std::size_t _running = 0;
};

}  // namespace game
