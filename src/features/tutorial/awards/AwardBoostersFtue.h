#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Stays first in the popup queue before a level while a fanfare plays, but is never shown itself. The level's
// tutorial gives the boosters.
class AwardBoostersFtue : public UIBuilderPopup {
public:
    explicit AwardBoostersFtue(const rt::Value& args);

    void displayPopUp(rt::Action shown = nullptr) override;

private:
    void onTriggered();

    std::string _boosterType;
    int _amount;
    bool _begun = false;
};

}  // namespace game
