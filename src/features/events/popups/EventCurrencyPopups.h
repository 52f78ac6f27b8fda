#pragma once
#include "features/events/popups/EventPopup.h"
#include "features/store/AbstractStoreObject.h"

namespace game {

// Sells the first three packs of an event's own currency.
class EventCurrencyStorePopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventCurrencyStorePopup";
    EventCurrencyStorePopup(const EventDef&, std::string currencyType);

private:
    struct Row {
        rt::TextField *cost = nullptr, *amount = nullptr;
        ContainerButton* buy = nullptr;
    };

    void bind(rt::Binder&) override;
    void init() override;
    void buy(const AbstractStoreObject& pack);

    std::string _currencyType;
    std::array<Row, 3> _rows;
    rt::TextField *_eventCurrencyText = nullptr, *_coinsText = nullptr;
    ContainerButton *_addCoins = nullptr, *_button_close = nullptr;
};

// At the end of a box event, exchanges the rest of its currency for another one.
class EventCurrencyTradeoutPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventCurrencyTradeoutPopup";
    explicit EventCurrencyTradeoutPopup(const EventDef&);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void exchange();

    EventMysteryBoxDef _box;
    int _balance = 0;  // the number on the screen
    rt::TextField *_eventCurrencyText = nullptr, *_uraniumText = nullptr;
    ContainerButton* _claimBtn = nullptr;
};

}  // namespace game
