#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Tells players who have won the last level that more will come. Then it asks CRMManager for a campaign.
class EndOfContentPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "EndOfContentPopup";

    EndOfContentPopup() : UIBuilderPopup(NAME, "end_of_content") {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onExitCallback() override;

    ContainerButton* _buybutton = nullptr;
};

}  // namespace game
