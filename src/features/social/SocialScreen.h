// STAND-IN
#pragma once
#include "features/hub/ComingPage.h"
#include "features/hub/bars/MainMapBottomButton.h"

namespace game {

// There are no friends to visit, and no mail to count.
class SocialScreen : public ComingPage {
public:
    SocialScreen()
        : ComingPage("SocialScreen", "social",
                     {0x35c3e8,
                      0x2447b8,
                      "pellum",
                      {"heart", "icon_gift", "icon_friends", "icon_trophy", "heart"}}) {}
};

class MainMapSocialButton : public MainMapBottomButton {
public:
    explicit MainMapSocialButton(std::string_view screenId)
        : MainMapBottomButton(screenId, "main_map_social_button") {}
};

}  // namespace game
