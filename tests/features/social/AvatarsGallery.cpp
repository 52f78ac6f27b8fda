#include "support/Gallery.h"
#include "ui/popups/NamedPopups.h"

namespace {

const test::Exhibit NEW_AVATAR{"new_avatar", [](test::Player& game) {
                                   game.toHub(50);
                                   game.wait(1);
                                   game::NamedPopups::display("NewAvatarPopup", {.subject = "vessa"});
                               }};

}  // namespace
