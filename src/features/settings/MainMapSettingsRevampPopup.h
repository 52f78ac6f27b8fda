#pragma once
#include "features/settings/AudioSettingsPopup.h"

namespace game {

// The settings at home: the switches, the player's accounts, help, and the small print.
class MainMapSettingsRevampPopup : public AudioSettingsPopup {
public:
    static constexpr rt::Name NAME = "MainMapSettingsRevampPopup";
    MainMapSettingsRevampPopup() : AudioSettingsPopup(NAME, "main_map_settings_popup") {}

private:
    // The layout has one group for each platform, and only one of them is kept.
    struct AndroidParts {
        rt::Container* container = nullptr;
        ContainerButton *gpOn = nullptr, *gpOff = nullptr, *gp_achievements = nullptr;
        ContainerButton* deleteAccountAndroid = nullptr;
    };
    struct AppleParts {
        rt::Container *container = nullptr, *siwaConnectContainer = nullptr;
        ContainerButton *Siwa_button = nullptr, *deleteAccount = nullptr, *GDPR = nullptr,
                        *btnRestore = nullptr;
        rt::TextField* siwaText = nullptr;
    };

    void bind(rt::Binder&) override;
    void init() override;
    void ending() override;
    void dropTheOtherPhonesGroup();

    void showIds();
    void applySocialRules();
    void applyAppleRules();
    void applyGameServicesRules();
    void applyRestoreRule();
    void applySubscriptionBadge();
    void arrangeButtons();

    void listenToHelpAndLinks();
    void listenToAccounts();
    void listenToApple();
    void tapOnline(ContainerButton*, rt::Action);
    void signInForAwards();
    void onFacebook();
    void closeAppleFailure();

    AndroidParts _android;
    AppleParts _apple;
    ContainerButton *_setting_support_button = nullptr, *_termsButton = nullptr, *_privacy = nullptr;
    ContainerButton *_btnPromo = nullptr, *_Facebook_button = nullptr, *_closeButton = nullptr;
    rt::DisplayObject *_joinFace = nullptr, *_leaveFace = nullptr;  // the two faces of _Facebook_button
    rt::DisplayObject *_fbConnectContainer = nullptr, *_subscriptionIcon = nullptr;
    rt::TextField *_facebookText = nullptr, *_clientID = nullptr, *_facebookID = nullptr, *_version = nullptr;
    rt::Point _firstRow;  // the middle of the upper row of buttons
    rt::Weak<BaseUIBuilderPopup> _appleFailure;
    rt::Handle _awaitingAccount;
};

}  // namespace game
