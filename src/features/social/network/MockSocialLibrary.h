#pragma once
#include "features/social/network/ISocialLibrary.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

// Imitates the social network on a desktop: it answers at once, always with the same data.
class MockSocialLibrary : public rt::EventDispatcher, public ISocialLibrary {
public:
    static constexpr rt::Name NAME = "MockSocialLibrary";
    static ISocialLibrary& instance();

    void init(std::function<void(Started)>) override;  // never calls back

    void login() override;
    void logout() override {}
    bool isSessionValid() const override { return true; }
    void requestNewPublishPermissions(const Names&, Callback success, Callback failure) override;
    void requestNewReadPermissions(const Names&, Callback success, Callback failure) override;
    void getPermissions(Callback success, Callback failure) override;

    void getRequests(Callback success, Callback failure) override;
    void getRequest(Text id, Callback success, Callback failure) override;
    void deleteRequest(Text id, Callback success, Callback failure) override;
    void deleteRequests(const Names&) override {}

    void getUser(const Names& fields, Callback success, Callback failure) override;
    void getFriends(Callback success, Callback failure) override;
    void getInvitableFriends(Callback, Callback) override {}
    void getUsersInfo(const Names& ids, Callback success, Callback failure) override;
    void getFriendsWithApp(Callback success, Callback failure);

    void sendRequest(rt::Value params, Callback success, Callback failure) override;
    void publishFeed(rt::Value params, Callback success, Callback failure) override;
    void publishAction(Text action, const rt::Value& params, Callback success, Callback failure) override;
    void shareAction(Text action, const rt::Value& params, Callback success, Callback failure) override;
    void purchaseItem(const rt::Value& params, Callback success, Callback failure) override;

    std::string appId, appNs, accessToken;
    rt::Value user;  // the last response about the player
};

}  // namespace game
