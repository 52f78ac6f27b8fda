#pragma once
#include "services/gs/net/AsyncOpManager.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

// One id or several. Other data throw an APIError.
class IdList {
public:
    IdList(std::string_view id) : _ids(rt::Value::array({id})) {}
    IdList(const std::string& id) : IdList(std::string_view(id)) {}
    IdList(const char* id) : IdList(std::string_view(id)) {}
    IdList(const std::vector<std::string>& ids);
    IdList(const rt::Value& ids);

    const rt::Value& toValue() const { return _ids; }

private:
    rt::Value _ids = rt::Value::array();
};

// The player's mailbox on the backend.
class DefaultInbox : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.inbox.Inbox";

    // Callbacks run later. `Delivered` gets true even if the backend refuses the operation.
    using Delivered = rt::Function<void(bool)>;
    using Messages = rt::Function<void(const rt::Value& messages)>;  // null without a response

    struct Page {
        bool clear = false;  // deletes the listed messages
        int offset = 0;
        int max = 0;  // 0 means all
    };

    DefaultInbox(AsyncOpManager& operations, StateManager& state) : _operations(operations), _state(state) {}

    void send(const IdList& target, std::string_view type, std::string_view subject,
              const rt::Value& params = {}, Delivered = {});
    void list(Messages callback, Page page);
    void list(Messages callback) { list(std::move(callback), {}); }
    void del(const IdList& ids, Delivered = {});

private:
    void run(const std::string& operation, rt::Value params, Delivered);

    AsyncOpManager& _operations;
    StateManager& _state;
};
using Inbox = DefaultInbox;

}  // namespace game::gs
