#pragma once
#include "features/social/network/WebFacebook.h"

namespace game {

// Reaches the social network when the game runs on the web page.
class WebFacebookOverlayLibrary : public rt::Object, public ISocialLibrary {
public:
    static constexpr rt::Name NAME = "WebFacebookOverlayLibrary";
    static constexpr Text FB_API_VERSION = "/v2.8/";
    static constexpr Text SCOPE[] = {"public_profile", "publish_actions", "user_friends"};
    static ISocialLibrary& instance();

    void init(std::function<void(Started)>) override;  // never calls back

    void login() override;
    void logout() override { _facebook->logout(); }
    bool isSessionValid() const override { return _facebook->isSessionValid(); }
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

private:
    struct Graph {
        rt::Value params = rt::Value::object();
        Text method = "GET";
    };
    void api(Text path, Graph, const Callback& success, const Callback& failure);
    void showDialog(rt::Value params, const Callback& success, const Callback& failure);

    const rt::Ref<WebFacebook> _facebook = rt::make<WebFacebook>();
    rt::Scope _started{*this};
};

}  // namespace game
