// Buying for a game currency
//
//     Singleton::purchaseFlowManager().buy(*item, guarded([this](bool bought) { ... }));
//
// Each callback runs exactly once, with the outcome of its own request; true means that the price is paid.
// The goods are given by then, unless the feature that sells them does that itself. If the player can pay,
// the callback runs before `buy` returns. Otherwise a store opens: at home usually the store's page, which
// ends the request; elsewhere a popup, and the request is tried again after a purchase there.
//
// "purchase_item" and "purchase_item_confirm" do the same without a callback. "purchase_complete" names no
// item, so never hand out goods in response to it.
#pragma once
#include "features/store/AbstractStoreObject.h"
#include "services/ServicesManager.h"

namespace game {

class PurchaseItemPopUp;
struct CurrencyPurchase;

class PurchaseFlowManager : public IService {
public:
    static constexpr rt::Name NAME = "PurchaseFlowManager";
    static constexpr rt::Message<AbstractStoreObject> PURCHASE_ITEM{"purchase_item"};  // askAndBuy
    static constexpr rt::Message<AbstractStoreObject> PURCHASE_ITEM_CONFIRM{"purchase_item_confirm"};  // buy
    static constexpr rt::Message<> PURCHASE_ITEM_EXIT_FLOW{"purchase_item_exit_flow"};  // a store was left
    static constexpr rt::Message<bool> PURCHASE_COMPLETE{"purchase_complete"};
    using Answer = rt::Function<void(bool bought)>;

    void injectDependencies(ServicesManager&) override;

    void buy(const AbstractStoreObject&, Answer = nullptr);        // the player has agreed
    void askAndBuy(const AbstractStoreObject&, Answer = nullptr);  // refused while another question is open

    // Sends "purchase_item_exit_flow" for a store that has closed. This ends only the requests that waited
    // for that store.
    enum class Store { Page, Coins, Gems };
    void leave(Store);

private:
    struct Request {
        AbstractStoreObject item;
        Answer answer;
        int id = 0;
    };
    enum class Stores { MayOpen, StayShut };

    void attempt(Request, Stores);
    void openStore(int requestId);
    void onCurrencyPurchaseCompleted(const CurrencyPurchase& outcome);
    void onExit();
    Request takeWaiting();
    static void finish(Request, bool bought);

    std::vector<Request> _waiting;  // requests that the player cannot pay yet; the newest is last
    Answer _confirming;             // callback for the "purchase_item_confirm" that is being sent
    std::optional<Store> _leaving;  // the store that is being left, if it is known
    rt::Weak<PurchaseItemPopUp> _popup;
    int _requests = 0;
};

}  // namespace game
