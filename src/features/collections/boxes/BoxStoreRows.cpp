#include "features/collections/boxes/BoxStoreRows.h"

#include "data/StringUtil.h"
#include "features/collections/CollectionsConfigVO.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxShelves.h"
#include "features/collections/boxes/PrizeCycle.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardRows.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Touch.h"
#include "services/bus/BoardNotifications.h"
#include "services/player/User.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {
namespace {

constexpr std::string_view COOLDOWN = "store_row_cooldown";
constexpr float TILE_SCALE = 0.65f;

std::string_view variantOf(const BoxStoreItemVO& box) {
    if (BoxOpening::isCoolingDown(box)) return COOLDOWN;
    if (box.awaitsFreeBox() || box.timer != 0) return box.purchase_limit != 0 ? "store_row0" : "store_row2";
    return box.purchase_limit != 0 ? "store_row1" : "store_row3";
}

template <class Row> rt::Ref<BoxStoreSuper> filledRow(const BoxStoreItemVO& box) {
    const auto row = rt::make<Row>();
    row->setName(box.currentBoxId());
    row->init(box);
    return row;
}

}  // namespace

// ---- mixed prizes ----

rt::Container& BoxStoreItem::chooseVariant() {
    auto& chosen = part<rt::Container>(*_sprite, variantOf(_boxData));
    for (const auto& variant : std::vector(_sprite->children()))
        if (variant->name().starts_with("store_row") && variant.get() != &chosen) variant->dispose();
    return chosen;
}

void BoxStoreItem::init(const BoxStoreItemVO& box) {
    BoxStoreSuper::init(box);
    rt::Container& row = chooseVariant();
    if (auto* timer = row.find<rt::Container>("timer"))
        startTimer(part<rt::TextField>(*timer, TEXT),
                   box.awaitsFreeBox() ? box.nextFreeAt() : box.timerEnd());
    part<rt::TextField>(row, "box_title").setText(localized(box.game_store_name));
    showBanner(row);
    showBoxesLeft(row);
    _prizes = rt::make<PrizeCycle>(part<rt::Container>(row, "component_list_row"), box.currentBoxId());

    auto& picture = part<rt::Image>(row, "component_box");
    RewardElement::showIcon(picture, box.box_asset);
    if (box.promo_tag == NEW_TAG) {
        auto& sparkles = row.add<ParticleField>();
        sparkles.run(ParticleField::POPUP);
        Singleton::particleEffects().activatePresetEffects(sparkles, picture.position(),
                                                           {"gameStoreChest_particles"});
    }
    if (row.name() == COOLDOWN) return;

    on(picture, rt::TOUCH, [this](const rt::Touch& touch) {
        if (checkTouch(touch)) onPurchase();
    });
    auto* button = row.find<rt::Container>("purchase_button");
    if (!button) return;
    tap(button, [this] { onPurchase(); });
    if (rt::DisplayObject* advert = button->find("ads_icon")) advert->setVisible(false);
    showPrice(*button, TEXT);
    if (!box.isFreeNow() && !Singleton::tutorialManager().started()) return;
    part<rt::TextField>(*button, TEXT).setText(localized("box_free"));
    RewardElement::showIcon(part<rt::Image>(*button, "hud_coin_icon"), "icon_gift");
}

void BoxStoreItem::onPurchase() {
    bus().send(BOX_PURCHASE_CLICKED, _boxData);
    if (Singleton::tutorialManager().started()) bus().send(NotificationType::TAP);
}

// ---- components ----

void BoxStoreRow::bind(rt::Binder& b) {
    BoxStoreSuper::bind(b);
    b.need("boxImage", _boxImage);
    b.need("titleText", _titleText);
    b.need("descriptionText", _descriptionText);
    b.need("rewardsScroller", _rewardsScroller);
    b.need("button", _button);
    b.need("buttonText", _buttonText);
    b.need("currencyImage", _currencyImage);
    b.need("uniqueRewardImage", _uniqueRewardImage);
    b.need("noDuplicatesBadge", _noDuplicatesBadge);
    b.maybe("bannerImage", _bannerImage);
    b.maybe("bannerText", _bannerText);
}

void BoxStoreRow::init(const BoxStoreItemVO& box) {
    BoxStoreSuper::init(box);
    _boxImage->setVisible(!box.box_asset.empty());
    if (_boxImage->visible()) RewardElement::showIcon(*_boxImage, box.box_asset);
    _titleText->setText(localized(box.game_store_name));
    _descriptionText->setText(contentsOf(box));
    if (_bannerText && _bannerImage) {
        _bannerText->setVisible(!box.promo_tag.empty());
        _bannerImage->setVisible(_bannerText->visible());
        if (_bannerText->visible()) _bannerText->setText(localized(box.promo_tag));
        if (!box.promo_tag_asset.empty())
            _bannerImage->setTexture(texture(box.promo_tag_asset), rt::Image::Fit::KeepSize);
    }
    if (box.price != 0 && !box.isFreeNow()) _buttonText->setText(std::to_string(box.price));
    if (!box.currency_asset.empty())
        RewardElement::showIcon(*_currencyImage, box.isFreeNow() ? "icon_gift" : box.currency_asset);
    showContents();
    tap(_button, [this] { bus().send(BOX_PURCHASE_CLICKED, _boxData); });
}

void BoxStoreRow::showContents() {
    const Rewards prizes = likeliestFirst(BoxOpening::tableOf(_boxData.currentBoxId()));
    const bool isUnique = _boxData.isUnique() && !prizes.empty();
    _uniqueRewardImage->setVisible(isUnique);
    _noDuplicatesBadge->setVisible(isUnique);
    if (isUnique) {
        RewardElement::showIcon(*_uniqueRewardImage, prizes.front().asset);
        return _descriptionText->setText(
            rt::StringUtil::replace(localized("mbox-unique-contains"), prizes.front().wholeAmount()));
    }
    using enum RewardStoreElement::Chances;
    _rewardsScroller->setOptions({.horizontal = false, .vertical = false, .scrollBar = false});
    for (const RewardDef& prize : prizes)
        _rewardsScroller->content()
            .add<RewardStoreElement>(prize, prizes.size() > 1 && &prize == &prizes.front() ? High : Usual)
            .setScale(TILE_SCALE);
}

// ---- which row a box gets ----

rt::Ref<BoxStoreSuper> BoxStoreItemRenderer::rowFor(const BoxStoreItemVO& box) {
    if (box.isUnique() || BoxOpening::holdsOnlyComponents(BoxOpening::tableOf(box.currentBoxId())))
        return filledRow<BoxStoreRow>(box);
    return filledRow<BoxStoreItem>(box);
}

rt::Ref<BoxStoreSuper> BoxStoreItemRenderer::tutorialRow() {
    const std::optional<BoxStoreItemVO> gift = BoxShelves::unopenedGift();
    if (!gift) return nullptr;
    const auto row = filledRow<BoxStoreItem>(*gift);
    row->setName("tutorialBox");
    return row;
}

}  // namespace game
