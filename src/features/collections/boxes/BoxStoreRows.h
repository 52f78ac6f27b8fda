// The two kinds of row in the list of boxes. A tap on a row opens the box's confirmation.
#pragma once
#include "features/collections/boxes/BoxStoreSuper.h"

namespace rt {
class ScrollContainer;
}

namespace game {

class PrizeCycle;

// For a box with mixed prizes, which the row shows in turn. Also counts down to the next free box, or to the
// end of the offer.
class BoxStoreItem : public BoxStoreSuper {
public:
    static constexpr std::string_view NEW_TAG = "collection_store_flag_new-text";  // makes a box sparkle

    BoxStoreItem() : BoxStoreSuper("BoxStoreItem", "collection_store_layout") {}
    void init(const BoxStoreItemVO&) override;

private:
    rt::Container& chooseVariant();
    void onPurchase();

    rt::Ref<PrizeCycle> _prizes;
};

// For a box that contains only components. This includes unique boxes (`isUnique`), which contain one
// component that the player does not have yet.
class BoxStoreRow : public BoxStoreSuper {
public:
    BoxStoreRow() : BoxStoreSuper("BoxStoreRow", "collection_row_store_clear") {}
    void init(const BoxStoreItemVO&) override;

private:
    void bind(rt::Binder&) override;
    void showContents();

    rt::Image *_boxImage = nullptr, *_uniqueRewardImage = nullptr, *_bannerImage = nullptr,
              *_currencyImage = nullptr;
    rt::TextField *_titleText = nullptr, *_descriptionText = nullptr, *_buttonText = nullptr,
                  *_bannerText = nullptr;
    rt::DisplayObject *_noDuplicatesBadge = nullptr, *_button = nullptr;
    rt::ScrollContainer* _rewardsScroller = nullptr;
};

namespace BoxStoreItemRenderer {
rt::Ref<BoxStoreSuper> rowFor(const BoxStoreItemVO&);
rt::Ref<BoxStoreSuper> tutorialRow();  // null if there is no tutorial box, or the player has opened it
}  // namespace BoxStoreItemRenderer

}  // namespace game
