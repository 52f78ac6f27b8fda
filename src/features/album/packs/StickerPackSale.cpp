// The store's card for one pack, in two quantities, and the purchase that a tap starts.
#include "features/album/packs/StickerPackSale.h"

#include "features/album/StickerManager.h"
#include "features/album/book/AlbumHelpPopups.h"
#include "features/album/packs/StickerPackRewardsClaimPopup.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/Rewards.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/rows/StoreUIBuilderUIElement.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "ui/ContainerButton.h"

namespace game {
namespace {

using Row = StickerPackStoreItemVO;

void deliver(const Row& row) {
    User& user = Singleton::user();
    user.setStickerPackPurchases(row.sticker_pack_id, user.getStickerPackPurchases(row.sticker_pack_id) + 1);
    // The analytics get two reports of a sale for gems: one of the type "stickerpack" from the purchase flow,
    // and this one of the type "sticker".
    if (row.currency_type == StoreManager::URANIUM)
        Singleton::trackingManager().trackStickerPackPurchase(row.sticker_pack_id, row.price);
    const Rewards stickers = Singleton::rewardGeneralSystem().rollAndClaimStickerPackRewards(
        row.sticker_pack_id, row.quantity_rolled);
    rt::make<StickerPackRewardsClaimPopup>(row.sticker_pack_id, stickers)->insertFirstInQueue();
    bus().send(NotificationType::STORE_TIMED_ITEM_STATE_CHANGE);
    bus().send(NotificationType::STICKER_PACK_BOUGHT);
}

class StickerPackBundleElement : public StoreUIBuilderUIElement {
public:
    StickerPackBundleElement(Row single, Row multiple, const std::string& layoutSuffix)
        : StoreUIBuilderUIElement("StickerPackBundleElement", "sticker_pack_bundle" + layoutSuffix),
          _single(std::move(single)), _multiple(std::move(multiple)) {}

    void setButtonsEnabled(bool enabled) override {
        for (const char* name : {"purchaseSingleButton", "purchaseMultipleButton", "helpButton"})
            part<ContainerButton>(*_sprite, name).setEnabled(enabled);
    }

private:
    void build() override {
        StoreUIBuilderUIElement::build();
        const std::string& pack = _single.sticker_pack_id;
        _sprite->setName(pack + "_card");
        part<rt::TextField>(*_sprite, "titleText").setText(localized(pack));
        showOffer("Single", _single);
        if (_multiple.quantity_rolled > _single.quantity_rolled)
            showOffer("Multiple", _multiple);
        else
            showOnlyTheSingleOne();

        const bool keepsItsSecret = pack == Rewarder::REWARD_STICKER_PACK_MYSTERY_PACK;
        part(*_sprite, "chancesText").setVisible(!keepsItsSecret);
        for (const auto& picture : part<rt::Container>(*_sprite, "chancesImagesContainer").children())
            picture->setVisible(!keepsItsSecret && picture->name() == pack);
        if (keepsItsSecret) centreTitle();
        tap(&part(*_sprite, "helpButton"),
            [this] { rt::make<HighChancesHelpPopup>(_single.sticker_pack_id)->insertFirstInQueue(); });
    }

    void centreTitle() {
        auto& title = part<rt::TextField>(*_sprite, "titleText");
        rt::TextFormat format = title.format();
        format.hAlign = rt::HAlign::Center;
        title.setFormat(format);
        title.setX(title.x() + _sprite->localBounds().center().x - title.bounds().center().x);
    }

    void showOnlyTheSingleOne() {
        part(*_sprite, "packMultipleImage").parent()->setVisible(false);
        part(*_sprite, "packSingleImage").parent()->setX(_sprite->localBounds().center().x);
    }

    void showOffer(const std::string& which, const Row& row) {
        RewardElement::showIcon(part<rt::Image>(*_sprite, "pack" + which + "Image"), row.box_asset);
        RewardElement::showIcon(part<rt::Image>(*_sprite, "purchase" + which + "Icon"), row.currency_asset);
        part<rt::TextField>(*_sprite, "pack" + which + "Text")
            .setText(amountText(
                {.type = std::string(Rewarder::REWARD_STICKER_PACK), .amount = double(row.quantity_rolled)}));
        part<rt::TextField>(*_sprite, "price" + which).setText(std::to_string(row.price));
        tap(&part(*_sprite, "purchase" + which + "Button"), [this, row] {
            setTouchable(false);
            buyStickerPack(row, guarded([this] { setTouchable(true); }));
        });
    }

    Row _single, _multiple;
};

const GuestRows::Entry ENTRY{
    StoreShelf::STICKER_PACKS, [](const StoreShelf& shelf) -> rt::Ref<StoreUIBuilderUIElement> {
        Row single = rt::readRecord<Row>(shelf.entry);
        StickerManager& album = Singleton::stickerManager();
        if (Singleton::user().unlockedLevelId() < AlbumSettings::get().minLevel ||
            !album.stickerAssetsDownloaded() || !album.checkStickerRewards(single.sticker_pack_id))
            return nullptr;
        single = whatCanBeFilled(single);
        const Row multiple = whatCanBeFilled(rt::readRecord<Row>(shelf.multipleEntry));
        if (multiple.price <= single.price) {  // with few stickers left, the larger pack costs no more
            single.price = multiple.price;
            single.quantity_rolled = multiple.quantity_rolled;
        }
        return rt::make<StickerPackBundleElement>(single, multiple, shelf.layoutSuffix);
    }};

}  // namespace

Row whatCanBeFilled(Row offer) {
    const int most = Singleton::stickerManager().stickersLeftFor(offer.sticker_pack_id);
    if (most >= offer.quantity_rolled) return offer;
    offer.price = offer.price * most / offer.quantity_rolled;
    offer.quantity_rolled = most;
    return offer;
}

void buyStickerPack(const Row& row, std::function<void()> answered) {
    if (!answered) answered = [] {};
    if (Singleton::stickerManager().stickersLeftFor(row.sticker_pack_id) < row.quantity_rolled) {
        bus().send(NotificationType::STORE_TIMED_ITEM_STATE_CHANGE);
        return answered();
    }
    Singleton::purchaseFlowManager().buy(StickerManager::getStickerPackPurchaseStoreData(row),
                                         [row, answered](bool bought) {
                                             answered();
                                             if (bought) deliver(row);
                                         });
}

}  // namespace game
