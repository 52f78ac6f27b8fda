#pragma once
#include "features/pages/IMainMapScreen.h"
#include "features/pages/bars/MainMapBottomButton.h"
#include "runtime/controls/ScrollContainer.h"

namespace game {

// The friends' page of the hub: the player's letters, and the way to send hearts or to sign in.
class SocialScreen : public IMainMapScreen {
public:
    static constexpr rt::Name NAME = "SocialScreen";
    SocialScreen() : IMainMapScreen(NAME, "social_screen") {}

    void init() override;
    rt::Ref<rt::DisplayObject> getBackground(float width, float height) override;
    void postInit(MainMapTopElement&, MainMapBottomElement&) override;
    void windowResized() override;
    void enabled(bool isThePageShown) override;
    std::string_view getScreenId() const override { return "social"; }

private:
    void bind(rt::Binder&) override;
    void build() override;
    void setTabButtons();
    void giveTheTabsRoomToTheLetters();
    void openTab(std::string_view);
    void buildInbox();
    void showLetters();
    void onConnect();

    struct Heights {
        float frame = 0, letters = 0;
    };

    rt::DisplayObject *_topBar = nullptr, *_bottomBar = nullptr;
    rt::Container* _tabs = nullptr;
    Heights _designed;
    std::string _lastOpenedTab = "notification";

    rt::Container *_notificationsContainer = nullptr, *_noNotifications = nullptr;
    rt::Container *_connectToFacebookTab = nullptr, *_sendLivesPopup = nullptr;
    rt::Container *_titleContainer = nullptr, *_bgContainer = nullptr, *_lowerEdge = nullptr;
    rt::Container *_notification = nullptr, *_profile = nullptr, *_clans = nullptr;
    rt::DisplayObject *_notificationButtonPlaceholder = nullptr, *_profileButtonPlaceholder = nullptr;
    rt::DisplayObject* _clansButtonPlaceholder = nullptr;
    rt::ScrollContainer* _scrollNotification = nullptr;
    ContainerButton *_connectButton = nullptr, *_sendLives = nullptr;
};

// The page's tab, with the number of waiting letters.
class MainMapSocialButton : public MainMapBottomButton {
public:
    explicit MainMapSocialButton(std::string_view screenId)
        : MainMapBottomButton(screenId, "main_map_social_button") {}

private:
    void init() override;
    void setNotificationIcon() override;
};

}  // namespace game
