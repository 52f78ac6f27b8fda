#include "features/store/PurchaseFlowManager.h"

#include "features/promotions/CRMManager.h"
#include "features/store/PurchaseItemPopUp.h"
#include "features/store/StoreManager.h"
#include "features/store/popups/UraniumStorePopup.h"
#include "services/ScreenID.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using rt::Value;

int shortfallOf(const AbstractStoreObject& item) {
    return item.price() -
           Singleton::user().getCurrencyBalance(item.currency_type, User::Shown::Truly, item.typeVariant);
}

}  // namespace

PurchaseFlowManager& Singleton::purchaseFlowManager() {
    return service<PurchaseFlowManager>();
}

void PurchaseFlowManager::injectDependencies(ServicesManager&) {
    on(bus(), PURCHASE_ITEM, [this](const AbstractStoreObject& item) {
        if (!item.type.empty()) askAndBuy(item);
    });
    on(bus(), PURCHASE_ITEM_CONFIRM, [this](const AbstractStoreObject& item) {
        if (!item.type.empty() || _confirming)
            attempt({item, std::move(_confirming), ++_requests}, Stores::MayOpen);
    });
    on(bus(), PURCHASE_ITEM_EXIT_FLOW, [this] { onExit(); });
    on(bus(), NotificationType::CURRENCY_PURCHASE_COMPLETED,
       [this](const CurrencyPurchase& outcome) { onCurrencyPurchaseCompleted(outcome); });
}

void PurchaseFlowManager::buy(const AbstractStoreObject& item, Answer answer) {
    _confirming = std::move(answer);
    bus().send(PURCHASE_ITEM_CONFIRM, item);
}

void PurchaseFlowManager::askAndBuy(const AbstractStoreObject& item, Answer answer) {
    if (_popup && _popup.get()->state() != PurchaseItemPopUp::State::Closed)
        return answer ? answer(false) : void();
    const auto popup = rt::make<PurchaseItemPopUp>(
        item, guarded([this, item, answer = std::move(answer)](bool agreed) mutable {
            if (agreed) return buy(item, std::move(answer));
            // The message below ends the newest waiting request, so this one must be the newest.
            _waiting.push_back({item, std::move(answer), ++_requests});
            bus().send(PURCHASE_ITEM_EXIT_FLOW);
        }));
    _popup = popup;
    popup->displayPopUp();
}

void PurchaseFlowManager::attempt(Request request, Stores stores) {
    if (request.item.type.empty() || request.item.isForRealMoney()) return finish(std::move(request), false);
    if (shortfallOf(request.item) <= 0) {
        const bool bought = request.item.buy();
        const std::string goods = request.item.type;
        finish(std::move(request), bought);
        if (bought && !_waiting.empty() && _waiting.back().item.currency_type == goods &&
            shortfallOf(_waiting.back().item) <= 0)
            attempt(takeWaiting(), Stores::StayShut);
        return;
    }
    const bool mayOpen = stores == Stores::MayOpen && !request.item.suppressCoinStore;
    const int id = request.id;
    _waiting.push_back(std::move(request));
    if (Singleton::crmManager().outOfCurrency(guarded([this, id] { openStore(id); }))) return;
    if (mayOpen) return openStore(id);
    if (stores == Stores::MayOpen)
        finish(takeWaiting(), false);  // no store opens, so none can end the request by closing
}

void PurchaseFlowManager::openStore(int requestId) {
    if (_waiting.empty() || _waiting.back().id != requestId) return;
    const int shortfall = shortfallOf(_waiting.back().item);
    // A campaign's popup may already have sold the missing coins or gems.
    if (shortfall <= 0) return attempt(takeWaiting(), Stores::MayOpen);

    const bool forGems = _waiting.back().item.currency_type == StoreManager::URANIUM;
    const bool isAtHome = ScreenID::active() == ScreenID::MAIN_MAP_SCREEN;
    if (isAtHome && (forGems || FLPopUpManager::checkForPopupsInPurchaseFlow())) {
        std::vector<Request> ended = std::exchange(_waiting, {});  // the page ends none when it is left
        bus().send(NotificationType::STORE_SCREEN_TAB_CHANGE,
                   {.minValue = shortfall,
                    .tabId = std::string(forGems ? StoreManager::URANIUM : StoreManager::COINS)});
        bus().send(NotificationType::CHANGE_CURRENT_SCREEN, "store");
        for (; !ended.empty(); ended.pop_back()) finish(std::move(ended.back()), false);
        return;
    }
    if (forGems) return rt::make<UraniumStorePopup>(shortfall)->displayPopUp();
    bus().send(NotificationType::STORE_POPUP_OPEN, {.minValue = shortfall});
}

void PurchaseFlowManager::onCurrencyPurchaseCompleted(const CurrencyPurchase& outcome) {
    if (_waiting.empty()) return;
    Request request = takeWaiting();
    if (request.item.type == StoreManager::LIFE && Singleton::lifeManager().infiniteActive())
        return finish(std::move(request), true);  // the player no longer needs to buy hearts
    attempt(std::move(request), outcome.suppressStore ? Stores::StayShut : Stores::MayOpen);
}

void PurchaseFlowManager::leave(Store store) {
    _leaving = store;
    bus().send(PURCHASE_ITEM_EXIT_FLOW);
}

// Ends the requests that waited for the store that was left. If the store is unknown, ends only the newest
// request.
void PurchaseFlowManager::onExit() {
    const std::optional<Store> store = std::exchange(_leaving, std::nullopt);
    if (!store) return finish(_waiting.empty() ? Request() : takeWaiting(), false);

    std::vector<Request> ended;
    for (Request& request : std::exchange(_waiting, {})) {
        const Store awaited =
            request.item.currency_type == StoreManager::URANIUM ? Store::Gems : Store::Coins;
        (awaited == store ? ended : _waiting).push_back(std::move(request));
    }
    if (ended.empty()) finish({}, false);
    for (; !ended.empty(); ended.pop_back()) finish(std::move(ended.back()), false);
}

PurchaseFlowManager::Request PurchaseFlowManager::takeWaiting() {
    Request request = std::move(_waiting.back());
    _waiting.pop_back();
    return request;
}

void PurchaseFlowManager::finish(Request request, bool bought) {
    bus().send(PURCHASE_COMPLETE, bought);
    if (request.answer) request.answer(bought);
}

}  // namespace game
