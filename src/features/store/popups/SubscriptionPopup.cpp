#include "features/store/popups/SubscriptionPopup.h"

#include "features/store/SubscriptionManager.h"
#include "services/texts/TextManager.h"

namespace game {

static constexpr std::size_t LIGHTS = 7, LIGHTS_APART = 3;
static constexpr double LIGHT_STEP_SECONDS = 0.25;
static constexpr float LIGHT_SIZE = 64;

void SubscriptionPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    for (std::size_t i = 0; i < _prizes.size(); ++i) b.need("prize" + std::to_string(i), _prizes[i]);
    b.need("containerTruck", _containerTruck);
    b.need("containerVipBox", _containerVipBox);
    b.need("containerMoreLives", _containerMoreLives);
    b.need("containerFasterLives", _containerFasterLives);
    b.need("headerFrame", _headerFrame);
    b.need("heartTextAmount", _heartTextAmount);
    b.need("heartTextAmountFaster", _heartTextAmountFaster);
    b.need("preHeartTextAmountFaster", _preHeartTextAmountFaster);
    b.need("livesTextAmount", _livesTextAmount);
    b.need("fasterRateAmount", _fasterRateAmount);
    b.need("btn_close", _btn_close);
    b.need("continueButton", _continueButton);
}

void SubscriptionPopup::init() {
    UIBuilderPopup::init();
    for (rt::Container* panel :
         {_containerTruck, _containerVipBox, _containerMoreLives, _containerFasterLives})
        panel->setVisible(false);
    for (std::size_t slot = 0; slot < _prizes.size(); ++slot) {
        _prizes[slot]->setVisible(slot < _item.objects.size());
        rt::Container* panel = _prizes[slot]->visible() ? panelFor(_item.objects[slot]) : nullptr;
        if (!panel) continue;
        _prizes[slot]->addChild(*panel);
        panel->setVisible(true);
    }
    runLights();
    for (ContainerButton* button : {_btn_close, _continueButton}) tap(button, [this] { closePopUp(); });
}

rt::Container* SubscriptionPopup::panelFor(const AbstractStoreObject::Content& perk) {
    using namespace SubscriptionType;
    TextManager& texts = Singleton::textManager();
    if (perk.type == TRUCK_VIP) return _containerTruck;
    if (perk.type == MYSTERY_BOX_VIP) return _containerVipBox;
    if (perk.type == LIVES_RENEWAL_TIMER) {
        if (perk.amount != 0)
            _fasterRateAmount->setText(
                texts.getText("vip_faster", rt::numberToText(std::round(perk.amount * 100)) + "%"));
        return _containerFasterLives;
    }
    if (perk.type != EXTEND_LIVES_CAP) return nullptr;
    if (perk.amount != 0) {
        _heartTextAmount->setText(rt::numberToText(perk.amount));
        _heartTextAmountFaster->setText(rt::numberToText(perk.amount));
        _preHeartTextAmountFaster->setText(rt::numberToText(perk.amount - 1));
        _livesTextAmount->setText(texts.getText("vip_lives", perk.amount));
    }
    return _containerMoreLives;
}

void SubscriptionPopup::runLights() {
    std::vector<rt::Point> bulbs;
    for (const auto& child : _headerFrame->children())
        if (child->name() == "placeHolder") bulbs.push_back(child->bounds().center());
    if (bulbs.empty()) return;

    for (std::size_t i = 0; i < LIGHTS; ++i) {
        auto& light = _headerFrame->add<rt::Image>(texture("vip_background_glow"));
        light.setBox({LIGHT_SIZE, LIGHT_SIZE});
        light.alignPivot();
        light.setBlendMode(rt::BlendMode::Add);
        auto step = [part = &light, bulbs, bulb = LIGHTS_APART * i]() mutable {
            part->setPosition(bulbs[bulb++ % bulbs.size()]);
        };
        step();
        every(LIGHT_STEP_SECONDS, step);
    }
}

}  // namespace game
