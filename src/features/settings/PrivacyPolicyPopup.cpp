#include "features/settings/PrivacyPolicyPopup.h"

#include "runtime/display/SlicedImages.h"
#include "services/GameConfig.h"
#include "services/player/User.h"
#include "ui/FLTextField.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

const PopupClasses::Entry ENTRY{PrivacyPolicyPopup::NAME, [](const PopupContext& context) {
                                    return rt::make<PrivacyPolicyPopup>(context.onConfirm);
                                }};

constexpr rt::Size LINK{250, 80};
constexpr float LINK_GAP = 50;
constexpr float LINK_SCALE = 0.83f;  // makes both links together as wide as the box behind the text
constexpr float ROOM_FOR_LINKS = 92;

}  // namespace

std::string PrivacyPolicyPopup::PPURL() {
    return Singleton::gameConfig().descriptor["privacyUrl"].toString();
}

std::string PrivacyPolicyPopup::TOSURL() {
    return Singleton::gameConfig().descriptor["termsUrl"].toString();
}

PrivacyPolicyPopup::PrivacyPolicyPopup(rt::Action exitCallback, BackKey backKey, Modality modality)
    : UIBuilderPopup(NAME, "generic_popup", backKey, modality) {
    setExitCallback(std::move(exitCallback));
}

void PrivacyPolicyPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("header", _header);
    b.need("body", _body);
    b.need("okButton", _okButton);
    b.need("buttonText", _buttonText);
}

void PrivacyPolicyPopup::init() {
    UIBuilderPopup::init();
    _header->setText(localized("welcome"));
    _body->setText(localized("privacy_policy_body"));
    _buttonText->setText(localized("accept"));

    const rt::Point between = _okButton->position() - rt::Point{0, 20};
    const rt::Point aside{(LINK.width + LINK_GAP) * LINK_SCALE / 2, 0};
    makeRoomForLinks();
    tap(&addLink("ppButton", "privacy_policy", between - aside),
        [] { Singleton::openPage(PPURL(), Singleton::Offline::OpenAnyway); });
    tap(&addLink("tosButton", "terms_of_service", between + aside),
        [] { Singleton::openPage(TOSURL(), Singleton::Offline::OpenAnyway); });
    tap(_okButton, [this] {
        Singleton::user().acceptPrivacyPolicy();
        closePopUp(nullptr, [](BaseUIBuilderPopup& popup) { return NoTween(popup); });
    });
}

void PrivacyPolicyPopup::makeRoomForLinks() {
    _okButton->setY(_okButton->y() + ROOM_FOR_LINKS);
    rt::DisplayObject* panel = _sprite->find("panel");
    if (!panel) return;
    const float top = panel->bounds().y;
    panel->setHeight(panel->height() + ROOM_FOR_LINKS);
    panel->setY(panel->y() + top - panel->bounds().y);
}

ContainerButton& PrivacyPolicyPopup::addLink(std::string_view name, std::string_view labelKey,
                                             rt::Point middle) {
    auto& link = _okButton->parent()->add<ContainerButton>();
    link.setName(name);
    link.setPosition(middle);
    link.setScale(LINK_SCALE);

    auto& face = link.add<rt::ThreeSlice>(texture("button_positive_scale3"));
    face.setBox(LINK);
    face.alignPivot();
    auto& label = link.add<FLTextField>(LINK.width - 44, LINK.height - 40, localized(labelKey),
                                        rt::TextFormat{.font = "contemp_stroke_86",
                                                       .size = 40,
                                                       .outlines = {{.color = 0x14296e, .width = 4}}});
    label.setWordWrap(false);
    label.setAutoScale(true);
    label.alignPivot();
    label.setPosition(0, -5);
    return link;
}

}  // namespace game
