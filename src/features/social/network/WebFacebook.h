#pragma once
#include "features/social/network/ISocialLibrary.h"
#include "services/device/HostPage.h"
#include "services/device/social/Facebook.h"

namespace game {

// Calls the social network's script, which runs on the web page that contains the game. Each call has an id,
// which the page sends back with its response.
class WebFacebook : public rt::EventDispatcher {
public:
    using Text = std::string_view;
    using Callback = ISocialLibrary::Callback;
    static constexpr rt::Message<SessionEvent> INIT_SUCCESS{"INIT_SUCCESS"}, INIT_FAILED{"INIT_FAILED"};

    void init();
    bool isSessionValid() const { return true; }

    void getLoginStatus(Callback);
    rt::Value getAuthResponse();
    void login(const rt::Value& permissions, Callback);
    void logout(Callback = {});
    void requestNewPermissions(const rt::Value& permissions, Callback);
    void ui(const rt::Value& params, Callback);
    void api(Text path, Callback, const rt::Value& params, Text method);

private:
    void build() override;
    rt::Value call(Text method, const rt::Value& arguments, Callback);
    void jsCallback(const rt::Value& arguments);

    const rt::Ref<HostPage> _page = HostPage::open();
    std::map<std::string, Callback> _callbacks;  // of calls that the page has not responded to
};

}  // namespace game
