#include "features/collections/rows/CollectibleRowActive.h"

#include "features/collections/CollectibleManager.h"
#include "features/rewards/RewardPopup.h"
#include "features/rewards/Rewards.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/gs/GS.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {

constexpr std::string_view COLLECTIBLE = Rewarder::SRC_COLLECTIBLE;

void CollectibleRowActive::bind(rt::Binder& b) {
    CollectibleRowBase::bind(b);
    b.need("infoBtn", _infoBtn);
    b.need("craftBtn", _craftBtn);
    b.need("madeRosette", _madeRosette);
    b.need("actionTF", _actionTF);
}

void CollectibleRowActive::build() {
    CollectibleRowBase::build();
    tap(_infoBtn, [this] { flip(); });
    tap(_craftBtn, [this] { craft(); });
    for (std::size_t i = 0; i < SLOTS; ++i) tap(_slots[i].container, [this, i] { toggleHelp(i); });
    setTouchable(_use == Use::InAList);
}

void CollectibleRowActive::init(std::string_view collectibleId) {
    CollectibleRowBase::init(collectibleId);
    const auto held = std::ranges::count_if(_comps, [this](const ComponentDef& component) {
        return CollectibleManager::hasComponent(component) && hasComeOut(component);
    });
    const bool isReady = held == std::ssize(_comps);
    const bool isMade = CollectibleManager::isMade(collectibleId), isListed = _use == Use::InAList;
    setColourful(isReady);
    _collectible->setAlpha(isReady ? 1 : 0.5f);
    for (const Slot& slot : _slots) slot.picture->setAlpha(_collectible->alpha());

    _craftBtn->setVisible(isListed && isReady && !isMade &&
                          Singleton::sessionFlags().minimapCurrentFlow.empty());
    _infoBtn->setVisible(isListed && !_craftBtn->visible());
    _madeRosette->setVisible(isListed && isReady && isMade);
    _actionTF->setVisible(!_craftBtn->visible() && !_madeRosette->visible());
    _actionTF->setText(std::to_string(held) + " / " + std::to_string(_comps.size()));
}

void CollectibleRowActive::toggleHelp(std::size_t tapped) {
    if (!_slots[tapped].rarityFrame->visible()) return;
    for (std::size_t i = 0; i < SLOTS; ++i)
        _slots[i].help->setVisible(i == tapped && !_slots[i].help->visible());
}

void CollectibleRowActive::craft() {
    Singleton::gs().saveSoon();
    if (!Singleton::collectibleManager().claimCollectible(_collectibleDef.collectible_id)) return;
    trackClick("collectible_crafted");
    TrackingManager& tracking = Singleton::trackingManager();
    tracking.collectionsBonus(_collectibleDef.collectible_id, 1, COLLECTIBLE, COLLECTIBLE);
    const Rewards granted =
        Singleton::rewardGeneralSystem().claimRewards(_collectibleDef.rewards, COLLECTIBLE);
    for (const ComponentDef& component : _comps) tracking.gamePowerup("component", component.component_id);
    celebrate(granted);

    bus().send(NotificationType::REFRESH_COLLECTIONS);
    const TutorialManager& tutorial = Singleton::tutorialManager();
    if (tutorial.started() && tutorial.getNumericId() > 0) bus().send(NotificationType::FTUE_COMPLETE);
}

void CollectibleRowActive::celebrate(const Rewards& granted) const {
    playSound("hm_sfx_collectible_made");
    Singleton::rewardGeneralSystem().showPopup(granted);
    rt::make<RewardPopup>(RewardDef{std::string(COLLECTIBLE), _collectibleDef.collectible_name,
                                    _collectibleDef.collectible_id, 1})
        ->pushToQueue();
    const BaseUIBuilderPopup* onTop = FLPopUpManager::getCurrentPopUp();
    if (onTop && onTop->getPopupName() == "BottomHUDPopup") FLPopUpManager::forceDisplayNextPopup();
}

double CollectibleRowActive::animateUnlock(std::string_view componentId) {
    const auto index =
        std::size_t(std::ranges::find(_comps, componentId, &ComponentDef::component_id) - _comps.begin());
    if (index < std::min(SLOTS, _comps.size())) {
        rt::Image& picture = *_slots[index].picture;
        picture.setVisible(true);
        tween(picture, 0.7)
            .scale(picture.scale() * 1.5f)
            .alpha(1)
            .ease(rt::ease::back(rt::Ease::Mode::InOut, 5));
    }
    return 1;
}

}  // namespace game
