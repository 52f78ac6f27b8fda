#include "features/settings/MainMapSettingsRevampPopup.h"
#include "features/settings/PrivacyPolicyPopup.h"
#include "features/social/identity/SIWAManager.h"
#include "services/device/phone/Phone.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

const Exhibit HOME{"home",
                   [](Player& game) {
                       game.toHub(8);
                       game.phone().willAnswer("signIn", "signIn");
                       game.phone().willAnswer("achievements", "close");
                       game.open<MainMapSettingsRevampPopup>();
                       game.press("gpOff");
                       game.press("setting_volume_on_button");
                   },
                   {.documents = {{"FeaturesConfig", R"({"promo_codes": true})"}}}};

const Exhibit HOME_IOS{"home_ios",
                       [](Player& game) {
                           game.toHub(8);
                           Singleton::siwaManager().available = true;
                           game.open<MainMapSettingsRevampPopup>();
                       },
                       {.platform = "ios"}};

const Exhibit LEVEL{"level", [](Player& game) {
                        game.toLevel(3);
                        game.waitForTheBoard();
                        game.press("qz_settings");
                    }};

const Exhibit EXIT{"exit", [](Player& game) {
                       game.toHub(8);
                       game.wait(2);
                       game.press(rt::Key::Back);
                   }};

const Exhibit PRIVACY{"privacy",
                      [](Player& game) { game.waitFor("ppButton"); },
                      {.documents = {{"FeaturesConfig", R"({"show_privacy_policy": true})"}},
                       .leave = [](Player& game) { game.press("okButton"); }}};

}  // namespace
