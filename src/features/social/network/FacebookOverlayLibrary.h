#pragma once
#include "features/social/network/ISocialLibrary.h"
#include "runtime/core/EventDispatcher.h"

#include <deque>

namespace game {

// Reaches the social network on a phone, through a native extension.
class FacebookOverlayLibrary : public rt::Object, public ISocialLibrary {
public:
    static constexpr rt::Name NAME = "FacebookOverlayLibrary";
    static ISocialLibrary& instance();

    void init(std::function<void(Started)>) override;

    void login() override;
    void logout() override;
    bool isSessionValid() const override;
    void requestNewPublishPermissions(const Names&, Callback success, Callback failure) override;
    void requestNewReadPermissions(const Names&, Callback success, Callback failure) override;
    void getPermissions(Callback success, Callback failure) override;

    void getRequests(Callback success, Callback failure) override;
    void getRequest(Text id, Callback success, Callback failure) override;
    void deleteRequest(Text id, Callback success, Callback failure) override;
    void deleteRequests(const Names& ids) override;

    void getUser(const Names& fields, Callback success, Callback failure) override;
    void getFriends(Callback success, Callback failure) override;
    void getInvitableFriends(Callback success, Callback failure) override;
    void getUsersInfo(const Names& ids, Callback success, Callback failure) override;

    void sendRequest(rt::Value params, Callback success, Callback failure) override;
    void publishFeed(rt::Value params, Callback success, Callback failure) override;
    void publishAction(Text action, const rt::Value& params, Callback success, Callback failure) override;
    void shareAction(Text action, const rt::Value& params, Callback success, Callback failure) override;
    void purchaseItem(const rt::Value& params, Callback success, Callback failure) override;

    // Unused at present. Completes a login, but first asks the player for the permission to publish if it is
    // not in the list. The login succeeds even if the player refuses.
    void onGetPermissionSuccess(const rt::Value& permissions);
    void onGetPermissionFail();

private:
    // The player is asked one question after the other, so the next outcome belongs to the oldest question.
    struct Question {
        std::function<void()> granted, refused, failed;
    };
    void listen();
    void ask(Question, const std::function<void()>& askThePlayer);
    void settle(std::function<void()> Question::*outcome);

    void graph(Text path, const rt::Value& params, Text method, const Callback& success,
               const Callback& failure);
    void showDialog(const rt::Value& params, const Callback& success, const Callback& failure);

    std::deque<Question> _questions;
    bool _isListening = false;
    rt::Scope _started{*this};
};

}  // namespace game
