#include "features/heist/popups/HeistSeasonPopup.h"

#include "features/heist/HeistManager.h"
#include "features/heist/popups/HeistIntroPopup.h"
#include "features/rewards/RewardElement.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

const PopupClasses::Entry SEASON{HeistSeasonPopup::NAME,
                                 [](const PopupContext&) { return rt::make<HeistSeasonPopup>(); }};

const PopupClasses::Entry MOMENT{
    HeistSpecialMomentsPopup::NAME, [](const PopupContext&) {
        const auto moment = Singleton::heistManager().specialMoments().getActiveSpecialMoment();
        const auto popup = rt::make<HeistSpecialMomentsPopup>(moment.value_or(HeistSpecialMoment()));
        popup->onHeistCallback = [] { Singleton::heistManager().showEntrance(); };
        return popup;
    }};

}  // namespace

HeistSeasonPopup::HeistSeasonPopup()
    : UIBuilderPopup(NAME, "heist_season", BackKey::Closes), _heist(Singleton::heistManager()) {}

void HeistSeasonPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("rewards", _rewards);
    b.need("description", _description);
    b.need("seasonText", _seasonText);
    b.need("playButton", _playButton);
    b.need("closeButton", _closeButton);
}

void HeistSeasonPopup::init() {
    UIBuilderPopup::init();
    Singleton::user().setFeatureData("Heist", "lastHeistSeasonCoverViewed", _heist.currentEventIndex());
    _description->setText(localized(_heist.heistConfigVO()->seasonalDescriptionKey));
    const std::string name = _heist.getSeasonalKey();
    _seasonText->setVisible(!name.empty());
    if (!name.empty()) _seasonText->setText(localized(name));
    showRewards();

    tap(_closeButton, [this] { closePopUp(); });
    tap(_playButton, [this] {
        FLPopUpManager::clearQueue();
        rt::make<HeistIntroPopup>()->insertFirstInQueue();
        closePopUp();
    });
}

void HeistSeasonPopup::showRewards() {
    const rt::Value known = BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG);
    const auto featured = _heist.getCurrentEventFeaturedRewards();
    std::size_t shown = 0;
    for (const auto& slot : _rewards->children()) {
        slot->setVisible(shown < featured.size());
        if (!slot->visible()) continue;
        const std::string& id = featured[shown++];
        const std::string asset = known[id]["asset"].toString(id);
        if (const auto image = slot.as<rt::Image>()) RewardElement::showIcon(*image, asset);
    }
}

void HeistSeasonPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (!isClosing())
        for (const std::string& set : _heist.getCurrentEventFeaturedComponentRewards())
            Singleton::assetLoader().unloadCollectible(set);
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

// ---- a special moment ----

void HeistSpecialMomentsPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("specialText", _specialText);
    b.need("specialTextDescription", _specialTextDescription);
    b.need("button", _button);
    b.need("closeBtn", _closeBtn);
}

void HeistSpecialMomentsPopup::init() {
    UIBuilderPopup::init();
    if (!_moment.specialMomentText.empty()) _specialText->setText(localized(_moment.specialMomentText));
    if (!_moment.specialMomentDescriptionText.empty())
        _specialTextDescription->setText(localized(_moment.specialMomentDescriptionText));
    tap(_closeBtn, [this] { closePopUp(); });
    tap(_button, [this] {
        FLPopUpManager::clearQueue();
        closeThen(std::move(onHeistCallback));
    });
}

}  // namespace game
