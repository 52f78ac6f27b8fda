#pragma once
#include "services/gs/net/AsyncOpManager.h"

namespace game::gs {

// Gifts in a group: one player asks, another gives, and the first accepts. Callbacks run later. `done` is
// false if the server refused, or could not be reached.
class DefaultGifting : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.gifting.Gifting";
    using Id = const std::string&;
    using Done = std::function<void(bool done)>;
    using DoneWith = std::function<void(bool done, const rt::Value& what)>;  // `what` is null after a failure

    explicit DefaultGifting(AsyncOpManager& operations) : _operations(operations) {}

    void request(Id groupId, const std::string& type, const rt::Value& params = {}, DoneWith requestId = {});
    void fulfill(Id groupId, Id requestId, Done = {});
    void accept(Id groupId, Id requestId, DoneWith gift = {});
    void getItems(Id groupId, DoneWith items);  // throws an APIError if the callback is missing

private:
    AsyncOpManager& _operations;
};
using Gifting = DefaultGifting;

}  // namespace game::gs
