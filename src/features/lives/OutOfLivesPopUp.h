// STAND-IN
#pragma once
#include "ui/popups/GenericImagePopup.h"

namespace game {

// Says that the hearts are gone and when the next one comes, and offers none.
class OutOfLivesPopUp : public GenericImagePopup {
public:
    static constexpr rt::Name NAME = "OutOfLivesPopUp";

    explicit OutOfLivesPopUp(std::string_view origin);
    const std::string& origin() const { return _origin; }

private:
    void init() override;
    void showWait();

    std::string _origin;
    bool _isWaiting = false;  // then it closes when the heart comes
};

}  // namespace game
