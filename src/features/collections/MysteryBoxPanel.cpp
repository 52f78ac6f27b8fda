#include "features/collections/MysteryBoxPanel.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxShelves.h"
#include "features/collections/boxes/BoxStoreConfirmation.h"
#include "features/collections/boxes/BoxStoreRows.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"
#include "ui/developer/Shortcuts.h"
#include "ui/popups/NamedPopups.h"

namespace game {

void MysteryBoxPanel::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("storeList", _storeList);
    b.need("allFound", _allFound);
    b.need("confirmationBounds", _confirmationBounds);
    b.need("duplicates", _duplicates);
    b.need("meterTF", _meterTF);
    b.need("meterCaption", _meterCaption);
    b.need("duplicateMeterBar", _duplicateMeterBar);
    b.need("duplicateReward", _duplicateReward);
}

void MysteryBoxPanel::build() {
    UIBuilderUIElement::build();
    Singleton::serverTimeManager().pollServerTime(ServerTimeManager::Limit::Ignore);
    Shortcuts::add(scope(), "^u", [] { Singleton::user().addCurrency(10, "uranium", User::Source::Earned); });
    Shortcuts::add(scope(), "^b", [] { NamedPopups::display("DebugCollectionStorePopup"); });

    const rt::Rect room = _confirmationBounds->bounds();
    _confirmation = &_sprite->add<BoxStoreConfirmation>();
    _confirmation->setScale(room.height / _confirmation->height());
    _confirmation->setPosition(room.center().x - _confirmation->width() / 2, room.y);

    const RewardDef bonus = BoxOpening::tableOf(BoxOpening::DUPLICATE_BOX).loot.get("loot_0");
    if (bonus.name == "uranium") _duplicateReward->setTexture(texture(bonus.asset), rt::Image::Fit::KeepSize);
    _barWidth = _duplicateMeterBar->width();
    listen();
    refreshStore();
}

void MysteryBoxPanel::listen() {
    using namespace NotificationType;
    on(bus(), BoxStoreSuper::BOX_PURCHASE_CLICKED, [this](const BoxStoreItemVO& box) { confirm(box); });
    on(bus(), BoxStoreSuper::BOX_TIMER_EXPIRED, [this] { refreshSoon(); });
    on(bus(), TUTORIAL_SKIP, [this] { refreshSoon(); });
    on(bus(), TUTORIAL_COMPLETE, [this] { refreshSoon(); });
    on(bus(), SUBSCRIPTION_STATE_CHANGED, [this] { refreshSoon(); });
    on(bus(), CURRENCY_UPDATED, [this] {
        showMeter();
        if (confirmationShowing()) _confirmation->reInit();
    });
}

bool MysteryBoxPanel::confirmationShowing() const {
    return visible() && _confirmation->visible();
}

void MysteryBoxPanel::showHud() {
    _confirmation->hide();
}

// Refreshes on the next frame, because the call may come from a row that the refresh replaces.
void MysteryBoxPanel::refreshSoon() {
    _refreshing.end();
    _refreshing.after(0, [this] { refreshStore(); });
}

void MysteryBoxPanel::refreshStore() {
    _refreshing.end();
    _confirmation->hide();
    const bool ownsAll = Singleton::collectibleManager().ownsAllComponents();
    _duplicates->setVisible(!ownsAll);  // a player who owns everything gets no duplicates
    _storeList->setVisible(true);
    showMeter();

    const bool isTeaching = Singleton::tutorialManager().started();
    _storeList->setOptions({.horizontal = false, .vertical = !isTeaching, .scrollBar = false});
    rt::Group& rows = _storeList->content();
    rows.removeChildren();
    if (const auto row = isTeaching ? BoxStoreItemRenderer::tutorialRow() : nullptr) rows.addChild(row);
    for (const BoxStoreItemVO& box : BoxShelves::onOffer()) rows.addChild(BoxStoreItemRenderer::rowFor(box));
    _allFound->setVisible(ownsAll && rows.numChildren() == 0);
    _storeList->validate();  // a tutorial is about to point at a row
    rows.validate();
}

void MysteryBoxPanel::showMeter() {
    const CollectibleManager& collections = Singleton::collectibleManager();
    const bool hasAll = collections.getUnownedComps(CollectibleManager::COMP_RARITY_EPIC).empty();
    _meterCaption->setText(localized(hasAll ? "box_meter_caption_gems" : "box_meter_caption"));
    const int full = collections.tuning().DUPLICATE_METER_MAX;
    const int points = std::clamp(Singleton::user().collectionDuplicateMeter(), 0, full);
    _meterTF->setText(std::to_string(points) + "/" + std::to_string(full));
    _duplicateMeterBar->setVisible(points > 0);
    _duplicateMeterBar->setWidth(_barWidth * float(std::max(points, 1)) / float(full));
}

void MysteryBoxPanel::confirm(const BoxStoreItemVO& box) {
    _refreshing.end();
    _confirmation->init(box);
    tween(*_confirmation, 0.2).from(rt::Property::Alpha, 0).alpha(1);
    _storeList->content().removeChildren();
    _storeList->setVisible(false);
    _allFound->setVisible(false);
    _duplicates->setVisible(false);
    bus().send(NotificationType::STORE_BACK_BUTTON);
}

}  // namespace game
