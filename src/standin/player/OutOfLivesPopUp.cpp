#include "standin/player/OutOfLivesPopUp.h"

namespace game {

OutOfLivesPopUp::OutOfLivesPopUp(std::string_view origin)
    : GenericImagePopup(NAME, {"heart", localized("no_hearts_title"), localized("no_hearts_body")}, nullptr),
      _origin(origin) {
    _kind = Kind::Lives;
}

}  // namespace game
