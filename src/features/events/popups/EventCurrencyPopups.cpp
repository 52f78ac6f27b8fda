#include "features/events/popups/EventCurrencyPopups.h"

#include "features/store/StoreManager.h"
#include "features/store/popups/PurchaseResultPopups.h"
#include "runtime/text/TextField.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "ui/ContainerButton.h"

namespace game {
namespace {

const PopupClasses::Entry STORE{
    EventCurrencyStorePopup::NAME, [](const PopupContext& context) -> rt::Ref<BaseUIBuilderPopup> {
        const EventDef* event = EventPopup::eventOf(context);
        return event ? rt::make<EventCurrencyStorePopup>(*event, context.subject) : nullptr;
    }};
const PopupClasses::Entry TRADEOUT{EventCurrencyTradeoutPopup::NAME,
                                   EventPopup::named<EventCurrencyTradeoutPopup>};

std::string ofRow(const char* name, std::size_t index) {
    return std::string(name).append(std::to_string(index + 1));
}

}  // namespace

// ---- buying ----

EventCurrencyStorePopup::EventCurrencyStorePopup(const EventDef& event, std::string currencyType)
    : EventPopup(NAME, event.layoutOf("currency_store", "event_holidaily_currency_store_popup"), event,
                 BackKey::Closes),
      _currencyType(std::move(currencyType)) {}

void EventCurrencyStorePopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("eventCurrencyText", _eventCurrencyText);
    b.need("coinsText", _coinsText);
    b.need("addCoins", _addCoins);
    b.need("button_close", _button_close);
    for (std::size_t i = 0; i < _rows.size(); ++i) {
        b.need(ofRow("currency_cost_", i), _rows[i].cost);
        b.need(ofRow("currency_amount_", i), _rows[i].amount);
        b.need(ofRow("currency_buy_", i), _rows[i].buy);
    }
}

void EventCurrencyStorePopup::init() {
    EventPopup::init();
    const std::vector<AbstractStoreObject>& packs = Singleton::storeManager().getStoreItems(_currencyType);
    for (std::size_t i = 0; i < std::min(packs.size(), _rows.size()); ++i) {
        _rows[i].cost->setText(std::to_string(packs[i].price()));
        _rows[i].amount->setText(std::to_string(packs[i].amount));
        tap(_rows[i].buy, [this, i, pack = packs[i]] {
            onButtonClick(ofRow("currency_buy_", i));
            buy(pack);
        });
    }
    showBalance(*_eventCurrencyText, _currencyType);
    showBalance(*_coinsText, "coins");
    tap(_addCoins, [] { bus().send(NotificationType::STORE_POPUP_OPEN); });
    tap(_button_close, [this] { closePopUp(); });
    exitWhenItExpires();
}

void EventCurrencyStorePopup::buy(const AbstractStoreObject& pack) {
    const int shortfall = pack.price() - Singleton::user().getCurrencyBalance(pack.currency_type);
    if (shortfall > 0) return bus().send(NotificationType::STORE_POPUP_OPEN, {.minValue = shortfall});
    if (!pack.buy()) return;
    closePopUp();
    rt::make<PurchaseCompletePopup>(pack.asset)->displayPopUp();
}

// ---- exchanging ----

EventCurrencyTradeoutPopup::EventCurrencyTradeoutPopup(const EventDef& event)
    : EventPopup(NAME, event.layoutOf("currency_recycle", "event_holidaily_currency_tradeout_popup"), event,
                 BackKey::Ignored),
      _box(event.mysterybox.value_or(EventMysteryBoxDef())) {}

void EventCurrencyTradeoutPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("eventCurrencyText", _eventCurrencyText);
    b.need("uraniumText", _uraniumText);
    b.need("claimBtn", _claimBtn);
}

void EventCurrencyTradeoutPopup::init() {
    EventPopup::init();
    _balance = Singleton::user().getCurrencyBalance(_box.currency);
    _eventCurrencyText->setText(std::to_string(_balance));
    _uraniumText->setText(rt::numberToText(_balance * _box.recycleExchangeRate));
    tap(_claimBtn, [this] {
        if (isClosing()) return;
        closePopUp();
        exchange();
    });
}

void EventCurrencyTradeoutPopup::exchange() {
    User& user = Singleton::user();
    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    const RewardDef proceeds{std::string(Rewarder::REWARD_CURRENCY), _box.recycleCurrencyTarget,
                             _box.recycleCurrencyAsset, std::floor(_balance * _box.recycleExchangeRate)};
    if (proceeds.amount < 1 || user.getCurrencyBalance(_box.currency) < _balance) return;
    Singleton::gs().saveSoon();
    const Rewards granted = rewards.claimRewards({proceeds}, "event_exchange");
    if (std::ranges::all_of(granted, &RewardDef::empty) || !user.spendCurrency(_balance, _box.currency))
        return;
    trackClick("currency_exchanged");
    rewards.showPopup(granted);
}

}  // namespace game
