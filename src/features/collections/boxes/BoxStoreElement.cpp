// The card of a box in the store. A tap buys the box at once, without the confirmation that the list of boxes
// shows. A full duplicate meter does not open its bonus box here.
#include "data/StringUtil.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxRewardSequence.h"
#include "features/collections/boxes/BoxShelves.h"
#include "features/collections/boxes/BoxStoreSuper.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/Rewarder.h"
#include "features/store/rows/StoreUIBuilderUIElement.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/Group.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/texts/TimeFormat.h"
#include "ui/ContainerButton.h"

namespace game {
namespace {

class BoxStoreElement : public StoreUIBuilderUIElement {
public:
    explicit BoxStoreElement(BoxStoreItemVO box)
        : StoreUIBuilderUIElement("BoxStoreElement", "uranium_store_boxes"), _box(std::move(box)) {}

    void setButtonsEnabled(bool enabled) override { _purchaseButton->setEnabled(enabled); }

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showTerms();
    void countDown();
    void showRewards();
    void showCyclingRewards();
    void hideCyclingRewards();
    void onPurchase() const;

    BoxStoreItemVO _box;
    Rewards _rewards;
    std::size_t _cycleIndex = 0;
    ContainerButton* _purchaseButton = nullptr;
    BoxOpening::Offer _offer = BoxOpening::Offer::ForItsPrice;
    rt::DisplayObject *_limitedBadge = nullptr, *_priceContainer = nullptr, *_waiting = nullptr,
                      *_commonComponentContainer = nullptr, *_uncommonComponentContainer = nullptr,
                      *_rareComponentContainer = nullptr;
    rt::TextField *_title = nullptr, *_price = nullptr, *_body = nullptr, *_remainText = nullptr,
                  *_freeText = nullptr;
    rt::Image *_image = nullptr, *_icon = nullptr;
    rt::Group* _layoutGroup = nullptr;
    rt::Scope _countdown{*this};
};

void BoxStoreElement::bind(rt::Binder& b) {
    StoreUIBuilderUIElement::bind(b);
    b.need("purchaseButton", _purchaseButton);
    b.need("limitedBadge", _limitedBadge);
    b.need("priceContainer", _priceContainer);
    b.need("waiting", _waiting);
    b.need("commonComponentContainer", _commonComponentContainer);
    b.need("uncommonComponentContainer", _uncommonComponentContainer);
    b.need("rareComponentContainer", _rareComponentContainer);
    b.need("title", _title);
    b.need("price", _price);
    b.need("body", _body);
    b.need("remainText", _remainText);
    b.need("freeText", _freeText);
    b.need("image", _image);
    b.need("icon", _icon);
    b.need("layoutGroup", _layoutGroup);
}

void BoxStoreElement::build() {
    StoreUIBuilderUIElement::build();
    _sprite->setName(_box.currentBoxId());
    _title->setText(localized(_box.game_store_name));
    _price->setText(std::to_string(_box.price));
    RewardElement::showIcon(*_icon, _box.currency_asset);
    RewardElement::showIcon(*_image, _box.box_asset);
    showTerms();
    showRewards();
    tap(_purchaseButton, [this] { onPurchase(); });
}

void BoxStoreElement::showTerms() {
    const bool waits = _box.awaitsFreeBox();
    _priceContainer->setVisible(!waits);
    _purchaseButton->setTouchable(!waits);
    _waiting->setVisible(waits);
    _offer = BoxOpening::offerOf(_box);
    if (_offer == BoxOpening::Offer::Gift) {
        _price->setText(localized("box_free"));
        RewardElement::showIcon(*_icon, "icon_gift");
    }
    _limitedBadge->setVisible(!waits && _box.timer != 0);
    _remainText->setVisible(!waits && _box.timer == 0 && _box.purchase_limit != 0);
    _remainText->setText(rt::StringUtil::replace(localized("ig_store_boxesleft"), _box.boxesLeft()));
    _body->setVisible(!_remainText->visible() && !_box.game_store_desc.empty());
    if (!waits) return;
    _countdown.everyMs(1000, [this] { countDown(); });
    _countdown.on(bus(), NotificationType::ACTIVATE, [this] { countDown(); });
    countDown();
}

void BoxStoreElement::countDown() {
    _freeText->setText(TimeFormat::formatTimeAbvSimplified(double(_box.nextFreeAt() - _box.now()) / 1000));
    if (_box.awaitsFreeBox()) return;
    _countdown.end();
    bus().send(NotificationType::STORE_TIMED_ITEM_STATE_CHANGE);
}

void BoxStoreElement::showRewards() {
    const LootTable table = BoxOpening::tableOf(_box.currentBoxId());
    for (const auto& [key, row] : table.loot) {
        _rewards.push_back(row);
        if (row.asset.empty()) _rewards.back().asset = "reward_mystery";
    }
    const RewardDef first = table.loot.get("loot_0");
    _commonComponentContainer->setVisible(first.type == Rewarder::REWARD_R_COMP_COMMON);
    _uncommonComponentContainer->setVisible(first.type == Rewarder::REWARD_R_COMP_UNCOMMON);
    _rareComponentContainer->setVisible(first.type == Rewarder::REWARD_R_COMP_RARE);
    if (_body->visible())
        _body->setText(rt::StringUtil::replace(localized(_box.game_store_desc), first.wholeAmount()));
    showCyclingRewards();
}

void BoxStoreElement::showCyclingRewards() {
    const std::size_t pageSize = _body->visible() ? 3 : 6, first = _cycleIndex * pageSize;
    _layoutGroup->removeChildren();
    for (std::size_t i = first; i < std::min(first + pageSize, _rewards.size()); ++i) {
        auto& preview = _layoutGroup->add<RewardElement>(_rewards[i], "store_item_element");
        preview.scaleToWidth(_layoutGroup->box().width * 0.9f / 3);
        preview.activateLightRotation();
    }
    if (_rewards.size() <= pageSize) return;
    _cycleIndex = first + pageSize < _rewards.size() ? _cycleIndex + 1 : 0;
    tween(*_layoutGroup, 1).alpha(1).then([this] { hideCyclingRewards(); });
}

void BoxStoreElement::hideCyclingRewards() {
    tween(*_layoutGroup, 1).alpha(0).ease(rt::ease::Linear).delay(1.25).then([this] {
        showCyclingRewards();
    });
}

// The callback copies the box, as the store may rebuild its cards while the player buys more gems.
void BoxStoreElement::onPurchase() const {
    const auto show = [box = _box](const Rewards& prizes) {
        BoxRewardSequence::show(box, prizes, BoxRewardSequence::DuplicateBoxes::Kept);
        bus().send(BoxStoreSuper::BOX_TIMER_EXPIRED);
        bus().send(NotificationType::STORE_TIMED_ITEM_STATE_CHANGE);
    };
    BoxOpening::buy(_box, show, _offer);
}

const GuestRows::Entry ENTRY{StoreShelf::BOX, [](const StoreShelf& shelf) {
                                 return rt::make<BoxStoreElement>(
                                     rt::readRecord<BoxStoreItemVO>(shelf.entry));
                             }};

}  // namespace

std::optional<BoxPlace> placeOfBox(const rt::Value& entry) {
    const auto box = rt::readRecord<BoxStoreItemVO>(entry);
    if (!BoxShelves::dataFilter(box)) return std::nullopt;
    return BoxPlace{box.awaitsFreeBox() && box.price == 0, box.store_position};
}

}  // namespace game
