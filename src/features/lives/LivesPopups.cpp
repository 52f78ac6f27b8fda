#include "features/lives/LivesPopups.h"

#include "features/lives/ClaimLivesPopup.h"
#include "features/lives/InfiniteLivesPopup.h"
#include "features/lives/MoreLivesPopup.h"
#include "features/lives/OutOfLivesPopUp.h"
#include "features/social/identity/SIWAManager.h"
#include "features/store/StoreManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"
#include "services/ServicesManager.h"
#include "services/player/LifeManager.h"
#include "services/sound/SoundIds.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

std::string forThisAccount(std::string layoutName) {
    return Singleton::siwaManager().isAppleConnected() ? layoutName + "_siwa" : layoutName;
}

std::string minutesAndSeconds(int seconds) {
    return std::to_string(seconds / 60) + ":" + std::to_string(100 + seconds % 60).substr(1);
}

bool areFull() {
    return LifeStoreObject::getAmountToMax() == 0;
}

// `subject` is the popup's origin, and `onConfirm` runs as soon as the player has a heart.
rt::Ref<BaseUIBuilderPopup> makeOutOfLives(const PopupContext& context) {
    const std::string_view origin = context.subject.empty() ? OutOfLivesPopUp::EVENT : context.subject;
    return context.onConfirm ? rt::make<OutOfLivesPopUp>(origin, context.onConfirm)
                             : rt::make<OutOfLivesPopUp>(origin);
}

const PopupClasses::Entry ENTRIES[] = {
    {MoreLivesPopup::NAME, [](const PopupContext&) { return rt::make<MoreLivesPopup>(areFull()); }},
    {OutOfLivesPopUp::NAME, makeOutOfLives},
    {InfiniteLivesPopup::NAME, [](const PopupContext&) { return rt::make<InfiniteLivesPopup>(); }},
};

}  // namespace

void openLivesPopup() {
    LifeManager& hearts = Singleton::lifeManager();
    if (hearts.infiniteActive()) return rt::make<InfiniteLivesPopup>()->displayPopUp();
    if (hearts.numLife() == 0) return rt::make<OutOfLivesPopUp>(OutOfLivesPopUp::BUTTON)->displayPopUp();
    rt::make<MoreLivesPopup>(areFull())->displayPopUp();
}

LivesShopPopup::LivesShopPopup(rt::Name popupName, std::string layoutName)
    : UIBuilderPopup(popupName, forThisAccount(std::move(layoutName)), BackKey::Closes) {
    _kind = Kind::Lives;
}

void LivesShopPopup::init() {
    UIBuilderPopup::init();
    showHearts();
    _listening.on(Singleton::lifeManager(), LifeManager::CHANGE, [this] { showHearts(); });
}

void LivesShopPopup::showHearts() {
    LifeManager& hearts = Singleton::lifeManager();
    if (auto* row = _sprite->find<rt::Container>("hearts")) {
        for (int i = 0; i < row->numChildren(); ++i) row->childAt(i).setVisible(i < hearts.numLife());
    }
    if (auto* wait = _sprite->find<rt::TextField>("nextHeartTime")) {
        wait->setText(areFull() ? localized("full") : minutesAndSeconds(std::max(hearts.timeToSpawn(), 0)));
        part<rt::TextField>(*_sprite, "nextHeartLabel")
            .setText(localized(areFull() ? "lives_all_here" : "lives_next_in"));
    }
}

rt::Ref<rt::DisplayObject> LivesShopPopup::OverlayFactoryWithAlpha() {
    return makeOverlay(0.9f);
}

AbstractStoreObject LivesShopPopup::refill() {
    AbstractStoreObject item = Singleton::storeManager().life().value_or(LifeStoreObject());
    item.amount = LifeStoreObject::getAmountToMax();
    item.costOverride = item.price_per_unit;
    return item;
}

void LivesShopPopup::pointAtTheRefill() {
    constexpr double BEAT = 0.12;
    if (!_refillButton || _isBusy || isClosing()) return;
    rt::Timeline& heartbeat = timeline();
    for (int beats = 0; beats < 2; ++beats) {
        heartbeat.append(*_refillButton, BEAT).scale(1.15f);
        heartbeat.append(*_refillButton, BEAT).scale(1);
    }
}

void LivesShopPopup::flyHeart(int hearts, const rt::DisplayObject& buttonHeart, rt::Action closed) {
    setTouchable(false);
    _topBar.ignoreTaps();
    _backKey = BackKey::Ignored;
    playSound(SoundIds::SOUND_MORE_LIVES_PURCHASED);

    const rt::Rect from = buttonHeart.globalBounds();
    auto& heart = rt::PopupLayer::current().add<ClaimLivesPopup>(hearts, std::move(closed), *this);
    heart.setPosition(from.center());
    heart.setScale(from.width / ClaimLivesPopup::HEART_WIDTH);
    _topBar.showHearts(Singleton::lifeManager().numLife() - hearts);
    heart.animate(rt::Rect::of(rt::runtime().stage().size()).center(),
                  guarded([this] { _topBar.showHearts(Singleton::lifeManager().numLife()); }));
}

void LivesShopPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    _listening.end();
    _topBar.remove();
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

}  // namespace game
