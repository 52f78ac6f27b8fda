#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/popups/UIBuilderPopup.h"

#include <map>

namespace game {

class ScrollingContainer;
class StoreRow;

// The older coin store: one bundle, the others behind a button, and the coin packs. It closes before the
// payment begins. Nothing in the game opens it any more.
class StorePopUp : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "StorePopUp";
    static constexpr std::string_view ROW_PREFIX = "storerow", BUNDLE_PREFIX = "bundle";
    static constexpr std::string_view BUNDLE_VIP_PREFIX = "vipbundle";
    static constexpr float OVERLAP_PIXELS = 6;

    explicit StorePopUp(int minAmount = 0)
        : UIBuilderPopup(NAME, "coinstore_list", BackKey::Closes), _minAmount(minAmount) {}

    static StoreRow* testBuyInstance();  // the last coin row of the open popup
    void buy(const CurrencyStoreObject&);
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

    bool isClicked = false;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void addList();
    void chooseBundles();
    void addBundleRow(std::size_t position);
    void showMoreOffers();
    void addCoinRows();
    void onExitCallback() override;

    int _minAmount;
    std::vector<std::string> _filterList;  // the bundles that may be shown, in this order
    std::map<std::string, CurrencyStoreObject> _bundleData;
    int _bundleRows = 0;
    StoreRow* _lastCoinRow = nullptr;
    ScrollingContainer* _list = nullptr;
    ContainerButton *_button_close = nullptr, *_more_offers = nullptr;
    rt::DisplayObject *_scroll_backdrop = nullptr, *_gradient_scale3 = nullptr, *_newerList = nullptr;
};

}  // namespace game
