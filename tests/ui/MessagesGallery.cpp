/*
 * Shows two message popups over the hub, a generic one with a title and a sentence and the one for
 * a lost network. Each exhibit pairs a name with the steps that lead there.
 */
#include "support/Gallery.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

const Exhibit MESSAGE{"message", [](Player& game) {
                          game.toHub();
                          game.open<GenericPopup>("Good morning",
                                                  "The lemons have arrived, and one of them is very large.");
                      }};

const Exhibit OFFLINE{"network_unavailable", [](Player& game) {
                          game.toHub();
                          game.open<NetworkUnavailablePopup>();
                      }};

}  // namespace
