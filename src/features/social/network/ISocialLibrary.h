#pragma once
#include "data/Value.h"

#include <functional>

namespace game {

// A social network, as the game uses it. Any callback may be missing. An operation calls `success` or
// `failure` at most once, never both. The outcome of a login goes to the handlers of FacebookManager.
class ISocialLibrary {
public:
    using Text = std::string_view;
    using Names = std::vector<std::string>;
    using Callback = std::function<void(const rt::Value&)>;
    enum class Started { Initialized, Activated };  // for the first time, or back in the foreground

    virtual void init(std::function<void(Started)>) = 0;

    // ---- the session ----
    virtual void login() = 0;
    virtual void logout() = 0;
    virtual bool isSessionValid() const = 0;
    virtual void requestNewPublishPermissions(const Names&, Callback success = {}, Callback failure = {}) = 0;
    virtual void requestNewReadPermissions(const Names&, Callback success = {}, Callback failure = {}) = 0;
    virtual void getPermissions(Callback success, Callback failure = {}) = 0;

    // ---- requests that friends have sent: {id, message, data, from: {id, name}} ----
    virtual void getRequests(Callback success, Callback failure = {}) = 0;
    virtual void getRequest(Text id, Callback success, Callback failure = {}) = 0;
    virtual void deleteRequest(Text id, Callback success = {}, Callback failure = {}) = 0;
    virtual void deleteRequests(const Names& ids) = 0;

    // ---- people; a list has at most 100 entries ----
    virtual void getUser(const Names& fields, Callback success, Callback failure = {}) = 0;
    virtual void getFriends(Callback success, Callback failure = {}) = 0;           // {id, name, installed}
    virtual void getInvitableFriends(Callback success, Callback failure = {}) = 0;  // {id, name, picture}
    virtual void getUsersInfo(const Names& ids, Callback success, Callback failure = {}) = 0;

    // ---- posts, requests and purchases; all except publishAction open a dialog ----
    virtual void sendRequest(rt::Value params, Callback success = {}, Callback failure = {}) = 0;
    virtual void publishFeed(rt::Value params, Callback success = {}, Callback failure = {}) = 0;
    virtual void publishAction(Text action, const rt::Value& params, Callback success = {},
                               Callback failure = {}) = 0;
    virtual void shareAction(Text action, const rt::Value& params, Callback success = {},
                             Callback failure = {}) = 0;
    virtual void purchaseItem(const rt::Value& params, Callback success = {}, Callback failure = {}) = 0;

protected:
    ~ISocialLibrary() = default;
};

}  // namespace game
