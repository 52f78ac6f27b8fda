#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// The welcome that a new player accepts before the title screen shows its buttons.
class PrivacyPolicyPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "PrivacyPolicyPopup";
    static std::string PPURL();  // both addresses are set in content/app.json
    static std::string TOSURL();

    // The callback runs when the popup closes, even if the player has not accepted.
    explicit PrivacyPolicyPopup(rt::Action exitCallback = nullptr, BackKey = BackKey::Ignored,
                                Modality = Modality::Modal);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void makeRoomForLinks();
    ContainerButton& addLink(std::string_view name, std::string_view labelKey, rt::Point middle);

    rt::TextField *_header = nullptr, *_body = nullptr, *_buttonText = nullptr;
    ContainerButton* _okButton = nullptr;
};

}  // namespace game
