#pragma once
#include "ui/popups/GenericImagePopup.h"

namespace game {

// Says that the hearts are gone, and offers none.
class OutOfLivesPopUp : public GenericImagePopup {
public:
    static constexpr rt::Name NAME = "OutOfLivesPopUp";

    explicit OutOfLivesPopUp(std::string_view origin);
    const std::string& origin() const { return _origin; }

private:
    std::string _origin;
};

}  // namespace game
