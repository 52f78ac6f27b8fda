// The player's inbox
//
// It joins the letters that came through the server with those that this device wrote itself. A refresh
// fetches both; until it is complete the old list stays. `data` always leaves out accepted letters.
#pragma once
#include "features/social/inbox/InboxData.h"

namespace game {

class InboxDataManager : public rt::EventDispatcher {  // COMPLETE: a refresh has ended
public:
    static constexpr rt::Name NAME = "InboxDataManager";

    Messages data() const;
    void clear() { _data.clear(); }
    void refresh();  // does not start a second refresh while one is running
    bool refreshing() const { return bool(_queue); }

private:
    void onComplete();

    Messages _data;
    std::vector<rt::Ref<AbstractInboxData>> _sources;
    rt::Ref<InboxDataAsyncQueue> _queue;
};

class InboxManager : public rt::EventDispatcher {  // COMPLETE: there is a new list
public:
    static constexpr rt::Name NAME = "InboxManager";
    static InboxManager& instance();

    Messages data() const { return _manager->data(); }

    Messages dataToShow();  // accepts the gifts that need no tap, and returns the other letters

    enum class Announce { Yes, No };
    void refresh(Announce = Announce::Yes);

protected:
    void build() override;

private:
    rt::Ref<InboxDataManager> _manager = rt::make<InboxDataManager>();
    bool _announces = false;
};

}  // namespace game
