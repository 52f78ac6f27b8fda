#include "features/level/popups/classic/LevelCompletedBasicPopup.h"
#include "features/social/ConnectionFailedPopup.h"
#include "runtime/files/Folder.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Gallery.h"
#include "support/SignIn.h"
#include "support/TestServer.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

const Exhibit NOTHING_TO_CONNECT{"nothing_to_connect", [](Player& game) {
                                     game.toHub(12);
                                     game.open<ConnectionFailedPopup>();
                                 }};

const Exhibit LOGIN{"login",
                    [](Player& game) {
                        game.toHub(12);
                        FacebookManager::instance().loginWithCallback({.source = "gallery"});
                        game.waitFor("PhoneSheet/login");
                    },
                    {.leave = [](Player& game) { game.press("PhoneSheet/cancel"); }}};

const Exhibit FRIENDS_SCORES{"friends_scores",
                             [](Player& game) {
                                 const auto townsfolk = rt::runtime().package().read("server/townsfolk.json");
                                 game.server().content("townsfolk", townsfolk.value());
                                 game.toHub(12);
                                 test::signIn(game);
                                 game.press("FacebookLivesPopup/exitButton");
                                 LevelDef& level = *BootstrapConfig::getLevelDictionary().find(12);
                                 game.open<LevelCompletedBasicPopup>(LevelResult{level, 11'950, 2});
                                 game.wait(6);
                             },
                             {.documents = {{"FirstTryWinConfig", R"({"enabled": false})"}}}};

}  // namespace
