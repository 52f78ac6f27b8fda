#include "features/loading/LoadingPopup.h"
#include "features/social/ConnectingPopup.h"
#include "features/social/popups/SaveYourProgressPopup.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

const Exhibit TITLE{"title", [](Player& game) { game.toTitle(); }};

const Exhibit TITLE_IOS{"title_ios", [](Player& game) { game.toTitle(); }, {.platform = "ios"}};

const Exhibit CONNECTING{"connecting", [](Player& game) {
                             game.toTitle();
                             game.open<ConnectingPopup>();
                         }};

const Exhibit SAVE_PROGRESS{"save_your_progress", [](Player& game) {
                                game.toTitle();
                                game.open<SaveYourProgressPopup>([] {}, [] {});
                            }};

const Exhibit LOADING{"loading_popup",
                      [](Player& game) {
                          game.toHub();
                          game.open<LoadingPopup>();
                      },
                      {.leave = [](Player&) { test::bus().send(NotificationType::HIDE_LOADING_POPUP); }}};

}  // namespace
