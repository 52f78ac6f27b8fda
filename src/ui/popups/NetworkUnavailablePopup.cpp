#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

NetworkUnavailablePopup::NetworkUnavailablePopup(rt::Action callback, std::string_view bodyKey)
    : GenericImagePopup(NAME,
                        {.texture = "no_connection",
                         .header = localized("no_internet_connection_title"),
                         .body = localized(bodyKey.empty() ? "no_internet_connection_body" : bodyKey)},
                        std::move(callback)) {
    markShown();
}

}  // namespace game
