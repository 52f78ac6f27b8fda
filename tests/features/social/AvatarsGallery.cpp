#include "../events/maps/SampleMaps.h"
#include "services/player/User.h"
#include "support/Gallery.h"
#include "ui/popups/NamedPopups.h"

namespace {

using namespace game;

const test::Exhibit NEW_AVATAR{"new_avatar", [](test::Player& game) {
                                   game.toHub(50);
                                   game.wait(1);
                                   NamedPopups::display("NewAvatarPopup", {.subject = "vessa"});
                               }};

const test::Exhibit ON_THE_TRAIL{"avatar_on_the_trail", [](test::Player& game) {
                                     game.toHub(50);
                                     Singleton::user().setFeatureData("Avatars", "selectedIndex", 6);
                                     test::runMap("WetAndWild");
                                     NamedPopups::display("MiniMapDisplayPopup", {.eventId = "it"});
                                 }};

}  // namespace
